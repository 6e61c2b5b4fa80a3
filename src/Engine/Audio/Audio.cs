namespace Lumavo.Engine;

public enum LoadState { Unloaded, Loading, Loaded, Failed }

/// <summary>A decoded sound.</summary>
public sealed class AudioClip : EngineObject
{
    public string Name { get; set; } = "";

    /// <summary>Seconds.</summary>
    public float Length => Frequency > 0 ? (float)Samples / Frequency : 0;

    /// <summary>Per channel.</summary>
    public int Samples { get; internal set; }
    public int Channels { get; internal set; }
    public int Frequency { get; internal set; }
    public LoadState State { get; internal set; }

    /// <summary>Decodes WAV, Ogg, MP3, AIFF and AAC away from the main thread.</summary>
    public static Task<AudioClip> Load(string path, CancellationToken token = default) => throw new NotImplementedException();

    public static Task<AudioClip> Decode(byte[] file, string name = "", CancellationToken token = default) => throw new NotImplementedException();

    /// <summary>From interleaved samples between -1 and 1.</summary>
    public static AudioClip FromSamples(string name, float[] interleaved, int channels, int frequency) => throw new NotImplementedException();

    /// <summary>Copies interleaved samples from an offset per channel; answers how many were copied. Any thread may call it.</summary>
    public int Read(Span<float> into, int offset) => throw new NotImplementedException();
}

/// <summary>Plays a clip. Setting a clip doesn't start it.</summary>
public sealed class AudioSource : Component
{
    /// <summary>Clearing it silences the source.</summary>
    public AudioClip? Clip { get; set; }
    public float Time { get; set; }
    public float Volume { get; set; } = 1;
    public bool Muted { get; set; }
    public bool Loops { get; set; }
    public bool PlaysAtStart { get; set; }

    /// <summary>The playback rate; it raises and lowers the voice unless a mixer group restores it.</summary>
    public float Pitch { get; set; } = 1;

    public MixerGroup? Group { get; set; }

    /// <summary>0 sounds the same everywhere, 1 comes from the node's place.</summary>
    public float Spatial { get; set; }

    /// <summary>False at the natural end.</summary>
    public bool IsPlaying => throw new NotImplementedException();

    public void Play() => throw new NotImplementedException();
    public void Pause() => throw new NotImplementedException();
    public void Stop() => throw new NotImplementedException();

    /// <summary>Plays once beside whatever else this source plays.</summary>
    public void PlayOnce(AudioClip clip, float volume = 1, float pitch = 1) => throw new NotImplementedException();
}

/// <summary>The ear; exactly one is active, none means silence.</summary>
public sealed class AudioListener : Component;

/// <summary>Float parameters by name for the sources of this group; "pitch" = 1 / rate keeps a voice's pitch.</summary>
public sealed class MixerGroup(string name)
{
    public string Name { get; } = name;

    /// <summary>False for unknown names.</summary>
    public bool Set(string parameter, float value) => throw new NotImplementedException();

    public float? Get(string parameter) => throw new NotImplementedException();
}

/// <summary>What concerns all sound.</summary>
public static class Audio
{
    static Audio() => Host.OnReset(() => MasterVolume = 1);

    public static float MasterVolume { get; set; } = 1;
}
