using System.Numerics;

namespace Lumavo.Engine;

public enum DeviceClass { Phone, Tablet }

public enum ScreenOrientation { Automatic, Portrait, LandscapeLeft, LandscapeRight }

/// <summary>The simulated device as it is held upright.</summary>
public sealed record DeviceProfile
{
    public required string Name { get; init; }
    public required DeviceClass Class { get; init; }
    public required int Width { get; init; }
    public required int Height { get; init; }
    public required float Dpi { get; init; }

    /// <summary>Pixels lost at the left, right, top and bottom edge to rounded corners and the camera.</summary>
    public Padding SafeMargins { get; init; }

    public bool StartsTurned { get; init; }

    public required string Model { get; init; }
    public int ApiLevel { get; init; } = 35;
    public int MemoryMegabytes { get; init; } = 8192;
    public int Cores { get; init; } = 8;
    public int CoreMegahertz { get; init; } = 2800;

    /// <summary>As content asks for it: 50 stands for everything that the engine draws.</summary>
    public int ShaderLevel { get; init; } = 50;

    public static readonly DeviceProfile Phone = new()
    {
        Name = "Phone", Model = "Lumavo Phone", Class = DeviceClass.Phone, Width = 1080, Height = 2340, Dpi = 420, SafeMargins = new(0, 0, 96, 48),
    };

    public static readonly DeviceProfile SmallPhone = new()
    {
        Name = "Small phone", Model = "Lumavo Phone S", Class = DeviceClass.Phone, Width = 1080, Height = 1920, Dpi = 420, SafeMargins = new(0, 0, 72, 0),
    };

    public static readonly DeviceProfile Tablet = new()
    {
        Name = "Tablet", Model = "Lumavo Tablet", Class = DeviceClass.Tablet,
        Width = 1600, Height = 2560, Dpi = 280, StartsTurned = true, SafeMargins = new(0, 0, 40, 24),
    };
}

/// <summary>The simulated device's screen in its own pixels, however large the window shows it.</summary>
public static class Screen
{
    private static ScreenOrientation held;

    static Screen() => Host.OnReset(() => Orientation = held = ScreenOrientation.Automatic);

    public static DeviceProfile Device => Host.Options.Device;

    public static int Width { get; private set; }
    public static int Height { get; private set; }
    public static Vector2 Size => new(Width, Height);
    public static float Dpi => Device.Dpi;

    /// <summary>Screen pixels per UI unit that suit the device: a unit is one pixel of the phone.</summary>
    public static float UnitScale => Device.Class == DeviceClass.Phone ? 1 : 0.67f;

    /// <summary>The part of the screen free of corners and cut-outs.</summary>
    public static Rectangle SafeArea { get; private set; }

    public static bool Holds(Vector2 place) => new Rectangle(0, 0, Width, Height).Contains(place);

    /// <summary>An orientation fixed by the app; automatic follows the hand.</summary>
    public static ScreenOrientation Orientation { get; set; }

    /// <summary>How the device is really shown: never automatic.</summary>
    public static ScreenOrientation Shown { get; private set; } = ScreenOrientation.Portrait;

    public static bool IsTurned => Shown != ScreenOrientation.Portrait;

    /// <summary>The visitor's hand turns the device.</summary>
    public static void Hold(ScreenOrientation orientation) => held = orientation;

    /// <summary>Takes over what was turned since the last frame.</summary>
    internal static void Step()
    {
        var hand = held != ScreenOrientation.Automatic ? held
            : Device.StartsTurned ? ScreenOrientation.LandscapeLeft : ScreenOrientation.Portrait;
        Shown = Orientation == ScreenOrientation.Automatic ? hand : Orientation;
        int heightBefore = Height;
        (Width, Height) = IsTurned ? (Device.Height, Device.Width) : (Device.Width, Device.Height);
        var m = Device.SafeMargins;
        var margins = Shown switch
        {
            ScreenOrientation.LandscapeLeft => new Padding(m.Top, m.Bottom, m.Right, m.Left),
            ScreenOrientation.LandscapeRight => new Padding(m.Bottom, m.Top, m.Left, m.Right),
            _ => m,
        };
        SafeArea = new(margins.Left, margins.Bottom, Width - margins.Left - margins.Right, Height - margins.Top - margins.Bottom);
        if (Height != heightBefore) Engine.Device.TellTextChanged();
    }
}
