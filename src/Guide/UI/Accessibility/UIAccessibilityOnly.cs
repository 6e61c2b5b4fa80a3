namespace Lumavo.General;

/// <summary>Its node is there only while the screen reader runs.</summary>
public sealed class UIAccessibilityOnly : Component
{
    private bool _isEnabled;

    /// <summary>From the beginning: hidden, it would never hear that it is wanted.</summary>
    protected override void OnCreated()
    {
        ScreenReader.StateChanged += Follow;
        Follow();
    }

    protected override void OnEnabled() => Follow();

    protected override void OnDestroyed() => ScreenReader.StateChanged -= Follow;

    private void Follow()
    {
        _isEnabled = ScreenReader.IsActive;
        Node.Active = _isEnabled;
    }
}
