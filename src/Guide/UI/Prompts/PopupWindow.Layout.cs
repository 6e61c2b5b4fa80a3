using System.Numerics;

namespace Lumavo.UI.Widgets;

public sealed partial class PopupWindow
{
    private const float Width = 936, Margin = 72;

    public static PopupWindow Build(Node ui)
    {
        var canvas = ui.Screen("Popup Canvas", CanvasOrder.Popups);
        var mask = canvas.Child("Mask");
        mask.Rect.Fill();
        mask.Add(new Image { Colour = Theme.Colour(ColorName.NotificationDarkColor).WithAlpha(0.45f) });
        mask.Add(new CanvasGroup());

        var card = canvas.Card("Popup", 30, 60);
        card.Rect.Pin(0.5f, 0.5f, Width, 100);
        card.Get<RoundedImage>()!.Colour = Theme.Colour(ColorName.PopupBackgroundColor);
        card.Add(new SizeFitter { Vertical = Fit.Preferred });
        card.Add(new CanvasGroup());

        var sign = card.Row("Sign");
        var window = new PromptWindow
        {
            Root = card,
            Mask = mask,
            Icon = sign.Picture("", 90, Theme.Colour("AccentColor")),
            IconPlace = sign,
            Title = card.Say("Title", ""),
            Message = card.Say("Body", "", "SecondInkColor"),
            Input = card.Field(),
            Choice = card.Choice(),
            Date = DatePicker.Build(card),
            Buttons = card.Column("Buttons", 24, new Padding(0, 0, 24, 0)),
            MakeButton = static (under, place, text) => place == 0 ? under.PrimaryButton(text) : under.SecondaryButton(text),
        };
        return canvas.Add(new PopupWindow(window));
    }

    private void Appear()
    {
        window.Root.LocalScale = new Vector3(0.96f);
        window.Root.ScaleTo(1, 0.25f).Eased(Ease.OutCubic);
        foreach (var part in (Node[])[window.Root, window.Mask!])
        {
            var group = part.Get<CanvasGroup>()!;
            group.Alpha = 0;
            group.FadeTo(1, 0.18f);
        }
    }
}
