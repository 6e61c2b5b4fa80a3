namespace Lumavo.AR;

/// <summary>The arrow at the screen's edge that points to what is out of view.</summary>
public sealed partial class DirectionIndicator : Component
{
    public Node? target;

    public static void ShowDirectionIndicator(Node target, Texture? icon) { }

    public static void HideDirectionIndicator() { }
}
