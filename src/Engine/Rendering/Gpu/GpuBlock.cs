using Silk.NET.OpenGL;

namespace Lumavo.Engine.Rendering;

/// <summary>A block of values that many shaders read, or a run of instance matrices.</summary>
internal sealed unsafe class GpuBlock<T> : IDisposable where T : unmanaged
{
    private readonly Gpu gpu;
    private readonly BufferTargetARB target;
    private int room;

    public GpuBlock(Gpu gpu, BufferTargetARB target)
    {
        this.gpu = gpu;
        this.target = target;
        Handle = gpu.Gl.GenBuffer();
    }

    public uint Handle { get; }

    /// <summary>Replaces everything. The old memory is let go, so that drawing which still reads it isn't waited for.</summary>
    public void Upload(ReadOnlySpan<T> data)
    {
        gpu.Gl.BindBuffer(target, Handle);
        room = Math.Max(room, data.Length * sizeof(T));
        gpu.Gl.BufferData(target, (nuint)room, null, BufferUsageARB.StreamDraw);
        fixed (T* start = data) gpu.Gl.BufferSubData(target, 0, (nuint)(data.Length * sizeof(T)), start);
    }

    public void Bind(uint binding) => gpu.Gl.BindBufferBase(BufferTargetARB.UniformBuffer, binding, Handle);

    public void Dispose() => gpu.Retire(GpuResource.Buffer, Handle);
}
