using System.Numerics;

namespace Lumavo.Engine;

/// <summary>The desktop round the simulated device: what lies behind it, and the mouse where it isn't a finger.</summary>
public static class Desk
{
    private static Vector2 turned;

    static Desk() => Host.OnReset(() =>
    {
        (Backdrop, IsDeviceSmall, Mouse, Turn, turned) = (null, false, default, default, default);
        Size = new(1280, 800);
        Area = default;
        Clicked = null;
    });

    /// <summary>The window in pixels.</summary>
    public static Vector2 Size { get; internal set; } = new(1280, 800);

    /// <summary>The window in pixels of the device, whose screen begins at zero.</summary>
    public static Rectangle Area { get; internal set; }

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

    internal static void AddTurn(Vector2 way) => turned += way;

    internal static void Click(Vector2 point) => Clicked.Raise(point);

    internal static void Step() => (Turn, turned) = (turned, default);
}
