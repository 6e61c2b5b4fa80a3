namespace Lumavo.Engine;

/// <summary>The running program as the device sees it: focus, memory, end.</summary>
public static class App
{
    /// <summary>Changes of focus that the app hasn't heard of yet; it hears each, also of two between the same frames.</summary>
    private static readonly Queue<bool> Untold = new([true]);

    private static bool hasFocus = true;
    private static bool lastFrameRan;

    static App() => Host.OnReset(Reset);

    public static string Name => "Lumavo";

    /// <summary>Concerns logs and developer panels only.</summary>
    public static bool IsDevelopment => Host.Options.IsDevelopment;

    /// <summary>Lost only when the window is minimised or the simulated device goes to the background.</summary>
    public static bool HasFocus => hasFocus;

    public static event Action<bool>? FocusChanged;
    public static event Action? Quitting;
    public static event Action? LowMemory;

    /// <summary>False from one frame after focus was lost until it returns: no frames run.</summary>
    internal static bool IsAwake => hasFocus || !lastFrameRan;

    /// <summary>Sends the simulated device to the background or brings it back.</summary>
    public static void SetFocus(bool focus)
    {
        if (hasFocus == focus) return;
        hasFocus = focus;
        Untold.Enqueue(focus);
        lastFrameRan = false;
    }

    public static void TellLowMemory()
    {
        LowMemory.Raise();
        Tell(Callback.LowMemory);
    }

    /// <summary>Ends the program after this frame.</summary>
    public static void Quit() => WantsToQuit = true;

    public static bool WantsToQuit { get; private set; }

    /// <summary>No frame follows any more: whatever is to last must be done inside the call.</summary>
    public static bool IsQuitting { get; private set; }

    internal static void StepFocus()
    {
        if (!hasFocus && Untold.Count == 0) lastFrameRan = true;
        if (Clock.Frame < 2) return;
        while (Untold.TryDequeue(out bool focus))
        {
            FocusChanged.Raise(focus);
            Tell(Callback.Focus, focus);
            if (!focus) Preferences.Save();
        }
    }

    internal static void TellQuit()
    {
        IsQuitting = true;
        Quitting.Raise();
        Tell(Callback.Quit);
    }

    private static void Tell(Callback callback, bool argument = false)
    {
        foreach (var root in Scenes.AllRoots())
            foreach (var node in root.Below(includeInactive: false).ToArray()) node.Tell(callback, argument);
    }

    private static void Reset()
    {
        hasFocus = true;
        Untold.Clear();
        Untold.Enqueue(true);
        lastFrameRan = WantsToQuit = IsQuitting = false;
        FocusChanged = null;
        Quitting = null;
        LowMemory = null;
    }
}
