using System.Numerics;

namespace Lumavo.UI;

public sealed partial class InfoOverlay
{
    private const float Width = 984, Margin = 48, FollowSpeed = 12;

    /// <summary>Where something takes more of the screen's height, there is a better place beside it.</summary>
    private const float MostTaken = 0.4f;

    private static readonly Template toastTemplate = Template.Of("Toast", root =>
    {
        root.Add(new HorizontalLayout { Spacing = 36, Padding = new Padding(48, 42), Alignment = Alignment.MiddleLeft });
        var background = root.Add(new RoundedImage { Radii = new(Pieces.ButtonRadius), TakesTouches = false });
        root.Add(new Shadow { Softness = 60, Offset = new(0, -15) });
        var icon = root.Picture("", 66, Colour.White);
        var text = root.Say("Label", "");
        text.SaidAsNews();
        text.Node.Add(new LayoutElement { FlexibleWidth = 1 });
        var arrow = root.Picture("chevron-right", 54, Colour.White);
        root.Add(new Toast(background, text, icon, arrow, root.Add(new CanvasGroup())));
    });

    private Node stack = null!;
    private Func<int> front = null!;

    /// <param name="front">The canvas order of the view that lies before all others; without views nothing is covered.</param>
    public static InfoOverlay Build(Node ui, Func<int>? front = null)
    {
        var canvas = ui.Screen("Info Overlay Canvas", CanvasOrder.Toasts);
        var stack = canvas.Safe().Column("Toasts", 18);
        stack.Rect.Pin(0.5f, 0, Width, 100, 0, Margin);
        stack.Add(new SizeFitter { Vertical = Fit.Preferred });
        return canvas.Add(new InfoOverlay { stack = stack, front = front ?? (static () => 0) });
    }

    /// <summary>The stack stands at the foot of the screen, on what lies there, or beside it.</summary>
    private void FollowShelf(bool atOnce)
    {
        var place = FindPlace(stack.Above<Canvas>()!.ScaleFactor);
        var way = place - stack.Rect.Anchored;
        if (way == Vector2.Zero) return;
        stack.Rect.Anchored = atOnce || way.Length() < 1 ? place : stack.Rect.Anchored + way * MathF.Min(1, FollowSpeed * Clock.Delta);
    }

    /// <summary>The middle, unless much is taken there and less at one of the sides.</summary>
    private static Vector2 FindPlace(float scale)
    {
        var safe = Screen.SafeArea;
        float toSide = (safe.Width / scale - Width) / 2 - Margin, best = TakenAt(0), at = 0;
        if (best > MostTaken * safe.Height && toSide > 0)
            foreach (float side in (ReadOnlySpan<float>)[toSide, -toSide])
                if (TakenAt(side) is var taken && taken < best) (best, at) = (taken, side);
        return new(at, best / scale + Margin);

        float TakenAt(float offset)
        {
            float middle = safe.Centre.X + offset * scale, half = Width * scale / 2;
            return MathF.Max(0, UIPushAway.HeightBetween(middle - half, middle + half) - safe.Y);
        }
    }
}
