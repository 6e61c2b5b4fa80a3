/*
 * Builds the hunt's interface in code: a glow at the screen's edge, a line of figures, a round
 * button and a page over it all. Build makes the nodes once and keeps those that change later in
 * fields, so nothing here may be used before it has run. Afterwards MoveBar, CutBar and
 * MakeRoomForCapture only adjust what stands. HasRoom picks between two layouts, and the bar's
 * width has to be chosen the same way where it is built and where it moves.
 */
using System.Numerics;
using SkiaSharp;

namespace Lumavo.UI.ScavengerHunt;

public sealed partial class ScavengerHuntProgressbar
{
    /// <summary>
    /// LettersWithoutBar is the letter scale from which a phone drops the bar; at 1.29 it still
    /// shows, at 1.3 it doesn't.
    /// </summary>
    private const float Margin = 48, LineHeight = 132, BarHeight = 18, BarWidth = 320, BarWidthOnPhones = 120, GapWidth = 9, LettersWithoutBar = 1.3f;
    private const float TryAgainWidth = 620, PageSeconds = 0.25f, BarSeconds = 0.35f;
    private const int PageInset = 48;

    private static readonly Colour Glow = Colour.Hex("#FFC65C"), Gold = Colour.Hex("#D99A1C");

    /// <summary>
    /// Empty until Build has filled them; the null-forgiving marks only quiet the compiler.
    /// </summary>
    private Node bar = null!, gaps = null!, puzzleIcon = null!, pageCanvas = null!, page = null!, pagePlace = null!, againRow = null!, missing = null!, result = null!;
    private TextGraphic timeText = null!, puzzleAmountText = null!, specialScoreText = null!, scoreText = null!, closeText = null!;
    private TextGraphic wonTimeText = null!, wonStarsText = null!;
    private ReaderElement settingsText = null!;
    private Button gameSettingsButton = null!;
    private ToggleSlider showAgainToggle = null!;
    private CanvasGroup vignette = null!, pageGroup = null!;
    /// <summary>
    /// The number of pieces the bar is cut for now, so that CutBar can skip work when it hasn't
    /// changed.
    /// </summary>
    private int segments;

    private static bool HasRoom => MobileDeviceInfo.GetDeviceType() != MobileDeviceInfo.MobileDeviceType.Phone;

    public static ScavengerHuntProgressbar Build(Node ui)
    {
        var canvas = ui.Screen("ScavengerHunt Canvas", CanvasOrder.Camera);
        var document = canvas.Add(new UiDocument());
        var view = new ScavengerHuntProgressbar { disableViewNameLogging = true };
        var root = document.Root.Node;
        view.BuildVignette(root);
        // The line and the button go under this node, while glow and page hang on the root and
        // cover the whole screen.
        var safe = root.Safe();
        view.BuildLine(safe);
        view.BuildButton(safe);
        view.BuildPage(root);
        // The view joins the canvas last, when its fields are already filled.
        return canvas.Add(view);
    }

    /// <summary>The screen's edge glows; its middle stays free.</summary>
    private void BuildVignette(Node root)
    {
        var node = root.Child("Vignette");
        node.Rect.Fill();
        // Invisible at first, and never in the way of touches, although it covers the screen.
        vignette = node.Add(new CanvasGroup { Alpha = 0, BlocksInput = false });
        node.Add(new Painting { TakesTouches = false, Painter = Paint });

        static void Paint(SKCanvas canvas, Vector2 size)
        {
            // The unit circle is stretched to 0.68 of width and height around the centre. The
            // middle of a side then lies at 0.5 / 0.68 = 0.74, with an alpha of about 0.16, and a
            // corner at 1.04, where clamping keeps the full 0.85. Scaling has to come before
            // moving, or the centre would be scaled, too.
            SKColor clear = Shade(0), half = Shade(0.28f), full = Shade(0.85f);
            using var shader = SKShader.CreateRadialGradient(new(0, 0), 1, [clear, clear, half, full], [0, 0.62f, 0.82f, 1], SKShaderTileMode.Clamp,
                SKMatrix.CreateScale(size.X * 0.68f, size.Y * 0.68f).PostConcat(SKMatrix.CreateTranslation(size.X / 2, size.Y / 2)));
            using var paint = new SKPaint { Shader = shader };
            canvas.DrawRect(0, 0, size.X, size.Y, paint);
        }

        // Colour parts run from 0 to 1 and become bytes, cut down rather than rounded: 0.28 gives
        // 71.
        static SKColor Shade(float alpha) => new((byte)(Glow.R * 255), (byte)(Glow.G * 255), (byte)(Glow.B * 255), (byte)(alpha * 255));
    }

    /// <summary>Pieces, finds and time in one line.</summary>
    private void BuildLine(Node safe)
    {
        var line = HasRoom ? safe.Row("Line", 30, new Padding(18, 48, 0, 0)) : safe.Row("Line", 21, new Padding(15, 33, 0, 0));
        // Puts the line's middle at the height of the round button's, which starts at the same
        // margin. The width of 0 is only a start, as the fitter below sets it from the content.
        line.Rect.Pin(0.5f, 1, 0, LineHeight, 0, -Margin - (Pieces.RoundButtonSize - LineHeight) / 2);
        line.Add(new SizeFitter { Horizontal = Fit.Preferred });
        line.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(LineHeight / 2), TakesTouches = false });
        line.Add(new Shadow { Softness = 42, Offset = new(0, -12), Colour = Theme.Colour(ColorName.ViewForegroundColor).WithAlpha(0.14f) });

        // A fixed place, so that the icon inside can change its size without pushing the rest of
        // the line.
        var place = line.Sized("Icon", 96, 96);
        puzzleIcon = place.Child("PuzzleIcon");
        puzzleIcon.Rect.Pin(0.5f, 0.5f, SmallIcon, SmallIcon);
        puzzleIcon.Add(new RoundedImage { Colour = Theme.Colour("AccentColor"), Radii = new(LargeIcon), TakesTouches = false });
        var puzzle = puzzleIcon.Child("Picture");
        puzzle.Rect.Fill(15);
        puzzle.Add(new IconImage { Name = "puzzle", Colour = Theme.Colour("SurfaceColor"), TakesTouches = false });

        var track = line.Sized("Track", HasRoom ? BarWidth : BarWidthOnPhones, BarHeight);
        track.Add(new RoundedImage { Colour = Theme.Colour("LineColor"), Radii = new(BarHeight / 2), TakesTouches = false });
        // Cuts the bar and its gaps to the track's round ends.
        track.Add(new Mask { Radii = new(BarHeight / 2) });
        bar = track.Child("ProgressBar");
        // Both anchors lie on the starting edge and span the height. SizeDelta.X is therefore the
        // bar's width itself, which MoveBar sets, and its height needs no size of its own.
        bar.Rect.InReadingOrder().Anchor(Vector2.Zero, Vector2.UnitY);
        bar.Rect.Pivot = new(0, 0.5f);
        bar.Rect.SizeDelta = Vector2.Zero;
        bar.Add(new Image { Colour = Theme.Colour("AccentColor"), TakesTouches = false });
        gaps = track.Child("Gaps");
        gaps.Rect.Fill();
        // Large figures need its place.
        if (!HasRoom) line.Add(new LetterWatch(letters => track.Active = letters < LettersWithoutBar));

        puzzleAmountText = Figure(line, "PuzzleAmountText", "ViewForegroundColor");
        specialScoreText = Figure(With(line, "star", Gold), "SpecialScoreText", "SecondInkColor");
        scoreText = Figure(With(line, "trophy", Theme.Colour("ThirdInkColor")), "ScoreText", "SecondInkColor");
        timeText = Figure(line, "TimeText", "SecondInkColor").TellsLength();
    }

    private static Node With(Node line, string icon, Colour colour, Padding padding = default)
    {
        var pair = line.Row(icon, 12, padding);
        pair.Picture(icon, 42, colour);
        return pair;
    }

    private static TextGraphic Figure(Node under, string name, string colour)
    {
        var label = under.Say("Label", "", colour);
        label.Node.Name = name;
        // The label starts empty; a figure that grows widens the line instead of breaking into a
        // second row.
        label.Wraps = false;
        return label;
    }

    /// <summary>Leads to the page of the moment. Its words are for the screen reader: the view stays free.</summary>
    private void BuildButton(Node safe)
    {
        // The address is read at the press, not while building, so the button opens whichever page
        // is current then.
        gameSettingsButton = safe.RoundButton("circle-question-mark", () => ShowWebView(_currentURL));
        var node = gameSettingsButton.Node;
        node.Name = "GameSettingsButton";
        node.Rect.InReadingOrder().Pin(1, 1, Pieces.RoundButtonSize, Pieces.RoundButtonSize, -Margin, -Margin);
        settingsText = node.Add(new ReaderElement());
    }

    /// <summary>Some scenes offer to take pictures in the same corner. On a phone there is only room below.</summary>
    private void MakeRoomForCapture()
    {
        float beside = Global.vedirButton.ActiveInTree ? Pieces.RoundButtonSize + 24 : 0;
        // Reckoned from the corner each time, so repeated calls don't add up, and the button
        // returns to the corner when its neighbour is gone.
        gameSettingsButton.Node.Rect.Anchored = new Vector2(-Margin) - (HasRoom ? new Vector2(beside, 0) : new(0, beside));
    }

    private void BuildPage(Node root)
    {
        pageCanvas = root.Child("Page");
        pageCanvas.Rect.Fill();
        // A canvas of its own lets the page be sorted apart from the line and the button.
        pageCanvas.Add(new Canvas { SortOrder = (int)CanvasOrder.Views });
        pageGroup = pageCanvas.Add(new CanvasGroup());
        pageCanvas.Add(new Image { Colour = Theme.Colour(ColorName.ViewForegroundColor).WithAlpha(0.36f) });
        pageCanvas.Active = false;

        page = pageCanvas.Column("Card", 0);
        page.Rect.Fill();
        page.Add(new RoundedImage { Colour = Theme.Colour(ColorName.ViewBackgroundColor), Radii = new(Pieces.CardRadius) });
        page.Add(new Shadow());
        page.Add(new Mask { Radii = new(Pieces.CardRadius) });

        pagePlace = page.Child("Place");
        // Takes the height that the controls below leave over. The two word panels share this
        // place and both fill it.
        pagePlace.Add(new LayoutElement { FlexibleHeight = 1, FlexibleWidth = 1 });
        missing = BuildMissing(pagePlace);
        result = BuildResult(pagePlace);

        var room = new Padding(PageInset, PageInset, 30, PageInset);
        // The same controls stand side by side where there is room, and one above the other on a
        // phone.
        var controls = HasRoom ? page.Row("WebViewControlls", 48, room) : page.Column("WebViewControlls", 36, room);
        controls.Add(new Image { Colour = Theme.Colour(ColorName.ViewBackgroundColor) });
        againRow = controls.Row("Again", 30);
        againRow.Add(new LayoutElement { FlexibleWidth = 1 });
        showAgainToggle = againRow.ToggleSlider();
        showAgainToggle.Node.Name = "ShowAgainToggle";
        showAgainToggle.onEnable += () => Remember(1);
        showAgainToggle.onDisable += () => Remember(0);
        var again = againRow.Say("Label", dontShowAgainTextTerm, "SecondInkColor");
        again.Node.Add(new LayoutElement { FlexibleWidth = 1 });
        again.Names(showAgainToggle);
        var close = controls.PrimaryButton(dontShowAgainCloseButtonTextTerm, CloseWebView);
        close.Node.Name = "WebCloseButton";
        // Relies on PrimaryButton bringing a LayoutElement, and the next line on a RichLabel
        // inside; without them building stops with a null reference.
        close.Node.Get<LayoutElement>()!.FlexibleWidth = 1;
        closeText = close.Node.Find<RichLabel>()!;

        // Stores 1 for on and 0 for off at every flip, so the choice holds even if the page is
        // never closed properly.
        static void Remember(int choice)
        {
            Preferences.Set(_tutorialPreferenceKey, choice);
            Preferences.Save();
        }
    }

    private Node BuildMissing(Node place)
    {
        var words = BuildWords(place, "Missing", "cloud-off", 96, Theme.Colour("ThirdInkColor"));
        // Tries the address that is current at the press; the call isn't awaited.
        words.SecondaryButton("Button.TryAgain", () => OpenWebView(_currentURL).Forget()).Node.Get<LayoutElement>()!.PreferredWidth = TryAgainWidth;
        return words;
    }

    /// <summary>Who has won hears so without a page, too.</summary>
    private Node BuildResult(Node place)
    {
        var words = BuildWords(place, "Won", "trophy", 216, Gold);
        var facts = words.Row("Facts", 36, alignment: Alignment.MiddleCentre);
        wonTimeText = Fact("clock", Theme.Colour("ThirdInkColor"), "WonTimeText").TellsLength();
        wonStarsText = Fact("star", Gold, "WonStarsText");
        return words;

        TextGraphic Fact(string icon, Colour colour, string name)
        {
            var pill = With(facts, icon, colour, new Padding(48, 24));
            pill.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(72), TakesTouches = false });
            return Figure(pill, name, "ViewForegroundColor");
        }
    }

    /// <summary>What stands in the place of a page that doesn't open.</summary>
    private static Node BuildWords(Node place, string name, string icon, float size, Colour colour)
    {
        var words = place.Column(name, 36, new Padding(96, 96, 0, 0), Alignment.MiddleCentre);
        words.Rect.Fill();
        words.Picture(icon, size, colour);
        // The name is also part of the text key: "Won" leads to "ScavengerHunt.Page.Won.Title" and
        // its Body, so renaming a panel changes which texts it looks up.
        foreach (string look in new[] { "Title", "Body" }) words.Say(look, $"ScavengerHunt.Page.{name}.{look}").Align = TextAlign.Centre;
        return words;
    }

    /// <summary>
    /// Expects a share from 0 to 1 and doesn't limit it. With 3 of 8 pieces, 0.375 makes the bar
    /// 120 wide, or 45 on a phone.
    /// </summary>
    private void MoveBar(float share) => bar.SizeTo(new((HasRoom ? BarWidth : BarWidthOnPhones) * share, 0), BarSeconds);

    /// <summary>One stretch of the bar for each piece.</summary>
    private void CutBar(int pieces)
    {
        if (pieces == segments) return;
        segments = pieces;
        // Copied first, since destroying a gap may change the list that is being walked.
        foreach (var gap in gaps.Children.ToArray()) gap.Destroy();
        // Gaps stand only between stretches: 4 pieces give three, at 0.25, 0.5 and 0.75. None are
        // made for 0 or 1 piece, and above 12 the bar stays whole.
        for (int i = 1; i < pieces && pieces <= 12; i++)
        {
            var gap = gaps.Child("Gap");
            gap.Rect.Anchor(new((float)i / pieces, 0), new((float)i / pieces, 1));
            gap.Rect.SizeDelta = new(GapWidth, 0);
            // The colour of the line behind the track, which makes the strip look like a cut.
            gap.Add(new Image { Colour = Theme.Colour("SurfaceColor"), TakesTouches = false });
        }
    }
}
