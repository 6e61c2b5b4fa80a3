using Lumavo.Engine;

namespace Lumavo.Simulation.Panel;

/// <summary>A canvas above the device's screen, or on the desk beside it, that fades in, and out again.</summary>
internal abstract class Overlay(string name)
{
    protected const float Margin = 48, Seconds = 0.25f;

    private Node? root;
    private bool isOnDesk;

    public bool IsOpen => root.Exists();

    public void Toggle()
    {
        if (IsOpen) Close();
        else Open();
    }

    public void Close()
    {
        if (!root.Exists()) return;
        var leaving = root;
        root = null;
        var group = leaving.Find<CanvasGroup>()!;
        group.Interactable = group.BlocksInput = false;
        group.FadeTo(0, Seconds / 2).WhenDone(leaving.Destroy);
    }

    /// <summary>Moves to the desk or back when there is room, or no longer.</summary>
    public virtual void Step()
    {
        if (!IsOpen || isOnDesk == FitsOnDesk) return;
        Close();
        Open();
    }

    protected virtual bool FitsOnDesk => false;

    protected abstract void Build(Node root);

    private void Open()
    {
        isOnDesk = FitsOnDesk;
        root = DeviceLayer.AddCanvas(name, order: -1, isOnDesk);
        root.Get<Canvas>()!.IsForDesk = true;
        root.Add(new CanvasGroup { Alpha = 0 }).FadeTo(1, Seconds);
        root.Add(new ClosesByEscape(Close));
        Build(root);
    }
}
