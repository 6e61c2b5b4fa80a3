namespace Lumavo.Engine;

/// <summary>What concerns all sound.</summary>
public static class Audio
{
    private static Task<AudioOutput?>? opening;
    private static AudioOutput? output;

    static Audio() => Host.OnReset(Reset);

    /// <summary>While the device speaks.</summary>
    private const float Hushed = 0.25f;

    public static float MasterVolume { get; set; } = 1;

    /// <summary>How loud the app may be beside the device's own voice.</summary>
    internal static float AppVolume => Math.Clamp(MasterVolume, 0, 1) * (Speech.IsSpeaking ? Hushed : 1);

    internal static Mixer Mixer { get; } = new();

    internal static List<AudioSource> Sources { get; } = [];

    /// <summary>Each frame: sounds follow their sources, and the frame's time where no device moves them on.</summary>
    internal static void Step()
    {
        if (!Host.IsStepped) opening ??= Task.Run(Open);
        if (output == null && opening is { IsCompletedSuccessfully: true }) output = opening.Result;
        if (output == null) Mixer.Skip(Clock.RealDelta);

        for (var i = Sources.Count - 1; i >= 0; i--) Sources[i].Refresh();
        Mixer.Suspended = !App.HasFocus;
        Mixer.Volume = AudioListener.Current == null || Device.IsMuted ? 0 : (float)Device.MediaVolume / Device.MediaVolumeSteps;
    }

    internal static void Stop()
    {
        opening?.Wait(TimeSpan.FromSeconds(2));
        if (opening is { IsCompletedSuccessfully: true }) opening.Result?.Dispose();
        opening = null;
        output = null;
    }

    private static AudioOutput? Open()
    {
        var opened = AudioOutput.Open(Mixer, out var complaint);
        if (complaint != "") Log.Warning($"There is no sound device: {complaint}");
        return opened;
    }

    private static void Reset()
    {
        MasterVolume = 1;
        Sources.Clear();
        Mixer.Clear();
        Mixer.Suspended = false;
    }
}
