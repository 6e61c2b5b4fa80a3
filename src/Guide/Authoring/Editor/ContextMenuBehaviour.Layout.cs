/*
 * Lays out the menu: a veil, the sheet above it and the templates for its lines. Build leaves it
 * all inactive until ShowContextMenu switches it on, and AddItem then copies both templates for
 * each item. While the sheet moves, the veil follows its position, and a tap on the veil closes
 * the menu.
 */
namespace Lumavo.General;

public sealed partial class ContextMenuBehaviour
{
    private const float ItemHeight = 156, Widest = 1300, HighestShare = 0.85f;

    /// <summary>One item: a button with a picture and a text.</summary>
    public Template contextItemTemplate = Template.Of("Context Item", static root =>
    {
        root.Add(new HorizontalLayout { Spacing = 36, Padding = new(12, 0), Alignment = Alignment.MiddleLeft });
        root.Add(new LayoutElement { MinimumHeight = ItemHeight, PreferredHeight = ItemHeight });
        root.Add(new Button { Face = root.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.ButtonRadius) }) });
        // Picture and text are empty here, since AddItem looks them up by type in each copy and
        // fills them in.
        root.Picture("", 66, Theme.Colour(ColorName.ViewForegroundColor));
        var label = root.Say("Body", "");
        label.Weight = 600;
        label.Node.Add(new LayoutElement { FlexibleWidth = 1 });
    });

    /// <summary>Stands after each item.</summary>
    public Template separatorTemplate = Template.Of("Separator", static root => root.Add(new LayoutElement { PreferredHeight = 0 }));

    private CanvasGroup veil = null!;

    public static ContextMenuBehaviour Build(Node root)
    {
        var canvas = root.Screen("Context Menu", CanvasOrder.Menus);
        canvas.Active = false;
        var shade = canvas.Veil();
        var sheet = PoiPanelLayoutController.Build(canvas);
        // Let go below its head, it has nowhere to rest.
        var place = new LayoutPreference(LayoutPreference.Type.portrait)
        {
            maxWidth = Widest, scrollableScreenArea = HighestShare,
            lowerBoundOffset = -PoiPanelLayoutController.HandleHeight, upperBoundOffset = AboveItems,
        };
        // One placement serves phone and tablet, upright or not, so a change to it reaches all
        // four.
        sheet._phoneLayout = sheet._tabletLayout = new() { _portrait = place, _landscape = place };
        var menu = new ContextMenuBehaviour { PanelLayoutController = sheet, veil = shade.Get<CanvasGroup>()! };
        shade.Add(new Button()).Click += menu.HideContextMenu;
        return canvas.Add(menu);
    }

    /// <summary>As far as the sheet is up.</summary>
    private void ShadeWhatLiesBehind()
    {
        // Halfway to AtHead gives 0.5; the clamp keeps it at 1 further up and at 0 for a negative
        // position.
        veil.Alpha = Math.Clamp(PanelLayoutController.Position / PanelLayoutController.AtHead, 0, 1);
        // Once fully clear, the veil must stop taking input, or it would catch touches unseen.
        veil.BlocksInput = veil.Alpha > 0;
    }
}
