/*
 * Builds the tutorial's card and fits it to the screen and the letter size. Build lays out two
 * pages, the dots, a check mark and one button, then wires them to the pager and to the events
 * that the other half of the class raises. Arrange sets the card's size and drops the pictures
 * where room is short; it runs again when the letter size changes. The view starts hidden, and
 * FadeIn shows it.
 */
namespace Lumavo.General;

public sealed partial class CalibrationTutorial
{
    private const float CardWidth = 960, CardHeight = 1380, Drop = 60, Inset = 72;
    private const float LowCardWidth = 1260, LowCardHeight = 840, LargeCardHeight = 1860, MostWithPictures = 1.2f;

    /// <summary>Large letters give way before words are cut.</summary>
    private const float LeastShare = 0.56f;

    private CanvasGroup calibrationCanvasGroup = null!;
    private Pager screenSwipe = null!;
    private Node pagination = null!, checkmark = null!;

    public static CalibrationTutorial Build(Node ar)
    {
        var canvas = ar.Screen("Calibration Tutorial Canvas", CanvasOrder.Views);
        var view = canvas.Child("Calibration Tutorial");
        view.Rect.Fill();
        view.Add(new Image { Colour = Theme.Colour(ColorName.NotificationDarkColor).WithAlpha(0.45f) });
        var card = view.Child("Card");
        card.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.CardRadius) });
        card.Add(new UIPushAway());

        var pages = card.Child("Pages");
        pages.Rect.Fill(0, 0, Inset, 360);
        pages.Add(new Mask());
        // The order matters: the floor is page 0 and the board page 1, and the button, the dots
        // and the jumps between pages count on these numbers.
        var floor = Page(pages, ScanPictures.ShowFloor, "CalibrationTutorial.Floor.Title", "CalibrationTutorial.Floor.Text");
        Page(pages, ScanPictures.ShowBoard, "CalibrationTutorial.Board.Title", "CalibrationTutorial.Board.Text");
        var found = card.Picture("circle-check", 96, Theme.Colour("WayColor"));
        found.Node.Rect.InReadingOrder().Pin(1, 1, 96, 96, -Inset, -Inset);

        var dots = card.Row("Pagination", 18, alignment: Alignment.MiddleCentre);
        dots.Rect.Pin(0.5f, 0, CardWidth, 24, 0, 276);
        var tutorial = new CalibrationTutorial
        {
            calibrationCanvasGroup = view.Add(new CanvasGroup()),
            screenSwipe = pages.Add(new Pager()),
            pagination = dots,
            checkmark = found.Node,
        };
        // FillDots makes the dots at once, marks the first, and returns the handler that recolours
        // them on each change of page.
        tutorial.screenSwipe.PageChanged.Wire(FillDots(dots));
        var next = card.PrimaryButton("Button.Continue", tutorial.GoToNextOrHide).Node;
        tutorial.screenSwipe.PageChanged.Wire(page => next.Find<RichLabel>()!.SetTerm(page == 0 ? "Button.Continue" : "Button.GotIt"));
        next.Rect.Pin(0.5f, 0, CardWidth - 2 * Inset, Pieces.ButtonHeight, 0, Inset);

        // What is done already steps back, and the next page comes by itself.
        tutorial.OnFloorScanFinished.Wire(() => tutorial.FadeToHalfOpacity(floor));
        // HasOnePage is asked when the scan ends and not while building, because the current
        // station may be another one by then.
        tutorial.OnFloorScanFinished.Wire(() => tutorial.screenSwipe.GoTo(HasOnePage ? 0 : 1));
        tutorial.OnGeospatialCalibrationFinished.Wire(tutorial.Reset);
        var pictures = pages.FindNodes(ScanPictures.Name).ToArray();
        // The font scale is read anew at each arrangement, so LetterWatch below only has to ask
        // for another one.
        var shape = new LowScreen(isLow => Arrange(card, pictures, isLow, NativeFontSettings.GetFontScale() > MostWithPictures));
        view.Add(shape);
        view.Add(new LetterWatch(_ => shape.Arrange()));
        view.Active = false;
        // The component sits on the canvas and not on the view, so Close can switch off the view
        // without switching off the tutorial itself.
        return canvas.Add(tutorial);
    }

    /// <summary>A phone that is held across has room for the words only, and so has any card with large letters.</summary>
    private static void Arrange(Node card, IEnumerable<Node> pictures, bool isLow, bool isLarge)
    {
        // A low screen goes before large letters. With large letters the card grows to 1860 at
        // most, and less where the view is short: a view 1920 high leaves 1920 - 180 = 1740.
        card.Rect.Pin(0.5f, 0.5f, isLow ? LowCardWidth : CardWidth, isLow ? LowCardHeight : isLarge ? MathF.Min(LargeCardHeight, card.Parent!.Rect.Height - 3 * Drop) : CardHeight, 0, isLow ? 0 : -Drop);
        foreach (var picture in pictures) picture.Active = !isLow && !isLarge;
    }

    private static CanvasGroup Page(Node pages, Action<Node> draw, string title, string text)
    {
        var page = pages.Column(title, 36, new Padding((int)Inset, 0));
        draw(page);
        foreach (var words in (RichLabel[])[page.Say("Title", title), page.Say("Body", text, "SecondInkColor")])
            words.AutomaticSize = (words.Size * LeastShare, words.Size);
        // Each page gets a group of its own, so that it can be dimmed alone. Reset finds these
        // groups by searching the view and needs no list of them.
        return page.Add(new CanvasGroup());
    }

    private static Action<int> FillDots(Node row)
    {
        // One dot for each of the two pages; another page needs another dot here.
        var dots = Enumerable.Range(0, 2).Select(_ => row.Sized("Dot", 24, 24).Add(new RoundedImage { Radii = new(12), TakesTouches = false })).ToArray();
        Show(0);
        return Show;

        void Show(int page)
        {
            for (int i = 0; i < dots.Length; i++) dots[i].Colour = Theme.Colour(i == page ? "AccentColor" : "LineColor");
        }
    }
}
