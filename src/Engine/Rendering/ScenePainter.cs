/*
 * Turns sorted draw lists into OpenGL draws: equal neighbours are gathered into runs, and a run
 * becomes single or instanced draws once Prepare has set state, program and material values. Look
 * fills the uniform block for a view and must come before Draw, but after the shadow map was
 * aimed, because it copies the shadow matrix and lift. When DrawShadows renews the texture, it
 * leaves its own framebuffer bound and the sun's view in that block, so the target and the
 * camera's Look have to follow it. The field current lets a single draw reuse the setup of the one
 * before.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Silk.NET.OpenGL;

namespace Lumavo.Engine.Rendering;

/// <summary>From where and how a picture is taken.</summary>
internal readonly record struct View(Matrix4x4 Matrix, Matrix4x4 Projection, Vector3 Eye, Vector3 Forward, bool IsFlat);

/// <summary>Draws lists of meshes with light and shadow into the bound target.</summary>
internal sealed class ScenePainter : IDisposable
{
    /// <summary>From so many equal meshes on, one instanced draw is cheaper than single ones.</summary>
    private const int Crowd = 8;

    /// <summary>Depth from 0 to 1 becomes OpenGL's −1 to 1.</summary>
    private static readonly Matrix4x4 DepthRange = new(1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 2, 0, 0, 0, -1, 1);

    private readonly Gpu gpu;
    private readonly ShaderPrograms programs;
    private readonly Newcomers newcomers;
    private readonly GpuBlock<FrameValues> frame;
    private readonly GpuBlock<Vector4> bones;
    private readonly GpuBlock<Matrix4x4> instances;
    private readonly List<Matrix4x4> places = [];
    /// <summary>
    /// Set only while the GPU still holds the plain setup of this material; anything drawn
    /// differently has to clear it.
    /// </summary>
    private (Material Material, ShaderPass Pass)? current;
    private readonly Vector4[] boneRows = new Vector4[3 * SkinnedRenderer.MostBones];

    public ScenePainter(Gpu gpu, ShaderPrograms programs, Newcomers newcomers)
    {
        this.gpu = gpu;
        this.programs = programs;
        this.newcomers = newcomers;
        frame = new(gpu, BufferTargetARB.UniformBuffer);
        bones = new(gpu, BufferTargetARB.UniformBuffer);
        instances = new(gpu, BufferTargetARB.ArrayBuffer);
        Shadows = new ShadowMap(gpu);
    }

    public ShadowMap Shadows { get; }

    /// <summary>Tells all shaders from where the next things are seen.</summary>
    public void Look(in View view, in Lighting light, Vector2 size)
    {
        // Vectors are rows here, so a point passes view, projection and DepthRange from left to
        // right. The last step makes z into 2z − w: with w at 1, a depth of 0 becomes −1, 0.5
        // becomes 0 and 1 stays 1.
        var values = new FrameValues
        {
            ViewProjection = view.Matrix * view.Projection * DepthRange,
            ShadowMatrix = Shadows.Matrix,
            Eye = new(view.Eye, view.IsFlat ? 0 : 1),
            Forward = new(view.Forward, 0),
            SunDirection = new(light.TowardsSun, light.ShadowStrength),
            SunColour = new(light.SunColour, 0),
            Ambient = light.Ambient,
            Viewport = new(size, 1 / size.X, 1 / size.Y),
            Time = new((float)Clock.Time, 0, 0, Shadows.Lift),
        };
        frame.Upload(new ReadOnlySpan<FrameValues>(in values));
        frame.Bind(UniformBlocks.Frame);
        bones.Bind(UniformBlocks.Bones);
    }

    /// <summary>Draws the sorted items from one queue up to another, the latter not included.</summary>
    public void Draw(DrawList list, int fromQueue = 0, int toQueue = int.MaxValue)
    {
        // Sky, shapes or a cover may have changed program and state since the last call, so the
        // first item must be prepared afresh.
        current = null;
        for (int i = 0; i < list.Count;)
        {
            ref var item = ref list[i];
            int queue = item.Queue, crowd = 1;
            // Stopping here relies on the list rising by queue; in an unsorted list, later items
            // that belong to the range would be lost.
            if (queue >= toQueue) return;
            if (queue < fromQueue)
            {
                i++;
                continue;
            }
            while (i + crowd < list.Count && IsSame(item, list[i + crowd])) crowd++;
            // The first item can answer for the run, as IsSame lets only items of one material
            // into it.
            if (item.Material.WasDrawn) DrawRun(list, i, crowd);
            else DrawNew(list, i, crowd);
            i += crowd;
        }
    }

    /// <summary>Renews the shadow texture if the sun, the box or its contents are other than last time.</summary>
    public void DrawShadows(DrawList casters, Bounds box, Vector3 towardsSun, long contents)
    {
        // Even when this returns false, Aim has renewed the matrix and lift that the next Look
        // sends.
        if (!Shadows.Aim(box, towardsSun, contents, out var view)) return;
        Shadows.Bind();
        gpu.Apply(new DrawState { Cull = Cull.None });
        // The depth range fits the box alone. Clamping flattens casters between sun and box onto
        // the near plane instead of clipping them, so they still throw their shadows into it.
        gpu.Gl.Enable(EnableCap.DepthClamp);
        gpu.ClearTarget(0, 0, 0, 0, colour: false);
        Look(view, default, new(Shadows.Size));
        DrawShapes(casters);
        gpu.Gl.Disable(EnableCap.DepthClamp);
    }

    /// <summary>Only where things are, in white.</summary>
    public void DrawShapes(DrawList list)
    {
        for (int i = 0; i < list.Count; i++)
        {
            ref var item = ref list[i];
            var program = programs.Get("Depth", (item.Skin is null ? 0 : ShaderFeatures.Skinned) | CutOf(item.Material));
            program.Use();
            // A cut other than 0 proves that the texture exists, which the null-forgiving access
            // below depends on.
            if (CutOf(item.Material) != 0)
            {
                gpu.BindTexture(program.Unit("_MainTex"), item.Material.MainTexture!.OnGpu(gpu).Handle);
                program.Set("_Cutoff", 0.5f);
            }
            if (item.Skin is { } skin) SendBones(skin);
            else program.Set("World", item.World);
            item.Mesh.Draw(item.First, item.Count);
        }
    }

    /// <summary>Pictures, and leaves and fences of models, are there only where their texture is.</summary>
    private static ShaderFeatures CutOf(Material material)
    {
        // Without a texture there is no alpha to cut by, so the full shape is drawn.
        if (!material.MainTexture.Exists()) return 0;
        return material.Shader.Definition.Name switch
        {
            "Picture" or "PictureCutout" => ShaderFeatures.AlphaTest,
            "VideoAlphaPacked" => ShaderFeatures.AlphaTest | ShaderFeatures.AlphaPacked,
            "Lit" or "Unlit" when material.GetInt("_Mode") == 1 => ShaderFeatures.AlphaTest,
            _ => 0,
        };
    }

    /// <summary>Fills what solid things left free.</summary>
    public void DrawSky(in View view, Colour above, Colour horizon)
    {
        // Without its translation the view only turns, so the sky stays equally far however the
        // eye moves.
        var turned = view.Matrix with { Translation = Vector3.Zero };
        if (!Matrix4x4.Invert(turned * view.Projection * DepthRange, out var fromClip)) return;
        gpu.Apply(new DrawState { Cull = Cull.None, DepthWrite = false });
        var program = programs.Get("Sky");
        program.Use();
        program.Set("FromClip", fromClip);
        program.Set("Above", (Vector4)above);
        program.Set("Horizon", (Vector4)horizon);
        gpu.DrawFullScreen();
    }

    /// <summary>Covers the target with a full-screen material, such as the camera's picture.</summary>
    public void Cover(Material material)
    {
        var (state, features) = material.Look();
        gpu.Apply(state);
        programs.Pass(material.Shader.Definition, features).Use(material);
        gpu.DrawFullScreen();
    }

    /// <summary>
    /// Frees only what the constructor made; the three objects passed in stay with their owner.
    /// </summary>
    public void Dispose()
    {
        frame.Dispose();
        bones.Dispose();
        instances.Dispose();
        Shadows.Dispose();
    }

    /// <summary>
    /// An instanced draw takes its values from the first item and only the matrix from each, so
    /// skinned or overridden items never join a run.
    /// </summary>
    private static bool IsSame(in DrawItem a, in DrawItem b) =>
        a.Material == b.Material && a.Mesh == b.Mesh && a.First == b.First && a.IsMirrored == b.IsMirrored && a.IsBehindOpening == b.IsBehindOpening
        && a.Skin is null && b.Skin is null && a.Overrides is null && b.Overrides is null;

    /// <summary>
    /// When Enter refuses, the run is left out of this picture. WasDrawn stays false, so the next
    /// Draw tries again.
    /// </summary>
    private void DrawNew(DrawList list, int start, int count)
    {
        if (!newcomers.Enter()) return;
        DrawRun(list, start, count);
        list[start].Material.WasDrawn = true;
        newcomers.Leave();
    }

    /// <summary>
    /// With Crowd at 8, seven equal meshes make seven draws and eight make one.
    /// </summary>
    private void DrawRun(DrawList list, int start, int count)
    {
        if (count >= Crowd) DrawCrowd(list, start, count);
        else
            for (int i = start; i < start + count; i++) DrawOne(list[i]);
    }

    private void DrawOne(in DrawItem item)
    {
        if (item.Skin is { } skin)
        {
            Prepare(item, ShaderFeatures.Skinned);
            current = null;
            SendBones(skin);
        }
        else
        {
            // Most things share their look with the one before.
            bool isPlain = item is { Overrides: null, IsMirrored: false, IsBehindOpening: false };
            // For plain items of materials A, A, B, the first and third are prepared, while the
            // second only sends its matrix.
            if (!isPlain || current?.Material != item.Material) current = (item.Material, Prepare(item, 0));
            var pass = current.Value.Pass;
            // A plain item of the same material must not inherit swapped culling, the stencil test
            // or overridden values.
            if (!isPlain) current = null;
            pass.Program.Set(pass.World, item.World);
        }
        item.Mesh.Draw(item.First, item.Count);
    }

    private void DrawCrowd(DrawList list, int start, int count)
    {
        places.Clear();
        for (int i = 0; i < count; i++) places.Add(list[start + i].World);
        ref var item = ref list[start];
        Prepare(item, ShaderFeatures.Instanced);
        current = null;
        // The span looks straight into the list's storage, so places must not grow or shrink until
        // the upload is done.
        instances.Upload(CollectionsMarshal.AsSpan(places));
        item.Mesh.DrawInstances(item.First, item.Count, instances.Handle, 0, count);
    }

    private ShaderPass Prepare(in DrawItem item, ShaderFeatures extra)
    {
        var (state, features) = item.Material.Look();
        if (item.Overrides is { } overrides && overrides.MainTexture is not null) features |= ShaderFeatures.Textured;
        if (Shadows.IsLit) extra |= ShaderFeatures.Shadows;
        // Mirroring reverses the winding of triangles, so the culled side is swapped; otherwise
        // the inside would show.
        if (item.IsMirrored && state.Cull != Cull.None) state = state with { Cull = state.Cull == Cull.Back ? Cull.Front : Cull.Back };
        if (item.IsBehindOpening) state = state with { Stencil = new() { Compare = Comparison.Equal } };
        gpu.Apply(state);
        var pass = programs.Pass(item.Material.Shader.Definition, features | extra);
        pass.Use(item.Material, item.Overrides);
        // No definition lists ShadowMap as a property, so pass.Use doesn't bind it and it has to
        // happen here.
        if (pass.ShadowUnit >= 0) gpu.BindTexture(pass.ShadowUnit, Shadows.Texture.Handle);
        return pass;
    }

    /// <summary>Sends the bones' poses as the first three columns of each matrix.</summary>
    private void SendBones(SkinnedRenderer skin)
    {
        // Bones past MostBones are dropped, as boneRows has room for three vectors for each bone
        // up to that number.
        int count = Math.Min(skin.Bones.Length, SkinnedRenderer.MostBones);
        for (int i = 0; i < count; i++)
        {
            var m = skin.BoneMatrix(i);
            // The fourth column of an affine matrix is always 0, 0, 0, 1 and needn't be sent.
            // Translation ends up in W: a bone moved by 5 along x has M41 = 5 in its first vector.
            boneRows[i * 3] = new(m.M11, m.M21, m.M31, m.M41);
            boneRows[i * 3 + 1] = new(m.M12, m.M22, m.M32, m.M42);
            boneRows[i * 3 + 2] = new(m.M13, m.M23, m.M33, m.M43);
        }
        bones.Upload(boneRows);
        bones.Bind(UniformBlocks.Bones);
    }
}
