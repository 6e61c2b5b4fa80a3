using SDL;
using static SDL.SDL3;

namespace Lumavo.Engine;

/// <summary>
/// The device's ear: the person's own microphone, open only while this exists. Where there is none, it hears what the device
/// itself plays. Any one thread may read.
/// </summary>
public sealed unsafe class Microphone : IDisposable
{
    /// <summary>Samples a second in each of its two channels.</summary>
    public const int Frequency = Mixer.Frequency;

    private readonly SampleRing own = new();
    private SDL_AudioStream* room;

    /// <param name="hearsRoom">Without the visitor's leave only the device's own sound may be heard.</param>
    public Microphone(bool hearsRoom)
    {
        if (hearsRoom && !Host.IsStepped) room = OpenRoom();
        if (room == null) Audio.Mixer.Ear = own;
    }

    /// <summary>Whether it is a real microphone.</summary>
    public bool HearsRoom => room != null;

    /// <summary>Takes what was heard since the last call, left and right in turn; answers how many samples there were.</summary>
    public int Read(Span<float> stereo)
    {
        if (room == null) return own.Read(stereo);
        fixed (float* first = stereo)
            return Math.Max(0, SDL_GetAudioStreamData(room, (nint)first, stereo.Length * sizeof(float))) / sizeof(float);
    }

    /// <summary>The real one is gone: from now on the device hears itself.</summary>
    internal void LoseRoom()
    {
        CloseRoom();
        Audio.Mixer.Ear = own;
    }

    public void Dispose()
    {
        CloseRoom();
        if (Audio.Mixer.Ear == own) Audio.Mixer.Ear = null;
    }

    private void CloseRoom()
    {
        if (room != null) SDL_DestroyAudioStream(room);
        room = null;
    }

    private static SDL_AudioStream* OpenRoom()
    {
        // The silent driver has a microphone too, which never hears anything.
        if (SDL_GetCurrentAudioDriver() is null or "dummy") return null;
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = Frequency };
        var stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_RECORDING, &format, null, 0);
        if (stream == null) Log.Info($"No microphone: {SDL_GetError()}");
        else SDL_ResumeAudioStreamDevice(stream);
        return stream;
    }
}
