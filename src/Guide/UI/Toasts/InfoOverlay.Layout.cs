using System.Numerics;

namespace Lumavo.UI;

public sealed partial class InfoOverlay
{
    private const float Width = 984, WidthAside = 888, Margin = 48, FollowSpeed = 12;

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
        float scale = stack.Above<Canvas>()!.ScaleFactor;
        var (offset, taken, _) = FindPlace(scale);
        foreach (var toast in _toasts) toast.GivesWay = toast.Hides(AreaAt(offset, taken, scale));
        stack.Rect.SetSize(Axis.Horizontal, WidthAt(offset));
        Vector2 place = new(offset, taken / scale + Margin), way = place - stack.Rect.Anchored;
        if (way == Vector2.Zero) return;
        stack.Rect.Anchored = atOnce || way.Length() < 1 ? place : stack.Rect.Anchored + way * MathF.Min(1, FollowSpeed * Clock.Delta);
    }

    /// <summary>The middle, unless the stack would hide something there, or much is taken, and a side is better.</summary>
    private (float Offset, float Taken, (float Hidden, float Height) Trouble) FindPlace(float scale)
    {
        var safe = Screen.SafeArea;
        float toSide = (safe.Width / scale - WidthAside) / 2 - Margin;
        var best = At(0);
        if (toSide <= 0 || best.Trouble == default) return best;
        foreach (float side in (ReadOnlySpan<float>)[toSide, -toSide])
            if (At(side) is var other && other.Trouble.CompareTo(best.Trouble) < 0) best = other;
        return best;

        (float Offset, float Taken, (float Hidden, float Height) Trouble) At(float offset)
        {
            float middle = safe.Centre.X + offset * scale, half = WidthAt(offset) * scale / 2;
            float taken = MathF.Max(0, UIPushAway.HeightBetween(middle - half, middle + half) - safe.Y);
            var area = AreaAt(offset, taken, scale);
            float hidden = StaysInView.SeenWithin(area);
            foreach (var toast in _toasts) hidden += toast.Subject?.SharedWith(area) ?? 0;
            return (offset, taken, (hidden, taken > MostTaken * safe.Height ? taken : 0));
        }
    }

    /// <summary>What the stack covers of the screen, so many units beside its middle and on so many pixels that are taken.</summary>
    private Rectangle AreaAt(float offset, float taken, float scale)
    {
        var safe = Screen.SafeArea;
        float width = WidthAt(offset);
        return new(safe.Centre.X + (offset - width / 2) * scale, safe.Y + taken + Margin * scale, width * scale, stack.Rect.Height * scale);
    }

    private static float WidthAt(float offset) => offset == 0 ? Width : WidthAside;
}
