using System.Collections;
using System.Numerics;

namespace Lumavo.UI.HomeMode;

/// <summary>
/// Finds a place for a scene that belongs to none. Small, it floats over the floor that the camera looks at; once the
/// visitor says "here", it drops and grows to its full size.
/// </summary>
public sealed partial class HomeModeController : AbstractViewController
{
    private const string Guidance = "Toast.HomeMode.Guide1";
    private const double BetweenLooks = 0.5;
    private const float Bob = 0.08f, FollowSpeed = 10, DropSeconds = 1, GrowSeconds = 1.75f;

    /// <summary>Least height of the normal of what counts as a floor.</summary>
    private const float Level = 0.98f;

    private readonly FloorCircleBehaviour _floorCircleBehavior;
    private readonly HandsOnScene hands;
    private readonly FreePlacementInteraction lifting;

    private Node? _currentSceneObject;
    private Pose _hitPose;
    private string? _toastId;
    private Tween? _moveYTween, _scaleTween;

    /// <summary>The scene floats and waits for its place.</summary>
    private bool _doObjectPlacement;

    private bool hasFloor;

    private HomeModeController(FloorCircleBehaviour ring, HandsOnScene hands, FreePlacementInteraction lifting) =>
        (_floorCircleBehavior, this.hands, this.lifting) = (ring, hands, lifting);

    /// <summary>The visitor has put the scene down.</summary>
    public event Action? OnHomeModeScenePlaced;

    private static Global Global => Global.Instance;

    private static ARCalibrationManager Calibration => Global.arCalibrationManager;

    private static ARSceneManager Scenes => Global.arSceneManager;

    private static Node Origin => Global.objectsOrigin;

    /// <summary>From 0 to 1 and back in four seconds.</summary>
    internal static float Breath
    {
        get
        {
            float way = 1 - Math.Abs((float)(Clock.Time / 2 % 2) - 1);
            return way * way * (3 - 2 * way);
        }
    }

    /// <summary>"Put it here".</summary>
    public void OnCheckmarkButton()
    {
        if (!_doObjectPlacement || !hasFloor || _currentSceneObject.OrNull() is not { } scene) return;
        _doObjectPlacement = false;
        Calibration.DisablePlaneDetection(keepInited: true);
        float floor = _hitPose.Position.Y;
        _moveYTween = Tweens.Between(Origin.Position.Y, floor, DropSeconds, height => Origin.Position = Origin.Position with { Y = height }, Origin)
            .Eased(Ease.OutBounce);
        _scaleTween = Origin.ScaleTo(1, GrowSeconds).Eased(Ease.OutElastic);
        Calibration.FakeARCalibration(setObjectsOriginToLowestGroundPlane: false);
        Scenes.Wake(scene);
        LetHandsOn();
        Global.audioManager.StartAudioAutoplay();
        OnHomeModeScenePlaced.Raise();
    }

    /// <summary>The scene floats again, wherever it stands now.</summary>
    public void RestartPlacement()
    {
        if (!Global.contentManager.isCurrentStationUsingFreePlacement || !Calibration.IsAREnabled) return;
        LetGo();
        Global.poiPanel.Hide(fully: true);
        Calibration.ResetARCalibration(focusLost: false, deleteScenes: false, hideScene: true);
        Global.audioManager.AllowAutoplay();
    }

    /// <summary>What was put down stays there, unless it is put down anew.</summary>
    public void DisableManipulationComponentsManually()
    {
        Logger.LogToConsole("DisableManipulationComponentsManually");
        hands.LetGo();
        _floorCircleBehavior.Node.Active = liftButton.Active = false;
    }

    protected override void OnUpdate()
    {
        if (_doObjectPlacement) FollowFloor();
    }

    /// <summary>The calibration asks for a place.</summary>
    private void Begin()
    {
        if (!EditToolbar.IsShown()) StartRoutine(TakeScene());
    }

    private IEnumerator TakeScene()
    {
        while (!Scenes.areARscenesInitialized || Scenes.FindCurrentSceneGO() is null) yield return Wait.Seconds(BetweenLooks);
        yield return Wait.While(() => CalibrationTutorial.IsCalibrationTutorialActive);
        var scene = _currentSceneObject = Scenes.FindCurrentSceneGO()!;
        Stop();
        SaveObjectPoses();
        foreach (var child in Origin.Children) (child.LocalPosition, child.LocalRotation, child.LocalScale) = (Vector3.Zero, Quaternion.Identity, Vector3.One);
        _floorCircleBehavior.SetOrigin(scene);
        Calibration.EnablePlaneDetection();
        hasFloor = false;
        _doObjectPlacement = true;
        FollowFloor();
    }

    private void FollowFloor()
    {
        var middle = new Vector2(Screen.Width, Screen.Height) / 2;
        if (Global.arSetupManager?.arRaycastManager.Nearest(middle) is not { } hit || Vector3.Transform(Vector3.UnitY, hit.Pose.Rotation).Y < Level)
        {
            if (hasFloor || _toastId is null) LoseFloor();
            return;
        }
        var target = hit.Pose.Position with { Y = hit.Pose.Position.Y + Bob * Breath };
        Origin.Position = hasFloor ? Vector3.Lerp(Origin.Position, target, Math.Clamp(FollowSpeed * Clock.Delta, 0, 1)) : target;
        _hitPose = hit.Pose;
        _floorCircleBehavior.StandAt(hit.Pose.Position.Y, atOnce: !hasFloor);
        if (!hasFloor) FindFloor();
    }

    private void FindFloor()
    {
        hasFloor = true;
        Scenes.Float(_currentSceneObject!);
        _floorCircleBehavior.Node.Active = true;
        placeSceneButton.Active = true;
        TakeToastAway();
    }

    /// <summary>Nothing floats over a wall, nor over ground that the camera doesn't know yet.</summary>
    private void LoseFloor()
    {
        hasFloor = false;
        _currentSceneObject!.Active = false;
        _floorCircleBehavior.Node.Active = false;
        placeSceneButton.Active = false;
        _toastId ??= "";
        Global.infoOverlay.ShowTerm(Guidance, onShowComplete: id => _toastId = id);
    }

    private void TakeToastAway()
    {
        Global.infoOverlay.RemoveToast(_toastId);
        _toastId = null;
    }

    private void LetHandsOn()
    {
        _floorCircleBehavior.ComeOnlyWithFingers();
        hands.Take(Origin, lifts: false);
        tools.Active = liftButton.Active = true;
    }

    /// <summary>Whatever ends the search before a place was found also gives the scene back as it was.</summary>
    private void EndPlacing()
    {
        StopAllRoutines();
        placeSceneButton.Active = false;
        TakeToastAway();
        if (!_doObjectPlacement) return;
        LetGo();
        if (_currentSceneObject.Exists()) _currentSceneObject.Active = false;
    }

    private void Stop()
    {
        _moveYTween?.Kill();
        _scaleTween?.Kill();
    }
}
