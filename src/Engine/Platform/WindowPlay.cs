using System.Diagnostics;
using Lumavo.Engine.Rendering;
using static SDL.SDL3;

namespace Lumavo.Engine.Platform;

/// <summary>Plays the program in its window, in step with the real clock.</summary>
internal sealed class WindowPlay(Window window, DeviceStage stage)
{
    private const int Doze = 100;

    private readonly WindowInput input = new(window, stage);
    private long last = Stopwatch.GetTimestamp();

    /// <summary>Takes what hands did, steps once by the time that has passed, and rests until the next frame is due.</summary>
    public void Frame()
    {
        long now = Stopwatch.GetTimestamp();
        double delta = Stopwatch.GetElapsedTime(last, now).TotalSeconds;
        last = now;
        input.Poll();
        window.VerticalSync = Clock.VerticalSync;
        Host.Step(delta);
        if (!App.IsAwake) WindowInput.Await(Doze);
        else if (Rest(now) is > 0 and var rest) SDL_DelayPrecise((ulong)(rest * 1e9));
    }

    // With vertical sync the swap has waited already, so that nothing is left to rest here.
    private double Rest(long started)
    {
        double rate = Clock.TargetRate > 0 ? Clock.TargetRate : window.DisplayRate;
        return 1 / rate - Stopwatch.GetElapsedTime(started).TotalSeconds;
    }
}
