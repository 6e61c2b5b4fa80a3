/*
 * Keeps the town's triangles in two GL buffers and draws ranges of them. The constructor reserves
 * the buffers, Fill sends their contents in steps, and Settle makes the vertex array that must be
 * bound before anything is drawn. For a picture, Look chooses the parts that are within the view
 * and not behind the skyline, and Draw goes through that choice, once for plain and once for shiny
 * triangles. DrawCasters walks through the parts by itself, with the sun's view, and leaves the
 * choice alone.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Lumavo.Simulation.Town;
using Silk.NET.OpenGL;

namespace Lumavo.Simulation.View;

/// <summary>All triangles of the town in one buffer, and which of them a view needs.</summary>
internal sealed unsafe class TownMesh : IDisposable
{
    /// <summary>Metres from which the plainer twin of a part will do.</summary>
    private const float FarAway = 60;

    /// <summary>Bytes that go to the card at once.</summary>
    private const int Load = 1 << 20;

    private readonly GL gl;
    private readonly Scenery.Part[] parts;
    private readonly Scenery.Range[] movers;
    private readonly Skyline skyline;
    /// <summary>
    /// Runs parallel to visible: entry i belongs to part visible[i]. After Look only the first
    /// count entries hold.
    /// </summary>
    private readonly float[] distances;
    private readonly int[] visible;
    private readonly uint corners, triangles;
    private uint array;
    private int count;

    public TownMesh(GL gl, Scenery scenery)
    {
        this.gl = gl;
        (parts, movers) = (scenery.Parts, scenery.Movers);
        skyline = new Skyline(scenery.Walls);
        (distances, visible) = (new float[parts.Length], new int[parts.Length]);
        (corners, triangles) = (gl.GenBuffer(), gl.GenBuffer());
        // Only reserves room; the contents are undefined until Fill has been stepped through to
        // its end.
        Make(corners, scenery.Corners.Length * sizeof(Scenery.Corner));
        Make(triangles, scenery.Triangles.Length * sizeof(uint));
    }

    public int Parts => parts.Length;

    /// <summary>Brings the triangles onto the card, a load with every step.</summary>
    public IEnumerable<bool> Fill(Scenery scenery)
    {
        // 2,500,000 bytes go in three loads, from 0, 1,048,576 and 2,097,152; the next start lies
        // past the end and stops the loop.
        for (var start = 0; Send(corners, MemoryMarshal.AsBytes(scenery.Corners), start); start += Load) yield return true;
        for (var start = 0; Send(triangles, MemoryMarshal.AsBytes(scenery.Triangles), start); start += Load) yield return true;
    }

    /// <summary>For the calling thread: only it can draw then.</summary>
    public void Settle()
    {
        // GL contexts can share buffers but not vertex arrays, so each thread with a context of
        // its own needs one.
        array = gl.GenVertexArray();
        gl.BindVertexArray(array);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, corners);
        // The vertex array remembers this binding, so it has to be bound before.
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, triangles);
        var stride = (uint)sizeof(Scenery.Corner);
        // These offsets must match Scenery.Corner: three floats from byte 0, four signed bytes
        // from 12, four unsigned ones from 16. The bytes arrive as -1 to 1 and 0 to 1.
        gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, stride, (void*)0);
        gl.VertexAttribPointer(1, 4, VertexAttribPointerType.Byte, true, stride, (void*)12);
        gl.VertexAttribPointer(2, 4, VertexAttribPointerType.UnsignedByte, true, stride, (void*)16);
        for (uint i = 0; i < 3; i++) gl.EnableVertexAttribArray(i);
        gl.BindVertexArray(0);
    }

    public void Leave()
    {
        gl.DeleteVertexArray(array);
        array = 0;
    }

    public void Bind() => gl.BindVertexArray(array);

    /// <summary>Chooses the parts in view: the nearest first, so that what they hide costs little; the ground last.</summary>
    public void Look(Vector3 eye, in Matrix4x4 clip)
    {
        var found = 0;
        for (var i = 0; i < parts.Length; i++)
        {
            ref readonly var part = ref parts[i];
            if (!Sees(clip, part.Min, part.Max)) continue;
            // Measured in plan to the nearest point, as Skyline.Hides does, so sorting yields the
            // order it needs. MaxValue puts the ground last and also makes Draw take its Far
            // range.
            distances[found] = part.IsGround ? float.MaxValue : (Vector3.Clamp(eye, part.Min, part.Max) - eye).Flat().Length();
            visible[found++] = i;
        }
        Array.Sort(distances, visible, 0, found);

        skyline.Look(eye);
        count = 0;
        // Closes the gaps in place: count never passes i, so no unread entry is overwritten and
        // the order stays.
        for (var i = 0; i < found; i++)
        {
            ref readonly var part = ref parts[visible[i]];
            if (part.IsGround || !skyline.Hides(part.Min, part.Max)) (distances[count], visible[count++]) = (distances[i], visible[i]);
        }
    }

    /// <summary>Draws the chosen parts.</summary>
    public void Draw(bool isShiny)
    {
        for (var i = 0; i < count; i++) Draw(distances[i] < FarAway ? parts[visible[i]].Near : parts[visible[i]].Far, isShiny);
    }

    /// <summary>Draws some of the parts that cast shadows into this view, from one on. Answers with which to go on.</summary>
    public int DrawCasters(in Matrix4x4 clip, bool isNear, int next, int most)
    {
        // The last part may overrun most: with 60,000 left, parts of 50,000 and 20,000 corners are
        // both drawn. Parts passed over cost nothing. An answer equal to Parts means that the
        // round is complete.
        for (; next < parts.Length && most > 0; next++)
        {
            ref readonly var part = ref parts[next];
            if (part.IsGround || !Sees(clip, part.Min, part.Max)) continue;
            var range = isNear ? part.Near : part.Far;
            Draw(range, false);
            most -= range.Plain;
        }
        return next;
    }

    /// <summary>
    /// Takes an Index so that ^1 reaches the last shape, which the foot shadows use.
    /// </summary>
    public void DrawMover(Index shape) => Draw(movers[shape], false);

    public void Dispose()
    {
        // The vertex array is left to Leave, which has to run on the thread that settled.
        gl.DeleteBuffer(corners);
        gl.DeleteBuffer(triangles);
    }

    private void Make(uint buffer, int size)
    {
        gl.BindVertexArray(0);
        // Serves for the indices too: an ElementArrayBuffer binding would belong to the vertex
        // array.
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
        gl.BufferData(BufferTargetARB.ArrayBuffer, (nuint)size, null, BufferUsageARB.StaticDraw);
    }

    /// <summary>False when nothing is left from there on.</summary>
    private bool Send(uint buffer, ReadOnlySpan<byte> all, int start)
    {
        if (start >= all.Length) return false;
        gl.BindVertexArray(0);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, buffer);
        gl.BufferSubData(BufferTargetARB.ArrayBuffer, start, all[start..Math.Min(all.Length, start + Load)]);
        return true;
    }

    private void Draw(Scenery.Range range, bool isShiny)
    {
        // Shiny indices follow the plain ones: with First 1000 and Plain 300 they start at 1300,
        // which is byte 5200.
        var (first, length) = isShiny ? (range.First + range.Plain, range.Shiny) : (range.First, range.Plain);
        if (length > 0) gl.DrawElements(PrimitiveType.Triangles, (uint)length, DrawElementsType.UnsignedInt, (void*)(first * 4L));
    }

    private static bool Sees(in Matrix4x4 clip, Vector3 min, Vector3 max)
    {
        Vector3 centre = (min + max) / 2, half = (max - min) / 2;
        // Vectors stand left of the matrix, so its columns give x, y and w. In view means -w to w
        // for x and y; depth isn't tested.
        var x = new Vector4(clip.M11, clip.M21, clip.M31, clip.M41);
        var y = new Vector4(clip.M12, clip.M22, clip.M32, clip.M42);
        var w = new Vector4(clip.M14, clip.M24, clip.M34, clip.M44);
        return Inside(w + x) && Inside(w - x) && Inside(w + y) && Inside(w - y);

        bool Inside(Vector4 side)
        {
            var normal = new Vector3(side.X, side.Y, side.Z);
            // Tests the box's corner farthest along the normal: if even that lies outside, the
            // whole box does. Some unseen boxes may still pass.
            return Vector3.Dot(normal, centre) + Vector3.Dot(Vector3.Abs(normal), half) + side.W >= 0;
        }
    }
}
