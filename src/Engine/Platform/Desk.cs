using System.Numerics;

namespace Lumavo.Engine;

/// <summary>The desktop round the simulated device: what lies behind it, and the mouse where it isn't a finger.</summary>
public static class Desk
{
    /// <summary>Rim and margin round the device as shares of its screen's middling side.</summary>
    internal const float RimShare = 0.0085f;

    private const float MarginShare = 0.016f;

    /// <summary>Room for a line of words below the device, as a share of the window's height.</summary>
    private const float FootShare = 0.034f;

    /// <summary>Height of a device that hangs in the hand, as a share of the window's.</summary>
    private const float SmallShare = 0.42f;

    private static Vector2 turned;

    static Desk() => Host.OnReset(() =>
    {
        (Backdrop, IsDeviceSmall, Mouse, Turn, turned) = (null, false, default, default, default);
        (Size, Area, DevicePlace) = (UsualSize, default, (0, 0, 1, 1));
        Clicked = null;
    });

    /// <summary>Of a picture without a window, and of a window before it fits its desktop.</summary>
    public static Vector2 UsualSize { get; } = new(1280, 800);

    /// <summary>The window in pixels.</summary>
    public static Vector2 Size { get; private set; } = UsualSize;

    /// <summary>The window in pixels of the device, whose screen begins at zero.</summary>
    public static Rectangle Area { get; private set; }

    /// <summary>The device's screen in window pixels, origin bottom-left.</summary>
    internal static (int X, int Y, int Width, int Height) DevicePlace { get; private set; } = (0, 0, 1, 1);

    /// <summary>Fills the window behind the device; none shows a plain desk.</summary>
    public static RenderTexture? Backdrop { get; set; }

    /// <summary>The device hangs in the hand: it is shown small in a corner.</summary>
    public static bool IsDeviceSmall { get; set; }

    /// <summary>In window pixels, origin bottom-left.</summary>
    public static Vector2 Mouse { get; internal set; }

    /// <summary>How far the mouse went in this frame with its right button held.</summary>
    public static Vector2 Turn { get; private set; }

    /// <summary>The left button was pressed beside the device, at this window pixel.</summary>
    public static event Action<Vector2>? Clicked;

    /// <summary>From a window pixel to a device pixel; what lies beside the screen has such pixels, too.</summary>
    public static Vector2 ToDevice(Vector2 point) => Area.Position + point * Area.Size / Size;

    /// <summary>Whether a finger at this device pixel touches the screen, or a panel beside it.</summary>
    public static bool TakesTouch(Vector2 place) =>
        Screen.Holds(place) || Pointer.HitTest(place)?.Above<Canvas>() is { Root.IsOnDesk: true };

    /// <summary>Presses the bare desk, as the left button does.</summary>
    public static void Click(Vector2 point) => Clicked.Raise(point);

    /// <summary>Fits the device's screen into the window, in whole pixels and never larger than it is.</summary>
    internal static void Fit(Vector2 window, Vector2 device)
    {
        if (device.X <= 0 || device.Y <= 0) return;
        float margin = 2 * (RimShare + MarginShare) * MathF.Sqrt(device.X * device.Y), foot = FootShare * window.Y;
        float scale = Math.Min(1, Math.Min(window.X / (device.X + margin), (window.Y - foot) / (device.Y + margin)));
        if (IsDeviceSmall) scale *= SmallShare;
        int width = Math.Max(1, (int)MathF.Round(device.X * scale)), height = Math.Max(1, (int)MathF.Round(device.Y * scale));
        int edge = (int)(margin * scale);
        DevicePlace = IsDeviceSmall
            ? ((int)window.X - width - edge, edge, width, height)
            : (((int)window.X - width) / 2, (int)(window.Y - height + foot) / 2, width, height);
        float perPixel = device.X / width;
        (Size, Area) = (window, new(-DevicePlace.X * perPixel, -DevicePlace.Y * perPixel, window.X * perPixel, window.Y * perPixel));
    }

    internal static void AddTurn(Vector2 way) => turned += way;

    internal static void Step() => (Turn, turned) = (turned, default);
}
