namespace Lumavo.Engine;

/// <summary>The simulated screen reader.</summary>
public static class ScreenReader
{
    static ScreenReader() => Host.OnReset(() =>
    {
        IsEnabled = IsSystemReaderOn = false;
        StateChanged = null;
        FocusChanged = null;
        Focused = null;
    });

    /// <summary>The app's own reading mode.</summary>
    public static bool IsEnabled { get; set { if (field == value) return; field = value; StateChanged.Raise(); } }

    /// <summary>The device's reader, switched in the simulation panel.</summary>
    public static bool IsSystemReaderOn { get; set { if (field == value) return; field = value; StateChanged.Raise(); } }

    public static bool IsActive => IsEnabled && IsSystemReaderOn;

    public static ReaderElement? Focused { get; internal set; }

    public static event Action? StateChanged;
    public static event Action<ReaderElement?>? FocusChanged;

    internal static void Focus(ReaderElement? element)
    {
        Focused = element;
        FocusChanged.Raise(element);
    }
}

/// <summary>Something that the reader can speak.</summary>
public sealed class ReaderElement : Component
{
    public string Text { get; set; } = "";

    /// <summary>Takes the reader's focus and speaks.</summary>
    public void Select(bool repeat = false)
    {
        if (!ScreenReader.IsActive || ScreenReader.Focused == this && !repeat) return;
        ScreenReader.Focus(this);
        Speech.Speak(Text);
    }
}

/// <summary>Elements below it are read together, in order.</summary>
public sealed class ReaderGroup : Component;
