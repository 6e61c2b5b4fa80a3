using System.Numerics;

namespace Lumavo.General;

/// <summary>Lets a candle grow, the later the farther it stands from the stone: together they come as a wave.</summary>
public sealed class CandleFadeIn : Component
{
    private const float SecondsPerMetre = 1, Seconds = 0.5f;

    private Vector3 originalScale;

    protected override void OnCreated()
    {
        if (Global.Instance.arSetupManager is null || Node.Above<PanelsManager>() is not { } panels) return;
        float distance = Vector3.Distance(panels.StoneImage.Position, Node.Position);
        originalScale = Node.LocalScale;
        Node.LocalScale = Vector3.Zero;
        Node.ScaleTo(originalScale, Seconds).Eased(Ease.OutBack).After(distance * SecondsPerMetre);
    }

    protected override void OnDestroyed() => Tweens.Kill(Node);
}
