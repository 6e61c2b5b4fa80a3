using System.Numerics;

/// <summary>One finger moves a thing along the floor, two turn it; spreading them changes nothing.</summary>
public abstract class TouchAdjustment : Component
{
    private const float pinchTurnRatio = MathF.PI / 2, minTurnAngle = 0;

    /// <summary>Metres for each pixel that the finger moves.</summary>
    private const float Pace = 0.025f / 60;

    private const float ShortestWay = 1e-5f, ShortestLine = 1e-15f;

    /// <summary>What is moved, and the camera by whose directions.</summary>
    protected abstract Node? Target { get; }

    protected abstract Node? Eye { get; }

    protected override void OnLateUpdate()
    {
        if (Target is not { } target) return;
        switch (Fingers.All)
        {
            case [{ Phase: FingerPhase.Moved, BeganOverUi: false } finger] when !placementIndicator.IsPointerOverUIObject():
                Drag(target, finger.Delta);
                break;
            case [{ BeganOverUi: false } first, { BeganOverUi: false } second]
                when (first.Phase == FingerPhase.Moved || second.Phase == FingerPhase.Moved) && !placementIndicator.IsPointerOverUIObject():
                Twist(target, first, second);
                break;
        }
    }

    /// <summary>Degrees from the screen's x axis to the line between two points, anticlockwise from 0 up to 360.</summary>
    public static float Angle(Vector2 pos1, Vector2 pos2)
    {
        var line = pos2 - pos1;
        if (line.Length() < ShortestLine) return 0;
        float degrees = MathF.Atan2(line.Y, line.X) * 180 / MathF.PI;
        return degrees < 0 ? degrees + 360 : degrees;
    }

    private void Drag(Node target, Vector2 way)
    {
        if (Eye is not { } eye) return;
        target.Position += (Flat(eye.Forward) * way.Y + Flat(eye.Right) * way.X) * Pace;
    }

    private static void Twist(Node target, Finger first, Finger second)
    {
        float turnAngle = Angle(first.Position, second.Position);
        float turnAngleDelta = Angles.Difference(Angle(first.Position - first.Delta, second.Position - second.Delta), turnAngle);
        if (MathF.Abs(turnAngleDelta) > minTurnAngle) target.LocalRotation *= Angles.ToRotation(0, -turnAngleDelta * pinchTurnRatio, 0);
    }

    private static Vector3 Flat(Vector3 way)
    {
        var flat = way with { Y = 0 };
        return flat.Length() <= ShortestWay ? default : Vector3.Normalize(flat);
    }
}

/// <summary>For the pattern, from the tap that puts it down until that is confirmed.</summary>
public sealed class TransformAnchoredObject : TouchAdjustment
{
    public required Node ARCam;

    public Node? targetObbject;

    protected override Node? Target => targetObbject;

    protected override Node Eye => ARCam;
}

/// <summary>For a façade that was put up by itself, and may stand a little astray.</summary>
public sealed class PrecisePosition : TouchAdjustment
{
    private Node? camera;

    public required Node Indicator;

    protected override Node Target => Indicator;

    protected override Node? Eye => camera;

    protected override void OnStarted() => camera = Camera.Main?.Node;
}
