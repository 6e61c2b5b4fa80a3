/*
 * Reads the same short tone from several sound formats with SoundFile and checks channels,
 * frequency, length and pitch, then reads damaged copies. Tone makes sine waves and measures
 * pitch, for these tests and for those of the mixer. It counts where the left channel rises
 * through zero, so it suits clean single tones and not mixtures.
 */
namespace Lumavo.Engine.Tests;

public class SoundFileTests
{
    public static byte[] File(string name) => System.IO.File.ReadAllBytes(Path.Combine(AppContext.BaseDirectory, "Files", name));

    [Theory]
    [InlineData("tone.wav", 8000)]
    [InlineData("tone.aiff", 8000)]
    [InlineData("packed.wav", 8000)]
    [InlineData("tone.ogg", 44100)]
    [InlineData("tone.mp3", 44100)]
    [InlineData("tone.aac", 44100)]
    [InlineData("tone.m4a", 44100)]
    public void Every_format_gives_the_same_tone(string name, int frequency)
    {
        var sound = SoundFile.Read(File(name));

        Assert.Equal((1, frequency), (sound.Channels, sound.Frequency));
        // The range is wide because packed formats may add silence at the ends. The pitch is taken
        // from 0.1 to 0.4 seconds, away from both.
        Assert.InRange(sound.Seconds, 0.45, 0.6);
        Assert.Equal(440, Tone.Pitch(sound, 0.1, 0.3), 5.0);
    }

    [Theory]
    [InlineData("tone.wav")]
    [InlineData("tone.aiff")]
    [InlineData("tone.ogg")]
    [InlineData("tone.mp3")]
    [InlineData("tone.m4a")]
    public void Damaged_files_are_refused_or_read_as_far_as_they_go(string name)
    {
        // All at once, since each may start a program.
        Parallel.For(0, 12, round =>
        {
            // One for each round, as a Random must not be shared between threads; the round as its
            // seed makes the damage repeatable. Round 0 is only cut short.
            var random = new Random(round);
            var file = File(name)[..random.Next(1, File(name).Length)];
            for (var i = 0; i < round; i++) file[random.Next(file.Length)] = (byte)random.Next(256);
            // Either some sound is read or InvalidDataException gives a reason. Other errors leave
            // Parallel.For and fail the test.
            try { Assert.NotEqual(0, SoundFile.Read(file).Length); }
            catch (InvalidDataException error) { Assert.NotEmpty(error.Message); }
        });
    }
}

/// <summary>Sine tones and their measuring.</summary>
internal static class Tone
{
    /// <summary>
    /// One channel with a height of 12000, well within the 32767 a short can hold.
    /// </summary>
    public static Sound Make(double pitch, double seconds, int frequency = 44100) =>
        new([.. Enumerable.Range(0, (int)(seconds * frequency)).Select(i => (short)(12000 * Math.Sin(2 * Math.PI * pitch * i / frequency)))], 1, frequency);

    /// <summary>Pitch of a part of the sound by its zero crossings.</summary>
    public static double Pitch(Sound sound, double from, double length)
    {
        var stereo = new float[2 * (int)(length * sound.Frequency)];
        sound.Read((long)(from * sound.Frequency), stereo, loop: false);
        return Pitch(stereo, sound.Frequency);
    }

    public static double Pitch(float[] stereo, int frequency)
    {
        // Only the left values, at even places, are compared, each with the one a frame before.
        var rises = Enumerable.Range(1, stereo.Length / 2 - 1).Where(i => stereo[2 * i - 2] < 0 && stereo[2 * i] >= 0).ToArray();
        // Whole periods over the frames they took: at 44100, ten rises of a 300 Hz tone lie 9 ×
        // 147 = 1323 frames apart, and 9 × 44100 / 1323 = 300. Fewer than two rises make no period
        // and give 0.
        return rises.Length < 2 ? 0 : (rises.Length - 1) * (double)frequency / (rises[^1] - rises[0]);
    }
}
