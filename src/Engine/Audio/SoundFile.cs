/*
 * Recognises a sound file by its leading bytes and decodes it into a Sound. Read wraps Decode and
 * turns decoding failures into InvalidDataException, while cancellation passes through unchanged.
 * Decode tries the WAVE, AIFF, Vorbis and MPEG readers in turn and leaves whatever they don't take
 * to Ffmpeg.
 */
using NLayer;
using NVorbis;

namespace Lumavo.Engine;

/// <summary>Reads sound files. What a file is shows in its first bytes, never in its name.</summary>
internal static class SoundFile
{
    /// <summary>Decodes a whole file; throws <see cref="InvalidDataException"/> when nothing can be made of it.</summary>
    public static Sound Read(byte[] file, CancellationToken stop = default)
    {
        try
        {
            var sound = Decode(file, stop);
            // Thrown inside the try, yet it leaves as it is, because the filter below lets
            // InvalidDataException through.
            if (sound.Length == 0) throw new InvalidDataException("a sound without samples");
            return sound;
        }
        catch (FfmpegException error)
        {
            throw new InvalidDataException(error.Message, error);
        }
        catch (Exception error) when (error is not (InvalidDataException or OperationCanceledException))
        {
            throw new InvalidDataException("a damaged sound: " + error.Message, error);
        }
    }

    private static Sound Decode(byte[] file, CancellationToken stop)
    {
        // The checks below look at bytes 0 to 11 without testing the length again.
        if (file.Length < 12) throw new InvalidDataException("a sound file of " + file.Length + " bytes");
        // When this reader answers null, no other signature fits and the file ends up at Ffmpeg;
        // the same goes for AIFF below.
        if (Says(file, 0, "RIFF") && Says(file, 8, "WAVE") && WaveFile.Read(file) is { } wave) return wave;
        if (Says(file, 0, "FORM") && Says(file, 8, "AIF") && AiffFile.Read(file) is { } aiff) return aiff;
        // Ogg can carry other codecs, so the Vorbis mark must also appear within the first 256
        // bytes.
        if (Says(file, 0, "OggS") && file.AsSpan(0, Math.Min(file.Length, 256)).IndexOf("\u0001vorbis"u8) > 0) return ReadVorbis(file, stop);
        // For a second byte of 0xFB the mask leaves 0xE2, which is layer 3; 0xF1, as in AAC,
        // leaves 0xE0 and goes on to Ffmpeg.
        if (IsMpegLayer3(file)) return ReadMpeg(file, stop);
        return Ffmpeg.DecodeSound(file, stop);
    }

    private static bool Says(byte[] file, int at, string text) =>
        file.AsSpan(at, text.Length).SequenceEqual(System.Text.Encoding.ASCII.GetBytes(text));

    /// <summary>AAC streams begin with the same eleven bits, so the layer decides.</summary>
    private static bool IsMpegLayer3(byte[] file) =>
        Says(file, 0, "ID3") || (file[0] == 0xFF && (file[1] & 0xE6) == 0xE2);

    private static Sound ReadVorbis(byte[] file, CancellationToken stop)
    {
        using var reader = new VorbisReader(new MemoryStream(file, writable: false));
        // Sound refuses more than two channels, so these files take the other decoder.
        if (reader.Channels > 2) return Ffmpeg.DecodeSound(file, stop);
        // The total only sizes the first array; the buffer still grows if more samples arrive.
        var samples = new SampleBuffer((int)Math.Min(reader.TotalSamples * reader.Channels, 16_000_000));
        var block = new float[16384];
        while (reader.ReadSamples(block, 0, block.Length) is > 0 and var read)
        {
            stop.ThrowIfCancellationRequested();
            samples.Add(block.AsSpan(0, read));
        }
        return new Sound(samples.ToArray(), reader.Channels, reader.SampleRate);
    }

    private static Sound ReadMpeg(byte[] file, CancellationToken stop)
    {
        using var reader = new MpegFile(new MemoryStream(file, writable: false));
        var samples = new SampleBuffer();
        var block = new float[16384];
        while (reader.ReadSamples(block, 0, block.Length) is > 0 and var read)
        {
            // Checked once per block, so a long file can be abandoned midway.
            stop.ThrowIfCancellationRequested();
            samples.Add(block.AsSpan(0, read));
        }
        return new Sound(samples.ToArray(), reader.Channels, reader.SampleRate);
    }
}
