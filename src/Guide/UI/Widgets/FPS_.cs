/*
 * Writes a smoothed frame rate to the text on its own node.
 */
using System.Globalization;

namespace Lumavo.UI;

/// <summary>Frames per second, smoothed.</summary>
public sealed class FPS_ : Component, IUiComponent
{
    private const float Smoothing = 0.5f;

    private float fps = 60;

    protected override void OnUpdate()
    {
        float delta = Clock.Delta;
        if (delta <= 0) return;
        // Long frames weigh more: one of 0.5 s counts half, one of 0.02 s about 4 percent.
        fps += (1 / delta - fps) * Math.Clamp(delta / (delta + Smoothing), 0, 1);
        if (Node.Get<TextGraphic>() is { } text) text.Text = MathF.Round(fps).ToString("0", CultureInfo.InvariantCulture) + "fps";
    }
}
