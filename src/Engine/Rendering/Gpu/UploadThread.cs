using System.Collections.Concurrent;
using Lumavo.Engine.Platform;
using Silk.NET.OpenGL;

namespace Lumavo.Engine.Rendering;

/// <summary>Brings pictures and meshes to the graphics card beside the frames: finding room for a large one can take longer than a frame.</summary>
internal sealed class UploadThread : IDisposable
{
    private readonly BlockingCollection<Action<GL>> waiting = [];
    private readonly SharedContext context;
    private readonly Thread thread;
    private Gpu? gpu;

    public UploadThread(SharedContext context)
    {
        this.context = context;
        thread = new(Work) { IsBackground = true, Name = "Uploads" };
        thread.Start();
    }

    /// <summary>Completes once all that the upload makes has arrived on the card.</summary>
    public Task<T> Run<T>(Func<GL, T> upload)
    {
        var done = new TaskCompletionSource<T>(TaskCreationOptions.RunContinuationsAsynchronously);
        waiting.Add(gl =>
        {
            try
            {
                var made = upload(gl);
                gl.Finish();
                done.SetResult(made);
            }
            catch (Exception error)
            {
                done.SetException(error);
            }
        });
        return done.Task;
    }

    /// <summary>The same for longer work with all that the engine knows of OpenGL. Between its steps others have their turn.</summary>
    public Task Run(Func<Gpu, IEnumerable<bool>> work)
    {
        var done = new TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously);
        IEnumerator<bool>? steps = null;
        waiting.Add(Step);
        return done.Task;

        void Step(GL gl)
        {
            try
            {
                gpu ??= new Gpu(gl);
                gpu.Forget();
                steps ??= work(gpu).GetEnumerator();
                bool isMore = steps.MoveNext();
                gpu.FreeRetired();
                gl.Finish();
                if (isMore) waiting.Add(Step);
                else done.SetResult();
            }
            catch (Exception error)
            {
                done.SetException(error);
            }
        }
    }

    public void Dispose()
    {
        waiting.CompleteAdding();
        thread.Join();
        waiting.Dispose();
        context.Dispose();
    }

    private void Work()
    {
        context.Take();
        context.Gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
        foreach (var upload in waiting.GetConsumingEnumerable())
            // Who closes the window waits for no picture.
            if (!waiting.IsAddingCompleted) upload(context.Gl);
        context.Leave();
    }
}
