namespace Lumavo.Engine;

/// <summary>What the microphone hears, as a clip that begins anew whenever it is full. Open only while this exists.</summary>
public sealed class MicrophoneClip : IDisposable
{
    private const int Channels = 2, SamplesAtOnce = 4096;

    private readonly Microphone microphone;
    private readonly Sound sound;
    private readonly float[] heard = new float[SamplesAtOnce];
    private long frames;

    /// <param name="hearsRoom">As for the <see cref="Microphone"/>.</param>
    public MicrophoneClip(int seconds, bool hearsRoom)
    {
        microphone = new(hearsRoom);
        sound = new(new short[seconds * Microphone.Frequency * Channels], Channels, Microphone.Frequency);
        Clip = AudioClip.Of("Microphone", sound);
    }

    public AudioClip Clip { get; }

    /// <inheritdoc cref="Microphone.HearsRoom"/>
    public bool HearsRoom => microphone.HearsRoom;

    /// <summary>Takes over what was heard since the last call; answers whether anything has been heard so far.</summary>
    public bool Follow()
    {
        while (microphone.Read(heard) is > 0 and var count)
        {
            sound.Write(frames, heard.AsSpan(0, count));
            frames += count / Channels;
        }
        return frames > 0;
    }

    public void Dispose()
    {
        microphone.Dispose();
        Clip.Destroy();
    }
}
