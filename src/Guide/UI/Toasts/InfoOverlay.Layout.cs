using System.Numerics;

namespace Lumavo.UI;

public sealed partial class InfoOverlay
{
    private const float Width = 984, Margin = 48, FollowSpeed = 12;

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

    public static InfoOverlay Build(Node ui)
    {
        var canvas = ui.Screen("Info Overlay Canvas", CanvasOrder.Toasts);
        var stack = canvas.Safe().Column("Toasts", 18);
        stack.Rect.Pin(0.5f, 0, Width, 100, 0, Margin);
        stack.Add(new SizeFitter { Vertical = Fit.Preferred });
        return canvas.Add(new InfoOverlay { stack = stack });
    }

    /// <summary>The stack stands at the foot of the screen, or on what lies there.</summary>
    private void FollowShelf(bool atOnce)
    {
        float scale = stack.Above<Canvas>()!.ScaleFactor, middle = Screen.Width / 2f, half = Width * scale / 2;
        float taken = KeepsToastsAbove.HeightBetween(middle - half, middle + half) - Screen.SafeArea.Y;
        var place = new Vector2(0, MathF.Max(0, taken) / scale + Margin);
        float way = place.Y - stack.Rect.Anchored.Y;
        if (way == 0) return;
        stack.Rect.Anchored = atOnce || MathF.Abs(way) < 1 ? place : stack.Rect.Anchored + new Vector2(0, way * MathF.Min(1, FollowSpeed * Clock.Delta));
    }
}
