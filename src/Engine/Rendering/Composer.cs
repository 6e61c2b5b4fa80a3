using System.Numerics;
using System.Runtime.InteropServices;

namespace Lumavo.Engine.Rendering;

/// <summary>Lays painted layers and live textures over each other in the order of the tree, cut by the masks above them.</summary>
internal sealed class Composer : IDisposable
{
    private const int MostMasks = 8;
    private const int RowsPerMask = 4;

    /// <summary>Half the size of a mask that covers everything.</summary>
    private static readonly Vector4 HidesNothing = new(1e6f, 1e6f, 0, 0);

    private static readonly DrawState Over = DrawState.Flat with { Blend = Blend.Premultiplied };

    private readonly Gpu gpu;
    private readonly ShaderPrograms programs;
    private readonly GpuMesh square;
    private readonly List<Vector4> masks = [];
    private Matrix4x4 place = Matrix4x4.Identity;
    private DrawState state = Over;

    public Composer(Gpu gpu, ShaderPrograms programs)
    {
        this.gpu = gpu;
        this.programs = programs;
        square = new GpuMesh(gpu);
        static Vertex Corner(float x, float y) =>
            new() { Position = new(x, y, 0), Normal = -Vector3.UnitZ, Uv = new(x, y), Colour = uint.MaxValue, Tangent = Vertex.PackTangent(new(1, 0, 0, 1)) };
        square.Upload([Corner(0, 0), Corner(0, 1), Corner(1, 1), Corner(1, 0)], [0, 1, 2, 0, 2, 3]);
    }

    /// <summary>Begins a canvas. Everything up to the next one is given in its units.</summary>
    /// <param name="toWorld">From the canvas to where the current view sees it.</param>
    /// <param name="behindSolids">Whether solid things in front hide it.</param>
    public void Begin(in Matrix4x4 toWorld, bool behindSolids = false)
    {
        place = toWorld;
        masks.Clear();
        state = behindSolids ? Over with { Depth = Comparison.LessOrEqual } : Over;
    }

    /// <summary>Cuts everything up to <see cref="PopMask"/> to a rectangle with rounded corners.</summary>
    public void PushMask(in Matrix4x4 toCanvas, Rectangle area, Corners radii)
    {
        var plane = new Matrix3x2(toCanvas.M11, toCanvas.M12, toCanvas.M21, toCanvas.M22, toCanvas.M41, toCanvas.M42);
        // A mask without a surface hides everything; a point far outside its zero size does that.
        if (!Matrix3x2.Invert(plane, out var back)) (back, area) = (Matrix3x2.CreateTranslation(1e6f, 0), default);
        var centre = area.Centre;
        var half = area.Size / 2;
        float roundest = Math.Max(0, Math.Min(half.X, half.Y));
        masks.Add(new(back.M11, back.M21, back.M31 - centre.X, 0));
        masks.Add(new(back.M12, back.M22, back.M32 - centre.Y, 0));
        masks.Add(new(half, 0, 0));
        masks.Add(Vector4.Min(new(radii.BottomLeft, radii.TopLeft, radii.TopRight, radii.BottomRight), new(roundest)));
    }

    public void PopMask() => masks.RemoveRange(masks.Count - RowsPerMask, RowsPerMask);

    /// <summary>Draws a part of a texture into a rectangle of the canvas.</summary>
    public void Draw(GpuTexture texture, in Matrix4x4 toCanvas, Rectangle area, Rectangle part, Vector4 tint)
    {
        if (tint.W <= 0) return;
        var features = texture.IsPremultiplied ? ShaderFeatures.Ui : ShaderFeatures.Ui | ShaderFeatures.Straight;
        var program = programs.Get("Layer", features, MaskRoom);
        program.Use();
        program.Set("World", Spread(toCanvas, area));
        program.Set("CanvasPlace", place);
        program.Set("Source", texture.IsTopFirst ? new Vector4(part.X, 1 - part.Y, part.Width, -part.Height) : new Vector4(part.X, part.Y, part.Width, part.Height));
        program.Set("Tint", new Vector4(tint.X * tint.W, tint.Y * tint.W, tint.Z * tint.W, tint.W));
        SetMasks(program);
        gpu.BindTexture(0, texture.Handle);
        gpu.Apply(state);
        square.Draw(0, 6);
    }

    /// <summary>Draws a rectangle of the canvas with a material of its own, such as a video.</summary>
    public void Draw(Material material, GpuTexture? texture, in Matrix4x4 toCanvas, Rectangle area, Rectangle part, Vector4 tint)
    {
        if (tint.W <= 0) return;
        var (look, features) = material.Look();
        if (texture is not null) features |= ShaderFeatures.Textured;
        gpu.Apply(state with { Blend = look.Blend == Blend.None ? Blend.Alpha : look.Blend, Stencil = look.Stencil });
        var pass = programs.Pass(material.Shader.Definition, features | ShaderFeatures.Ui, MaskRoom);
        pass.Use(material);
        if (texture is not null && pass.MainTextureUnit >= 0) gpu.BindTexture(pass.MainTextureUnit, texture.Handle);
        var program = pass.Program;
        program.Set("World", Spread(toCanvas, area));
        program.Set("CanvasPlace", place);
        program.Set("Source", new Vector4(part.X, part.Y, part.Width, part.Height));
        program.Set("Tint", tint);
        SetMasks(program);
        square.Draw(0, 6);
    }

    public void Dispose() => square.Dispose();

    /// <summary>Nested deeper than that, the outermost masks are given up: the inner ones mostly lie in them.</summary>
    private int MaskCount => Math.Min(masks.Count / RowsPerMask, MostMasks);

    /// <summary>Programs take two, four or eight: one for each number would more often be compiled while somebody waits.</summary>
    private int MaskRoom => MaskCount == 0 ? 0 : Math.Max(2, (int)BitOperations.RoundUpToPowerOf2((uint)MaskCount));

    private void SetMasks(GpuProgram program)
    {
        if (masks.Count == 0) return;
        Span<Vector4> rows = stackalloc Vector4[MaskRoom * RowsPerMask];
        CollectionsMarshal.AsSpan(masks)[^(MaskCount * RowsPerMask)..].CopyTo(rows);
        for (int spare = MaskCount; spare < MaskRoom; spare++) rows[spare * RowsPerMask + 2] = HidesNothing;
        program.Set("Masks", rows);
    }

    private static Matrix4x4 Spread(in Matrix4x4 toCanvas, Rectangle area) =>
        Matrix4x4.CreateScale(area.Width, area.Height, 1) * Matrix4x4.CreateTranslation(area.X, area.Y, 0) * toCanvas;
}
