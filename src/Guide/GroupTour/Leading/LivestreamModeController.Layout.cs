/*
 * Builds the sign that is shown over a clean screen, with an icon and the app's name. The sign is
 * also the mode's memory: IsClean reads whether it is active, and SetLiveStreamMode switches it.
 */
namespace Lumavo.General;

public sealed partial class LivestreamModeController
{
    private const float Margin = 48, SignSize = 54;

    /// <summary>Says whose picture it is.</summary>
    private Node liveStreamWatermark = null!;

    public static LivestreamModeController Build(Node root, string appName)
    {
        var canvas = root.Screen("Watermark Canvas", CanvasOrder.Toasts);
        var sign = canvas.Safe().Row("Watermark", 18, new Padding(36, 24), Alignment.MiddleRight);
        // Takes no touches, so what lies beneath the sign can still be used.
        sign.Add(new RoundedImage { Colour = Theme.Colour(ColorName.ViewForegroundColor).WithAlpha(0.4f), Radii = new(Pieces.ButtonRadius), TakesTouches = false });
        sign.Add(new SizeFitter { Horizontal = Fit.Preferred, Vertical = Fit.Preferred });
        sign.Rect.InReadingOrder().Pin(1, 0, 0, 0, -Margin, Margin);
        sign.Picture("tower-control", SignSize, Colour.White);
        var name = sign.Say("Body", appName);
        (name.Colour, name.Wraps) = (Colour.White, false);
        // Must start inactive, or the first call to switch the mode on would find it on already
        // and hide nothing.
        sign.Active = false;
        return canvas.Add(new LivestreamModeController { liveStreamWatermark = sign });
    }
}
