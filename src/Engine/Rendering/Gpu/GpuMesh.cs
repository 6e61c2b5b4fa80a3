/*
 * Packs corners and bone weights into small fixed layouts and keeps a mesh's buffers on the card
 * under one vertex array. A mesh begins either with empty buffers, which Upload and UploadBones
 * fill later, or with buffers that MeshBuffers.Of has filled already. The GpuMesh constructor ties
 * the buffers to shader locations, and both drawing methods then need no more than to bind the
 * array. Wide must match the indices last stored, as drawing reads them by it. Dispose and the
 * finalizer both hand the handles to Gpu.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Lumavo.Engine.Rendering;

/// <summary>One corner as all shaders read it.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct Vertex
{
    /// <summary>
    /// The fields lie at bytes 0, 12, 24, 32 and 36, forty bytes in all. The GpuMesh constructor
    /// repeats these offsets as plain numbers, so a field that moves or grows must be changed there
    /// too.
    /// </summary>
    public Vector3 Position;
    public Vector3 Normal;
    public Vector2 Uv;
    public uint Colour;
    public uint Tangent;

    /// <summary>
    /// Red lands in the lowest byte and opacity in the highest. Adding a half before the cast cuts
    /// off the fraction makes it round: 0.5 becomes 127.5, then 128.
    /// </summary>
    public static uint Pack(Vector4 colour)
    {
        var c = Vector4.Clamp(colour, Vector4.Zero, Vector4.One) * 255f + new Vector4(0.5f);
        return (uint)c.X | (uint)c.Y << 8 | (uint)c.Z << 16 | (uint)c.W << 24;
    }

    public static uint PackTangent(Vector4 tangent)
    {
        // The cast to a byte keeps the sign bits of a negative part from spilling into its
        // neighbours. So -1 becomes -127, stored as 0x81, and 1 becomes 0x7F.
        static uint Part(float value) => (byte)(sbyte)MathF.Round(Math.Clamp(value, -1, 1) * 127);
        return Part(tangent.X) | Part(tangent.Y) << 8 | Part(tangent.Z) << 16 | Part(tangent.W) << 24;
    }
}

/// <summary>What binds a corner to at most four bones.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct VertexBones
{
    private const int Whole = 255;

    public uint Joints;
    public uint Weights;

    /// <summary>The weights add up to one exactly, or a mesh would lose its shape the more the further it stands from the world's origin.</summary>
    public static VertexBones Of((int A, int B, int C, int D) joints, Vector4 weights)
    {
        float sum = Vector4.Dot(weights, Vector4.One);
        // Weights needn't add up to one beforehand, as they are scaled by their sum. Where the sum
        // isn't positive, the first joint takes the whole corner.
        var parts = sum > 0 ? Vector4.Round(weights * (Whole / sum)) : new(Whole, 0, 0, 0);
        int largest = 0;
        for (int i = 1; i < 4; i++)
            if (parts[i] > parts[largest]) largest = i;
        // Rounding can miss 255 by a little, and the largest part takes the difference, where it
        // shows least. Four equal weights give 63.75 each, rounded to 64 and 256 together, so the
        // first drops to 63.
        parts[largest] += Whole - Vector4.Dot(parts, Vector4.One);
        return new() { Joints = Pack(joints.A, joints.B, joints.C, joints.D), Weights = Pack((int)parts.X, (int)parts.Y, (int)parts.Z, (int)parts.W) };
    }

    /// <summary>
    /// Keeps the low eight bits of each number, so joints must lie between 0 and 255.
    /// </summary>
    private static uint Pack(int a, int b, int c, int d) => (uint)(byte)a | (uint)(byte)b << 8 | (uint)(byte)c << 16 | (uint)(byte)d << 24;
}

/// <summary>The handles of what a mesh consists of on the card; no bones are 0.</summary>
internal readonly record struct MeshBuffers(uint Corners, uint Indices, uint Bones, int IndexCount, bool Wide)
{
    public static MeshBuffers Empty(GL gl, bool skinned) => new(gl.GenBuffer(), gl.GenBuffer(), skinned ? gl.GenBuffer() : 0, 0, false);

    /// <summary>Filled with the calling thread's context.</summary>
    public static MeshBuffers Of(GL gl, WovenMesh mesh) => new(
        Fill<Vertex>(gl, mesh.Corners), Fill<int>(gl, mesh.Indices), mesh.Bones.Length > 0 ? Fill<VertexBones>(gl, mesh.Bones) : 0, mesh.Indices.Length, Wide: true);

    /// <summary>
    /// Indices are filled through the array target too. A buffer isn't tied to the target it was
    /// filled through, whereas binding it as an element buffer would change the vertex array bound
    /// at the time.
    /// </summary>
    private static uint Fill<T>(GL gl, ReadOnlySpan<T> data) where T : unmanaged
    {
        uint buffer = gl.GenBuffer();
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
        gl.BufferData(BufferTargetARB.ArrayBuffer, data, BufferUsageARB.StaticDraw);
        return buffer;
    }
}

/// <summary>Corners and triangles on the graphics card.</summary>
internal sealed unsafe class GpuMesh : IDisposable
{
    private readonly Gpu gpu;
    private readonly uint corners, indices, bones;
    /// <summary>
    /// In bytes, and 0 for buffers taken over, so the first upload that isn't empty gives them new
    /// memory.
    /// </summary>
    private int cornerRoom, indexRoom;
    private static int lastId;

    public GpuMesh(Gpu gpu, bool skinned = false) : this(gpu, MeshBuffers.Empty(gpu.Gl, skinned)) { }

    /// <summary>Takes over buffers that another thread may have filled.</summary>
    public GpuMesh(Gpu gpu, MeshBuffers made)
    {
        this.gpu = gpu;
        var gl = gpu.Gl;
        // Contexts can share buffers but not vertex arrays, so the array is made here and not in
        // MeshBuffers.
        Array = gl.GenVertexArray();
        (corners, indices, bones, IndexCount, Wide) = made;
        gpu.BindArray(Array);
        // The vertex array remembers this binding, so it must be bound first.
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, indices);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, corners);
        var stride = (uint)sizeof(Vertex);
        // An attribute reads from whatever array buffer is bound when it is set, so the corners
        // are bound before these five and the bones before the last two.
        Attribute(0, 3, VertexAttribPointerType.Float, false, stride, 0);
        Attribute(1, 3, VertexAttribPointerType.Float, false, stride, 12);
        Attribute(2, 2, VertexAttribPointerType.Float, false, stride, 24);
        Attribute(3, 4, VertexAttribPointerType.UnsignedByte, true, stride, 32);
        Attribute(4, 4, VertexAttribPointerType.Byte, true, stride, 36);
        if (bones == 0) return;
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, bones);
        gl.EnableVertexAttribArray(5);
        // Joints stay whole numbers in the shader, so 7 arrives as 7, while the weights below are
        // scaled from 0 to 255 down to 0 to 1.
        gl.VertexAttribIPointer(5, 4, VertexAttribIType.UnsignedByte, (uint)sizeof(VertexBones), null);
        Attribute(6, 4, VertexAttribPointerType.UnsignedByte, true, (uint)sizeof(VertexBones), 4);
    }

    ~GpuMesh() => Free();

    public Gpu Gpu => gpu;

    /// <summary>The vertex array that binds everything together.</summary>
    public uint Array { get; }

    /// <summary>Equal meshes are drawn together by this number.</summary>
    public int Id { get; } = ++lastId;

    /// <summary>Whether indices take four bytes.</summary>
    public bool Wide { get; private set; }

    public int IndexCount { get; private set; }

    public void Upload(ReadOnlySpan<Vertex> vertices, ReadOnlySpan<int> triangles, bool changesOften = false)
    {
        var usage = changesOften ? BufferUsageARB.StreamDraw : BufferUsageARB.StaticDraw;
        gpu.BindArray(Array);
        Fill(BufferTargetARB.ArrayBuffer, corners, vertices, ref cornerRoom, usage);
        IndexCount = triangles.Length;
        // With 65535 corners the highest index is 65534, which still fits two bytes. The narrowing
        // below relies on indices staying under the number of corners.
        Wide = vertices.Length > ushort.MaxValue;
        if (Wide)
        {
            Fill(BufferTargetARB.ElementArrayBuffer, indices, triangles, ref indexRoom, usage);
            return;
        }
        var narrow = System.Buffers.ArrayPool<ushort>.Shared.Rent(triangles.Length);
        for (var i = 0; i < triangles.Length; i++) narrow[i] = (ushort)triangles[i];
        // A rented array may be longer than asked for, so just the filled part is sent.
        Fill<ushort>(BufferTargetARB.ElementArrayBuffer, indices, narrow.AsSpan(0, triangles.Length), ref indexRoom, usage);
        System.Buffers.ArrayPool<ushort>.Shared.Return(narrow);
    }

    /// <summary>
    /// Needs a mesh made with bones, one entry for each corner. The room of 0 isn't kept, since
    /// static data gets new memory anyway.
    /// </summary>
    public void UploadBones(ReadOnlySpan<VertexBones> weights)
    {
        var room = 0;
        Fill(BufferTargetARB.ArrayBuffer, bones, weights, ref room, BufferUsageARB.StaticDraw);
    }

    public void Draw(int first, int count, PrimitiveType kind = PrimitiveType.Triangles)
    {
        gpu.BindArray(Array);
        gpu.DrawIndexed(kind, first, count, Wide);
    }

    /// <summary>Draws the same triangles once for each matrix in the buffer from <paramref name="offset"/> on.</summary>
    public void DrawInstances(int first, int count, uint matrices, int offset, int instances)
    {
        // The array must be bound first, since it stores the attribute settings made below.
        gpu.BindArray(Array);
        var gl = gpu.Gl;
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, matrices);
        for (uint column = 0; column < 4; column++)
        {
            gl.EnableVertexAttribArray(8 + column);
            // A matrix takes four locations, 8 to 11, of 16 bytes each. The offset counts bytes,
            // so drawing from the fourth matrix on means 192. Buffer and offset are fixed by this
            // call, which is why it is repeated for each drawing.
            gl.VertexAttribPointer(8 + column, 4, VertexAttribPointerType.Float, false, (uint)sizeof(Matrix4x4), (void*)(offset + column * 16));
            // Moves on to the next matrix once an instance instead of once a corner.
            gl.VertexAttribDivisor(8 + column, 1);
        }
        gpu.DrawIndexed(PrimitiveType.Triangles, first, count, Wide, instances);
    }

    public void Dispose()
    {
        Free();
        GC.SuppressFinalize(this);
    }

    /// <summary>
    /// The finalizer's thread has no context of its own, so nothing is deleted here directly.
    /// </summary>
    private void Free()
    {
        gpu.Retire(GpuResource.VertexArray, Array);
        gpu.Retire(GpuResource.Buffer, corners);
        gpu.Retire(GpuResource.Buffer, indices);
        gpu.Retire(GpuResource.Buffer, bones);
    }

    private void Attribute(uint index, int size, VertexAttribPointerType type, bool normalised, uint stride, int offset)
    {
        gpu.Gl.EnableVertexAttribArray(index);
        gpu.Gl.VertexAttribPointer(index, size, type, normalised, stride, (void*)offset);
    }

    private void Fill<T>(BufferTargetARB target, uint buffer, ReadOnlySpan<T> data, ref int room, BufferUsageARB usage) where T : unmanaged
    {
        var bytes = data.Length * sizeof(T);
        gpu.Gl.BindBuffer(target, buffer);
        fixed (T* start = data)
        {
            // Static data gets memory of its exact size each time. Streamed data reuses what is
            // there until it outgrows it: after 400 bytes, 200 overwrite the front and leave the
            // rest, which IndexCount keeps callers from needing. Empty streamed data changes
            // nothing.
            if (bytes > room || usage == BufferUsageARB.StaticDraw)
            {
                gpu.Gl.BufferData(target, (nuint)bytes, start, usage);
                room = bytes;
            }
            else if (bytes > 0) gpu.Gl.BufferSubData(target, 0, (nuint)bytes, start);
        }
    }
}
