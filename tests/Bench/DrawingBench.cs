/*
 * Compares the engine's renderer with bare OpenGL on one scene: a thousand boxes that turn a
 * little further each frame. Run builds them as nodes with a camera and times RenderOnce; Bare
 * then draws the same meshes, colours and places into the same target with a small shader program.
 * Both end each frame with Finish, so the GPU's work counts on either side. The layout formulas
 * stand in both methods and have to change together.
 */
using System.Numerics;
using Lumavo.Engine;
using Lumavo.Engine.Rendering;
using Silk.NET.OpenGL;

namespace Lumavo.Bench;

/// <summary>A thousand moving meshes in twenty materials, beside the same triangles drawn with bare OpenGL calls.</summary>
public static class DrawingBench
{
    private const int Meshes = 1000, Materials = 20, Side = 400;

    public static void Run()
    {
        Host.Reset();
        Host.Start(new HostOptions { Mode = HostMode.Offscreen });
        var target = new RenderTexture(Side, Side);
        var camera = new Node("Camera") { Position = new(0, 0, -30) }.Add(new Camera { Target = target });
        var colours = Enumerable.Range(0, Materials).Select(i => new Colour(i / 20f, 0.5f, 1 - i / 20f)).ToArray();
        var materials = colours.Select(colour => new Material("Unlit") { MainColour = colour }).ToArray();
        // Each box is a mesh of its own, in seven sizes from 0.2 to 0.5.
        var shapes = Enumerable.Range(0, Meshes).Select(i => Mesh.Box(new(0.2f + i % 7 * 0.05f))).ToArray();
        var nodes = shapes.Select((shape, i) =>
        {
            // Forty to a row, 25 rows around the middle: box 85 is at x = 5 - 20 = -15 and y = 2 -
            // 12 = -10.
            var node = new Node("Box") { Position = new(i % 40 - 20, i / 40 - 12, 0) };
            node.Add(new MeshRenderer { Mesh = shape, SharedMaterial = materials[i % Materials], CastsShadow = false });
            return node;
        }).ToArray();
        float turned = 0;

        var gl = Drawing.Gpu!.Gl;
        Report.Compare("draw 1,000 meshes in 20 materials", limit: 1.5,
            Cost.OfFrames(() =>
            {
                turned += 0.1f;
                // Moves every box, so that no matrix can be kept from the frame before.
                foreach (var node in nodes) node.LocalAngles = new(0, turned, 0);
                camera.RenderOnce();
                gl.Finish();
            }, 200),
            "bare OpenGL calls", Bare(camera, target, shapes, colours));
        Host.Reset();
    }

    private static unsafe Cost Bare(Camera camera, RenderTexture texture, Mesh[] shapes, Colour[] colours)
    {
        var gpu = Drawing.Gpu!;
        var gl = gpu.Gl;
        var program = new GpuProgram(gpu, "Bare",
            "#version 330 core\nlayout(location = 0) in vec3 p; uniform mat4 m, v; void main() { gl_Position = v * m * vec4(p, 1); }",
            "#version 330 core\nuniform vec4 c; out vec4 o; void main() { o = c; }");
        int place = program.Location("m"), colour = program.Location("c");
        var meshes = shapes.Select(shape => shape.OnGpu(gpu)).ToArray();
        var arrays = meshes.Select(mesh => mesh.Array).ToArray();
        // The last matrix turns a depth from 0 to w into OpenGL's -w to w, as z becomes 2z - w: 0
        // goes to -1 and 1 stays 1 where w is 1.
        var view = camera.View * camera.Projection * new Matrix4x4(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 2, 0, 0, 0, -1, 1);
        float turned = 0;
        // Target, state, program and view are set once, as the frames below change none of them.
        texture.OnGpuTarget(gpu).Bind();
        gpu.Apply(new DrawState());
        program.Use();
        program.Set("v", view);
        return Cost.OfFrames(() =>
        {
            turned += 0.1f;
            gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
            for (int material = 0; material < Materials; material++)
            {
                var c = colours[material];
                gl.Uniform4(colour, c.R, c.G, c.B, c.A);
                // Steps through the boxes of one material, such as 3, 23, 43, which matches i %
                // Materials in Run. The colour is thus set 20 times a frame, not 1000.
                for (int i = material; i < Meshes; i += Materials)
                {
                    // Turned in degrees as in Run, but the matrix wants radians.
                    var matrix = Matrix4x4.CreateRotationY(turned * MathF.PI / 180) * Matrix4x4.CreateTranslation(i % 40 - 20, i / 40 - 12, 0);
                    // Not transposed: .NET stores rows for row vectors, which OpenGL reads as the
                    // columns that the shader's v * m * p needs.
                    gl.UniformMatrix4(place, 1, false, &matrix.M11);
                    gl.BindVertexArray(arrays[i]);
                    // A box has 6 sides of 2 triangles, so 36 indices.
                    gl.DrawElements(PrimitiveType.Triangles, 36, DrawElementsType.UnsignedShort, null);
                }
            }
            gl.Finish();
        }, 200);
    }
}
