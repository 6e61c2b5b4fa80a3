using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Facts and small abilities of the simulated device.</summary>
public static class Device
{
    static Device() => Host.OnReset(() =>
    {
        FontScale = 1;
        BoldText = HighContrastText = IsMuted = FullScreen = ShowsKeyboard = false;
        MediaVolume = 10;
        SleepTimeout = 0;
        Vibrated = null;
        TextChanged = null;
        KeyboardHeightChanged = null;
        MapFile = null;
    });

    public static string Model => Screen.Device.Model;
    public static string AppId => "org.lumavo.guide";
    public static int ApiLevel => Screen.Device.ApiLevel;
    public static int MemoryMegabytes => Screen.Device.MemoryMegabytes;
    public static int Cores => Screen.Device.Cores;
    public static int CoreMegahertz => Screen.Device.CoreMegahertz;
    public static int ShaderLevel => Screen.Device.ShaderLevel;
    public static bool SupportsAstc => true;
    public static bool SupportsCompute => true;
    public static bool IsHandheld => true;
    /// <summary>How large the device's owner wants letters to be, from 0.85 to 2.5.</summary>
    public static float FontScale { get; set => ChangeText(ref field, value); } = 1;
    public static bool BoldText { get; set => ChangeText(ref field, value); }
    public static bool HighContrastText { get; set => ChangeText(ref field, value); }

    /// <summary>Letters shall be larger, smaller, bolder or clearer from now on, or the screen was turned and has other room for them.</summary>
    public static event Action? TextChanged;

    /// <summary>The map of the surroundings stored on the device, as GeoJSON; none without one.</summary>
    public static string? MapFile { get; set; }

    /// <summary>Bytes that the engine uses now.</summary>
    public static long MemoryInUse => GC.GetTotalMemory(false);

    /// <summary>Whether a keyboard of the device rises while a text is edited; typing uses the real one all the same.</summary>
    public static bool ShowsKeyboard { get; set; }

    /// <summary>Screen pixels hidden by the simulated keyboard; 0 without it.</summary>
    public static float KeyboardHeight => Keyboard.Height;

    /// <summary>Seconds in which the keyboard rises and sinks.</summary>
    public static float KeyboardSeconds => Keyboard.Seconds;

    /// <summary>
    /// The keyboard begins to rise to this height, or to sink. While a finger touches the screen, sinking isn't told: whoever
    /// presses a button closes the keyboard, and the button mustn't leave the finger.
    /// </summary>
    public static event Action<float>? KeyboardHeightChanged;

    /// <summary>Media volume in whole steps.</summary>
    public static int MediaVolume { get; set => field = Math.Clamp(value, 0, MediaVolumeSteps); } = 10;
    public static int MediaVolumeSteps => 15;

    /// <summary>The device's own bar says for a moment how loud it is.</summary>
    public static void ShowVolume() => VolumeBar.Show();

    /// <summary>The switch on the device's side.</summary>
    public static bool IsMuted { get; set; }

    public static bool FullScreen { get; set; }

    /// <summary>Seconds without touch until the screen sleeps; 0 never.</summary>
    public static float SleepTimeout { get; set; }

    /// <summary>A desktop can't shake: who shows the device may.</summary>
    public static event Action? Vibrated;

    public static void Vibrate() => Vibrated.Raise();

    internal static void TellTextChanged() => TextChanged.Raise();

    internal static void TellKeyboardHeight(float height) => KeyboardHeightChanged.Raise(height);

    private static void ChangeText<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return;
        field = value;
        TellTextChanged();
    }
}

/// <summary>Movement, orientation and brightness.</summary>
public static class Sensors
{
    static Sensors() => Host.OnReset(() =>
    {
        BrightnessChanged = null;
        Acceleration = new(0, -1, 0);
        Brightness = 0.7f;
    });

    /// <summary>In g along the device's axes: upright (0, -1, 0).</summary>
    public static Vector3 Acceleration { get; set; } = new(0, -1, 0);

    public static float Brightness { get; set { if (field == value) return; field = value; BrightnessChanged.Raise(value); } } = 0.7f;

    public static event Action<float>? BrightnessChanged;
}
