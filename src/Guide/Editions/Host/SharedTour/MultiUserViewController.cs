using Lumavo.UI.Widgets;

namespace Lumavo.General;

/// <summary>The lobby before a shared tour. As long as it stands, the camera sees the place but doesn't look for the floor yet.</summary>
public sealed class MultiUserViewController(Node hostButton) : GenericViewController
{
    /// <summary>Whether the way into the camera view waits for it.</summary>
    public bool HoldsEntry => Node.ActiveInTree;

    /// <param name="withHostOption">Whoever leads may open a tour for the group.</param>
    public void ShowView(bool withHostOption)
    {
        ShowHostOption(withHostOption);
        Show();
    }

    public void ShowHostOption(bool show) => hostButton.Active = show;

    protected override void Setup()
    {
        base.Setup();
        Node.Active = false;
    }
}
