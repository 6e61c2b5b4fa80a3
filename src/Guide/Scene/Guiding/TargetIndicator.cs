/*
 * Watches which scene is in place and steers one badge for it. OnLateUpdate takes over a changed
 * scene, then asks the landmark whether it is in view: if not, the badge fades in at the edge; if
 * so, it slides onto the scene and fades out. Without a scene or a camera it vanishes at once. The
 * picture loads on the side, and the distance stands in until it comes.
 */
using System.Numerics;

namespace Lumavo.AR;

/// <summary>
/// Keeps the picture of the scene at home at the screen's edge for those who have turned away from it. When they turn
/// back, it slides onto the scene and is gone.
/// </summary>
public sealed class TargetIndicator(IndicatorController marker, float scale) : Component
{
    private const float SecondsToCome = 0.5f, SecondsToGo = 0.35f, SlideSpeed = 10;

    private Landmark? landmark;
    /// <summary>
    /// No rounded length is -1, so the first distance is written in any case.
    /// </summary>
    private int saidMetres = -1;

    /// <summary>What to turn to.</summary>
    public Node? targetObject { get; private set; }

    private static Global Global => Global.Instance;

    /// <summary>The scene that the visitor has put down and nobody holds.</summary>
    private static Node? Scene => AppStatus.Instance!.arState == AppStatus.ARState.sceneVisible && Global.contentManager.isCurrentStationUsingFreePlacement
        && !Global.arSceneManager.isOnFreePlacementMode && !EditToolbar.IsShown() ? Global.arSceneManager.currentARSceneGO.OrNull() : null;

    /// <param name="scale">Of the picture; the edition says how large it is.</param>
    public static void Build(Node canvas, float scale)
    {
        var root = canvas.Child("Target Indicator");
        root.Rect.Fill();
        root.Add(new TargetIndicator(IndicatorController.Build(root, scale), scale));
    }

    protected override void OnLateUpdate()
    {
        if (Scene is var scene && scene != targetObject) Take(scene);
        if (landmark is null || PlaceCamera.Current is not { } camera)
        {
            marker.Opacity = 0;
            return;
        }
        bool isInPov = landmark.IsInView(camera);
        // Already in view and faded out: nothing is left to slide.
        if (isInPov && marker.Opacity == 0) return;
        var goal = isInPov ? PlaceOn(camera) : PlaceBeside(camera);
        // An invisible badge jumps to its goal; sliding there would show it coming from an
        // outdated place.
        marker.Place = marker.Opacity == 0 ? goal : Vector2.Lerp(marker.Place, goal, Math.Clamp(SlideSpeed * Clock.Delta, 0, 1));
        // The sign gives the direction: a frame of 0.07 s takes away 0.2 when in view, and adds
        // 0.14 when not.
        marker.Opacity = Math.Clamp(marker.Opacity + Clock.Delta / (isInPov ? -SecondsToGo : SecondsToCome), 0, 1);
        marker.ShowWords(!isInPov);
    }

    private void Take(Node? scene)
    {
        targetObject = scene;
        landmark = scene is null ? null : new(scene);
        marker.SetThumbnail(null);
        if (scene is not null && Global.contentManager.currentScene is { homeModeThumbnail.Length: > 0 } record) ShowPicture(scene, record).Forget();
    }

    private async Task ShowPicture(Node scene, SceneRecord record)
    {
        var picture = await Global.imageManager.GetHomeModeThumbnail(record);
        // The scene may have changed or the badge may be gone during the wait; a late picture is
        // then dropped.
        if (scene == targetObject && marker.Exists()) marker.SetThumbnail(picture);
    }

    private Vector2 PlaceOn(Camera camera)
    {
        var seen = camera.WorldToViewport(landmark!.Middle);
        // Viewport shares become offsets from the middle: at 0.75 of a width of 1080, x is 270.
        return (new Vector2(seen.X, seen.Y) - new Vector2(0.5f)) * Node.Rect.Size;
    }

    private Vector2 PlaceBeside(Camera camera)
    {
        var seen = Vector3.Transform(landmark!.Middle, camera.View);
        var turn = DirectionIndicator.TurnTo(seen);
        // Half the camera's horizontal angle of view, as M11 is 1 / tan of it; an M11 of 1 gives
        // 45 degrees. A larger sideways turn counts as beside, anything else as above or below.
        float sideways = MathF.Atan(1 / camera.Projection.M11);
        marker.LookTowards(turn, MathF.Abs(turn.X) > sideways);
        // In camera space the length is the distance from the camera. The text is made anew only
        // when the whole metre changes.
        if ((int)MathF.Round(seen.Length()) is var metres && metres != saidMetres) marker.SetDistanceText(WayThere.Metres(saidMetres = metres));
        return DirectionIndicator.PlaceAtEdge(Node.Rect, turn, sideways, scale);
    }
}
