namespace Lumavo.UI.Widgets;

/// <summary>Tells when a finger has rested on a button for a second. Lifting it then is no tap any more.</summary>
public sealed class LongPress : Component, IUiComponent, IPointerDown, IPointerUp
{
    private const float Seconds = 1;

    private Timer? timer;
    private bool wasHeld;

    public event Action? Held;

    /// <summary>Makes a button that does one thing when tapped, and another when held.</summary>
    public static LongPress Build(Button button, Action tapped, Action held)
    {
        var press = button.Node.Add(new LongPress());
        press.Held += held;
        button.Click += () =>
        {
            if (!press.wasHeld) tapped();
        };
        return press;
    }

    public void OnPointerDown(PointerEvent pointer)
    {
        wasHeld = false;
        timer = Timers.After(Seconds, () =>
        {
            wasHeld = true;
            Held.Raise();
        });
    }

    /// <summary>Also when the finger turns out to scroll. The screen reader presses without a finger, and that is a tap again.</summary>
    public void OnPointerUp(PointerEvent pointer)
    {
        timer?.Abort();
        Timers.NextFrame(() => wasHeld = false);
    }

    protected override void OnDisabled() => timer?.Abort();
}
