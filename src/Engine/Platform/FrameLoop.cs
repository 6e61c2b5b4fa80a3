using System.Diagnostics;
using Lumavo.Engine.Rendering;
using SDL;
using static SDL.SDL3;

namespace Lumavo.Engine.Platform;

/// <summary>Plays the program in its window, in step with the real clock.</summary>
internal static class FrameLoop
{
    /// <summary>While the device sleeps there is nothing to do but to look for its return.</summary>
    private const double SleepingFrame = 0.05;

    /// <summary>Where the picture has stood still for a while, frames come in this distance until something happens.</summary>
    private const double RestingFrame = 0.04, BeforeResting = 0.3;

    private static long last, lastChange;
    private static int pictures;

    static FrameLoop() => Host.OnReset(() => last = lastChange = pictures = 0);

    /// <summary>Takes what hands did, steps by the time that has passed, and rests until the next frame is due.</summary>
    public static void Frame(Window window)
    {
        long now = Stopwatch.GetTimestamp();
        double delta = last == 0 ? 0 : Stopwatch.GetElapsedTime(last, now).TotalSeconds;
        last = now;
        window.VerticalSync = Clock.VerticalSync;
        window.ComeIfCalled();
        WindowEvents.Pump(window);
        Host.Step(delta);
        Rest(window, now);
    }

    /// <summary>Leaves the processor to others until the next frame is due.</summary>
    private static void Rest(Window window, long started)
    {
        double frame = !App.HasFocus ? SleepingFrame : 1 / (Clock.TargetRate > 0 ? Clock.TargetRate : window.DisplayRate);
        double left = frame - Stopwatch.GetElapsedTime(started).TotalSeconds;
        if (left > 0) SDL_DelayPrecise((ulong)(left * 1e9));
        if (App.HasFocus && IsResting(started)) AwaitEvent(RestingFrame - frame);
    }

    private static bool IsResting(long now)
    {
        if (pictures != Drawing.Pictures) (pictures, lastChange) = (Drawing.Pictures, now);
        return Stopwatch.GetElapsedTime(lastChange, now).TotalSeconds > BeforeResting;
    }

    /// <summary>A hand on mouse or keys ends it at once.</summary>
    private static unsafe void AwaitEvent(double longest)
    {
        if (longest > 0) SDL_WaitEventTimeout(null, (int)(longest * 1000));
    }
}
