/*
 * Builds the banner's nodes and connects them to the Notification that moves them. Build nests the
 * banner in a fixed place at the top of the screen, fills it with sign, words and buttons, and
 * hands these to a PromptWindowReferenceHandler, through which the rest of the class reaches them.
 * The Notification itself sits on the canvas, so only the banner below it slides.
 */
namespace Lumavo.UI.Widgets;

public sealed partial class Notification
{
    private const float Width = 984, Margin = 36, ButtonHeight = 126;
    private const string Ink = nameof(ColorName.InfoOverlayHighlightColorForeground);
    private const int MostButtons = 2;

    private RoundedImage notificationBackground = null!;

    public static Notification Build(Node ui, IconRepository.IconRepository icons)
    {
        var canvas = ui.Screen("Notification Canvas", CanvasOrder.Banners);
        var place = canvas.Safe().Child("Place");
        // The margin belongs to the place and not to the banner, so the banner rests at (0, 0),
        // where _Show slides it.
        place.Rect.Pin(0.5f, 1, Width, 300, 0, -Margin);

        var banner = place.Column("Notification", 36, new Padding(48, 42));
        banner.Rect.Pin(0.5f, 1, Width, 100);
        // The height follows the content, so a long message makes the banner taller than the 100
        // it starts with.
        banner.Add(new SizeFitter { Vertical = Fit.Preferred });
        var background = banner.Add(new RoundedImage { Radii = new(Pieces.ButtonRadius) });
        banner.Add(new Shadow());
        var top = banner.Row("Top", 36);
        var sign = top.Row("Sign");
        sign.Picture("", 66, Theme.Colour(Ink));
        var words = top.Column("Words", 9);
        words.Add(new LayoutElement { FlexibleWidth = 1 });
        var title = words.Say("Label", "", Ink);
        var message = words.Say("Caption", "", Ink);
        title.SaidAsNews();
        message.SaidAsNews();
        var buttons = banner.Row("Buttons", 24);
        banner.Add(new PromptWindowReferenceHandler
        {
            iconRepository = icons,
            iconObject = sign,
            titleText = title,
            messageText = message,
            buttonParent = buttons,
            buttons = [.. Enumerable.Range(0, MostButtons).Select(_ => Answer(buttons))],
        });
        var notification = canvas.Add(new Notification { notificationBackground = background });
        // The whole banner takes the touch, and TouchToDismiss decides whether it counts. The
        // notification has to exist before it can be attached here.
        banner.Add(new Button { Face = background }).Click += notification.TouchToDismiss;
        return notification;
    }

    /// <summary>The banner's colours the other way round.</summary>
    private static Button Answer(Node buttons)
    {
        var node = buttons.Sized("Answer", float.NaN, ButtonHeight);
        // Equal flexible widths let the visible buttons share the row evenly.
        node.Get<LayoutElement>()!.FlexibleWidth = 1;
        var face = node.Add(new RoundedImage { Colour = Theme.Colour(Ink), Radii = new(Pieces.PictureRadius) });
        // Show later gives this label the banner's background colour, so that it stands out from
        // the face, which has the colour of the banner's text.
        var label = node.Say("Label", "");
        label.Align = TextAlign.Centre;
        label.Node.Rect.Fill(24, 24, 0, 0);
        return node.Add(new Button { Face = face });
    }
}
