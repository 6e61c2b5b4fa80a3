namespace Lumavo.AR;

/// <summary>
/// Where north is for the camera view, whose axes begin wherever the visitor looked at first. The compass is slow and a
/// little astray, the camera's own sense of turning isn't: a long mean of their difference joins them.
/// </summary>
public sealed class CameraNorth : Component
{
    /// <summary>Degrees a second at which the compass still keeps up, and the steepest look that tells a direction.</summary>
    private const float Calm = 20, Steepest = 60;

    /// <summary>Seconds over which the mean is taken, once there are so many.</summary>
    private const float Memory = 8;

    private float lastYaw, known;

    /// <summary>Degrees from the camera's yaw to its true heading; none while there is no camera view.</summary>
    public float? Offset { get; private set; }

    /// <summary>The yaw, in the world of the camera view, of a true heading. Before the compass was heard they count as the same.</summary>
    public float YawOf(float trueHeading) => trueHeading - (Offset ?? 0);

    /// <summary>The true heading of the camera at this moment.</summary>
    public float? Heading => PlaceCamera.Current is { } camera ? Angles.From(camera.Node.Rotation).Y + Offset : null;

    protected override void OnUpdate()
    {
        if (PlaceCamera.Current is not { } camera)
        {
            (Offset, known) = (null, 0);
            return;
        }
        var look = Angles.From(camera.Node.Rotation);
        float turned = Math.Abs(Angles.Difference(lastYaw, look.Y));
        lastYaw = look.Y;
        if (Clock.Delta <= 0 || turned / Clock.Delta > Calm || Math.Abs(Angles.Difference(0, look.X)) > Steepest) return;
        float sample = Angles.Difference(look.Y, Engine.Location.TrueHeading);
        known = Math.Min(known + Clock.Delta, Memory);
        Offset = Offset is { } before ? before + Angles.Difference(before, sample) * Math.Min(1, Clock.Delta / known) : sample;
    }
}
