using System.Numerics;

namespace Lumavo.UI.GuideMode.EditTools;

/// <summary>Moves its node with one finger: along the floor, up and down, or across the view.</summary>
public sealed class DragTranslate : Component
{
    private const float Nearest = 3.5f, Farthest = 10, LeastSquaredDelta = 1e-10f;

    public readonly FingersBesideUi Use = new();

    public bool moveXY, moveY, moveXZ, moveZ, moveRelativeToCamera;

    /// <summary>The camera that the finger's way is measured against.</summary>
    public Camera? manipulationCamera;

    /// <summary>The last step, in metres.</summary>
    public Vector3 moveVec;

    /// <summary>Fingers go the same way in hundredths of an inch on every screen.</summary>
    public float dpiAdjust = 1;

    /// <summary>The floor that the camera knows is drawn while the node moves.</summary>
    public bool planesShown;

    private static Global Global => Global.Instance;

    private float Distance => manipulationCamera.OrNull() is { } camera
        ? Math.Clamp(Vector3.Distance(camera.Node.Position, Node.Position), Nearest, Farthest)
        : 1;

    protected override void OnCreated()
    {
        float dpi = MobileDeviceInfo.AdjustedScreenDPI();
        if (dpi > 0) dpiAdjust = dpi / 100;
    }

    protected override void OnUpdate()
    {
        if (Global.arSceneManager.isOnFreePlacementMode || !Global.arCalibrationManager.IsAREnabled) return;
        Use.Look();
        if (Use.Count != 1)
        {
            ShowFloor(false);
            return;
        }
        var delta = Use.Delta;
        if (delta.LengthSquared() < LeastSquaredDelta) return;
        ShowFloor(true);
        Translate(delta.X, delta.Y);
    }

    protected override void OnDisabled() => ShowFloor(false);

    /// <summary>Moves the node as far as a finger that went so many pixels.</summary>
    public void Translate(float screenDelta_x, float screenDelta_y)
    {
        float across = dpiAdjust * screenDelta_x / Screen.Width * 0.5f, up = dpiAdjust * screenDelta_y / Screen.Height * 0.5f;
        float distance = Distance;
        if (moveXZ || moveZ) moveVec = AlongFloor(screenDelta_x, screenDelta_y, up, distance);
        else if (moveXY) moveVec = new Vector3(distance * 0.25f * Side * across, distance * 0.25f * up, 0);
        else if (moveY) moveVec = new Vector3(0, distance * 4 * screenDelta_y / (dpiAdjust * Screen.Height * 3), 0);
        if (moveRelativeToCamera && manipulationCamera.OrNull() is { } camera) moveVec = Vector3.Transform(moveVec, camera.Node.Rotation);
        Node.Position += moveVec;
    }

    /// <summary>Whoever stands behind the node sees its sides exchanged.</summary>
    private float Side => moveRelativeToCamera || manipulationCamera.OrNull() is not { } camera || Node.ToLocal(camera.Node.Position).Z < 0 ? 1 : -1;

    private Vector3 AlongFloor(float screenDelta_x, float screenDelta_y, float up, float distance)
    {
        if (manipulationCamera.OrNull() is not { } camera)
            return moveVec with { Z = dpiAdjust * screenDelta_y / Screen.Width, X = moveXZ ? dpiAdjust * screenDelta_x / Screen.Height : moveVec.X };
        var step = camera.Node.Forward * distance * up;
        // Sideways the node keeps up with the finger.
        if (moveXZ) step += camera.Node.Right * (screenDelta_x / Screen.Width * WidthOfView(camera, distance));
        return step with { Y = 0 };
    }

    private static float WidthOfView(Camera camera, float distance) => 2 * distance / camera.Projection.M11;

    private void ShowFloor(bool show)
    {
        if (planesShown == show) return;
        planesShown = show;
        if (Global.arSetupManager.OrNull()?.Node.Find<FloorDots>() is { } floor) floor.IsAskedFor = show;
    }
}
