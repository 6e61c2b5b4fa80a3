/*
 * Moves a shadow floor along with the camera. While enabled, a timer calls Follow every half
 * second, which places the floor ahead of the visitor and turns it with him. Its height comes from
 * _planeHeight, which GroundUpdate sets when the lowest plane changes, and which Follow reads anew
 * for freely placed content.
 */
using System.Numerics;

namespace Lumavo.AR;

/// <summary>Keeps an invisible floor under the visitor that shows the shadows of placed content.</summary>
public sealed class ARGroundShadowsManager(Material shadows) : Component
{
    private const float MeshSide = 10;
    private const double FirstStep = 2, Step = 0.5;

    private float _distanceInFrontOfCam, _planeHeight;
    private Timer? _planeUpdateLoop;

    private static Global Global => Global.Instance;

    private static ARCalibrationManager Calibration => Global.arCalibrationManager;

    public static ARGroundShadowsManager Build(Node ar)
    {
        var node = ar.Child("Ground Shadows");
        var shadows = new Material("ShadowFloor");
        node.Add(new MeshRenderer { Mesh = Mesh.Plane(MeshSide, MeshSide), SharedMaterial = shadows, CastsShadow = false });
        return node.Add(new ARGroundShadowsManager(shadows));
    }

    /// <summary>A print hangs on its board, so after it was found the floor is still the lowest plane; else content stands on its origin.</summary>
    public void GroundUpdate()
    {
        var calibration = Calibration;
        bool hangs = Global.contentManager.currentStation?.calibrationMode == CalibrationMode.ImageMarker;
        // Without calibration, or for a print, the lowest plane decides; if there is none either,
        // the old height stays.
        if (calibration.IsCalibrated() && !hangs) _planeHeight = Global.objectsOrigin.Position.Y;
        else if (calibration.lowestGroundPlane.Exists()) _planeHeight = calibration.lowestGroundPlane.Node.Position.Y;
        else return;
        Node.Position = Node.Position with { Y = _planeHeight };
    }

    protected override void OnEnabled()
    {
        Calibration.OnLowestGroundPlaneUpdated += GroundUpdate;
        // Half the floor's length, so its near edge lies below the camera when that looks level. A
        // scale of 3 gives 3 * 10 / 2 = 15.
        _distanceInFrontOfCam = Node.LocalScale.Z * MeshSide / 2;
        // Ends a loop that may still run, so that two never move the floor at once.
        _planeUpdateLoop?.Abort();
        _planeUpdateLoop = Timers.Every(FirstStep, Step, Follow);
    }

    protected override void OnDisabled()
    {
        _planeUpdateLoop?.Abort();
        Calibration.OnLowestGroundPlaneUpdated -= GroundUpdate;
    }

    private void Follow()
    {
        if (Global.arSetupManager.OrNull() is not { } rig) return;
        shadows.MainColour = LightEstimation.Shade;
        var camera = rig.arCamera.Node;
        if (Global.contentManager.isCurrentStationUsingFreePlacement) _planeHeight = Global.objectsOrigin.Position.Y;
        var (at, ahead) = (camera.Position, camera.Forward * _distanceInFrontOfCam);
        // The height of the view's direction is dropped, so looking down brings the floor's middle
        // closer: at 45° a distance of 5 becomes about 3.5.
        Node.Position = new Vector3(at.X + ahead.X, _planeHeight, at.Z + ahead.Z);
        var turn = new Quaternion(0, camera.Rotation.Y, 0, camera.Rotation.W);
        // Keeping only Y and W leaves the turn about the upright axis. When both are nearly zero
        // it can't be normalised, and the floor keeps its last rotation.
        if (turn.LengthSquared() > 1e-6f) Node.Rotation = Quaternion.Normalize(turn);
    }
}
