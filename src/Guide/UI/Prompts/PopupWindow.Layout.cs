/*
 * Builds the modal window's node tree in code and animates its coming and going. Build lays a veil
 * over a canvas of its own, centres a card on it and hands the card's parts to a
 * PromptWindowReferenceHandler, through which the rest of the prompt reaches them. Appear runs
 * after the parts have been filled, Clear after they have been hidden, and both drive the
 * CanvasGroup of the same mask.
 */
using System.Numerics;

namespace Lumavo.UI.Widgets;

public sealed partial class PopupWindow
{
    private const float Width = 936, WidthForLargeLetters = 1032, FadeSeconds = 0.18f;
    /// <summary>
    /// Fill pairs buttons with descriptions one by one, so a sixth description in a request gets no
    /// button.
    /// </summary>
    private const int MostButtons = 5, Padding = 60, Margin = 24;

    public static PopupWindow Build(Node ui, IconRepository.IconRepository icons)
    {
        var canvas = ui.Screen("Popup Canvas", CanvasOrder.Popups);
        var mask = canvas.Veil();

        var place = canvas.Safe().Child("Place");
        place.Rect.Fill();
        place.Add(new KeepsAboveKeyboard());
        place.Add(new HorizontalLayout { Padding = new(Margin), Alignment = Alignment.MiddleCentre });
        var card = place.Card("Popup", 30, Padding);
        // The value of the assignment is the colour, so ground is a colour and not the image.
        var ground = card.Get<RoundedImage>()!.Colour = Theme.Colour(ColorName.PopupBackgroundColor);
        var room = card.Add(new LayoutElement { FlexibleWidth = 0 });
        // A letter scale of 1 gives 936, and anything above it, such as 1.2, gives 1032.
        card.Add(new LetterWatch(letters => room.PreferredWidth = letters > 1 ? WidthForLargeLetters : Width));
        card.Add(new CanvasGroup());
        card.Add(new PopUpReader { blockBackButon = true });

        var content = card.ScrollingFirst("Content", ground, 30);
        var picture = content.Column("Picture");
        var image = picture.Child("Image");
        image.Add(new RoundedImage { Radii = new(Pieces.PictureRadius), TakesTouches = false });
        image.Add(new LayoutElement());
        image.Add(new ImageAspectLayoutFitter());
        var sign = content.Row("Sign");
        sign.Picture("", 90, Theme.Colour("AccentColor"));
        var title = content.Say("Title", "");
        var message = content.Say("Body", "", "SecondInkColor");
        var field = card.Field();
        var choice = card.Column("Choice").Choice().Growing();
        var date = DatePicker.Build(card);
        var buttons = card.Scrolling("Buttons", float.PositiveInfinity, 24);
        buttons.Get<VerticalLayout>()!.Padding = new(0, 0, 24, 0);
        var answers = Answers.Build(buttons);
        card.Add(new PromptWindowReferenceHandler
        {
            iconRepository = icons,
            blockingMask = mask,
            imageContainer = picture,
            iconObject = sign,
            titleText = title,
            messageText = message,
            inputField = field,
            dropdownField = choice,
            datePickerField = date,
            buttonParent = buttons.Parent,
            buttons = [.. Enumerable.Range(0, MostButtons).Select(place => place == 0 ? answers.PrimaryButton("") : answers.SecondaryButton(""))],
        });
        // Has to come after the card: OnCreated searches this node for the handler and uses it
        // without a null check.
        return canvas.Add(new PopupWindow());
    }

    private void Appear()
    {
        var card = _referenceHandler.Node;
        card.LocalScale = new Vector3(0.96f);
        card.ScaleTo(1, 0.25f).Eased(Ease.OutCubic);
        // Clear leaves the mask's group without BlocksInput, so it has to be set again for each
        // showing.
        foreach (var part in (Node[])[card, _referenceHandler.blockingMask!])
        {
            var group = part.Get<CanvasGroup>()!;
            Tweens.Kill(part);
            (group.Alpha, group.BlocksInput) = (0, true);
            group.FadeTo(1, FadeSeconds);
        }
        Timers.After(FadeSeconds, card.Get<PopUpReader>()!.ReadFirstItem);
    }

    /// <summary>What lay behind the window comes back softly, and can be touched at once.</summary>
    private void Clear()
    {
        // The base HidePromptUI has just switched the mask off, so it is switched on again to be
        // seen fading.
        var mask = _referenceHandler.blockingMask!;
        var group = mask.Get<CanvasGroup>()!;
        (mask.Active, group.BlocksInput) = (true, false);
        group.FadeTo(0, 0.15f).WhenDone(() => mask.Active = false);
    }
}
