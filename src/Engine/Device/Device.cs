using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Facts and small abilities of the simulated device.</summary>
public static class Device
{
    public static string Model => throw new NotImplementedException();
    public static string AppId => "org.lumavo.guide";
    public static int ApiLevel => throw new NotImplementedException();
    public static int MemoryMegabytes => throw new NotImplementedException();
    public static int Cores => throw new NotImplementedException();
    public static int CoreMegahertz => throw new NotImplementedException();
    public static int ShaderLevel => throw new NotImplementedException();
    public static bool SupportsAstc => throw new NotImplementedException();
    public static bool SupportsCompute => throw new NotImplementedException();
    public static bool IsHandheld => true;
    public static float FontScale { get; set; } = 1;
    public static bool BoldText { get; set; }
    public static bool HighContrastText { get; set; }

    /// <summary>Bytes that the engine uses now.</summary>
    public static long MemoryInUse => GC.GetTotalMemory(false);

    /// <summary>Screen pixels hidden by the simulated keyboard; 0 without it.</summary>
    public static float KeyboardHeight => throw new NotImplementedException();

    /// <summary>Media volume in whole steps.</summary>
    public static int MediaVolume { get; set; } = 10;
    public static int MediaVolumeSteps => 15;

    /// <summary>The switch on the device's side.</summary>
    public static bool IsMuted { get; set; }

    public static bool FullScreen { get; set; }

    /// <summary>Seconds without touch until the screen sleeps; 0 never.</summary>
    public static float SleepTimeout { get; set; }

    public static void Vibrate() => throw new NotImplementedException();
}

/// <summary>Movement, orientation and brightness.</summary>
public static class Sensors
{
    /// <summary>In g along the device's axes: upright (0, -1, 0).</summary>
    public static Vector3 Acceleration { get; set; } = new(0, -1, 0);

    public static float Brightness { get; set { if (field == value) return; field = value; BrightnessChanged.Raise(value); } } = 0.7f;

    public static event Action<float>? BrightnessChanged;
}

public static class Clipboard
{
    public static string Text { get; set; } = "";
}

/// <summary>Speaks through the system's voice, or shows captions.</summary>
public static class Speech
{
    public static string Language { get; set; } = "en";
    public static float Pitch { get; set; } = 1;
    public static float Rate { get; set; } = 1;
    public static bool IsSpeaking => throw new NotImplementedException();

    public static void Speak(string text) => throw new NotImplementedException();
    public static void Stop() => throw new NotImplementedException();
}

/// <summary>Addresses that leave the program or open it.</summary>
public static class Links
{
    /// <summary>The address that the program was opened with.</summary>
    public static string? Launch => Host.Options.LaunchLink;

    /// <summary>A link opened while the program runs.</summary>
    public static event Action<string>? Opened;

    /// <summary>Only absolute http, https, mailto and tel addresses, never through a shell; false when refused.</summary>
    public static bool Open(string address) => throw new NotImplementedException();

    internal static void TellOpened(string address) => Opened.Raise(address);
}
