/*
 * Steps through the states of a controller, led by parameters, triggers and the ends of clips.
 * Each update advances the time of the present state, follows at most one transition and then
 * writes the pose to the nodes. Play, Begin and Follow all go into a state through Enter, which
 * also lifts a stop. With a blend, Enter keeps the state left behind as the previous one, and Show
 * mixes the two until blendLeft runs out.
 */
namespace Lumavo.Engine;

/// <summary>Runs a controller on its node.</summary>
[Content("Animator")]
public sealed class Animator : Component
{
    private const string AnyState = "*";

    private readonly Dictionary<string, float> parameters = [];
    private readonly HashSet<string> triggers = [];
    private readonly Dictionary<AnimationClip, AnimationPose> poses = [];
    private AnimationState? state, previous;
    private float time, previousTime, blendLeft, blendLength;

    [Setting] public AnimationController? Controller
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            Begin();
        }
    }

    /// <summary>Otherwise the controller begins anew whenever it is enabled.</summary>
    [Setting] public bool KeepsStateWhileDisabled { get; set; }

    /// <summary>A factor for all states; below 0 they run backwards.</summary>
    [Setting] public float Speed { get; set; } = 1;

    /// <summary>The nodes stay as they are until a state is played.</summary>
    public bool IsStopped { get; private set; }

    /// <summary>Name of the present state; "" without a controller.</summary>
    public string State => state?.Name ?? "";

    /// <summary>Enters a state at its beginning, without blending.</summary>
    [Operation]
    public void Play(string state)
    {
        if (Controller?.States.FirstOrDefault(candidate => candidate.Name == state) is { } found) Enter(found, 0);
        else Log.Warning($"\"{Node.Name}\" has no animation state \"{state}\".");
    }

    [Operation]
    public void Stop() => IsStopped = true;

    public void Set(string parameter, float value) => parameters[parameter] = value;
    public void Set(string parameter, int value) => parameters[parameter] = value;
    public void Set(string parameter, bool value) => parameters[parameter] = value ? 1 : 0;

    /// <summary>Holds until a transition has used it.</summary>
    [Operation]
    public void Trigger(string parameter)
    {
        triggers.Add(parameter);
        parameters[parameter] = 1;
    }

    public float GetFloat(string parameter) => parameters.GetValueOrDefault(parameter);

    /// <summary>The present value of a clip's named curve.</summary>
    public float CurveValue(string name) => PoseOf(state)?.Curve(name, time) ?? 0;

    protected override void OnEnabled()
    {
        if (!KeepsStateWhileDisabled || state == null) Begin();
    }

    protected override void OnUpdate()
    {
        if (state == null || IsStopped) return;
        time = Advance(state, time, out var isOver);
        if (Next(isOver) is { } way) Follow(way);
        Show();
    }

    private void Begin()
    {
        state = previous = null;
        // Poses hold on to the nodes they found, so beginning anew also looks these up again.
        // Parameters and triggers keep their values.
        poses.Clear();
        if (Controller is { States.Count: > 0 } controller) Enter(controller.States[0], 0);
    }

    private void Enter(AnimationState next, float blend)
    {
        (previous, previousTime) = blend > 0 ? (state, time) : (null, 0);
        (state, time) = (next, next.Speed * Speed < 0 ? next.Clip?.Length ?? 0 : 0);
        IsStopped = false;
        blendLeft = blendLength = blend;
    }

    private AnimationTransition? Next(bool isOver)
    {
        // The order of the list decides: the first transition that fits is taken.
        foreach (var way in Controller!.Transitions)
        {
            // A way from any state is skipped if it leads to the present one; otherwise it would
            // enter that state anew in each update while its condition holds.
            if (way.From != State && (way.From != AnyState || way.To == State)) continue;
            if (way.AtEnd && !isOver) continue;
            // The comparison comes first, then the reversal: with Above at 0.5, a value of 0.5
            // fails, but passes if reversed.
            if (way.Parameter == null || GetFloat(way.Parameter) > way.Above != way.IsReversed) return way;
        }
        return null;
    }

    private void Follow(AnimationTransition way)
    {
        // Only a trigger is used up; a value given by Set alone stays and can fulfil later
        // transitions too.
        if (way.Parameter != null && triggers.Remove(way.Parameter)) parameters[way.Parameter] = 0;
        if (Controller!.States.FirstOrDefault(candidate => candidate.Name == way.To) is { } next) Enter(next, way.Blend);
    }

    private void Show()
    {
        blendLeft -= Clock.Delta;
        if (previous != null && blendLeft > 0)
        {
            previousTime = Advance(previous, previousTime, out _);
            PoseOf(previous)?.Apply(previousTime);
            // The previous pose is written first, and this one pulls the nodes on from there. With
            // a blend of 0.15 and 0.05 left, the weight is 2/3.
            PoseOf(state)?.Apply(time, 1 - blendLeft / blendLength);
            return;
        }
        previous = null;
        PoseOf(state)?.Apply(time);
    }

    private AnimationPose? PoseOf(AnimationState? of)
    {
        if (!(of?.Clip).Exists()) return null;
        if (!poses.TryGetValue(of!.Clip!, out var pose)) poses[of.Clip!] = pose = new AnimationPose(of.Clip!, Node);
        return pose;
    }

    private float Advance(AnimationState of, float time, out bool isOver)
    {
        var length = of.Clip?.Length ?? 0;
        var next = time + Clock.Delta * of.Speed * Speed;
        // Without a clip the length is 0, so such a state is over in each update and AtEnd doesn't
        // hold its transitions back. A looping state counts as over in the update in which it
        // wraps.
        isOver = next >= length || next < 0;
        if (!isOver) return next;
        return of.Loops && length > 0 ? (next % length + length) % length : Math.Clamp(next, 0, length);
    }
}
