/*
 * Builds a card near the foot of the canvas with a title, a text, a progress bar, a video player
 * and two buttons, and decides whether it may appear. Build exposes these parts as properties for
 * the code that uses the card. ShowIfInAR checks the place first and then leaves the animation to
 * the inherited Show.
 */
namespace Lumavo.UI.Widgets;

/// <summary>Leads through one step in the camera view; who uses it fills the parts.</summary>
public sealed class ModalPanelBehaviour : AbstractViewController, IUiComponent
{
    private const float Width = 984;

    public required TextGraphic titleText { get; init; }
    public required TextGraphic subtext { get; init; }
    public required Slider progressBar { get; init; }
    public required Node doneButton { get; init; }
    public required Node cancelButton { get; init; }
    public required VideoPlayer videoPlayer { get; init; }

    public static ModalPanelBehaviour Build(Node canvas)
    {
        var card = canvas.Safe().Card("Modal Panel", 30, 60);
        card.Rect.Pin(0.5f, 0, Width, 100, 0, 48);
        card.Add(new SizeFitter { Vertical = Fit.Preferred });
        var title = card.Say("Title", "");
        var text = card.Say("Body", "", "SecondInkColor");
        var bar = card.SlideBar();
        // The slider only displays progress: it takes no input, has no handle, and its white tint
        // keeps it from looking disabled.
        bar.Interactable = false;
        bar.DisabledTint = Colour.White;
        bar.Handle!.Node.Active = false;
        return card.Add(new ModalPanelBehaviour
        {
            titleText = title,
            subtext = text,
            progressBar = bar,
            doneButton = card.PrimaryButton("Button.Okay").Node,
            cancelButton = card.QuietButton("Button.Cancel").Node,
            videoPlayer = card.Add(new VideoPlayer()),
        });
    }

    /// <summary>Comes only at places that are found by their anchors; goes in any case.</summary>
    public void ShowIfInAR(bool show, Action? onFadeComplete)
    {
        var global = Global.Instance;
        // Only a show is checked, so the card can still be closed after AR has ended or the
        // station has changed. A refused show returns without calling onFadeComplete.
        if (show && (global?.arCalibrationManager is not { IsAREnabled: true } || global.contentManager.currentStation is not { useCloudAnchors: true })) return;
        // A finished hide leaves the node inactive, so it is woken before Show.
        Node.Active = true;
        Show(show, onFadeComplete);
    }
}
