/*
 * Builds the help canvas once: a dark mask and, above it, a root that holds two forms of help, a
 * sheet at the foot and a set of full-screen pages. Build hands the nodes of both to a
 * PromptWindowReferenceHandler on the root, and each Show later switches off the form it does not
 * need. Mask and root are siblings because the view fades them through separate canvas groups. The
 * closing buttons of both forms lead to CloseWindow.
 */
namespace Lumavo.UI.Widgets;

public sealed partial class HelpScreenViewController
{
    private const float Width = 984;
    /// <summary>
    /// Six pages and five point rows are made ahead and reused from one help to the next. The row
    /// of dots takes its number from MostPages too, so both stay in step.
    /// </summary>
    private const int Margin = 48, Padding = 60, MostPages = 6, MostPoints = 5;

    /// <summary>The button below, and the sheet's edges.</summary>
    private const float AroundContent = 2 * (Margin + Padding) + Pieces.ButtonHeight + 36;

    public static HelpScreenViewController Build(Node ui, IconRepository.IconRepository icons)
    {
        var canvas = ui.Screen("Help Canvas", CanvasOrder.Help);
        var mask = canvas.Child("Mask");
        mask.Rect.Fill();
        mask.Add(new Image { Colour = Theme.Colour(ColorName.NotificationDarkColor).WithAlpha(0.45f) });

        var root = canvas.Child("Help");
        root.Rect.Fill();
        var sheet = Sheet(root);
        // Only this part scrolls; the sheet's closing button is added outside it and stays in
        // reach. The height kept free is 2 * (48 + 60) + 36 = 252 plus one button.
        var content = sheet.ScrollingOnCard("Content", AroundContent, 30);
        var sign = content.Row("Sign");
        sign.Picture("", 90, Theme.Colour("WayColor"));
        var title = content.Say("Title", "");
        var message = content.Say("Body", "", "SecondInkColor");
        var points = Enumerable.Range(1, MostPoints).Select(number => Point(content, number)).ToArray();
        var buttons = content.Column("Buttons", 24);
        var (swipe, start) = Pages(root);
        root.Add(new PromptWindowReferenceHandler
        {
            iconRepository = icons,
            blockingMask = mask,
            iconObject = sign,
            titleText = title,
            messageText = message,
            bulletPoints = points,
            buttonParent = buttons,
            buttons = [buttons.PrimaryButton("")],
            singleScreenContainer = sheet,
            swipeScreenContainer = swipe.Node,
            swipeController = swipe,
        });
        var view = canvas.Add(new HelpScreenViewController());
        // Created after the content, the sheet's button comes below it. A second click during the
        // fade does nothing, as CloseWindow returns once the group is no longer interactable.
        foreach (var button in (Button[])[sheet.SecondaryButton("Button.GotIt"), .. start]) button.Click += view.CloseWindow;
        return view;
    }

    private static Node Sheet(Node root)
    {
        var sheet = root.Safe().Card("Sheet", 36, Padding);
        // The height of 100 is only a start, which the fitter replaces with what the content asks
        // for. Pinned 48 above the foot, the sheet grows upwards.
        sheet.Rect.Pin(0.5f, 0, Width, 100, 0, Margin);
        sheet.Add(new SizeFitter { Vertical = Fit.Preferred });
        sheet.Add(new UIPushAway());
        return sheet;
    }

    private static PromptWindowReferenceHandler.BulletPoint Point(Node sheet, int number)
    {
        var row = sheet.Row("Point", 30, alignment: Alignment.UpperLeft);
        var badge = row.Sized("Badge", 66, 66);
        // Half of 66 as radius turns the square badge into a circle.
        badge.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(33), TakesTouches = false });
        var figure = badge.Say("Caption", number.ToString(System.Globalization.CultureInfo.InvariantCulture), "WayColor");
        figure.Align = TextAlign.Centre;
        figure.Weight = 700;
        figure.Node.Rect.Fill();
        var label = row.Say("Body", "");
        // Takes the width that the badge leaves, so that long text wraps beside the number and not
        // under it.
        label.Node.Add(new LayoutElement { FlexibleWidth = 1 });
        return new(row, label);
    }

    private static (HelpSwipeController Swipe, List<Button> Start) Pages(Node root)
    {
        var place = root.Child("Swipe Pages");
        place.Rect.Fill();
        place.Add(new Image { Colour = Theme.Colour(ColorName.ViewBackgroundColor) });
        var content = place.Child("Content");
        content.Rect.Fill();
        var start = new List<Button>();
        for (int i = 0; i < MostPages; i++) start.Add(Page(content));
        var pager = place.Add(new Pager { Content = content.Rect });
        // The controller looks for its pages below its own node when it is created, so they must
        // already hang there.
        return (place.Add(new HelpSwipeController(pager, PageDots.Build(place, MostPages))), start);
    }

    private static Button Page(Node content)
    {
        var page = content.Child("Page");
        page.Rect.Fill();
        var parts = page.Column("Parts", 0);
        parts.Rect.Fill();
        var frame = parts.Child("Picture");
        // Asks for no height of its own and takes what the words leave, so a tall picture cannot
        // push the text off the page. The frame stays when its image is hidden, which keeps the
        // words at the foot.
        frame.Add(new LayoutElement { MinimumHeight = 0, PreferredHeight = 0, FlexibleHeight = 1 });
        frame.Add(new Mask());
        var picture = frame.Child("Image");
        // Covers the frame and overhangs on one axis; the mask above cuts that off.
        // HelpSwipePage.Fill looks for this fitter on the image's node to set the ratio.
        picture.Add(new AspectFitter { Mode = AspectMode.EnvelopeParent });

        var words = parts.Row("Foot", 0, new Padding(60, 60, 60, 96), Alignment.LowerCentre);
        var column = words.Column("Words", 30);
        // At most 1200 wide, and narrower where the screen has less room.
        column.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = 1200, FlexibleWidth = 0 });
        var title = column.Say("Display", "");
        var message = column.Say("Body", "", "SecondInkColor");
        var point = column.Say("Label", "", "WayColor");
        var button = column.PrimaryButton("Button.Start");
        page.Add(new HelpSwipePage
        {
            titleText = title,
            messageText = message,
            bulletPoint = point,
            infoImage = picture.Add(new RawImage { TakesTouches = false }),
            startButton = button.Node,
        });
        return button;
    }
}
