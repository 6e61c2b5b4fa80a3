/*
 * Switches a list of nodes on or off together; isVisible and the nodes change first, so handlers
 * of OnShow and OnHide meet the new state.
 */
namespace Lumavo.Vedir;

/// <summary>Nodes that come and go together: a page.</summary>
public class UIGroup
{
    public List<Node> uiElements = [];
    public readonly Wired OnShow = new(), OnHide = new();

    public bool isVisible { get; private set; }

    public void Toggle(bool state)
    {
        isVisible = state;
        foreach (var element in uiElements) element.Active = state;
        (state ? OnShow : OnHide).Raise();
    }

    public void Enable() => Toggle(true);

    public void Disable() => Toggle(false);
}
