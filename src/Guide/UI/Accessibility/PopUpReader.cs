namespace Lumavo.General;

/// <summary>Has the reader begin with a popup's first words. Where the guide is part of a host app, it can't leave the popup for the host's controls.</summary>
public sealed class PopUpReader : Component
{
    private ReaderGroup? _flutterAccessibleUIRoot;

    public bool blockBackButon;

    public void ReadFirstItem()
    {
        if (ScreenReader.IsActive) ScreenReader.FirstIn(Node)?.Select();
    }

    protected override void OnEnabled()
    {
        if (!ScreenReader.IsActive || !blockBackButon) return;
        _flutterAccessibleUIRoot = FlutterManager.Instance?.Node.Get<ReaderGroup>();
        LetHostBeRead(false);
    }

    protected override void OnDisabled()
    {
        LetHostBeRead(true);
        _flutterAccessibleUIRoot = null;
    }

    private void LetHostBeRead(bool isRead)
    {
        if (_flutterAccessibleUIRoot.OrNull() is not { } host) return;
        host.Enabled = isRead;
        host.Node.Get<DisablerEnablerAccessibility>()?.ToggleAccessibleElements(isRead);
    }
}
