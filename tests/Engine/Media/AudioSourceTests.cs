/*
 * Checks how a sound source keeps time, starts, stops and seeks, and how clips, mixer groups and
 * the microphone hand back what they hold. Most tests take a source from the helper, let Host.Run
 * pass some seconds and compare IsPlaying and Time. These follow the time of the host, so a
 * tolerance is given while a sound runs, and exact values once it stands.
 */
namespace Lumavo.Engine.Tests;

public sealed class AudioSourceTests : HostTest
{
    /// <summary>
    /// The clip is silent, with 8000 mono samples for a second, since only its length matters to
    /// these tests.
    /// </summary>
    private static AudioSource Source(float seconds = 1) =>
        new Node("Player").Add(new AudioSource { Clip = AudioClip.FromSamples("Test", new float[(int)(8000 * seconds)], 1, 8000) });

    [Fact]
    public void Time_follows_the_steps_and_ends_at_zero()
    {
        var source = Source();
        source.Play();
        Host.Run(0.5);
        Assert.True(source.IsPlaying);
        Assert.Equal(0.5, source.Time, 0.02);

        // This passes the end of the one-second clip, which sets Time back to 0 instead of leaving
        // it at 1.
        Host.Run(0.6);
        Assert.Equal((false, 0), (source.IsPlaying, source.Time));
    }

    [Fact]
    public void Play_pause_then_seek_keeps_the_sought_time()
    {
        var source = Source();
        source.Play();
        source.Pause();
        source.Time = 0.7f;
        Host.Run(0.2);
        Assert.Equal((false, 0.7f), (source.IsPlaying, source.Time));

        // Playing goes on from the sought 0.7 and not from where the pause came, hence 0.8 after a
        // tenth.
        source.Play();
        Host.Run(0.1);
        Assert.Equal(0.8, source.Time, 0.02);
    }

    [Fact]
    public void Setting_a_clip_starts_nothing_and_clearing_it_silences()
    {
        var source = Source();
        Host.Run(0.1);
        Assert.False(source.IsPlaying);

        source.Play();
        Host.Run(0.1);
        source.Clip = null;
        Assert.Equal((false, 0), (source.IsPlaying, source.Time));
        // Without a clip Play is no error, it just starts nothing.
        source.Play();
        Assert.False(source.IsPlaying);
    }

    [Fact]
    public void What_the_microphone_hears_goes_round_in_its_clip()
    {
        using var microphone = new MicrophoneClip(seconds: 1, hearsRoom: false);
        // There is no listener in the scene yet, so there is nothing to follow.
        Assert.False(microphone.Follow());
        new Node("Listener").Add(new AudioListener());
        // 10000 samples at 8000 a second last 1.25 seconds, a quarter longer than the microphone's
        // clip.
        float[] loud = [.. Enumerable.Repeat(0.5f, 8000 * 5 / 4)];
        new Node("Player").Add(new AudioSource { Clip = AudioClip.FromSamples("Loud", loud, 1, 8000) }).Play();
        Host.Run(1.5);
        Assert.True(microphone.Follow());

        // After a quarter of a second the sound goes on over its own beginning, and then there is silence.
        var heard = new float[2 * Microphone.Frequency];
        microphone.Clip.Read(heard, 0);
        // The place 0.1 was written a second time, with sound, 0.4 a second time, with silence,
        // and 0.7 only once. The index is doubled because the buffer has two values for each
        // moment.
        Assert.Equal([true, false, true], new[] { 0.1, 0.4, 0.7 }.Select(second => Math.Abs(heard[2 * (int)(second * Microphone.Frequency)]) > 0.1f));
    }

    [Fact]
    public void The_rate_moves_time_faster_and_loops_go_on()
    {
        var source = Source();
        (source.Pitch, source.Loops) = (2, true);
        source.Play();
        // 0.75 seconds at double pitch are 1.5 in the clip, and the loop leaves 0.5.
        Host.Run(0.75);
        Assert.True(source.IsPlaying);
        Assert.Equal(0.5, source.Time, 0.05);
    }

    [Fact]
    public void An_inactive_node_is_silent_and_refuses_to_play()
    {
        var source = Source();
        source.Play();
        source.Node.Active = false;
        Assert.False(source.IsPlaying);
        source.Play();
        Assert.False(source.IsPlaying);

        source.PlaysAtStart = true;
        source.Node.Active = true;
        Assert.True(source.IsPlaying);
    }

    [Fact]
    public void Sounds_stand_still_while_the_program_is_away()
    {
        // Ten seconds are long enough that a sound running on while away would show as 3.6 and not
        // as an ended clip.
        var source = Source(10);
        source.Play();
        Host.Run(0.5);
        App.SetFocus(false);
        Host.Run(3);
        App.SetFocus(true);
        Host.Run(0.1);
        Assert.Equal(0.6, source.Time, 0.1);
    }

    [Fact]
    public void A_mixer_group_knows_its_parameters_only()
    {
        var group = new MixerGroup("Voices");
        Assert.True(group.Set("pitch", 0.5f));
        Assert.Equal(0.5f, group.Get("pitch"));
        // Names are matched with their case; an unknown one gives false from Set and null from
        // Get.
        Assert.False(group.Set("Pitch", 1));
        Assert.Null(group.Get("echo"));
    }

    [Fact]
    public void Samples_are_read_back_interleaved()
    {
        var clip = AudioClip.FromSamples("Test", [0, 0.5f, -0.5f, 0.25f, 1, -1], 2, 8000);
        Assert.Equal((3, 2, 8000), (clip.Samples, clip.Channels, clip.Frequency));
        var read = new float[8];
        // The start counts moments, not single values: from moment 1 of 3, two with two channels
        // are left, so 4 values are read though 8 would fit.
        Assert.Equal(4, clip.Read(read, 1));
        Assert.Equal([-0.5f, 0.25f, 1, -1], read[..4], (a, b) => MathF.Abs(a - b) < 0.0001f);
    }
}
