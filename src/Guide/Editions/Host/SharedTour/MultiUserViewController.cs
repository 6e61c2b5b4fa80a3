namespace Lumavo.General;

/// <summary>The lobby before a shared tour. As long as it stands, the camera sees the place but doesn't look for the floor yet.</summary>
public sealed class MultiUserViewController(Node hostButton, Node connectionPanel, Action leaveGroup) : GenericViewController
{
    private bool isWanted;

    /// <summary>Whether the way into the camera view waits for it.</summary>
    public bool HoldsEntry => Node.ActiveInTree;

    public void ShowConnecting(bool show) => connectionPanel.Active = show;

    /// <summary>From now on, though it is shown only once the camera is open.</summary>
    public void HoldEntry() => isWanted = Node.Active = true;

    /// <param name="withHostOption">Whoever leads may open a tour for the group.</param>
    public void ShowView(bool withHostOption)
    {
        ShowHostOption(withHostOption);
        Show();
    }

    public void ShowHostOption(bool show) => hostButton.Active = show;

    /// <summary>It may be wanted again while it still fades.</summary>
    public void Close()
    {
        isWanted = false;
        Hide(() => Node.Active = isWanted);
    }

    /// <summary>Goes on without the others, however far the way to them had come.</summary>
    public void Leave()
    {
        ShowConnecting(false);
        Close();
        leaveGroup();
    }

    protected override void Setup()
    {
        base.Setup();
        Node.Active = false;
    }
}
