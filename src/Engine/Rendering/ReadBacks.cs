/*
 * Copies pixels from a target without making the caller wait. Begin has the GPU write into a
 * buffer, sets a fence behind that command and returns a task; Step, called again and again,
 * completes the tasks whose fence has been passed. Until then the entry in Waiting holds the
 * buffer and fence. The list has no lock, and the GL calls need the thread of their context.
 */
using Silk.NET.OpenGL;

namespace Lumavo.Engine.Rendering;

/// <summary>Pictures on their way back from the GPU, fetched once it is done with them.</summary>
internal static unsafe class ReadBacks
{
    private static readonly List<ReadBack> Waiting = [];

    static ReadBacks() => Host.OnReset(Waiting.Clear);

    public static Task<Texture?> Begin(Gpu gpu, GpuTarget target, int x, int y, int width, int height)
    {
        var gl = gpu.Gl;
        uint buffer = gl.GenBuffer();
        gl.BindBuffer(BufferTargetARB.PixelPackBuffer, buffer);
        // Null only reserves the room, four bytes per pixel: 100 by 50 takes 20000.
        gl.BufferData(BufferTargetARB.PixelPackBuffer, (nuint)(width * height * 4), null, BufferUsageARB.StreamRead);
        target.ReadIntoBuffer(x, y, width, height);
        // Left bound, the buffer would also catch later reads meant for ordinary memory.
        gl.BindBuffer(BufferTargetARB.PixelPackBuffer, 0);
        // The fence follows the read command, so once it is signalled the pixels are in the
        // buffer.
        var readBack = new ReadBack(buffer, gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None), width, height, new());
        Waiting.Add(readBack);
        return readBack.Done.Task;
    }

    /// <summary>Without a GPU the protocol stays: a transparent picture in a later frame.</summary>
    public static Task<Texture?> Nothing(int width, int height)
    {
        // Buffer 0 marks an entry that has nothing to wait for; Step then needs no GPU.
        var readBack = new ReadBack(0, 0, width, height, new());
        Waiting.Add(readBack);
        return readBack.Done.Task;
    }

    public static void Step(Gpu? gpu)
    {
        for (int i = 0; i < Waiting.Count; i++)
        {
            var next = Waiting[i];
            if (next.Buffer != 0 && !IsReady(gpu!, next)) continue;
            // Removed before the result is set, because code awaiting the task may run at once and
            // add a new entry. Stepping the index back keeps the following entry from being
            // skipped.
            Waiting.RemoveAt(i--);
            next.Done.SetResult(next.Buffer == 0 ? new Texture(next.Width, next.Height) : Fetch(gpu!, next));
        }
    }

    private static bool IsReady(Gpu gpu, ReadBack next)
    {
        // In nanoseconds: about 4.3 seconds when stepped, otherwise 0, which only asks and never
        // holds up the frame.
        uint wait = Host.IsStepped ? uint.MaxValue : 0;
        var state = gpu.Gl.ClientWaitSync(next.Fence, SyncObjectMask.Bit, wait);
        // A failed wait counts as ready, so the entry doesn't stay in the list for good.
        return state is GLEnum.AlreadySignaled or GLEnum.ConditionSatisfied or GLEnum.WaitFailed;
    }

    private static Texture? Fetch(Gpu gpu, ReadBack next)
    {
        var gl = gpu.Gl;
        gl.DeleteSync(next.Fence);
        gl.BindBuffer(BufferTargetARB.PixelPackBuffer, next.Buffer);
        int size = next.Width * next.Height * 4;
        void* pixels = gl.MapBufferRange(BufferTargetARB.PixelPackBuffer, 0, (nuint)size, MapBufferAccessMask.ReadBit);
        Texture? texture = null;
        if (pixels != null)
        {
            texture = new Texture(next.Width, next.Height);
            // The mapped pointer is valid only until UnmapBuffer, so the pixels are taken over
            // first. If mapping failed, the task yields null.
            texture.SetBytes(new ReadOnlySpan<byte>(pixels, size));
            texture.Apply();
            gl.UnmapBuffer(BufferTargetARB.PixelPackBuffer);
        }
        gl.BindBuffer(BufferTargetARB.PixelPackBuffer, 0);
        gpu.Retire(GpuResource.Buffer, next.Buffer);
        return texture;
    }

    private readonly record struct ReadBack(uint Buffer, nint Fence, int Width, int Height, TaskCompletionSource<Texture?> Done);
}
