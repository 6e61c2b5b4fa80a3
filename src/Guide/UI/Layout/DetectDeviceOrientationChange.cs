/*
 * Turns changes of the screen's size into one event for layouts that must follow. OnRectChanged
 * filters and spaces out the changes, Announce notes the time and lets things settle, and
 * TellAfterLayout raises the event once the layout is complete. Listeners come and go through
 * Listen and Forget, while TriggerOrientationChangeEvent raises the event at once, past all the
 * waiting.
 */
using System.Collections;

namespace Lumavo.UI;

/// <summary>Tells once the screen has another size and the layout has followed; at most four times a second.</summary>
public sealed class DetectDeviceOrientationChange : Singleton<DetectDeviceOrientationChange>, IUiComponent
{
    private const float Pause = 0.25f, Settling = 0.05f;

    private double lastTime = double.NegativeInfinity;
    private System.Numerics.Vector2 size;
    private Timer? trailing;

    public event Action? OnDimensionsChanged;

    protected override void OnCreated()
    {
        if (Node.Get<Canvas>() is null) Node.Add(new Canvas());
        size = Screen.Size;
    }

    protected override void OnRectChanged()
    {
        if (size == Screen.Size) return;
        size = Screen.Size;
        // The new size is already stored, so a change without listeners isn't told later; one
        // during a pending timer is covered by that timer.
        if (OnDimensionsChanged is null || trailing is { IsActive: true }) return;
        // After an announcement at 10.00, a change at 10.10 waits 0.15 seconds; the first ever
        // gets negative infinity and goes at once.
        double wait = lastTime + Pause - Clock.Time;
        if (wait < 0) Announce();
        else trailing = Timers.After(wait, Announce);
    }

    public static void Listen(Action listener)
    {
        if (Instance is { } detector) detector.OnDimensionsChanged += listener;
    }

    /// <summary>Also while the program ends.</summary>
    public static void Forget(Action listener)
    {
        if (isInstantiated && Instance is { } detector) detector.OnDimensionsChanged -= listener;
    }

    public void TriggerOrientationChangeEvent() => OnDimensionsChanged.Raise();

    public static ScreenOrientation GetDeviceOrientation() => Screen.Orientation switch
    {
        ScreenOrientation.Automatic => Screen.Width > Screen.Height ? ScreenOrientation.LandscapeLeft : ScreenOrientation.Portrait,
        var set => set,
    };

    private void Announce()
    {
        lastTime = Clock.Time;
        Timers.After(Settling, () =>
        {
            if (this.Exists()) StartRoutine(TellAfterLayout());
        });
    }

    private IEnumerator TellAfterLayout()
    {
        yield return SceneNodeHelpers.WaitForLayoutComplete;
        OnDimensionsChanged.Raise();
    }
}
