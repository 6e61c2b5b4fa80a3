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
}

/// <summary>Plays one clip.</summary>
public sealed class AnimationPlayer : Component
{
    public AnimationClip? Clip { get; set; }
    public List<AnimationClip> Clips { get; } = [];
    public bool PlaysAtStart { get; set; }
    public bool Loops { get; set; }
    public float Speed { get; set; } = 1;
    public float Time { get; set; }
    public bool IsPlaying => throw new NotImplementedException();

    public void Play(string? clip = null) => throw new NotImplementedException();
    public void Stop() => throw new NotImplementedException();
}

public sealed record AnimationState(string Name, AnimationClip? Clip, float Speed = 1, bool Loops = false);

/// <summary>From one state ("*" = any) to another once the condition holds.</summary>
public sealed record AnimationTransition(string From, string To, string? Parameter = null, float Above = 0.5f, bool AtEnd = false, float Blend = 0.15f);

/// <summary>Named states and the ways between them; the first state is entered first.</summary>
public sealed record AnimationController(IReadOnlyList<AnimationState> States, IReadOnlyList<AnimationTransition> Transitions);

/// <summary>Runs a controller on its node.</summary>
public sealed class Animator : Component
{
    public AnimationController? Controller { get; set; }
    public bool KeepsStateWhileDisabled { get; set; }
    public string State => throw new NotImplementedException();

    public void Play(string state) => throw new NotImplementedException();
    public void Set(string parameter, float value) => throw new NotImplementedException();
    public void Set(string parameter, int value) => throw new NotImplementedException();
    public void Set(string parameter, bool value) => throw new NotImplementedException();
    public void Trigger(string parameter) => throw new NotImplementedException();
    public float GetFloat(string parameter) => throw new NotImplementedException();

    /// <summary>The present value of a clip's named curve.</summary>
    public float CurveValue(string name) => throw new NotImplementedException();
}
