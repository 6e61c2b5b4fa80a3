using Lumavo.Engine.Platform;

namespace Lumavo.Engine.Rendering;

/// <summary>Brings pictures and meshes to the GPU before they are drawn, so that no frame is late.</summary>
internal static class Uploads
{
    private static UploadThread? thread;
    private static bool isStarted;

    /// <summary>Whether another thread does the work.</summary>
    public static bool AreBeside => thread is not null;

    /// <summary>Where the system has no second context, pictures go there when they are first drawn, as where nobody watches frame by frame.</summary>
    public static void Start()
    {
        if (isStarted) return;
        isStarted = true;
        if (SharedContext.Create() is { } context) thread = new(context);
    }

    public static void Stop()
    {
        thread?.Dispose();
        (thread, isStarted) = (null, false);
    }

    /// <summary>Completes when the whole picture can be drawn without delay.</summary>
    public static Task Finish(Texture texture, bool mipmaps = false) => thread is null ? Task.CompletedTask : texture.Upload(thread, mipmaps);

    /// <summary>Shows a whole new picture in place of the last one, whose pixels it hands back.</summary>
    public static Task<byte[]> Exchange(Texture texture, byte[] next) => thread is null ? Task.FromResult(texture.Exchange(next)) : texture.Exchange(next, thread);

    /// <summary>Lets others work with OpenGL beside the frames, or at once where nobody does it there. Completes when all has arrived.</summary>
    public static Task Run(Func<Gpu, IEnumerable<bool>> work)
    {
        if (thread is not null) return thread.Run(work);
        foreach (bool _ in BetweenFrames(work)) { }
        return Task.CompletedTask;
    }

    public static Task Run(Action<Gpu> work) => Run(gpu =>
    {
        work(gpu);
        return [];
    });

    /// <summary>The same in steps that the caller takes, with the context that draws the frames.</summary>
    public static IEnumerable<bool> BetweenFrames(Func<Gpu, IEnumerable<bool>> work)
    {
        var gpu = Drawing.Gpu!;
        IEnumerator<bool>? steps = null;
        try
        {
            for (bool isMore = true; isMore;)
            {
                var before = gpu.Target;
                gpu.NoScissor();
                steps ??= work(gpu).GetEnumerator();
                isMore = steps.MoveNext();
                gpu.Forget();
                gpu.Target = before;
                if (isMore) yield return true;
            }
        }
        finally
        {
            steps?.Dispose();
        }
    }

    public static Task Finish(Mesh mesh) => thread is null ? Task.CompletedTask : mesh.Upload(thread);
}
