/*
 * Build sets up a single card over a shade that covers the screen, and ShowOverlay refills it for
 * each message before showing it. The card's quiet button and a press on the shade only hide it;
 * the optional button runs the caller's action first.
 */
namespace Lumavo.UI;

/// <summary>Says what is missing and, where something can be done about it, offers that.</summary>
public sealed class PermissionPopupOverlayController(TextGraphic indicationLabel, Button optionalButton) : AbstractViewController, IUiComponent
{
    private const float Width = 984;

    public static PermissionPopupOverlayController Build(Node ui)
    {
        var canvas = ui.Screen("Missing Right Canvas", CanvasOrder.Popups);
        var root = canvas.Child("Missing Right");
        root.Rect.Fill();
        var shade = root.Add(new Image { Colour = Theme.Colour(ColorName.ViewForegroundColor).WithAlpha(0.36f) });
        var card = root.Safe().Card("Card", 36, 60);
        card.Rect.Pin(0.5f, 0.5f, Width, 100);
        card.Add(new SizeFitter { Vertical = Fit.Preferred });
        card.Add(new TouchSurface());
        var label = card.Say("Body", "");
        var view = root.Add(new PermissionPopupOverlayController(label, card.PrimaryButton("Button.OpenSettings")) { ClosesOnBack = true });
        card.QuietButton("Button.NotNow", view.Hide);
        root.Add(new Button { Face = shade, PressedTint = Colour.White }).Click += view.Hide;
        return view;
    }

    public void ShowOverlay(string label, Action? onOptionalButtonClicked)
    {
        indicationLabel.SetTerm(label);
        // With a null action the card only informs, and the quiet button remains.
        optionalButton.Node.Active = onOptionalButtonClicked is not null;
        // The view is reused, so a new event drops the handler of the call before; otherwise its
        // action would run along with this one.
        optionalButton.Click = new();
        if (onOptionalButtonClicked is { } action)
            optionalButton.Click += () =>
            {
                action();
                optionalButton.Node.Active = false;
                Hide();
            };
        Show();
    }
}
