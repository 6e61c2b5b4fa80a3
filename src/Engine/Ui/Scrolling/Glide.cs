namespace Lumavo.Engine;

/// <summary>
/// One direction of movement under a finger: follows it, gives way beyond the ends, glides on, comes back or snaps.
/// Every step is the exact solution for its time, so the way doesn't depend on the frame rate.
/// </summary>
internal sealed class Glide
{
    private const float Softness = 0.55f, ReturnRate = 11, GoalRate = 14, Slowest = 6, Fastest = 14000;

    // The speed of a fling is that of the finger's last tenth of a second.
    private const double Memory = 0.1, StillAfter = 0.05;

    private readonly (double Time, float Place)[] samples = new (double, float)[16];
    private int sampleCount;
    private float? goal;

    /// <summary>How far the content is moved from its start.</summary>
    public float Offset { get; private set; }

    /// <summary>Units per second.</summary>
    public float Velocity { get; private set; }

    /// <summary>The largest offset in range.</summary>
    public float Length { get; private set; }

    /// <summary>Size of the window on the content; how far it gives way depends on it.</summary>
    public float View { get; private set; }

    /// <summary>Nobody sees half a unit on a screen. Where a unit is a metre, the limits below shrink to what nobody sees there.</summary>
    public float Grain => View is > 0 and < 100 ? View / 1000 : 1;

    /// <summary>How fast a glide loses its speed: the share of it in a second.</summary>
    public float Friction { get; set; } = 2;

    public bool IsElastic { get; set; } = true;

    public bool IsHeld { get; private set; }

    public bool IsResting => !IsHeld && Velocity == 0 && goal is null && IsInRange;

    private bool IsInRange => Offset >= 0 && Offset <= Length;

    public void SetRange(float length, float view) => (Length, View) = (MathF.Max(0, length), view);

    /// <summary>Puts the content there and stops it.</summary>
    public void Jump(float offset)
    {
        Stop();
        Offset = offset;
    }

    /// <summary>Others moved the content; its speed stays.</summary>
    public void Shift(float offset) => Offset = offset;

    public void Stop()
    {
        Velocity = 0;
        goal = null;
    }

    public void Push(float velocity)
    {
        goal = null;
        Velocity = Math.Clamp(velocity, -Fastest, Fastest);
    }

    /// <summary>Moves by itself to a place, keeping its speed.</summary>
    public void HeadFor(float offset) => goal = offset;

    /// <summary>Where it is heading, or is.</summary>
    public float Heading => goal ?? Offset;

    /// <summary>Where a glide at this speed would end; setting it takes the speed that leads there.</summary>
    public float Landing
    {
        get => Offset + Velocity / Friction;
        set => Push((value - Offset) * Friction);
    }

    /// <summary>A finger takes hold; answers the place from which its way counts.</summary>
    public float Hold()
    {
        Stop();
        IsHeld = true;
        sampleCount = 0;
        return Offset < 0 ? -Resist(-Offset) : Offset > Length ? Length + Resist(Offset - Length) : Offset;
    }

    /// <summary>The finger has carried the content to this place, which may lie beyond the ends.</summary>
    public void Follow(float place)
    {
        Offset = place < 0 ? -Give(-place) : place > Length ? Length + Give(place - Length) : place;
        Remember(place);
        Velocity = FingerSpeed();
    }

    /// <summary>The finger lets go; with <paramref name="glides"/> the content keeps its speed.</summary>
    public void Release(bool glides)
    {
        if (!IsHeld) return;
        IsHeld = false;
        Velocity = glides && IsInRange ? Math.Clamp(FingerSpeed(), -Fastest, Fastest) : 0;
        if (MathF.Abs(Velocity) < Slowest * 5 * Grain) Velocity = 0;
    }

    public void Step(float seconds)
    {
        if (IsHeld)
        {
            Velocity = FingerSpeed();
            return;
        }
        if (goal is { } place) Return(place, GoalRate, seconds);
        else if (!IsInRange) ComeBack(seconds);
        else if (Velocity != 0) Run(seconds);
    }

    private void Run(float seconds)
    {
        float left = MathF.Exp(-Friction * seconds);
        float next = Offset + Velocity / Friction * (1 - left);
        if (next >= 0 && next <= Length)
        {
            Offset = next;
            Velocity *= left;
            if (MathF.Abs(Velocity) < Slowest * Grain) Velocity = 0;
            return;
        }
        // The end comes within this step: glide up to it, then give way for the rest of the time.
        float end = next < 0 ? 0 : Length;
        float until = Math.Clamp(-MathF.Log(1 - Friction * (end - Offset) / Velocity) / Friction, 0, seconds);
        Velocity *= MathF.Exp(-Friction * until);
        Offset = end;
        if (IsElastic) Return(end, ReturnRate, seconds - until);
        else Velocity = 0;
    }

    private void ComeBack(float seconds)
    {
        float end = Math.Clamp(Offset, 0, Length);
        if (IsElastic) Return(end, ReturnRate, seconds);
        else Jump(end);
    }

    /// <summary>A spring that comes to rest as fast as it can without swinging.</summary>
    private void Return(float place, float rate, float seconds)
    {
        float away = Offset - place, left = MathF.Exp(-rate * seconds);
        float pull = Velocity + rate * away;
        Offset = place + (away + pull * seconds) * left;
        Velocity = (Velocity - rate * pull * seconds) * left;
        if (MathF.Abs(Offset - place) > 0.5f * Grain || MathF.Abs(Velocity) > Slowest * 2 * Grain) return;
        Jump(place);
    }

    /// <summary>How far the content gives way for that much of the finger's way beyond an end.</summary>
    private float Give(float way) => IsElastic && View > 0 ? (1 - 1 / (way * Softness / View + 1)) * View : 0;

    /// <summary>The reverse of <see cref="Give"/>.</summary>
    private float Resist(float given) => View > 0 && given < View ? (1 / (1 - given / View) - 1) * View / Softness : given;

    private void Remember(float place)
    {
        if (sampleCount > 0 && samples[sampleCount - 1].Time == Clock.RealTime) sampleCount--;
        if (sampleCount == samples.Length) Array.Copy(samples, 1, samples, 0, --sampleCount);
        samples[sampleCount++] = (Clock.RealTime, place);
    }

    private float FingerSpeed()
    {
        // The last movement is told one frame before the release.
        double still = Math.Max(StillAfter, 1.5 * Clock.RealDelta);
        if (sampleCount < 2 || Clock.RealTime - samples[sampleCount - 1].Time > still) return 0;
        var to = samples[sampleCount - 1];
        int first = sampleCount - 2;
        while (first > 0 && to.Time - samples[first - 1].Time <= Memory + 1e-6) first--;
        return (float)((to.Place - samples[first].Place) / (to.Time - samples[first].Time));
    }
}
