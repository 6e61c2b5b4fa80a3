namespace Lumavo.UI.Panels.POIPanel.Components;

/// <summary>An element of the panel that can read its data again.</summary>
public interface IPoiComponent
{
    void RefreshData();
}

/// <summary>Base of the panel's elements.</summary>
public abstract class PoiComponentBase : Component, IPoiComponent, IUiComponent
{
    protected PoiPanelLayoutController? poiPanelLayoutController { get; private set; }

    private protected static Global Global => Global.Instance;

    private protected static ContentManager Content => Global.contentManager;

    public virtual void RefreshData() => Refresh();

    protected override void OnCreated() => poiPanelLayoutController = Node.Above<PoiPanelLayoutController>();

    protected abstract void Refresh();
}
