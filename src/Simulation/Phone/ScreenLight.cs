using Lumavo.Engine;

namespace Lumavo.Simulation.Phone;

/// <summary>Darkens the device's picture when its brightness is turned down. What the device itself shows stays readable.</summary>
internal sealed class ScreenLight
{
    /// <summary>From here on upwards a desktop's screen shows no difference.</summary>
    private const float Plain = 0.7f;

    private const int BelowPanels = -2;

    private CanvasGroup? shade;

    public void Step()
    {
        float dark = Math.Clamp(1 - Sensors.Brightness / Plain, 0, 1);
        if (!shade.Exists() && dark > 0) shade = Build();
        if (shade.Exists()) shade.Alpha = dark;
    }

    private static CanvasGroup Build()
    {
        var root = DeviceLayer.AddCanvas("Screen Light", BelowPanels);
        var cover = root.Child("Shade");
        cover.Rect.Fill();
        cover.Add(new Image { Colour = Colour.Black, TakesTouches = false });
        return cover.Add(new CanvasGroup { BlocksInput = false });
    }
}
