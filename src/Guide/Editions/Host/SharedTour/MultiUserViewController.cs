namespace Lumavo.General;

/// <summary>The lobby before a shared tour. As long as it stands, the camera sees the place but doesn't look for the floor yet.</summary>
public sealed class MultiUserViewController(Node hostButton, Node connectionPanel) : GenericViewController
{
    /// <summary>Whether the way into the camera view waits for it.</summary>
    public bool HoldsEntry => Node.ActiveInTree;

    public void ShowConnecting(bool show) => connectionPanel.Active = show;

    /// <summary>From now on, though it is shown only once the camera is open.</summary>
    public void HoldEntry() => Node.Active = true;

    /// <param name="withHostOption">Whoever leads may open a tour for the group.</param>
    public void ShowView(bool withHostOption)
    {
        ShowHostOption(withHostOption);
        Show();
    }

    public void ShowHostOption(bool show) => hostButton.Active = show;

    public void Close() => Hide(() => Node.Active = false);

    protected override void Setup()
    {
        base.Setup();
        Node.Active = false;
    }
}
