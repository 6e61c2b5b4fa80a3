/*
 * Hangs the four cards and the facade under an inactive root, so the ring starts hidden. The order
 * of adding counts: Place lays the filled panels along the arc from left to right by it, and Find
 * tries them in it.
 */
namespace Lumavo.General;

public sealed partial class StonePanels
{
    private OldFacade facade = null!;

    /// <summary>Built hidden round the foot of a stone that looks to -z.</summary>
    public static StonePanels Build(Node under)
    {
        var root = under.Child("Panels");
        root.Active = false;
        var ring = root.Add(new StonePanels());
        ring.panels.Add(StonePanel.Build(root, GazeBehaviour.PanelType.Basale, "", ring));
        ring.panels.Add(StonePanel.Build(root, GazeBehaviour.PanelType.Swipe, "book-open", ring));
        ring.panels.Add(StonePanel.Build(root, GazeBehaviour.PanelType.Gallery, "images", ring));
        ring.panels.Add(StonePanel.Build(root, GazeBehaviour.PanelType.Others, "headphones", ring));
        ring.facade = OldFacade.Build(root);
        return ring;
    }
}
