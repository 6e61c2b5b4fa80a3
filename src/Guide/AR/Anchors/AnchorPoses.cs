using System.Numerics;

namespace Lumavo.AR.CloudAnchors;

/// <summary>How a station's anchors and its content see each other. The content stands where the main anchor does, upright.</summary>
internal static class AnchorPoses
{
    private const float LeastUpright = 0.7f;

    /// <summary>On a wall an anchor's forward axis points up or down, so only the way it faces is a sure heading.</summary>
    public static float HeadingOf(Quaternion anchor)
    {
        var up = Vector3.Transform(Vector3.UnitY, anchor);
        return MathF.Abs(up.Y) > LeastUpright ? Angles.From(anchor).Y : (MathF.Atan2(up.X, up.Z) * 180 / MathF.PI + 360) % 360;
    }

    /// <summary>Where the content belongs, seen from an anchor that was found; the main one has no offset.</summary>
    public static Pose OriginFrom(Pose anchor, PoseRecord? fromMain)
    {
        float heading = HeadingOf(anchor.Rotation) + (fromMain?.angleOffsetY ?? 0);
        var offset = fromMain is null ? Vector3.Zero : new Vector3(fromMain.x, fromMain.y, fromMain.z);
        return new(anchor.Apply(offset), Angles.ToRotation(0, heading, 0));
    }

    /// <summary>Where an additional anchor stands and faces, seen from the content.</summary>
    public static (Vector3 At, float Heading) FromOrigin(Pose origin, PoseRecord toMain) =>
        (origin.Apply(new(toMain.x, toMain.y, toMain.z)), Angles.From(origin.Rotation).Y - toMain.angleOffsetY);

    /// <summary>Both ways between an additional anchor and the content, each in its own axes.</summary>
    public static (PoseRecord FromMain, PoseRecord ToMain) Offsets(Pose anchor, Pose origin)
    {
        float turn = Angles.From(origin.Rotation).Y - HeadingOf(anchor.Rotation);
        return (Between(anchor, origin.Position, turn), Between(origin, anchor.Position, turn));
    }

    private static PoseRecord Between(Pose from, Vector3 to, float turn)
    {
        var way = Vector3.Transform(to - from.Position, Quaternion.Inverse(from.Rotation));
        return new() { x = way.X, y = way.Y, z = way.Z, angleOffsetY = turn };
    }
}
