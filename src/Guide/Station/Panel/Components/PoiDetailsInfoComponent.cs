/*
 * Shows a tappable hint under the sheet's head that fades as the sheet opens. Build makes the node
 * and its button, OnCreated finds the sheet above and listens to its movement, and Fade works out
 * from the sheet's openness and its list whether the hint is seen. A tap opens the sheet.
 */
namespace Lumavo.General;

/// <summary>Says below the sheet's head that there is more to read, until the sheet is pulled up.</summary>
public sealed class PoiDetailsInfoComponent(CanvasGroup canvasGroup) : Component, UI.Panels.POIPanel.Components.IPoiComponent, IUiComponent
{
    private const float WorthReading = 100, IconSize = 42;

    internal const float Height = 72;

    private PoiPanelLayoutController _poiPanelLayoutController = null!;

    /// <summary>Stands below the head's last piece and takes no room from it.</summary>
    public static void Build(Node under)
    {
        var node = under.Child("Details Hint");
        // Keeps the layout of the head from reserving a place for it.
        node.Add(new LayoutElement { Ignored = true });
        // Anchored along one whole edge of the parent, so the width follows the parent and
        // SizeDelta adds only the height.
        node.Rect.Anchor(default, System.Numerics.Vector2.UnitX);
        node.Rect.Pivot = new(0.5f, 1);
        node.Rect.SizeDelta = new(0, Height);
        node.Add(new HeightWithFontSize { heightElementType = HeightWithFontSize.HeightType.RectTransform, scaleOffset = 0 });
        node.Rect.Anchored = new(0, PoiPanelLayoutController.HeadMargin);
        var ground = node.Add(new TouchSurface());
        var row = node.Row("Words", 12, alignment: Alignment.MiddleCentre);
        row.Rect.Fill();
        row.Picture("chevron-up", IconSize, Theme.Colour("WayColor"));
        row.Say("Caption", "Station.ReadStory", "WayColor").Weight = 600;
        var hint = node.Add(new PoiDetailsInfoComponent(node.Add(new CanvasGroup())));
        node.Add(new Button { Face = ground }).Click += () => hint._poiPanelLayoutController.Open();
    }

    public void RefreshData() => Fade();

    protected override void OnCreated()
    {
        // Needs a sheet above it; the subscription, Fade and the button all rely on it.
        _poiPanelLayoutController = Node.Above<PoiPanelLayoutController>()!;
        _poiPanelLayoutController.OnPanelMoved += Fade;
        Fade();
    }

    protected override void OnDestroyed()
    {
        if (_poiPanelLayoutController.Exists()) _poiPanelLayoutController.OnPanelMoved -= Fade;
    }

    private void Fade()
    {
        var list = _poiPanelLayoutController.scrollContent;
        // An empty list hides the hint fully; otherwise an openness of 0.25 gives 0.75.
        canvasGroup.Alpha = list.Children.Count == 0 ? 0 : 1 - _poiPanelLayoutController.Openness;
        // A faded hint is switched off so that it takes no touches. The sheet's event still
        // reaches it and can switch it on again.
        Node.Active = canvasGroup.Alpha > 0 && list.Rect.Height > WorthReading;
    }
}
