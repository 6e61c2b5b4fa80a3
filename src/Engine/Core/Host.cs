using System.Diagnostics;
using System.Runtime;
using Lumavo.Engine.Rendering;
using SkiaSharp;

namespace Lumavo.Engine;

public enum HostMode
{
    /// <summary>A window for a person; frames follow the real clock.</summary>
    Window,

    /// <summary>Stepped by code; nothing is drawn unless read.</summary>
    Headless,

    /// <summary>Stepped by code with a hidden drawing surface.</summary>
    Offscreen,
}

public sealed record HostOptions
{
    public HostMode Mode { get; init; } = HostMode.Headless;

    /// <summary>The simulated phone or tablet.</summary>
    public DeviceProfile Device { get; init; } = DeviceProfile.Tablet;

    /// <summary>What this running copy stores; several folders act as several devices.</summary>
    public string DataFolder { get; init; } = Path.Combine(Path.GetTempPath(), "lumavo-" + Environment.ProcessId);

    /// <summary>Where the pictures and films lie that a person keeps; none: in the data folder.</summary>
    public string? AlbumFolder { get; init; }

    /// <summary>The address that the program was opened with.</summary>
    public string? LaunchLink { get; init; }

    public bool IsDevelopment { get; init; }

    /// <summary>The window grows with its desktop. Off, it is as large as a picture without a window, and scripts find all in the same places.</summary>
    public bool FitsDesktop { get; init; } = true;

    public string WindowTitle { get; init; } = "Lumavo";

    /// <summary>Which of how many windows that share the desktop, from 1 on; none has it to itself.</summary>
    public (int Number, int Count)? Tile { get; init; }
}

/// <summary>Something that lives beside the app and feeds the device: the simulated place.</summary>
public interface ISurroundings
{
    /// <summary>Step 1: the visitor moves.</summary>
    void Move(float delta);

    /// <summary>Step 2: camera pose, frame, planes, images, anchors, in this order.</summary>
    void Notify();

    /// <summary>The visitor's eye in the place; developer's aids carry it elsewhere.</summary>
    Pose Eye { get; set; }
}

/// <summary>Runs the program frame by frame.</summary>
public static class Host
{
    private static readonly List<Action> Resets = [];
    private static long frameStarted;

    public static HostOptions Options { get; private set; } = new();

    /// <summary>Whether code decides how long a frame is; true without a window.</summary>
    public static bool IsStepped => Options.Mode != HostMode.Window;

    /// <summary>Somebody may look at what the program shows.</summary>
    public static bool IsDrawn => Options.Mode != HostMode.Headless;

    public static bool IsRunning { get; private set; }

    public static ISurroundings? Surroundings { get; set; }

    /// <summary>The main thread's time for the last frame in milliseconds.</summary>
    public static double FrameCost { get; private set; }

    /// <summary>Milliseconds since the frame began.</summary>
    internal static double TimeInFrame => Stopwatch.GetElapsedTime(frameStarted).TotalMilliseconds;

    public static void Start(HostOptions? options = null)
    {
        if (IsRunning) throw new InvalidOperationException("The host is running already.");
        Options = options ?? new();
        IsRunning = true;
        GCSettings.LatencyMode = GCLatencyMode.SustainedLowLatency;
        MainThread.Take();
        Directory.CreateDirectory(Options.DataFolder);
        Files.RemoveUnfinished(Options.DataFolder);
        Files.RemoveUnfinished(Album.Folder);
        Modules.Start();
    }

    /// <summary>One whole frame with exactly this length.</summary>
    public static void Step(double delta)
    {
        if (!App.IsAwake)
        {
            Clock.Skip(delta);
            return;
        }
        frameStarted = Stopwatch.GetTimestamp();
        Clock.Advance(delta);

        Modules.Input();
        Surroundings?.Move(Clock.Delta);

        App.StepFocus();
        MainThread.Step();
        Work.Step();
        Modules.Notices();
        Surroundings?.Notify();

        Timers.Step();
        Routines.Step();
        Contacts.Step();

        Updates.Step();
        Tweens.Step();
        Updates.LateStep();
        Destruction.Step();

        Tweens.Begin();
        Layout.Step();
        Routines.Resume(Wait.Layout);
        Layout.Step();

        Modules.Draw();
        Routines.Resume(Wait.EndOfFrame);
        Scenes.Step();
        FrameCost = TimeInFrame;
    }

    /// <summary>What the window shows, as a PNG file; none when headless.</summary>
    public static byte[]? Screenshot() => Drawing.Screenshot() is { } picture ? ImageFiles.Encode(picture, SKEncodedImageFormat.Png, 100) : null;

    /// <summary>Frames of 1/60 s.</summary>
    public static void Run(double seconds)
    {
        for (int left = (int)Math.Ceiling(seconds * 60 - 1e-6); left > 0; left--) Step(1 / 60.0);
    }

    /// <summary>Steps until the condition holds; false when the limit passed first.</summary>
    public static bool RunUntil(Func<bool> condition, double limit = 30)
    {
        for (int left = (int)Math.Ceiling(limit * 60); left > 0; left--)
        {
            if (condition()) return true;
            Step(1 / 60.0);
        }
        return condition();
    }

    /// <summary>Plays in the window until <see cref="App.Quit"/>.</summary>
    public static void Play()
    {
        while (!App.WantsToQuit) PlayFrame();
    }

    /// <summary>One frame in the window, in step with the real clock.</summary>
    public static void PlayFrame() => Platform.FrameLoop.Frame(
        Drawing.Window is { IsOffscreen: false } window ? window : throw new InvalidOperationException("There is no window; step the host instead."));

    /// <summary>Tells everybody, saves, ends all scenes and gives back the devices.</summary>
    public static void Quit()
    {
        if (!IsRunning) return;
        App.TellQuit();
        Preferences.Save();
        Scenes.EndAll();
        Modules.Stop();
        // The window has gone by now, so nobody sits before one that stands still.
        Work.AwaitEnd();
        IsRunning = false;
    }

    /// <summary>Called at every <see cref="Reset"/>, for the app's static state too.</summary>
    public static void OnReset(Action action)
    {
        lock (Resets) Resets.Add(action);
    }

    /// <summary>Returns all static state to that of a new process.</summary>
    public static void Reset()
    {
        Quit();
        Action[] all;
        lock (Resets) all = [.. Resets];
        foreach (var reset in all) reset();
        Updates.Reset();
        Destruction.Reset();
        MainThread.Reset();
        Surroundings = null;
        Options = new();
    }
}
