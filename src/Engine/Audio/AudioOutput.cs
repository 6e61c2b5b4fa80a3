/*
 * Opens an SDL playback stream of stereo floats and fills it from the mixer whenever SDL asks for
 * more. The static callback reaches the mixer through a GCHandle passed as user data, so that
 * handle must outlive the stream.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Lumavo.Engine;

/// <summary>Lets the sound device pull what the mixer makes. Without a sound card a silent driver keeps the time.</summary>
internal sealed unsafe class AudioOutput : IDisposable
{
    private readonly SDL_AudioStream* stream;
    private GCHandle mixer;

    private AudioOutput(Mixer mixer)
    {
        this.mixer = GCHandle.Alloc(mixer);
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = Mixer.Frequency };
        stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Pull, GCHandle.ToIntPtr(this.mixer));
        // SDL opens such a stream paused.
        if (stream != null) SDL_ResumeAudioStreamDevice(stream);
    }

    /// <summary>Opens the default device, else the silent one; null when there is neither.</summary>
    public static AudioOutput? Open(Mixer mixer, out string complaint)
    {
        complaint = "";
        if (TryOpen(mixer) is { } output) return output;
        // Read before further SDL calls can replace it. It is handed out even if the silent driver
        // then opens, so the caller can still warn.
        complaint = SDL_GetError() ?? "";
        // The driver is chosen when the subsystem starts, so it has to be shut down before the
        // hint can count.
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO);
        SDL_SetHint(SDL_HINT_AUDIO_DRIVER, "dummy"u8);
        return TryOpen(mixer);
    }

    public void Dispose()
    {
        // The stream goes first, as its callback still uses the handle.
        SDL_DestroyAudioStream(stream);
        mixer.Free();
    }

    private static AudioOutput? TryOpen(Mixer mixer)
    {
        if (!SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)) return null;
        var output = new AudioOutput(mixer);
        if (output.stream != null) return output;
        output.mixer.Free();
        return null;
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Pull(nint mixer, SDL_AudioStream* stream, int wanted, int total)
    {
        const int most = 1024;
        var block = stackalloc float[2 * most];
        // Wanted is in bytes, 8 to a frame: 20000 makes 2500 frames, rendered as 1024, 1024 and
        // 452 to keep the stack block small.
        for (var left = wanted / (2 * sizeof(float)); left > 0; left -= most)
        {
            var frames = Math.Min(left, most);
            ((Mixer)GCHandle.FromIntPtr(mixer).Target!).Render(new Span<float>(block, 2 * frames));
            SDL_PutAudioStreamData(stream, (nint)block, frames * 2 * sizeof(float));
        }
    }
}
