/*
 * Runs a countdown in one routine, Count, and reports its progress from a second one,
 * TellProgress. StartPrefab sets the time and launches both; isCounting, set by Count once
 * calibration and the first delay are over, lets TellProgress go on. Progress is taken from the
 * clock, while currentTime falls by whole steps. Halt ends both routines and is shared by stopping
 * and resetting, but only stopping raises onTimerStopped.
 */
using System.Collections;
using System.Numerics;

namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Counts down in whole seconds and tells how far it is.</summary>
[Content("ContentTriggeredByTimer")]
public class ContentTriggeredByTimer : Component, IInteractivePrefab
{
    [Setting] public float timeInSecounds = 1;
    [Setting] public bool startOnEnable;

    /// <summary>Seconds before the first count of all; 0 or less for none.</summary>
    [Setting] public float delayTimer = -1;

    [Setting] public bool getProgressUpdateEvents = true;
    [Setting] public float updateRate = 0.1f;

    /// <summary>Each start draws a new length between the two.</summary>
    [Setting] public bool randomTimer;

    [Setting] public Vector2 randomRange;
    [Setting] public bool repeatTimerAutomatically;

    [Setting] public InteractivePrefabEvent onTimerStarted = new(), onTimerEnded = new(), onTimerStopped = new();

    /// <summary>From 0 to 1.</summary>
    [Setting] public InteractivePrefabFloatEvent onProgressChanged = new();

    private readonly Wait second = Wait.Seconds(1);
    private Routine? counting, progress;
    private bool _delayed, isCounting;
    private double _timeOnStart;

    /// <summary>Seconds left.</summary>
    public float currentTime { get; private set; }

    public bool isRunning { get; private set; }

    /// <summary>
    /// Four seconds into a count of 10 this gives 0.4. It is 0 before counting begins and never
    /// more than 1, even if the last step runs past the set time.
    /// </summary>
    public float GetProgress() => isCounting && timeInSecounds > 0 ? (float)Math.Min((Clock.Time - _timeOnStart) / timeInSecounds, 1) : 0;

    [Operation]
    public virtual void PreparePrefab() { }

    [Operation]
    public virtual void StartPrefab()
    {
        if (isRunning) return;
        counting?.Stop();
        // A time of 0 or less ends at once, without onTimerStarted. This is tested before a random
        // length is drawn, so it applies to the set value even with randomTimer on.
        if (timeInSecounds <= 0)
        {
            onTimerEnded.Raise(Node);
            return;
        }
        if (!Node.ActiveInTree) return;
        // Overwrites the setting, because GetProgress divides by the same value.
        if (randomTimer) timeInSecounds = float.Lerp(randomRange.X, randomRange.Y, Random.Shared.NextSingle());
        currentTime = timeInSecounds;
        // Left set by a count that has run out; cleared here so that TellProgress waits for the
        // new one.
        isCounting = false;
        counting = StartRoutine(Count());
        if (!getProgressUpdateEvents) return;
        progress?.Stop();
        progress = StartRoutine(TellProgress());
    }

    [Operation]
    public virtual void StopPrefab()
    {
        Halt();
        // Raised before currentTime is cleared, so listeners can still read the seconds left.
        onTimerStopped.Raise(Node);
        currentTime = 0;
    }

    [Operation]
    public virtual void ResetPrefab()
    {
        Halt();
        StartPrefab();
    }

    [Operation]
    public void StartTimer() => StartPrefab();

    [Operation]
    public void StopTimer() => StopPrefab();

    [Operation]
    public void ResetTimer()
    {
        StopPrefab();
        StartPrefab();
    }

    protected override void OnEnabled()
    {
        if (startOnEnable && Surroundings.IsAREnabled) StartPrefab();
    }

    protected override void OnDisabled() => StopPrefab();

    private void Halt()
    {
        counting?.Stop();
        counting = null;
        isRunning = isCounting = false;
        if (progress == null) return;
        progress.Stop();
        progress = null;
        onProgressChanged.Raise(0);
    }

    private IEnumerator Count()
    {
        yield return Surroundings.UntilCalibrated();
        isRunning = true;
        // Once the delay has been waited out, _delayed stays set, and repeats, resets and later
        // starts skip it. A count stopped during the delay waits for it again.
        if (delayTimer > 0 && !_delayed)
        {
            yield return Wait.Seconds(delayTimer);
            _delayed = true;
        }
        _timeOnStart = Clock.Time;
        isCounting = true;
        onTimerStarted.Raise(Node);
        // Each step is taken off before its second is waited for. A time of 2.5 goes to 1.5, 0.5
        // and -0.5 and so lasts three seconds; the remainder is then set to 0.
        while (currentTime > 0 && isRunning)
        {
            currentTime--;
            yield return second;
        }
        currentTime = 0;
        // Has to be cleared before StartPrefab is called, which returns at once while it is set.
        isRunning = false;
        onTimerEnded.Raise(Node);
        if (repeatTimerAutomatically && !isRunning) StartPrefab();
    }

    /// <summary>Counts from the moment at which the time really begins.</summary>
    private IEnumerator TellProgress()
    {
        onProgressChanged.Raise(0);
        while (!isCounting) yield return null;
        var pause = Wait.Seconds(updateRate);
        // The share is sent before it is tested, so listeners get the final 1. That works because
        // isCounting stays set when the count runs out.
        for (float share = 0; share < 1;)
        {
            share = GetProgress();
            onProgressChanged.Raise(share);
            yield return pause;
        }
    }
}
