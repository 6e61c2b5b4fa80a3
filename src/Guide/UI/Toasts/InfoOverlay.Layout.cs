namespace Lumavo.UI;

public sealed partial class InfoOverlay
{
    private const float Width = 984, Margin = 48;

    private static readonly Template toastTemplate = Template.Of("Toast", root =>
    {
        root.Add(new HorizontalLayout { Spacing = 36, Padding = new Padding(48, 42), Alignment = Alignment.MiddleLeft });
        var background = root.Add(new RoundedImage { Radii = new(Pieces.ButtonRadius), TakesTouches = false });
        root.Add(new Shadow { Softness = 60, Offset = new(0, -15) });
        var icon = root.Picture("", 66, Colour.White);
        var text = root.Say("Label", "");
        text.Node.Add(new LayoutElement { FlexibleWidth = 1 });
        root.Add(new Toast(background, text, icon, root.Add(new CanvasGroup { BlocksInput = false })));
    });

    private Node stack = null!;

    /// <summary>Toasts stand above whatever takes up the foot of the screen, so high in units.</summary>
    public void StandAbove(float height) => stack.Rect.Anchored = new(0, Margin + height);

    public static InfoOverlay Build(Node ui)
    {
        var canvas = ui.Screen("Info Overlay Canvas", CanvasOrder.Toasts);
        var stack = canvas.Safe().Column("Toasts", 18);
        stack.Rect.Pin(0.5f, 0, Width, 100, 0, Margin);
        stack.Add(new SizeFitter { Vertical = Fit.Preferred });
        return canvas.Add(new InfoOverlay { stack = stack });
    }
}
