namespace Lumavo.Engine.Rendering;

/// <summary>Brings large pictures to the GPU a slice a frame, so that no frame is late.</summary>
internal static class Uploads
{
    private const int BytesPerFrame = 4 << 20;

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
        int left = BytesPerFrame;
        while (left > 0 && Waiting.TryPeek(out var next))
        {
            int first = row;
            bool isDone = next.Texture.Upload(gpu, ref row, left);
            left -= Math.Max(1, row - first) * next.Texture.Width * 4;
            if (!isDone) continue;
            row = 0;
            Waiting.Dequeue();
            next.Done.SetResult();
        }
    }
}
