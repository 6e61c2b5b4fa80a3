/*
 * Plays takes through a Mixer without a sound device and measures what was rendered: pitch,
 * loudness, position and end. Play gives each take a mixer of its own and renders the wanted time
 * in blocks, while Tone supplies sine waves and counts their periods. Takes keep their state after
 * Play, so position and end are read from them afterwards.
 */
namespace Lumavo.Engine.Tests;

public sealed class MixerTests : HostTest
{
    private static float[] Play(Take take, double seconds)
    {
        var mixer = new Mixer();
        mixer.Add(take);
        // Two floats for each frame, left and right in turn. A block of 1024 floats is therefore
        // 512 frames, and the last one may be shorter.
        var heard = new float[2 * (int)(seconds * Mixer.Frequency)];
        for (var i = 0; i < heard.Length; i += 1024) mixer.Render(heard.AsSpan(i, Math.Min(1024, heard.Length - i)));
        return heard;
    }

    [Theory]
    [InlineData(1, 1, 300)]
    [InlineData(1.5f, 1, 450)]
    [InlineData(0.5f, 1, 150)]
    [InlineData(1.5f, 1 / 1.5f, 300)]
    [InlineData(2, 0.5f, 300)]
    [InlineData(1, 1.25f, 375)]
    public void Rate_sets_the_speed_and_pitch_gives_the_voice_back(float rate, float pitch, double expected)
    {
        // The pitch heard is 300 × rate × pitch: 1.5 and 1/1.5 give 300 again, 1 and 1.25 give
        // 375.
        var take = new Take(Tone.Make(300, 3), 0) { Rate = rate, Pitch = pitch };

        var heard = Play(take, 1);

        // Leaves out the first 2400 frames. The cut must be an even number of floats, or left and
        // right would change places.
        Assert.Equal(expected, Tone.Pitch(heard[4800..], Mixer.Frequency), expected * 0.01);
        // Position counts frames of the sound and follows the rate alone: 66,150 after one second
        // at 1.5, whatever the pitch.
        Assert.Equal(44100 * rate, take.Position, 2.0);
    }

    [Theory]
    [InlineData(1, 1)]
    [InlineData(2, 0.5f)]
    [InlineData(1.5f, 1 / 1.5f)]
    public void A_steady_tone_stays_steady(float rate, float pitch)
    {
        var heard = Play(new Take(Tone.Make(220, 3), 0) { Rate = rate, Pitch = pitch }, 1)[9600..];

        // The loudest value of each 480 frames. A shorter rest is dropped, as it might not reach a
        // crest and would look like a quieter part.
        var peaks = heard.Chunk(960).Where(part => part.Length == 960).Select(part => part.Max()).ToArray();

        Assert.InRange(peaks.Max() - peaks.Min(), 0, 0.04);
    }

    [Fact]
    public void A_take_ends_by_itself_unless_it_loops()
    {
        var once = new Take(Tone.Make(300, 0.2), 0);
        var again = new Take(Tone.Make(300, 0.2), 0) { Loop = true };
        Play(once, 0.5);
        var heard = Play(again, 0.5);

        Assert.True(once.Ended);
        Assert.False(again.Ended);
        // Half a second is two rounds of 0.2 and another 0.1, and the position counts from the
        // start of the current round.
        Assert.Equal(0.1 * 44100, again.Position, 2.0);
        Assert.Equal(300, Tone.Pitch(heard, Mixer.Frequency), 3.0);
    }

    [Fact]
    public void Time_passes_alike_with_and_without_a_listener()
    {
        var heard = new Take(Tone.Make(300, 2), 0) { Rate = 1.5f };
        var skipped = new Take(Tone.Make(300, 2), 0) { Rate = 1.5f };
        Play(heard, 0.5);
        skipped.Skip(0.5);

        Assert.Equal(heard.Position, skipped.Position, 1.0);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(1.5f)]
    [InlineData(2)]
    public void Every_speed_may_read_past_both_ends_of_a_sound(float rate)
    {
        foreach (int channels in new[] { 1, 2 })
        {
            foreach (int frames in new[] { 1, 500, 5000 })
            {
                var sound = new Sound(new short[frames * channels], channels, 44100);
                // Starts lie up to 6000 frames before the sound and as many behind its end, even
                // for a sound of a single frame.
                for (int start = -6000; start <= frames + 6000; start += 250)
                    Play(new Take(sound, start) { Rate = rate, Pitch = 1 / rate }, 0.1);
            }
        }
    }

    [Fact]
    public void A_sound_that_fails_ends_alone()
    {
        var mixer = new Mixer();
        var broken = new Take(new BrokenSamples(), 0);
        var whole = new Take(Tone.Make(300, 1), 0);
        // The broken take goes in first, so the whole one is heard only if mixing carries on after
        // the failure.
        mixer.Add(broken);
        mixer.Add(whole);
        var heard = new float[9600];

        mixer.Render(heard);

        Assert.Equal((true, false), (broken.Ended, whole.Ended));
        Assert.Equal(300, Tone.Pitch(heard, Mixer.Frequency), 3.0);
        Assert.Contains(nameof(BrokenSamples), TakeErrors());
    }

    private sealed class BrokenSamples : ISamples
    {
        public int Frequency => 44100;
        /// <summary>
        /// With no end in reach, the take can only have ended because Read threw.
        /// </summary>
        public long Length => long.MaxValue;
        public long Ready => long.MaxValue;

        public void Read(long frame, Span<float> stereo, bool loop) => throw new InvalidOperationException(nameof(BrokenSamples));
    }
}
