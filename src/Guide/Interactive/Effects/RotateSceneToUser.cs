/*
 * Turns the current scene about its Y axis, in late updates while IsTurning holds, until the
 * arrow's right side points where the camera looks. FindScene, started on enabling, supplies the
 * scene. FollowEditing shows the arrow while the edit toolbar is shown and hides it otherwise. On
 * activation outside editing, the arrow destroys its node if the station does not use free
 * placement.
 */
using System.Collections;
using System.Numerics;

namespace Lumavo.General;

/// <summary>An arrow that turns its scene to the visitor until he has put it down. Only authors see it; a scene has one at most.</summary>
[Content("RotateSceneToUser")]
public sealed class RotateSceneToUser : ContentSceneBehaviour
{
    /// <summary>
    /// Smaller differences are left alone, so the scene does not twitch with every slight movement
    /// of the camera.
    /// </summary>
    private const float LeastDegrees = 0.1f;
    private const string Untagged = "Untagged";

    private readonly Wait _waitForASecond = Wait.Seconds(1);
    private Node? _currentSceneTransform;
    private MeshRenderer[]? _meshRenderers;

    private static ARSceneManager SceneManager => Global.Instance.arSceneManager;

    private static bool IsPutDownByHand => Global.Instance.contentManager.isCurrentStationUsingFreePlacement;

    private bool IsTurning => _currentSceneTransform.Exists() && Surroundings.CameraNode != null && IsPutDownByHand && !EditToolbar.IsShown()
        && Global.Instance.arCalibrationManager.IsCalibrated() == false;

    /// <summary>An author has just put one into the scene.</summary>
    public override void OnAddedToScene()
    {
        _currentSceneTransform = SceneManager.FindCurrentSceneGO();
        var global = Global.Instance;
        // Inactive arrows count too, and this one is left out because it may already be among
        // those found. Without a scene the result is null, which counts as no second arrow.
        bool isSecond = _currentSceneTransform?.FindAll<RotateSceneToUser>(includeInactive: true).Exists(other => other != this) == true;
        if (isSecond && UserManager.CurrentPersona.Can(Access.EditTools))
        {
            global.CreatePopup("Popup.SceneOrientationArrow.Warning.Title", "Popup.SceneOrientationArrow.Warning.Message", new PromptButton("OK", () => { }));
            Node.Destroy();
            return;
        }
        global.CreatePopup("Popup.SceneOrientationArrow.Title", "Popup.SceneOrientationArrow.Message",
            new PromptButton("Button.OK", () => { }));
    }

    public override void OnSceneActivated()
    {
        if (EditToolbar.IsShown()) return;
        if (!IsPutDownByHand) Node.Destroy();
        Show(false);
    }

    protected override void OnStarted()
    {
        EditToolbar.onShowToolbar += FollowEditing;
        EditToolbar.onHideToolbar += FollowEditing;
        // The events tell only of changes, so the state at the start has to be taken over by hand.
        FollowEditing();
    }

    protected override void OnDestroyed()
    {
        EditToolbar.onShowToolbar -= FollowEditing;
        EditToolbar.onHideToolbar -= FollowEditing;
    }

    protected override void OnEnabled()
    {
        Node.Tag = Untagged;
        StartRoutine(FindScene());
    }

    protected override void OnDisabled()
    {
        // An arrow disabled while still turning forgets its scene, so that FindScene looks for the
        // current one at the next enabling.
        if (IsTurning) _currentSceneTransform = null;
    }

    /// <summary>The arrow's right-hand side comes to lie along the visitor's line of sight.</summary>
    protected override void OnLateUpdate()
    {
        if (!IsTurning) return;
        // With the arrow heading 30 and the camera 150, the right side heads 120 and the scene
        // turns by 30. The arrow turns with its scene to 60, and the difference is then 0.
        float turn = Angles.Difference(HeadingOf(Node) + 90, HeadingOf(Surroundings.CameraNode!));
        if (MathF.Abs(turn) > LeastDegrees) _currentSceneTransform!.Rotation *= Angles.ToRotation(0, turn, 0);
    }

    private static float HeadingOf(Node node) => Angles.From(node.Rotation).Y;

    private IEnumerator FindScene()
    {
        while (!_currentSceneTransform.Exists())
        {
            _currentSceneTransform = SceneManager.FindCurrentSceneGO();
            // Waits only after a failed search; a scene that is found ends the loop without delay.
            if (_currentSceneTransform == null) yield return _waitForASecond;
        }
    }

    private void FollowEditing()
    {
        Show(EditToolbar.IsShown());
        Node.Tag = EditToolbar.IsShown() ? ARSceneManager.ObjectTag : Untagged;
    }

    private void Show(bool show)
    {
        // The renderers are searched for once and then kept, so meshes added to the node later are
        // not reached.
        foreach (var mesh in _meshRenderers ??= [.. Node.FindAll<MeshRenderer>(includeInactive: true)]) mesh.Visible = show;
    }
}
