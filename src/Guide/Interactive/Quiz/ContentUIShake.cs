/*
 * Draws a list of random offsets ahead of time, and a routine then applies them one by one to an
 * element before putting it back. Reset makes both the offsets and the pause between them, so
 * changed settings count only after it has run again.
 */
using System.Collections;
using System.Numerics;

namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Lets something on a canvas tremble for a moment, such as a wrong answer.</summary>
[Content("ContentUIShake")]
public sealed class ContentUIShake : Component
{
    private const int MostOffsets = 1000;

    [Setting] public float duration = 1, steps = 30;
    [Setting] public Vector2 direction = Vector2.One;

    /// <summary>In the element's own units.</summary>
    [Setting] public float maxDistance = 10;

    [Setting] public UiRect? rectTransform;
    [Setting] public ContentUIEvent onStartShaking = new();

    private Vector2[] _randomPositons = [];
    private Vector2 _startPosition;
    private Wait? _wait;
    private Routine? shaking;

    public bool isPlaying { get; private set; }

    /// <summary>Finds new ways to tremble.</summary>
    [Operation]
    public void Reset()
    {
        StopShaking();
        // The clamp keeps a negative product from becoming an array size and caps the list: 1
        // times 30 gives 30 offsets, 50 times 30 gives 1000.
        _randomPositons = new Vector2[(int)Math.Clamp(duration * steps, 0, MostOffsets)];
        for (int i = 0; i < _randomPositons.Length; i++) _randomPositons[i] = new Vector2(Draw(), Draw()) * direction * maxDistance;
        _wait = Wait.Seconds(steps > 0 ? duration / steps : 0);

        // Stretches 0 to 1 into -1 to 1, so 0.75 becomes 0.5.
        static float Draw() => Random.Shared.NextSingle() * 2 - 1;
    }

    [Operation]
    public void StartShaking()
    {
        if (isPlaying || rectTransform?.Node.Exists() != true) return;
        // Set before the routine starts, so a handler of onStartShaking that calls this again is
        // turned away.
        isPlaying = true;
        shaking = StartRoutine(Shake(rectTransform));
    }

    [Operation]
    public void StopShaking()
    {
        // Without a shake under way, Rest would move the element to an outdated start position.
        if (!isPlaying) return;
        shaking?.Stop();
        Rest();
    }

    protected override void OnStarted() => Reset();

    protected override void OnDisabled() => StopShaking();

    private IEnumerator Shake(UiRect element)
    {
        onStartShaking.Raise(element.Node);
        _startPosition = element.Anchored;
        foreach (var offset in _randomPositons)
        {
            // Counted from the start, not from the last offset, so the element can't drift away.
            element.Anchored = _startPosition + offset;
            yield return _wait;
        }
        Rest();
    }

    private void Rest()
    {
        isPlaying = false;
        if (rectTransform?.Node.Exists() == true) rectTransform.Anchored = _startPosition;
    }
}
