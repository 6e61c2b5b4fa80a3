namespace Lumavo.UI;

/// <summary>Stops a scroll view from giving way when its text fits. Nothing here creates it.</summary>
public sealed class DisableScrollingIfEnoughSpace(TextGraphic contentText, UiRect viewport) : Component
{
    private const float Delay = 1;

    protected override void OnStarted()
    {
        DetectDeviceOrientationChange.Listen(DisableScrolling);
        DisableScrolling();
    }

    protected override void OnDestroyed() => DetectDeviceOrientationChange.Forget(DisableScrolling);

    public void DisableScrolling() => Timers.After(Delay, () =>
    {
        if (this.Exists() && Node.Get<ScrollView>() is { } scroll) scroll.Elastic = viewport.Height < contentText.Node.Rect.Height;
    });
}
