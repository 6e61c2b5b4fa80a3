/*
 * Asks for a permission on a centred card over a dimmed screen, with one button to agree and one
 * to put it off. Setup ties each button to a list of actions for good, and CreatePermissionPopup
 * changes only what these lists hold before it shows the view. So one popup can serve one request
 * after another.
 */
namespace Lumavo.UI.Widgets;

/// <summary>One sentence, one button, and a way round it: asks for the location where tours call by themselves.</summary>
public sealed class GeofencesPopupController : AbstractViewController, IUiComponent
{
    private const float Width = 936;

    private readonly Wired clicked = new(), skipped = new();

    public required TextGraphic notificationLabel { get; init; }
    public required TextGraphic notificationButtonLabel { get; init; }
    public required Button notificationButton { get; init; }
    public required Button skipButton { get; init; }

    public static GeofencesPopupController Build(Node canvas)
    {
        var view = canvas.Child("Geofences Popup");
        view.Rect.Fill();
        view.Add(new Image { Colour = Theme.Colour(ColorName.NotificationDarkColor).WithAlpha(0.45f) });
        var card = view.Card("Card", 36, 60);
        card.Rect.Pin(0.5f, 0.5f, Width, 100);
        card.Add(new SizeFitter { Vertical = Fit.Preferred });
        var label = card.Say("Title", "");
        var button = card.PrimaryButton("");
        return view.Add(new GeofencesPopupController
        {
            notificationLabel = label,
            notificationButton = button,
            notificationButtonLabel = button.Node.Find<TextGraphic>()!,
            skipButton = card.QuietButton("Onboarding.NotNow"),
        });
    }

    protected override void Setup()
    {
        // Takes up the canvas group and hides the view, so the popup stays unseen until it is
        // asked for.
        base.Setup();
        notificationButton.Click += clicked.Raise;
        skipButton.Click += skipped.Raise;
    }

    /// <summary>What earlier callers wanted no longer counts.</summary>
    public void CreatePermissionPopup(string label, string buttonLabel, Action onButtonClick, Action? onSkipClicked)
    {
        // Texts and answers are set before Show, which does nothing to a popup that is already up;
        // a second request then simply takes over the open card.
        notificationLabel.SetTerm(label);
        notificationButtonLabel.SetTerm(buttonLabel);
        Replace(clicked, onButtonClick);
        Replace(skipped, onSkipClicked);
        Show();
    }

    private void Replace(Wired answer, Action? action)
    {
        // Without this a tap would also run the answers of earlier requests.
        answer.RemoveAll();
        if (action is not null) answer.Add(action);
        // Added even when there is no action, so either button closes the popup.
        answer.Add(Hide);
    }
}
