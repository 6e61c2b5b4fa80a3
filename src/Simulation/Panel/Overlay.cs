using Lumavo.Engine;

namespace Lumavo.Simulation.Panel;

/// <summary>A canvas above the device's screen that fades in, and out again.</summary>
internal abstract class Overlay(string name)
{
    protected const float Margin = 48, Seconds = 0.25f;

    private Node? root;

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

    protected abstract void Build(Node root);

    private void Open()
    {
        root = DeviceLayer.AddCanvas(name, order: -1);
        root.Add(new CanvasGroup { Alpha = 0 }).FadeTo(1, Seconds);
        Build(root);
    }
}
