using System.Numerics;
using SkiaSharp;

namespace Lumavo.AR;

/// <summary>What the views over the camera have in common while the visitor looks for floor and board.</summary>
internal static class ScanPieces
{
    private const float ShadeHeight = 480, Width = 960, WideLine = 1500, Margin = 84;

    /// <summary>Far enough for any rounded corner.</summary>
    private const float BeyondScreen = 300;

    /// <summary>The ground that one shall look at shines through.</summary>
    private const float Darkest = 0.62f;

    /// <summary>Right behind the words it is darker, or they would be lost before a board with a code on it.</summary>
    private const float BehindWords = 0.5f, WiderThanWords = 1.3f;

    private static Colour Dark => Theme.Colour(ColorName.OnboardingBackgroundColor);

    /// <summary>Texts at the top stand on a soft dark ground, however bright the street is.</summary>
    public static void Shade(this Node under)
    {
        var shade = under.Child("Shade");
        shade.Rect.Anchor(Vector2.UnitY, Vector2.One);
        shade.Rect.Pivot = new Vector2(0.5f, 1);
        shade.Rect.SizeDelta = new Vector2(0, ShadeHeight);
        shade.Fade(Dark.WithAlpha(0.75f), Dark.WithAlpha(0));
    }

    /// <summary>An even shade below the instructions themselves; above them it fades away.</summary>
    private static void GroundFor(this Node safe, Node column)
    {
        var ground = safe.Child("Ground");
        ground.SiblingIndex = 0;
        ground.Rect.Anchor(Vector2.Zero, Vector2.UnitX);
        ground.Add(new Image { TakesTouches = false, Colour = Dark.WithAlpha(Darkest) });
        var dusk = safe.Child("Dusk");
        dusk.SiblingIndex = 1;
        dusk.Rect.Anchor(new(0.5f, 0), new(0.5f, 0));
        dusk.Add(new Painting { TakesTouches = false, Painter = PaintDusk });
        var shade = ground.Child("Shade");
        shade.Rect.Anchor(Vector2.UnitY, Vector2.One);
        shade.Rect.Pivot = new Vector2(0.5f, 0);
        shade.Fade(Dark.WithAlpha(0), Dark.WithAlpha(Darkest));
        safe.Add(new LowScreen(isLow => shade.Rect.SizeDelta = new Vector2(0, isLow ? ShadeHeight / 2 : ShadeHeight)));
        column.Add(new SizeWatch(() =>
        {
            ground.Rect.OffsetMin = new(-BeyondScreen);
            ground.Rect.OffsetMax = new(BeyondScreen, Margin + column.Rect.Height);
            dusk.Rect.Anchored = new(0, Margin + column.Rect.Height / 2);
            dusk.Rect.SizeDelta = new Vector2(MathF.Min(column.Rect.Width, WideLine), column.Rect.Height) * WiderThanWords;
        }));
    }

    private static void PaintDusk(SKCanvas canvas, Vector2 size)
    {
        SKColor Shade(float alpha) => new((byte)(Dark.R * 255), (byte)(Dark.G * 255), (byte)(Dark.B * 255), (byte)(alpha * 255));
        using var shader = SKShader.CreateRadialGradient(new(0, 0), 1, [Shade(BehindWords), Shade(BehindWords), Shade(0)], [0, 0.4f, 1], SKShaderTileMode.Clamp,
            SKMatrix.CreateScale(size.X / 2, size.Y / 2).PostConcat(SKMatrix.CreateTranslation(size.X / 2, size.Y / 2)));
        using var paint = new SKPaint { Shader = shader };
        canvas.DrawRect(0, 0, size.X, size.Y, paint);
    }

    private static Gradient Fade(this Node shade, Colour above, Colour below)
    {
        shade.Add(new Image { TakesTouches = false });
        return shade.Add(new Gradient { From = above, To = below });
    }

    public const string Steps = "Steps";

    /// <summary>How far the visitor has come, what to do now, and what comes next.</summary>
    public static RichLabel Instructions(this Node under, int step, string now, string next)
    {
        var safe = under.Safe();
        var column = safe.Column("Instructions", 24, alignment: Alignment.LowerCentre);
        column.Rect.Pin(0.5f, 0, 0, 100, 0, Margin).Anchor(Vector2.Zero, Vector2.UnitX);
        column.Rect.SizeDelta = new(-Margin, 100);
        column.Add(new SizeFitter { Vertical = Fit.Preferred });
        safe.GroundFor(column);
        column.Add(new UIPushAway());
        column.Add(new ScanSteps(step, column.Row(Steps, 24, new Padding(0, 0, 0, 24), Alignment.MiddleCentre)));
        var title = column.Words("Title", now);
        title.Node.Get<LayoutElement>()!.PreferredWidth = WideLine;
        title.SaidByItself();
        var then = column.Words("Body", next);
        then.SaidByItself();
        then.Colour = Theme.Colour(ColorName.OnboardingForegroundColor).WithAlpha(0.85f);
        return title;
    }

    public static RichLabel Words(this Node under, string textClass, string term) => Centred(under.Say(textClass, term, nameof(ColorName.OnboardingForegroundColor)));

    /// <summary>The same for the name that an author gave to something.</summary>
    public static Label Name(this Node under, string textClass) => Centred(under.Write(textClass, colour: nameof(ColorName.OnboardingForegroundColor)));

    private static T Centred<T>(T label) where T : TextGraphic
    {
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
            var stroke = row.Sized("Stroke", StrokeWidth, StrokeHeight).Add(new RoundedImage
            {
                Radii = new(StrokeHeight / 2), TakesTouches = false, Colour = i < current ? white : white.WithAlpha(Dim),
            });
            if (i == current) active = stroke;
        }
    }

    protected override void OnEnabled() => breath = active?.FadeTo(1, BreathSeconds).Eased(Ease.InOutSine).Looped(-1, LoopKind.Yoyo);

    protected override void OnDisabled() => breath?.Kill();
}
