/*
 * Opens an output on a mixer and waits, ten real seconds at most, until the take has been pulled
 * past position 4410.
 */
namespace Lumavo.Engine.Tests;

public class AudioOutputTests
{
    [Fact]
    public void The_device_pulls_the_sound_on_even_without_a_sound_card()
    {
        var mixer = new Mixer();
        var take = new Take(Tone.Make(300, 60), 0) { Rate = 1 };
        mixer.Add(take);
        using var output = AudioOutput.Open(mixer, out _);
        Assert.NotNull(output);

        Assert.True(SpinWait.SpinUntil(() => take.Position > 4410, TimeSpan.FromSeconds(10)));
    }
}
