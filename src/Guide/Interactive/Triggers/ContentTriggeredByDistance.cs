/*
 * Measures how far the camera node is from its own node, at intervals, and raises events when the
 * camera comes within range, stays there or goes out again. Enabling calls PreparePrefab and then
 * StartPrefab, which has no effect unless the first has run. StartPrefab launches Measure, at once
 * or after a delay, and Measure raises the events until StopPrefab clears the state. While
 * prepared, it has ResetPrefab registered with the editing notice, which stops, prepares and
 * starts it afresh.
 */
using System.Collections;
using System.Numerics;

namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Tells when the visitor comes near its node, stays there and leaves.</summary>
[Content("ContentTriggeredByDistance")]
public class ContentTriggeredByDistance : Component, IInteractivePrefab
{
    /// <summary>Metres.</summary>
    [Setting] public float distance = 1;

    /// <summary>Seconds between two looks while the scene is visible.</summary>
    [Setting] public float distanceCheckInterval = 1;

    [Setting] public bool triggerOnlyOnce;
    [Setting] public float startWithDelay;

    [Setting] public InteractivePrefabEvent onEnterPrefab = new(), onStayInRange = new(), onExitPrefab = new(), onResetPrefab = new();

    private Node? cameraPosition;
    private float _currentDistance = -1;
    private Timer? delayedStart;
    private Routine? measuring;
    private Wait? pause;
    private bool hasEnterPrefab, isPrewarmed;

    public bool isRunning { get; private set; }

    /// <summary>In metres at the last look; -1 before the first.</summary>
    public float GetCurrentDistance() => _currentDistance;

    [Operation]
    public virtual void PreparePrefab()
    {
        // Also keeps ResetPrefab from being registered for editing a second time before StopPrefab
        // has removed it.
        if (isPrewarmed || isRunning) return;
        cameraPosition = Surroundings.CameraNode;
        Surroundings.FollowEditing(ResetPrefab);
        hasEnterPrefab = false;
        pause = Wait.Seconds(distanceCheckInterval);
        isPrewarmed = true;
    }

    [Operation]
    public virtual void StartPrefab()
    {
        if (isRunning || !isPrewarmed) return;
        measuring?.Stop();
        delayedStart?.Abort();
        if (!Node.ActiveInTree) return;
        if (startWithDelay > 0) delayedStart = Timers.After(startWithDelay, Begin);
        else Begin();
    }

    [Operation]
    public virtual void StopPrefab()
    {
        measuring?.Stop();
        measuring = null;
        // With isPrewarmed cleared, StartPrefab does nothing until PreparePrefab has run again. A
        // visitor inside the range is forgotten without onExitPrefab.
        isPrewarmed = hasEnterPrefab = isRunning = false;
        onResetPrefab.Raise(Node);
        delayedStart?.Abort();
        Surroundings.IgnoreEditing(ResetPrefab);
    }

    [Operation]
    public virtual void ResetPrefab()
    {
        if (IsDestroyed) return;
        StopPrefab();
        onResetPrefab.Raise(Node);
        PreparePrefab();
        StartPrefab();
    }

    protected override void OnEnabled()
    {
        if (!Surroundings.IsAREnabled) return;
        PreparePrefab();
        StartPrefab();
    }

    protected override void OnDisabled() => StopPrefab();

    /// <summary>A game that ends with its scene may have prepared it once more.</summary>
    protected override void OnDestroyed() => Surroundings.IgnoreEditing(ResetPrefab);

    private void Begin() => measuring = StartRoutine(Measure());

    private IEnumerator Measure()
    {
        yield return Surroundings.UntilCalibrated();
        // Set only after calibration, so a StartPrefab during that wait drops the waiting routine
        // and begins another.
        isRunning = true;
        while (isRunning && IsActiveAndEnabled)
        {
            // While the scene is hidden nothing is measured: the last distance stays, and who was
            // inside still counts as inside.
            if (!Surroundings.IsSceneVisible)
            {
                yield return null;
                continue;
            }
            if (!cameraPosition.Exists()) yield break;
            _currentDistance = Vector3.Distance(cameraPosition.Position, Node.Position);
            // The limit itself is inside: with distance 1, a look at 1.0 m greets, and a later one
            // at 1.2 m raises onExitPrefab.
            if (_currentDistance <= distance)
            {
                Greet();
                // Leaves isRunning set, so StartPrefab refuses to begin again until StopPrefab has
                // cleared it.
                if (triggerOnlyOnce) yield break;
            }
            else if (hasEnterPrefab)
            {
                hasEnterPrefab = false;
                onExitPrefab.Raise(Node);
            }
            yield return pause;
        }
    }

    private void Greet()
    {
        if (!hasEnterPrefab)
        {
            hasEnterPrefab = true;
            onEnterPrefab.Raise(Node);
        }
        onStayInRange.Raise(Node);
    }
}
