using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Values over time for nodes below the one that plays it.</summary>
public sealed class AnimationClip : EngineObject
{
    public string Name { get; set; } = "";
    public float Length { get; set; }
    public List<AnimationTrack> Tracks { get; } = [];
}

public enum TrackKind { Position, Rotation, Scale, Curve }

/// <summary>One value of one node ("Arm/Hand"), or a named curve that scripts read.</summary>
public sealed record AnimationTrack(string Path, TrackKind Kind, float[] Times, Vector4[] Values)
{
    public string CurveName { get; init; } = "";
    public bool Stepped { get; init; }

    /// <summary>The value at a time; before the first key and after the last it stands still.</summary>
    public Vector4 At(float time)
    {
        if (Times.Length == 0) return default;
        var next = Array.BinarySearch(Times, time);
        if (next >= 0) return Values[next];
        next = ~next;
        if (next == 0) return Values[0];
        if (next == Times.Length) return Values[^1];
        if (Stepped) return Values[next - 1];

        var share = (time - Times[next - 1]) / (Times[next] - Times[next - 1]);
        if (Kind != TrackKind.Rotation) return Vector4.Lerp(Values[next - 1], Values[next], share);
        return Quaternion.Slerp(Values[next - 1].AsQuaternion(), Values[next].AsQuaternion(), share).AsVector4();
    }
}

public sealed record AnimationState(string Name, AnimationClip? Clip, float Speed = 1, bool Loops = false);

/// <summary>From one state ("*" = any) to another once the condition holds.</summary>
public sealed record AnimationTransition(string From, string To, string? Parameter = null, float Above = 0.5f, bool AtEnd = false, float Blend = 0.15f)
{
    /// <summary>The condition holds while the parameter is not above the value.</summary>
    public bool IsReversed { get; init; }
}

/// <summary>Named states and the ways between them; the first state is entered first.</summary>
public sealed record AnimationController(IReadOnlyList<AnimationState> States, IReadOnlyList<AnimationTransition> Transitions);
