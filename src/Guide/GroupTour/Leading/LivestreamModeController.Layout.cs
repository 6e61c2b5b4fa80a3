namespace Lumavo.General;

public sealed partial class LivestreamModeController
{
    private const float Margin = 72, SignSize = 66;

    /// <summary>Says whose picture it is.</summary>
    private Node liveStreamWatermark = null!;

    public static LivestreamModeController Build(Node root, string appName)
    {
        var canvas = root.Screen("Watermark Canvas", CanvasOrder.Toasts);
        var sign = canvas.Safe().Row("Watermark", 18, alignment: Alignment.MiddleRight);
        sign.Add(new SizeFitter { Horizontal = Fit.Preferred, Vertical = Fit.Preferred });
        sign.Rect.Pin(1, 0, 0, 0, -Margin, Margin);
        sign.Picture("tower-control", SignSize, Colour.White.WithAlpha(0.85f));
        var name = sign.Say("Title", appName);
        (name.Colour, name.Wraps) = (Colour.White.WithAlpha(0.85f), false);
        sign.Active = false;
        return canvas.Add(new LivestreamModeController { liveStreamWatermark = sign });
    }
}
