namespace Lumavo.UI;

/// <summary>Arranges a view for the height it has: a phone that is held across has little.</summary>
public sealed class LowScreen(Action<bool> arrange) : Component, IUiComponent
{
    private const float LeastHeight = 1500;

    public static bool IsLow(float height) => height < LeastHeight;

    protected override void OnEnabled() => Arrange();

    protected override void OnRectChanged() => Arrange();

    internal void Arrange() => arrange(IsLow(Node.Rect.Height));
}
