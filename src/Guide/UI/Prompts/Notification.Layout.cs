namespace Lumavo.UI.Widgets;

public sealed partial class Notification
{
    private const float Width = 984, Margin = 36;

    private RoundedImage background = null!;

    public static Notification Build(Node ui)
    {
        var canvas = ui.Screen("Notification Canvas", CanvasOrder.Toasts);
        var place = canvas.Safe().Child("Place");
        place.Rect.Pin(0.5f, 1, Width, 300, 0, -Margin);

        var banner = place.Row("Notification", 36, new Padding(48, 42));
        banner.Rect.Pin(0.5f, 1, Width, 100);
        banner.Add(new SizeFitter { Vertical = Fit.Preferred });
        var background = banner.Add(new RoundedImage { Radii = new(Pieces.ButtonRadius) });
        banner.Add(new Shadow());
        var ink = Theme.Colour(ColorName.InfoOverlayHighlightColorForeground);
        var icon = banner.Picture("", 66, ink);
        var words = banner.Column("Words", 9);
        words.Add(new LayoutElement { FlexibleWidth = 1 });

        var window = new PromptWindow
        {
            Root = banner,
            Icon = icon,
            Title = words.Say("Label", "", nameof(ColorName.InfoOverlayHighlightColorForeground)),
            Message = words.Say("Caption", "", nameof(ColorName.InfoOverlayHighlightColorForeground)),
            Buttons = banner.Row("Buttons"),
            MakeButton = static (under, _, text) => under.QuietButton(text, colour: nameof(ColorName.InfoOverlayHighlightColorForeground)),
        };
        var notification = canvas.Add(new Notification(window) { background = background });
        banner.Add(new Button { Face = background }).Click += notification.TouchToDismiss;
        return notification;
    }
}
