namespace Lumavo.Engine;

public enum LoadState { Unloaded, Loading, Loaded, Failed }

/// <summary>A decoded sound.</summary>
public sealed class AudioClip : EngineObject
{
    private AudioClip(string name, Sound sound)
    {
        Name = name;
        Sound = sound;
    }

    public string Name { get; set; }

    /// <summary>Seconds.</summary>
    public float Length => (float)(Sound?.Seconds ?? 0);

    /// <summary>Per channel.</summary>
    public int Samples => (int)(Sound?.Length ?? 0);

    public int Channels => Sound?.Channels ?? 0;
    public int Frequency => Sound?.Frequency ?? 0;
    public LoadState State => Sound == null ? LoadState.Unloaded : LoadState.Loaded;

    /// <summary>None once the clip is destroyed.</summary>
    internal Sound? Sound { get; private set; }

    /// <summary>Decodes WAV, Ogg, MP3, AIFF and AAC away from the main thread.</summary>
    public static Task<AudioClip> Load(string path, CancellationToken token = default) =>
        Work.Run(() => new AudioClip(Path.GetFileNameWithoutExtension(path), SoundFile.Read(File.ReadAllBytes(path), token)), token);

    public static Task<AudioClip> Decode(byte[] file, string name = "", CancellationToken token = default) =>
        Work.Run(() => DecodeNow(file, name, token), token);

    /// <summary>From interleaved samples between -1 and 1.</summary>
    public static AudioClip FromSamples(string name, float[] interleaved, int channels, int frequency)
    {
        var samples = new SampleBuffer(interleaved.Length);
        samples.Add(interleaved);
        return new AudioClip(name, new Sound(samples.ToArray(), channels, frequency));
    }

    internal static AudioClip Of(string name, Sound sound) => new(name, sound);

    internal static AudioClip DecodeNow(byte[] file, string name, CancellationToken token = default) => new(name, SoundFile.Read(file, token));

    /// <summary>Copies interleaved samples from an offset per channel; answers how many were copied. Any thread may call it.</summary>
    public int Read(Span<float> into, int offset) => Sound?.CopyTo(into, offset) ?? 0;

    private protected override void OnDestroyNow()
    {
        base.OnDestroyNow();
        Sound = null;
    }
}
