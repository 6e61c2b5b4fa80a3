using System.Numerics;

namespace Lumavo.UI.HomeMode;

/// <summary>Lifts a scene at home onto whatever lies before the camera, such as a table; after that a finger moves it up and down.</summary>
public sealed class FreePlacementInteraction(FloorCircleBehaviour ring, HandsOnScene hands, Node checkmarkButton) : Component
{
    private const float Ahead = 2, Smallest = 0.01f, Lift = 0.01f, Bob = 0.08f, FollowSpeed = 10, Level = 0.98f, ToastSeconds = 8;

    private Node? _currentSelectedSceneObject;

    /// <summary>Where the scene will stand; none before the camera has seen anything to stand on.</summary>
    private Vector3? _latestRaycastPosition;

    /// <summary>The scene follows the camera and waits for its place.</summary>
    private bool _isSceneObjectAnchored;

    private string? guidance;

    /// <summary>The visitor has found a place for it.</summary>
    public event Action? OnSceneObjectPlaced;

    private static Global Global => Global.Instance;

    private static Node Origin => Global.objectsOrigin;

    /// <summary>The scene comes off the floor and will float where the camera looks, no larger than the picture.</summary>
    public void PlaceCurrentSceneObject(Node? sceneObject)
    {
        if (sceneObject is null || Global.arSetupManager?.arCamera is not { } camera) return;
        hands.LetGo();
        _currentSelectedSceneObject = sceneObject;
        Global.arSceneManager.isOnFreePlacementMode = true;
        Global.arCalibrationManager.EnablePlaneDetection();
        Origin.LocalScale = Vector3.One;
        Origin.Position = camera.Node.Position + camera.Node.Forward * Ahead;
        Origin.Rotation = Angles.ToRotation(0, Angles.From(camera.Node.Rotation).Y, 0);
        (sceneObject.LocalPosition, sceneObject.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
        Fit(sceneObject, camera);
        foreach (var part in sceneObject.Children)
            if (part.Tag == ARSceneManager.ObjectTag) SceneBuilder.AddAdminColliders(part);

        _latestRaycastPosition = null;
        _isSceneObjectAnchored = true;
        sceneObject.Active = false;
        ring.Stay();
        Global.infoOverlay.ShowTerm("Toast.HomeMode.Guide1", onShowComplete: id => guidance = id);
    }

    public void OnCheckmarkButtonPressed()
    {
        if (!_isSceneObjectAnchored || _latestRaycastPosition is not { } place) return;
        Origin.Position = place;
        StopSeeking();
        hands.Take(_currentSelectedSceneObject!, lifts: true);
        Global.infoOverlay.ShowTerm("Toast.HomeMode.Guide2", timeout: ToastSeconds);
        OnSceneObjectPlaced.Raise();
    }

    /// <summary>The scene belongs to somebody else now.</summary>
    public void ResetAll()
    {
        if (_isSceneObjectAnchored)
        {
            StopSeeking();
            _currentSelectedSceneObject!.Active = true;
        }
        Global.arSceneManager.isOnFreePlacementMode = false;
        _currentSelectedSceneObject = null;
    }

    protected override void OnStarted() => Fingers.Tapped += BeginAgain;

    protected override void OnDestroyed() => Fingers.Tapped -= BeginAgain;

    protected override void OnUpdate()
    {
        if (!_isSceneObjectAnchored || Global.arSetupManager is not { } rig) return;
        var middle = new Vector2(Screen.Width, Screen.Height) / 2;
        bool isFirst = _latestRaycastPosition is null;
        if (rig.arRaycastManager.Nearest(middle, ArTargets.Estimated) is { } hit && Vector3.Transform(Vector3.UnitY, hit.Pose.Rotation).Y > Level)
        {
            _latestRaycastPosition = hit.Pose.Position with { Y = hit.Pose.Position.Y + Lift };
            if (isFirst) FindPlace();
        }
        if (_latestRaycastPosition is not { } place) return;
        var target = place with { Y = place.Y + Bob * HomeModeController.Breath };
        Origin.Position = Vector3.Lerp(Origin.Position, target, Math.Clamp(FollowSpeed * Clock.Delta, 0, 1));
        ring.StandAt(place.Y, atOnce: isFirst);
    }

    private void FindPlace()
    {
        _currentSelectedSceneObject!.Active = ring.Node.Active = checkmarkButton.Active = true;
        TakeGuidanceAway();
    }

    /// <summary>Halves the scene until all that stands in it lies in the camera's picture.</summary>
    private static void Fit(Node scene, Camera camera)
    {
        for (float scale = 1; scale >= Smallest; scale /= 2)
        {
            scene.LocalScale = new(scale);
            if (scene.Children.All(part => part.Tag != ARSceneManager.ObjectTag || IsInView(camera.WorldToViewport(part.Position)))) return;
        }
    }

    private static bool IsInView(Vector3 at) => at is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 };

    private void StopSeeking()
    {
        _isSceneObjectAnchored = false;
        Global.arSceneManager.isOnFreePlacementMode = false;
        Global.arCalibrationManager.DisablePlaneDetection(keepInited: true);
        checkmarkButton.Active = ring.Node.Active = false;
        TakeGuidanceAway();
    }

    private void TakeGuidanceAway()
    {
        Global.infoOverlay.RemoveToast(guidance);
        guidance = null;
    }

    /// <summary>Two quick taps on what stands there.</summary>
    private void BeginAgain(Tap tap)
    {
        if (tap.OverUi || tap.Count < 2 || _currentSelectedSceneObject is null || _isSceneObjectAnchored || EditToolbar.IsShown()) return;
        if (PlaceCamera.Current is not { } camera || !Collisions.All(camera.RayAt(tap.Position)).Exists(hit => hit.Node.Tag == ARSceneManager.ObjectTag)) return;
        Global.arSceneManager.StartFreePlacement();
    }
}
