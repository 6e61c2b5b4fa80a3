using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>The engine's parts that take a turn in every frame, in their order.</summary>
internal static class Modules
{
    /// <summary>Opens what the host's mode asks for.</summary>
    public static void Start()
    {
        Preferences.Load();
        Screen.Step();
        Drawing.Start(Host.Options.Mode);
    }

    /// <summary>Step 1.</summary>
    public static void Input()
    {
        Screen.Step();
        InputFeed.Step();
        Desk.Step();
    }

    /// <summary>Step 2: media, location and device notices.</summary>
    public static void Notices()
    {
        Location.Step();
        Keyboard.Step();
        Audio.Step();
        VideoPlayer.StepAll();
    }

    /// <summary>Step 10.</summary>
    public static void Draw() => Drawing.Step();

    public static void Stop()
    {
        Browser.Stop();
        Audio.Stop();
        Drawing.Stop();
    }
}
