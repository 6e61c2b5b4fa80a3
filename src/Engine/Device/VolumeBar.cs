/*
 * Show builds the canvas and bar if none is shown, and otherwise only moves the deadline on.
 * OnUpdate follows the media volume each frame until the deadline, then fades the bar out and
 * destroys its node. The static field holds the bar only until that fade begins.
 */
namespace Lumavo.Engine;

/// <summary>The device's own bar at the edge of the screen that shows for a moment how loud it is.</summary>
internal sealed class VolumeBar : Component
{
    private const float Width = 144, Height = 720, Margin = 48, IconSize = 66, Seconds = 0.2f;
    private const double Rest = 2;

    private static VolumeBar? shown;

    private readonly Image fill;
    private readonly IconImage sign;
    private readonly CanvasGroup group;
    /// <summary>
    /// In Clock.RealTime. Show must set it before the first OnUpdate, since the initial 0 would end
    /// the bar at once.
    /// </summary>
    private double end;

    static VolumeBar() => Host.OnReset(() => shown = null);

    private VolumeBar(Node root)
    {
        group = root.Add(new CanvasGroup { Alpha = 0, BlocksInput = false });
        var bar = root.Child("Bar");
        bar.Rect.Pin(1, 0.5f, Width, Height, -Margin);
        bar.Add(new RoundedImage { Colour = Colour.White, Radii = new(Width / 2) });
        bar.Add(new Shadow());
        var level = bar.Child("Level");
        level.Rect.Fill();
        fill = level.Add(new RoundedImage { Colour = DeviceLook.On, Radii = new(Width / 2), FillKind = FillKind.Vertical });
        var icon = bar.Icon("volume-2", IconSize, DeviceLook.Third);
        icon.Rect.Pin(0.5f, 0, IconSize, IconSize, 0, Margin);
        sign = icon.Get<IconImage>()!;
    }

    /// <summary>Anew, or longer.</summary>
    public static void Show()
    {
        if (shown.OrNull() is null)
        {
            var root = DeviceLayer.AddCanvas("Volume", order: 1);
            shown = root.Add(new VolumeBar(root));
            shown.group.FadeTo(1, Seconds);
        }
        shown!.end = Clock.RealTime + Rest;
    }

    protected override void OnUpdate()
    {
        float share = (float)Device.MediaVolume / Device.MediaVolumeSteps;
        fill.Fill = share;
        sign.Name = share > 0 ? "volume-2" : "volume-x";
        // White once the level passes the icon's middle at 48 + 33 = 81 of 720, which is a share
        // above 0.1125.
        sign.Colour = share * Height > Margin + IconSize / 2 ? Colour.White : DeviceLook.Third;
        // What follows runs once: the infinite end stops later frames of the fade here, and
        // clearing shown lets a Show during the fade build a new bar.
        if (Clock.RealTime < end) return;
        (end, shown) = (double.PositiveInfinity, null);
        group.FadeTo(0, Seconds).WhenDone(Node.Destroy);
    }
}
