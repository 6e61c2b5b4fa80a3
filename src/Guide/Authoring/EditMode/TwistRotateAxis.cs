using System.Numerics;

namespace Lumavo.UI.GuideMode;

/// <summary>Turns its node with two fingers, or with one that goes sideways.</summary>
public sealed class TwistRotateAxis : Component
{
    private const float PixelsPerDegree = 10;

    public readonly FingersBesideUi Use = new();

    public Vector3 axis = -Vector3.UnitY;

    /// <summary>The axis is the node's own, else the place's or the camera's.</summary>
    public bool twistSelf;

    public Camera? manipulationCamera;

    public bool axisRelativeToCamera, oneFinger;

    /// <summary>One finger turns it by going up and down, not sideways.</summary>
    public bool twistX;

    /// <summary>Fingers may be moving or sizing it instead; the wheel always turns.</summary>
    public bool takesFingers = true;

    protected override void OnUpdate()
    {
        if (Global.Instance.arSceneManager.isOnFreePlacementMode) return;
        Use.Look();
        float degrees = Angle;
        if (degrees == 0) return;
        var about = axisRelativeToCamera && manipulationCamera.OrNull() is { } camera ? Vector3.Transform(axis, camera.Node.Rotation) : axis;
        var turn = Quaternion.CreateFromAxisAngle(Vector3.Normalize(about), degrees * MathF.PI / 180);
        Node.Rotation = Quaternion.Normalize(twistSelf ? Node.Rotation * turn : turn * Node.Rotation);
    }

    private float Angle => Use switch
    {
        { Count: > 0 } when !takesFingers => 0,
        { Count: 1 } when oneFinger => (twistX ? Use.Delta.Y : Use.Delta.X) / PixelsPerDegree,
        { Count: 2 } when !oneFinger => Use.Twist,
        { IsWheel: true } => Use.Twist,
        _ => 0,
    };
}
