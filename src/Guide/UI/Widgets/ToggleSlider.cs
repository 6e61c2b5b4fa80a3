using System.Numerics;

namespace Lumavo.UI;

/// <summary>The guide's switch between on and off. A tap that only held a moving list doesn't turn it.</summary>
public sealed class ToggleSlider(Toggle look) : Component, IUiComponent, IPointerDown
{
    private const float MovedWithList = 1, ListSpeed = 20;

    private ScrollView? _parentScrollRect;
    private Vector3 _scrollStartPosition;

    /// <summary>Raised when the visitor turns it, never when code does.</summary>
    public Wired onEnable = new(), onDisable = new();

    public bool enableInteraction = true;

    public bool IsEnabled { get => look.IsOn; set => look.SetQuietly(value); }

    protected override void OnStarted()
    {
        _parentScrollRect = Node.Above<ScrollView>();
        look.Changed += Turn;
    }

    public void OnPointerDown(PointerEvent press) => _scrollStartPosition = Node.Position;

    /// <summary>Turns it as a tap would.</summary>
    public void DoToggle()
    {
        IsEnabled = !IsEnabled;
        (IsEnabled ? onEnable : onDisable).Raise();
    }

    private void Turn(bool isOn)
    {
        IsEnabled = !isOn;
        if (enableInteraction && !IsScrolling) DoToggle();
    }

    private bool IsScrolling => _parentScrollRect is { } list
        && (Vector3.Distance(Node.Position, _scrollStartPosition) > MovedWithList || list.Velocity.Length() >= ListSpeed);
}
