using System.Numerics;

namespace Lumavo.UI;

/// <summary>
/// Gives the picture of a page and the words on it a place each. Pictures show what they have to show in their upper half, so words may lie
/// on the lower one. Where they need more, the picture stands above them, smaller, and on a wide screen beside them.
/// </summary>
public sealed class PicturePlace : Component, IUiComponent
{
    private const float UpperPart = 0.56f, Fade = 170, SideFade = 240, Top = 300;

    /// <summary>Shares of the page: what is lower shows too little, and fades out.</summary>
    private const float Lowest = 0.25f, LowEnough = 0.4f;

    /// <summary>So little of the upper part words may take before a wide screen has the picture beside them.</summary>
    private const float MayLack = 0.05f;

    private const float GlideSeconds = 0.3f;

    /// <summary>New pages are laid out before their picture has a place from which to glide.</summary>
    private const int FirstFrames = 3;

    private readonly List<UiRect> words = [];
    private CanvasGroup seen = null!, side = null!, foot = null!;
    private UiRect above = null!, below = null!;

    /// <summary>How far the picture stands beside the words, from 0 to 1.</summary>
    private float aside;

    private int frames;

    /// <summary>For what the picture was placed last: nothing moves while the page rests.</summary>
    private (Vector2 Page, float Top, float Edge, float Aside, float Covered, bool IsMirrored) arranged;

    /// <summary>How far something else stands in the picture's place, from 0 to 1; then only the ground is seen.</summary>
    public float Covered { get; set; }

    /// <summary>Where the picture lies, below its shades.</summary>
    public Node Frame { get; private set; } = null!;

    public static PicturePlace Build(Node page)
    {
        var place = new PicturePlace { Frame = page.Child("Picture") };
        place.Frame.Rect.Fill();
        place.Frame.Add(new Mask());
        place.seen = place.Frame.Add(new CanvasGroup());
        return page.Add(place);
    }

    /// <summary>Dark where words stand, and a little at the top, for what stands there.</summary>
    public void Shade()
    {
        Band(Frame, new(0, 1), Vector2.One, 0.4f, 0).Rect.Bottom = -Top;
        foot = Layer("Foot");
        above = Band(foot.Node, Vector2.Zero, Vector2.UnitX, 0, 0.6f).Rect;
        below = Band(foot.Node, Vector2.Zero, Vector2.UnitX, 0.6f, 1).Rect;
        side = Layer("Side");
        side.Node.Add(new TurnsWithReading());
        var edge = Band(side.Node, Vector2.Zero, Vector2.UnitY, 1, 0);
        edge.Rect.Right = -SideFade;
        edge.Get<Gradient>()!.Angle = 90;
    }

    /// <summary>Words on their way in and out count as far as their page is seen.</summary>
    public void Add(UiRect column) => words.Add(column);

    public void Remove(UiRect column) => words.Remove(column);

    protected override void OnEnabled() => frames = 0;

    protected override void OnLateUpdate()
    {
        var page = Node.Rect.Local;
        if (page.Width <= 0 || page.Height <= 0) return;
        float all = 0, top = 0, edge = 0, wanted = 0;
        foreach (var column in words)
        {
            var slot = PlaceOf(column.Node.Parent!.Rect);
            float weight = MathF.Max(0, 1 - MathF.Abs(slot.Centre.X - page.Centre.X) / slot.Width);
            if (weight == 0 || slot.Width <= 0) continue;
            var own = PlaceOf(column);
            all += weight;
            top += weight * (own.Top - page.Y);
            edge += weight * ((page.Width - slot.Width) / 2 + (Localisation.IsRightToLeft ? slot.Right - own.X : own.Right - slot.X));
            if (page.Width > page.Height && Lack((own.Top - page.Y) / page.Height) > MayLack) wanted += weight;
        }
        if (all > 0) (top, edge, wanted) = (top / all, edge / all, wanted / all);
        float step = frames++ < FirstFrames ? 1 : Clock.Delta / GlideSeconds;
        aside += Math.Clamp(wanted - aside, -step, step);
        var now = (page.Size, top, edge, aside, Covered, Localisation.IsRightToLeft);
        if (now == arranged) return;
        arranged = now;
        Arrange();
    }

    /// <summary>The share of the picture's upper part that words as high as this share of the page would cover.</summary>
    private static float Lack(float wordsTop) => Math.Clamp(1 - (1 - wordsTop) / UpperPart, 0, 1);

    private void Arrange()
    {
        var (page, wordsTop, wordsEdge, _, _, isMirrored) = arranged;
        float left = aside * Math.Clamp(wordsEdge / page.X, 0, 1), height = page.X > page.Y ? 1 : 1 - Lack(wordsTop / page.Y);
        Frame.Rect.Anchor(new(isMirrored ? 0 : left, 1 - height), new(isMirrored ? 1 - left : 1, 1));
        seen.Alpha = Math.Clamp((height - Lowest) / (LowEnough - Lowest), 0, 1) * (1 - Covered);
        (side.Alpha, foot.Alpha) = (aside, 1 - aside);
        float dark = MathF.Max(0, wordsTop - (1 - height) * page.Y);
        (below.Bottom, below.Top) = (0, -dark);
        (above.Bottom, above.Top) = (dark, -dark - Fade);
    }

    private Rectangle PlaceOf(UiRect rect)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        rect.GetWorldCorners(corners);
        var (low, high) = (Node.ToLocal(corners[0]), Node.ToLocal(corners[2]));
        return new(low.X, low.Y, high.X - low.X, high.Y - low.Y);
    }

    private CanvasGroup Layer(string name)
    {
        var layer = Frame.Child(name);
        layer.Rect.Fill();
        return layer.Add(new CanvasGroup { BlocksInput = false });
    }

    private static Node Band(Node under, Vector2 low, Vector2 high, float from, float to)
    {
        var dark = Theme.Colour(ColorName.OnboardingBackgroundColor);
        var band = under.Child("Shade");
        band.Rect.Fill().Anchor(low, high);
        band.Add(new Image { TakesTouches = false });
        band.Add(new Gradient { From = dark.WithAlpha(from), To = dark.WithAlpha(to) });
        return band;
    }
}

/// <summary>Words for which the picture near them makes room.</summary>
internal sealed class WordsOnPicture : Component, IUiComponent
{
    private PicturePlace? picture;

    protected override void OnEnabled()
    {
        for (var at = Node.Parent; at is not null && picture is null; at = at.Parent) picture = at.Find<PicturePlace>(includeInactive: true);
        picture?.Add(Node.Rect);
    }

    protected override void OnDisabled() => picture?.Remove(Node.Rect);
}
