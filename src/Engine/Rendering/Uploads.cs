using System.Diagnostics;

namespace Lumavo.Engine.Rendering;

/// <summary>Brings large pictures to the GPU a slice a frame, so that no frame is late.</summary>
internal static class Uploads
{
    private const int BytesPerSlice = 1 << 20;
    private const double MillisecondsPerFrame = 3;

    private static readonly Queue<(Texture Texture, TaskCompletionSource Done)> Waiting = new();
    private static int row;

    static Uploads() => Host.OnReset(() =>
    {
        Waiting.Clear();
        row = 0;
    });

    /// <summary>Completes when the whole picture can be drawn without delay.</summary>
    public static Task Finish(Texture texture)
    {
        if (Drawing.Gpu is null || Host.IsStepped) return Task.CompletedTask;
        var done = new TaskCompletionSource();
        Waiting.Enqueue((texture, done));
        return done.Task;
    }

    public static void Step(Gpu gpu)
    {
        long started = Stopwatch.GetTimestamp();
        while (Waiting.TryPeek(out var next) && Stopwatch.GetElapsedTime(started).TotalMilliseconds < MillisecondsPerFrame)
        {
            if (!next.Texture.Upload(gpu, ref row, BytesPerSlice)) continue;
            row = 0;
            Waiting.Dequeue();
            next.Done.SetResult();
        }
    }
}
