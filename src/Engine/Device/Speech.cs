using System.ComponentModel;
using System.Diagnostics;
using System.Globalization;

namespace Lumavo.Engine;

/// <summary>Speaks through the system's voice, or shows captions.</summary>
public static class Speech
{
    private const float LettersPerSecond = 15, ShortestCaption = 1.5f;
    private const int VoicePitch = 50, WordsPerMinute = 165;

    private static readonly Queue<(string Text, Func<bool>? Holds)> Waiting = [];
    private static CancellationTokenSource? speaking;

    static Speech() => Host.OnReset(() =>
    {
        speaking = null;
        Waiting.Clear();
        Began = null;
        Language = "en";
        Pitch = Rate = 1;
    });

    public static string Language { get; set; } = "en";
    public static float Pitch { get; set; } = 1;
    public static float Rate { get; set; } = 1;
    public static bool IsSpeaking => speaking is not null;

    /// <summary>A sentence begins.</summary>
    public static event Action<string>? Began;

    /// <summary>Ends what was being said; what still waits for its turn comes afterwards.</summary>
    public static void Speak(string text)
    {
        speaking?.Cancel();
        speaking = null;
        if (string.IsNullOrWhiteSpace(text)) return;
        Began.Raise(text);
        var own = speaking = new CancellationTokenSource();
        MainThread.Run(async () =>
        {
            await Say(text, own.Token);
            if (speaking != own) return;
            speaking = null;
            while (Waiting.TryDequeue(out var next))
            {
                if (next.Holds?.Invoke() == false) continue;
                Speak(next.Text);
                return;
            }
        });
    }

    /// <summary>Says it after the present sentence, unless it no longer holds by then.</summary>
    public static void Add(string text, Func<bool>? holds = null)
    {
        if (!IsSpeaking) Speak(text);
        else if (!Waiting.Any(waiting => waiting.Text == text)) Waiting.Enqueue((text, holds));
    }

    public static void Stop()
    {
        Waiting.Clear();
        speaking?.Cancel();
        speaking = null;
    }

    /// <summary>Whoever sits beside a person that listens to the screen reads along, and so does everybody where there is no voice.</summary>
    private static async Task Say(string text, CancellationToken stop)
    {
        var caption = ScreenReader.IsActive ? SpokenCaption.Show(text) : null;
        try
        {
            // Without a window nobody hears a voice, and a test should need none.
            if (!Host.IsStepped && await SayAloud(text, stop)) return;
            caption ??= SpokenCaption.Show(text);
            await Clock.Delay(Math.Max(ShortestCaption, text.Length / LettersPerSecond / Math.Max(Rate, 0.1f)), real: true, stop);
        }
        finally
        {
            caption?.Destroy();
        }
    }

    private static async Task<bool> SayAloud(string text, CancellationToken stop)
    {
        if (Device.IsMuted || Device.MediaVolume == 0 || await Work.Run(() => Record(text)) is not { } wave) return false;
        if (stop.IsCancellationRequested) return true;
        var clip = await AudioClip.Decode(wave, "Speech");
        var node = DeviceLayer.AddCanvas("Voice");
        var source = node.Add(new AudioSource { Clip = clip, IsVoice = true });
        source.Play();
        while (source.IsPlaying && !stop.IsCancellationRequested) await Task.Yield();
        node.Destroy();
        return true;
    }

    /// <summary>None when there is no voice on this computer.</summary>
    private static byte[]? Record(string text)
    {
        var file = Path.GetTempFileName();
        try
        {
            string[] how = ["-w", file, "-v", Language, "-p", Whole(VoicePitch * Pitch), "-s", Whole(WordsPerMinute * Rate), "--", text];
            using var voice = Process.Start(new ProcessStartInfo("espeak-ng", how) { UseShellExecute = false, RedirectStandardError = true })!;
            voice.WaitForExit();
            return voice.ExitCode == 0 ? File.ReadAllBytes(file) : null;
        }
        catch (Win32Exception)
        {
            Log.Info("There is no voice on this computer (espeak-ng): showing captions.");
            return null;
        }
        finally
        {
            File.Delete(file);
        }

        static string Whole(float value) => ((int)value).ToString(CultureInfo.InvariantCulture);
    }
}
