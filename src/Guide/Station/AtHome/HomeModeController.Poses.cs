using System.Numerics;

namespace Lumavo.UI.HomeMode;

// Home placement borrows the scene: whoever else needs it gets it back as its author left it.
public sealed partial class HomeModeController
{
    private readonly record struct ObjectPose(Vector3 position, Quaternion rotation, Vector3 scale);

    /// <summary>Of all that is moved while a place is sought: the scenes and what stands directly in them.</summary>
    private readonly Dictionary<Node, ObjectPose> _originalPoses = [];

    private void SaveObjectPoses()
    {
        _originalPoses.Clear();
        foreach (var scene in Origin.Children)
        {
            Save(scene);
            foreach (var part in scene.Children) Save(part);
        }

        void Save(Node node) => _originalPoses[node] = new(node.LocalPosition, node.LocalRotation, node.LocalScale);
    }

    private void RestoreObjectPoses()
    {
        foreach (var (node, pose) in _originalPoses)
            if (node.Exists()) (node.LocalPosition, node.LocalRotation, node.LocalScale) = (pose.position, pose.rotation, pose.scale);
        _originalPoses.Clear();
    }

    /// <summary>Everything is as it was before the first placement, but for the floor's height.</summary>
    private void LetGo()
    {
        _doObjectPlacement = hasFloor = false;
        Stop();
        hands.LetGo();
        lifting.ResetAll();
        tools.Active = _floorCircleBehavior.Node.Active = false;
        (Origin.Rotation, Origin.LocalScale) = (Quaternion.Identity, Vector3.One);
        RestoreObjectPoses();
    }

    /// <summary>After every switch of AR.</summary>
    private void Forget()
    {
        LetGo();
        _currentSceneObject = null;
        Origin.Position = Vector3.Zero;
    }

    /// <summary>The next place's content stands where it belongs: at its own size, and out of the visitor's hands.</summary>
    private void LeaveHome()
    {
        if (_currentSceneObject is not null && !Global.contentManager.isCurrentStationUsingFreePlacement) Forget();
    }

    /// <summary>Another scene wants a place of its own.</summary>
    private void BeginWithNewScene()
    {
        if (_currentSceneObject is null || _currentSceneObject == Scenes.currentARSceneGO) return;
        _currentSceneObject = null;
        RestartPlacement();
    }

    private void HandOverToAuthor()
    {
        if (_currentSceneObject is null) return;
        LetGo();
        Origin.Position = Calibration.ForceToGroundPlane(Vector3.Zero);
        if (!Calibration.IsCalibrated()) Calibration.FakeARCalibration(setObjectsOriginToLowestGroundPlane: true);
    }

    private void TakeBackFromAuthor()
    {
        if (_currentSceneObject is not null) RestartPlacement();
    }
}
