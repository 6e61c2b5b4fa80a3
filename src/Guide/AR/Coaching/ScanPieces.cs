using System.Numerics;

namespace Lumavo.AR;

/// <summary>What the views over the camera have in common while the visitor looks for floor and board.</summary>
internal static class ScanPieces
{
    private const float ShadeHeight = 960, Width = 960, WideLine = 1500, Margin = 84;

    /// <summary>Texts stand on a soft dark ground, however bright the street is.</summary>
    public static Node Shade(this Node under, bool atFoot)
    {
        var shade = under.Child("Shade");
        shade.Rect.Anchor(new Vector2(0, atFoot ? 0 : 1), new Vector2(1, atFoot ? 0 : 1));
        shade.Rect.Pivot = new Vector2(0.5f, atFoot ? 0 : 1);
        under.Add(new LowScreen(isLow => shade.Rect.SizeDelta = new Vector2(0, atFoot && !isLow ? ShadeHeight : ShadeHeight / 2)));
        var dark = Theme.Colour(ColorName.OnboardingBackgroundColor);
        shade.Add(new Image { TakesTouches = false });
        shade.Add(new Gradient { From = dark.WithAlpha(atFoot ? 0 : 0.75f), To = dark.WithAlpha(atFoot ? 0.85f : 0) });
        if (atFoot) shade.Deepen(dark);
        return shade;
    }

    /// <summary>Below the texts themselves even a white board with a code on it must not shine through.</summary>
    private static void Deepen(this Node shade, Colour dark)
    {
        var deep = shade.Child("Deep");
        deep.Rect.Anchor(Vector2.Zero, new Vector2(1, 0.72f));
        deep.Add(new Image { TakesTouches = false });
        deep.Add(new Gradient { From = dark.WithAlpha(0), To = dark.WithAlpha(0.8f) });
    }

    /// <summary>How far the visitor has come, what to do now, and what comes next.</summary>
    public static RichLabel Instructions(this Node under, int step, string now, string next)
    {
        under.Shade(atFoot: true);
        var column = under.Safe().Column("Instructions", 24, alignment: Alignment.LowerCentre);
        column.Rect.Pin(0.5f, 0, 0, 100, 0, Margin).Anchor(Vector2.Zero, Vector2.UnitX);
        column.Rect.SizeDelta = new(-Margin, 100);
        column.Add(new SizeFitter { Vertical = Fit.Preferred });
        column.Add(new KeepsToastsAbove());
        column.Add(new ScanSteps(step, column.Row("Steps", 24, new Padding(0, 0, 0, 24), Alignment.MiddleCentre)));
        var title = column.Words("Title", now);
        title.Node.Get<LayoutElement>()!.PreferredWidth = WideLine;
        column.Words("Body", next).Colour = Theme.Colour(ColorName.OnboardingForegroundColor).WithAlpha(0.85f);
        return title;
    }

    public static RichLabel Words(this Node under, string textClass, string term)
    {
        var label = under.Say(textClass, term, nameof(ColorName.OnboardingForegroundColor));
        label.Align = TextAlign.Centre;
        label.Node.Add(new LayoutElement { PreferredWidth = Width });
        return label;
    }
}

/// <summary>Three strokes for floor, board and content; the one under way breathes.</summary>
internal sealed class ScanSteps(int current, Node row) : Component, IUiComponent
{
    private const int Count = 3;
    private const float StrokeWidth = 210, StrokeHeight = 12, Dim = 0.35f, BreathSeconds = 0.9f;

    private Tween? breath;
    private RoundedImage? active;

    protected override void OnCreated()
    {
        for (int i = 0; i < Count; i++)
        {
            var white = Theme.Colour(ColorName.OnboardingForegroundColor);
            var stroke = row.Sized("Stroke", StrokeWidth, StrokeHeight).Add(new RoundedImage { Radii = new(StrokeHeight / 2), TakesTouches = false, Colour = i < current ? white : white.WithAlpha(Dim) });
            if (i == current) active = stroke;
        }
    }

    protected override void OnEnabled() => breath = active?.FadeTo(1, BreathSeconds).Eased(Ease.InOutSine).Looped(-1, LoopKind.Yoyo);

    protected override void OnDisabled() => breath?.Kill();
}
