using System.Numerics;

namespace Lumavo.General;

/// <summary>Keeps signs and markers at their height above the floor, wherever the floor turns out to be.</summary>
internal static class FloatingHeight
{
    private const float MetresPerSecond = 3;

    /// <summary>One frame's step towards it.</summary>
    public static void Approach(Node node, float aboveFloor)
    {
        if (Global.Instance.arCalibrationManager.lowestGroundPlane.OrNull() is not { } floor) return;
        var at = node.Position;
        float way = floor.Node.Position.Y + aboveFloor - at.Y, step = MetresPerSecond * Clock.Delta;
        if (way == 0) return;
        node.Position = at with { Y = MathF.Abs(way) <= step ? at.Y + way : at.Y + MathF.CopySign(step, way) };
    }
}

/// <summary>A sign of the house: floats at reading height, and its panel fits the title.</summary>
[Content("MavrenSignageBehaviour")]
public sealed class MavrenSignageBehaviour : Component
{
    private const float Height = 1.5f;

    protected override void OnEnabled() => Reset();

    protected override void OnUpdate() => FloatingHeight.Approach(Node, Height);

    /// <summary>Lays the panel out anew.</summary>
    public void Reset()
    {
        if (Node.Find<HorizontalLayout>(includeInactive: true) is not { } layout) return;
        layout.Enabled = false;
        layout.Enabled = true;
    }
}

/// <summary>A marker in a hallway, lower than the signs.</summary>
[Content("HallwayOffset")]
public sealed class HallwayOffset : Component
{
    private const float Height = 1;

    protected override void OnUpdate() => FloatingHeight.Approach(Node, Height);
}

/// <summary>Marks what stands on the ground below a sign.</summary>
[Content("MavrenSignageGroundOffset")]
public sealed class MavrenSignageGroundOffset : Component;

/// <summary>Can be read from both sides of its door: it turns when somebody has walked through below it, where its edge is all they see.</summary>
public sealed class ReadFromBothSides : Component
{
    protected override void OnUpdate()
    {
        if (AR.PlaceCamera.Current is not { } camera) return;
        if (Vector3.Dot(camera.Node.Position - Node.Position, Node.Forward) > 0) Node.LocalRotation *= Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI);
    }
}

/// <summary>Is seen from everywhere.</summary>
public sealed class TurnToVisitor : Component
{
    private const float LeastTurn = 2;

    protected override void OnUpdate()
    {
        if (AR.PlaceCamera.Current is not { } camera) return;
        var way = Node.Position - camera.Node.Position;
        float heading = float.RadiansToDegrees(MathF.Atan2(way.X, way.Z));
        if (MathF.Abs(Angles.Difference(Node.WorldAngles.Y, heading)) > LeastTurn) Node.Rotation = Angles.ToRotation(0, heading, 0);
    }
}

/// <summary>Comes into view when somebody could read it; from afar it would only be a dark speck, and cost a little each frame.</summary>
public sealed class SeenNearby(CanvasGroup group) : Component
{
    private const float Far = 10, FadeSeconds = 0.25f;

    /// <summary>Nobody walks far meanwhile.</summary>
    private const int FramesBetweenLooks = 8;

    private bool isNear;

    protected override void OnEnabled() => (group.Alpha, isNear) = (0, false);

    protected override void OnUpdate()
    {
        if (Clock.Frame % FramesBetweenLooks != 0 || AR.PlaceCamera.Current is not { } camera) return;
        bool wasNear = isNear;
        isNear = Vector3.DistanceSquared(camera.Node.Position, Node.Position) < Far * Far;
        if (isNear != wasNear) group.FadeTo(isNear ? 1 : 0, FadeSeconds);
    }
}
