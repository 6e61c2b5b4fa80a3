namespace Lumavo.UI;

/// <summary>Keeps toasts off its node while that stands at the foot of the screen.</summary>
public sealed class ToastLift(Func<float> height) : Component, IUiComponent
{
    private float told = -1;

    protected override void OnUpdate() => Tell(height());

    protected override void OnDisabled() => Tell(0);

    private void Tell(float now)
    {
        if (now == told) return;
        told = now;
        Global.Instance?.infoOverlay.OrNull()?.StandAbove(now);
    }
}
