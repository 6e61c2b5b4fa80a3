using System.Diagnostics;

namespace Lumavo.Engine;

/// <summary>The only source of time, so that a test can step it.</summary>
public static class Clock
{
    /// <summary>One frame adds at most this much game time.</summary>
    public const float LongestDelta = 0.25f;

    /// <summary>Milliseconds of a frame after which long work had better wait for the next.</summary>
    private const double FrameShare = 5;

    private static readonly DateTime SteppedStart = new(2026, 6, 1, 9, 0, 0, DateTimeKind.Utc);

    static Clock() => Host.OnReset(Reset);

    /// <summary>Game time in seconds; scaled, and standing still without focus.</summary>
    public static double Time { get; private set; }

    /// <summary>Game time since the last frame.</summary>
    public static float Delta { get; private set; }

    /// <summary>Unscaled seconds since the last frame.</summary>
    public static float RealDelta { get; private set; }

    /// <summary>Monotonic seconds since start, never scaled.</summary>
    public static double RealTime { get; private set; }

    public static float Scale { get; set; } = 1;

    public static long Frame { get; private set; }

    public static DateTime UtcNow => Host.IsStepped ? SteppedStart.AddSeconds(RealTime) + Offset : DateTime.UtcNow + Offset;

    /// <summary>Wall clock in the device's time zone.</summary>
    public static DateTime Now => TimeZoneInfo.ConvertTimeFromUtc(UtcNow, TimeZone);

    public static TimeZoneInfo TimeZone { get; set; } = TimeZoneInfo.Local;

    /// <summary>How far the simulated wall clock is put forward.</summary>
    public static TimeSpan Offset { get; set; }

    /// <summary>Frames per second to aim at; 0 follows the display.</summary>
    public static int TargetRate { get; set; }

    public static bool VerticalSync { get; set; } = true;

    /// <summary>Ends after that much game (or real) time; may be awaited from any thread.</summary>
    public static Task Delay(double seconds, bool real = false, CancellationToken token = default)
    {
        var done = new TaskCompletionSource();
        var work = Work.Current;
        MainThread.Run(() =>
        {
            CancellationTokenRegistration cancelling = default;
            var timer = Timers.After(seconds, () =>
            {
                cancelling.Dispose();
                Finish(() => done.TrySetResult());
            }, real);
            if (!token.CanBeCanceled) return;
            cancelling = token.Register(() => MainThread.Run(() =>
            {
                if (!timer.IsActive) return;
                timer.Abort();
                Finish(() => done.TrySetCanceled(token));
            }));
        });
        // Parked only once the timer is on its way, or a stepped host would run ahead of it.
        work?.Park();
        return done.Task;

        void Finish(Action end)
        {
            work?.Unpark();
            end();
        }
    }

    /// <summary>
    /// Awaited between the pieces of long work on the main thread: it goes on at once while the frame has time left, else in
    /// the next one.
    /// </summary>
    public static async Task Breathe()
    {
        if (!Host.IsStepped && Host.TimeInFrame > FrameShare) await Task.Yield();
    }

    internal static void Advance(double real)
    {
        Frame++;
        RealTime += real;
        RealDelta = (float)real;
        Delta = (float)Math.Min(real * Scale, LongestDelta);
        Time += Delta;
    }

    /// <summary>Time that passed without frames, while the device slept.</summary>
    internal static void Skip(double real) => RealTime += real;

    private static void Reset()
    {
        Time = RealTime = 0;
        Delta = RealDelta = 0;
        Frame = 0;
        Scale = 1;
        Offset = TimeSpan.Zero;
        TargetRate = 0;
        VerticalSync = true;
        TimeZone = TimeZoneInfo.Local;
    }
}
