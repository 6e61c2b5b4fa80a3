/*
 * Compares the main thread's cost of drawing the simulated town with a bare OpenGL loop over the
 * same scenery from the same lens, then measures whole pictures with the camera open. Run opens
 * the place, grants the camera, builds the camera nodes and plays a moment before it takes the
 * lens for Bare. Median plays the frames and collects whatever cost its caller reads after each
 * picture. Bare makes its own buffers and target on the engine's GL context and removes them
 * before the engine draws again.
 */
using System.Diagnostics;
using System.Numerics;
using Lumavo.Engine;
using Lumavo.Engine.Rendering;
using Lumavo.Simulation;
using Lumavo.Simulation.Phone;
using Lumavo.Simulation.View;
using Silk.NET.OpenGL;

namespace Lumavo.Bench;

/// <summary>The harbour town at eye height, beside the same triangles sent by bare OpenGL calls; then whole pictures with the camera open.</summary>
public static class TownBench
{
    /// <summary>
    /// Shared by the medians and by the rate below, which divides by it; Median has to draw just
    /// this many pictures.
    /// </summary>
    private const int Frames = 120;

    public static void Run()
    {
        Host.Reset();
        Host.Start(new HostOptions { Mode = HostMode.Offscreen });
        using (var place = SimulatedPlace.Open(Folder()))
        {
            // Granted before the camera nodes exist, so the session doesn't begin without
            // permission.
            Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
            OpenCamera();
            Host.Run(0.2);
            // One picture ahead of the measuring, so what only the first one has to prepare stays
            // out of the numbers.
            Host.Screenshot();

            var lens = Lens.Of(place.Visitor.Device, Screen.Size);
            var bare = Bare(place, lens);
            Report.Compare("town at eye height, main thread", 1.5, new Cost(Median(place, () => place.Phone.Camera.Cost), 0), "bare OpenGL calls", new Cost(bare, 0));

            // This second round ignores the cost function and uses Median only to play its frames
            // between two readings of the clocks.
            var start = Stopwatch.GetTimestamp();
            var worked = Environment.CpuUsage.TotalTime;
            Median(place, () => 0);
            var rate = Frames / Stopwatch.GetElapsedTime(start).TotalSeconds;
            // Processor time adds up over all cores and can exceed the time on the clock: four
            // busy cores during a picture of 50 ms make 200 ms.
            var work = (Environment.CpuUsage.TotalTime - worked).TotalMilliseconds / Frames;
            Console.WriteLine($"camera open on {Screen.Device.Name}: {rate:0} pictures a second on {Drawing.Gpu!.RendererName} (at least 20), "
                + $"{work:0} ms of all processors for each");
        }
        Host.Reset();
    }

    internal static void OpenCamera()
    {
        var rig = new Node("Rig");
        var eye = rig.Child("Origin").Child("Camera");
        eye.Parent!.Add(new ArOrigin());
        eye.Add(new Camera { IsMain = true, Clear = ClearMode.Depth });
        eye.Add(new ArCamera());
        eye.Add(new ArBackground());
        rig.Add(new ArSession());
    }

    /// <summary>Plays as the window does: when the processor draws and can't keep up, moving pictures get simpler.</summary>
    private static double Median(SimulatedPlace place, Func<double> cost)
    {
        var times = new double[Frames];
        for (var i = 0; i < Frames; i++)
        {
            Host.Step(1 / 60.0);
            // The clock starts after the step, so Quality hears only what the drawing took, not
            // the simulation.
            var start = Stopwatch.GetTimestamp();
            Drawing.Screenshot();
            Drawing.Painters!.Cameras.Quality.Took(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
            times[i] = cost();
        }
        return Cost.Percentile(times, 0.5);
    }

    private static unsafe double Bare(SimulatedPlace place, Lens lens)
    {
        var gpu = Drawing.Gpu!;
        var gl = gpu.Gl;
        var scenery = new Scenery(place.Town, [], Daylight.From(40, 0));
        var clip = lens.View * lens.Projection(0.12f, 4500);
        var frustum = Frustum.Of(clip);
        var eye = lens.Device.Position;
        // Clamping the eye into a part's box gives the box's nearest point. With the eye at x = 0
        // and a box from x = 10 to 20 at the same height and depth, the distance is 10 and the
        // near triangles are taken; a box that begins at 70 gets the far ones, and an eye inside a
        // box has distance 0. ToArray makes the choice here, outside the timed loop.
        var ranges = scenery.Parts
            .Where(p => frustum.Touches(Bounds.FromMinMax(p.Min, p.Max)))
            .Select(p => Vector3.Distance(Vector3.Clamp(eye, p.Min, p.Max), eye) < 60 ? p.Near : p.Far)
            .ToArray();

        uint array = gl.GenVertexArray(), corners = gl.GenBuffer(), triangles = gl.GenBuffer();
        gl.BindVertexArray(array);
        gl.BindBuffer(BufferTargetARB.ArrayBuffer, corners);
        gl.BufferData(BufferTargetARB.ArrayBuffer, scenery.Corners, BufferUsageARB.StaticDraw);
        gl.BindBuffer(BufferTargetARB.ElementArrayBuffer, triangles);
        gl.BufferData(BufferTargetARB.ElementArrayBuffer, scenery.Triangles, BufferUsageARB.StaticDraw);
        // A corner has 20 bytes: three floats at 0, four signed bytes at 12 and four unsigned ones
        // at 16, the bytes scaled to -1 to 1 and 0 to 1. The numbers have to follow the layout of
        // scenery.Corners.
        gl.VertexAttribPointer(0, 3, VertexAttribPointerType.Float, false, 20, (void*)0);
        gl.VertexAttribPointer(1, 4, VertexAttribPointerType.Byte, true, 20, (void*)12);
        gl.VertexAttribPointer(2, 4, VertexAttribPointerType.UnsignedByte, true, 20, (void*)16);
        for (uint i = 0; i < 3; i++) gl.EnableVertexAttribArray(i);

        var program = new PlaceProgram(gl, "Town.vert", "Town.frag", "FAST", "SHINY");
        program.Use();
        program.Set("view", clip * TownPainter.ToOpenGl);
        program.Set("place", Matrix4x4.Identity);
        program.Set("patterns", 0, TextureTarget.Texture2DArray, 0);
        program.Set("shadows", 1, TextureTarget.Texture2DArray, 0);
        program.Set("openness", 2, TextureTarget.Texture2D, 0);
        program.Set("sky", 3, TextureTarget.Texture2D, 0);
        using var target = new PlaceTarget(gpu, 1194, 746, isSmooth: false);
        target.Bind(withMetres: false);
        gl.Enable(EnableCap.DepthTest);
        gl.Enable(EnableCap.CullFace);

        var times = new double[Frames];
        for (var i = 0; i < Frames; i++)
        {
            var start = Stopwatch.GetTimestamp();
            gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
            // First counts indices while OpenGL wants bytes, and an unsigned int has four: index
            // 300 lies at byte 1200. One call covers the plain and the shiny triangles, which
            // follow each other.
            foreach (var range in ranges)
                gl.DrawElements(PrimitiveType.Triangles, (uint)(range.Plain + range.Shiny), DrawElementsType.UnsignedInt, (void*)(range.First * 4L));
            // Read before Finish, so it holds the time to issue the calls. Finish then waits for
            // the graphics processor, so that no work piles up into the next frame's time.
            times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
            gl.Finish();
        }
        gl.DeleteVertexArray(array);
        gl.DeleteBuffer(corners);
        gl.DeleteBuffer(triangles);
        gpu.Forget();
        return Cost.Percentile(times, 0.5);
    }

    /// <summary>
    /// Climbs from the program's own folder until a parent contains places/town, so it works from
    /// any build folder below it. At the root GetDirectoryName gives null, which ends the climb
    /// with an exception.
    /// </summary>
    public static string Folder()
    {
        var at = AppContext.BaseDirectory;
        while (!Directory.Exists(Path.Combine(at, "places", "town"))) at = Path.GetDirectoryName(at) ?? throw new DirectoryNotFoundException("places/town");
        return Path.Combine(at, "places", "town");
    }
}
