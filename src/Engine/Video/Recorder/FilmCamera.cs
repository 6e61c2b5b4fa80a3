using Lumavo.Engine.Rendering;
using Silk.NET.OpenGL;

namespace Lumavo.Engine;

/// <summary>Fetches pictures of the screen from the GPU, in the film's size and signed, without waiting for it.</summary>
internal sealed unsafe class FilmCamera : IDisposable
{
    private const int Pages = 3;

    private readonly Gpu gpu;
    private readonly FilmPlan plan;
    private readonly GpuTarget target;
    private readonly uint[] buffers = new uint[Pages];
    private readonly (nint Fence, double Time)[] pages = new (nint, double)[Pages];
    private int first, count;

    public FilmCamera(Gpu gpu, FilmPlan plan)
    {
        (this.gpu, this.plan) = (gpu, plan);
        target = new GpuTarget(gpu, plan.Width, plan.Height, hasDepth: false);
        for (int i = 0; i < Pages; i++)
        {
            buffers[i] = gpu.Gl.GenBuffer();
            gpu.Gl.BindBuffer(BufferTargetARB.PixelPackBuffer, buffers[i]);
            gpu.Gl.BufferData(BufferTargetARB.PixelPackBuffer, (nuint)Size, null, BufferUsageARB.StreamRead);
        }
        gpu.Gl.BindBuffer(BufferTargetARB.PixelPackBuffer, 0);
    }

    public bool HasRoom => count < Pages;

    private int Size => plan.Width * plan.Height * 4;

    public void Take(GpuTarget screen, Passes passes, double time)
    {
        var before = gpu.Target;
        target.Bind();
        passes.Copy(screen.Colour);
        if (plan.Signature is var (picture, place) && picture.Exists())
            passes.Stamp(picture.OnGpu(gpu), place);
        int page = (first + count++) % Pages;
        gpu.Gl.BindBuffer(BufferTargetARB.PixelPackBuffer, buffers[page]);
        target.ReadIntoBuffer(0, 0, plan.Width, plan.Height);
        gpu.Gl.BindBuffer(BufferTargetARB.PixelPackBuffer, 0);
        pages[page] = (gpu.Gl.FenceSync(SyncCondition.SyncGpuCommandsComplete, SyncBehaviorFlags.None), time);
        gpu.Target = before;
    }

    /// <summary>Hands over what has come, the oldest first, as long as the film takes it.</summary>
    public void Deliver(FilmWriter film, bool waits)
    {
        for (; count > 0; count--, first = (first + 1) % Pages)
        {
            var (fence, time) = pages[first];
            var state = gpu.Gl.ClientWaitSync(fence, SyncObjectMask.Bit, waits ? ulong.MaxValue : 0);
            if (state == GLEnum.TimeoutExpired || film.Rent() is not { } picture) return;
            gpu.Gl.DeleteSync(fence);
            Fetch(buffers[first], picture.Pixels);
            picture.Time = time;
            film.Add(picture);
        }
    }

    public void Dispose()
    {
        target.Dispose();
        for (; count > 0; count--, first = (first + 1) % Pages) gpu.Gl.DeleteSync(pages[first].Fence);
        foreach (uint buffer in buffers) gpu.Retire(GpuResource.Buffer, buffer);
    }

    private void Fetch(uint buffer, byte[] into)
    {
        gpu.Gl.BindBuffer(BufferTargetARB.PixelPackBuffer, buffer);
        void* pixels = gpu.Gl.MapBufferRange(BufferTargetARB.PixelPackBuffer, 0, (nuint)Size, MapBufferAccessMask.ReadBit);
        if (pixels != null) new ReadOnlySpan<byte>(pixels, Size).CopyTo(into);
        gpu.Gl.UnmapBuffer(BufferTargetARB.PixelPackBuffer);
        gpu.Gl.BindBuffer(BufferTargetARB.PixelPackBuffer, 0);
    }
}
