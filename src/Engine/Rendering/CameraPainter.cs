using System.Numerics;

namespace Lumavo.Engine.Rendering;

/// <summary>Draws what a camera sees: background, shadows, solid things, see-through ones, its canvases, its colours.</summary>
internal sealed class CameraPainter(Gpu gpu, Painters painters) : IDisposable
{
    /// <summary>How far from the camera things still cast shadows, in metres.</summary>
    private const float ShadowReach = 25;

    /// <summary>Up to here solid things; the sky fills what they leave free.</summary>
    private const int LastSolidQueue = 2500;

    private static readonly Colour SkyAbove = Colour.Hex("#8FB9D6"), SkyHorizon = Colour.Hex("#F4EEE2");

    private readonly DrawList seen = new(), casters = new();
    private readonly OutlinePainter outlines = new(gpu, painters);
    private GpuTarget? smooth, rough, last;
    private GpuTarget? photo;
    private double lastPhoto;
    private long held;

    public PictureQuality Quality { get; } = new(gpu.IsSoftware);

    public static Bounds ShadowReachOf(Camera camera) => new(camera.Node.Position, new Vector3(ShadowReach));

    /// <summary>Draws into the camera's own texture unless it holds the same picture already.</summary>
    public void Refresh(Camera camera, RenderTexture texture)
    {
        long picture = PictureChanges.Of(camera, texture.Width, texture.Height);
        if (texture.Holds == picture) return;
        Draw(camera, texture);
        texture.Holds = picture;
    }

    public void Draw(Camera camera, RenderTexture texture)
    {
        var target = texture.OnGpuTarget(gpu);
        var before = gpu.Target;
        target.Bind();
        DrawInto(camera, target, new(texture.Width, texture.Height));
        target.Finish();
        texture.MarkChanged();
        gpu.Target = before;
    }

    /// <summary>With smooth edges. Memory for them takes longer than the picture, so it is kept while more are likely to follow.</summary>
    public void Photograph(Camera camera, RenderTexture texture)
    {
        var (before, size) = (gpu.Target, new Vector2(texture.Width, texture.Height));
        if (photo is null || (photo.Width, photo.Height) != (texture.Width, texture.Height))
        {
            photo?.Dispose();
            photo = new GpuTarget(gpu, texture.Width, texture.Height, smooth: true);
        }
        lastPhoto = Clock.RealTime;
        photo.Bind();
        DrawInto(camera, photo, size);
        photo.FinishInto(texture.OnGpuTarget(gpu));
        texture.Overwritten();
        gpu.Target = before;
    }

    /// <summary>Gives back what only photos need, once there were none for a while.</summary>
    public void Step()
    {
        if (photo is null || Clock.RealTime - lastPhoto < PictureQuality.SecondsBetweenPhotos) return;
        photo.Dispose();
        photo = null;
    }

    /// <summary>
    /// The first picture of a camera takes long, for its memory and the driver's programs. Call it before there is one. False when
    /// all is ready.
    /// </summary>
    public bool Prepare(GpuTarget screen)
    {
        if (smooth is not null) return false;
        var before = gpu.Target;
        FilmFor(screen);
        // Not into the screen itself, which others may still read.
        using var copy = new GpuTarget(gpu, screen.Width, screen.Height);
        foreach (var film in (ReadOnlySpan<GpuTarget?>)[smooth, rough])
        {
            if (film is null) continue;
            film.Bind();
            gpu.ClearTarget(0, 0, 0, 0);
            film.FinishInto(copy);
        }
        gpu.Target = before;
        return true;
    }

    /// <summary>Draws all cameras without a target of their own.</summary>
    public void DrawScreen(List<Camera> cameras, GpuTarget screen)
    {
        if (cameras.TrueForAll(SeesNothing) || CanvasPainter.HidesCameras())
        {
            screen.Bind();
            var ground = Colour.Black;
            foreach (var camera in cameras)
                if (camera is { Target: null, Clear: ClearMode.Colour }) ground = camera.Background;
            gpu.ClearTarget(ground.R, ground.G, ground.B, 1);
            return;
        }
        var film = FilmFor(screen);
        long picture = OfScreen(cameras, screen.Width, screen.Height);
        if (picture != held)
        {
            held = picture;
            film.Bind();
            painters.Newcomers.Begin(mayWait: !Host.IsStepped);
            foreach (var camera in cameras)
                if (camera.Target is null) DrawInto(camera, film, new(screen.Width, screen.Height));
            if (painters.Newcomers.AreWaiting)
            {
                held = 0;
                Drawing.PresentAgain();
            }
            painters.Newcomers.Begin(mayWait: false);
        }
        film.FinishInto(screen);
    }

    /// <summary>Sums up the pictures of all cameras that draw to the screen.</summary>
    public static long OfScreen(List<Camera> cameras, int width, int height)
    {
        long sum = 1;
        foreach (var camera in cameras)
            if (camera.Target is null) sum = sum * 31 + PictureChanges.Of(camera, width, height);
        return sum;
    }

    /// <summary>A picture of one node and what hangs below it, on nothing, in plain daylight.</summary>
    public RenderTexture DrawAlone(Node node, Vector3 direction, int width, int height)
    {
        var before = gpu.Target;
        var renderers = Preview.PartsOf(node).ToArray();
        Bounds? around = null;
        foreach (var renderer in renderers)
            if (!IsBehindOpening(renderer)) around = around?.Union(renderer.WorldBounds) ?? renderer.WorldBounds;
        var box = around ?? default;
        float radius = Math.Max(box.Extents.Length(), 0.0001f);

        var forward = direction.LengthSquared() > 0 ? Vector3.Normalize(direction) : Vector3.UnitZ;
        var eye = box.Centre - forward * radius * 2;
        var matrix = Matrix4x4.CreateLookToLeftHanded(eye, forward, MathF.Abs(forward.Y) > 0.99f ? Vector3.UnitZ : Vector3.UnitY);
        var shown = box.Transform(matrix);
        float aspect = (float)width / height;
        float side = Math.Max(Math.Max(shown.Extents.X / aspect, shown.Extents.Y), 0.0001f) * 2.04f;
        var view = new View(matrix, Matrix4x4.CreateOrthographicLeftHanded(side * aspect, side, 0, radius * 4), eye, forward, IsFlat: true);

        seen.Begin(eye, forward);
        foreach (var renderer in renderers) renderer.Collect(seen, gpu, view);
        seen.Sort();
        painters.Scenes.Shadows.Off();
        using var drawn = new GpuTarget(gpu, width, height, smooth: true);
        drawn.Bind();
        gpu.ClearTarget(0, 0, 0, 0);
        var towardsSun = Vector3.Normalize(-forward + Vector3.UnitY * 0.8f + Vector3.Cross(Vector3.UnitY, forward) * -0.5f);
        painters.Scenes.Look(view, new Lighting(towardsSun, new(0.75f), 0, Lighting.Between(new(0.8f, 0.8f, 0.82f), new(0.55f, 0.54f, 0.52f))), new(width, height));
        painters.Scenes.Draw(seen);
        seen.End();
        drawn.Finish();

        var picture = new RenderTexture(width, height);
        picture.OnGpuTarget(gpu).Bind();
        painters.Passes.Straighten(drawn.Colour);
        gpu.Target = before;
        return picture;
    }

    /// <summary>Only seen through a portal's opening, however large the world there is.</summary>
    private static bool IsBehindOpening(Renderer renderer) =>
        renderer.SharedMaterials.All(static material => material.OrNull()?.Look().State.Stencil.Compare == Comparison.Equal);

    /// <summary>Whether the screen gets no more than a plain colour from this camera, as on most pages.</summary>
    private static bool SeesNothing(Camera camera)
    {
        if (camera.Target is not null) return true;
        if (camera.BackgroundPass.Exists() || camera.Clear == ClearMode.Sky || camera.ShownEffects is not null || Crowds.Any) return false;
        foreach (var renderer in Renderer.All)
            if (renderer.IsSeen && (camera.LayerMask >> renderer.Node.Layer & 1) != 0) return false;
        foreach (var canvas in Canvas.All)
            if (canvas.Kind != CanvasKind.Overlay) return false;
        return true;
    }

    public void Dispose()
    {
        DisposeFilm();
        photo?.Dispose();
    }

    private void DisposeFilm()
    {
        smooth?.Dispose();
        rough?.Dispose();
    }

    /// <summary>Smoothed or not. Where the quality may fall, both are made together: large targets take long, and a fall means that time is short.</summary>
    private GpuTarget FilmFor(GpuTarget screen)
    {
        if (smooth is null || (smooth.Width, smooth.Height) != (screen.Width, screen.Height))
        {
            DisposeFilm();
            smooth = new GpuTarget(gpu, screen.Width, screen.Height, smooth: true);
            rough = gpu.IsSoftware ? new GpuTarget(gpu, screen.Width, screen.Height) : null;
            if (rough is not null) smooth.PrepareOther(rough);
        }
        var film = Quality.IsSmooth ? smooth : rough ?? smooth;
        if (last != film) held = 0;
        return last = film;
    }

    private void DrawInto(Camera camera, GpuTarget target, Vector2 size)
    {
        var node = camera.Node;
        var view = new View(camera.View, camera.Projection, node.Position, node.Forward, camera.Orthographic);
        var frustum = Frustum.Of(view.Matrix * view.Projection);
        seen.Begin(view.Eye, view.Forward);
        foreach (var renderer in Renderer.All)
        {
            if (!renderer.Visible || (camera.LayerMask >> renderer.Node.Layer & 1) == 0 || !frustum.Touches(renderer.WorldBounds)) continue;
            seen.AreBehindOpenings = (camera.ThroughOpenings >> renderer.Node.Layer & 1) != 0;
            renderer.Collect(seen, gpu, view);
        }
        seen.AreBehindOpenings = false;
        Crowds.Collect(seen, gpu, camera.LayerMask, frustum);
        seen.Sort();

        var light = Lighting.OfScenes();
        DrawShadows(camera, light);
        target.Bind();
        Clear(camera);
        painters.Scenes.Look(view, light, size);
        if (camera.BackgroundPass.OrNull() is { } background)
        {
            background.Set("_DepthRange", new Vector4(camera.HasSolidBackground ? camera.Near : float.MaxValue, camera.Far, 0, 0));
            painters.Scenes.Cover(background);
        }
        painters.Scenes.Draw(seen, toQueue: LastSolidQueue + 1);
        if (camera.Clear == ClearMode.Sky) painters.Scenes.DrawSky(view, SkyAbove, SkyHorizon);
        painters.Scenes.Draw(seen, fromQueue: LastSolidQueue + 1);
        outlines.Draw(camera, view, target);
        DrawCanvases(camera, target);
        seen.End();
    }

    private void DrawCanvases(Camera camera, GpuTarget target)
    {
        if (camera.ShownEffects is not { } effects)
        {
            painters.Canvases.DrawInView(camera, static _ => true);
            return;
        }
        painters.Canvases.DrawInView(camera, static canvas => !canvas.KeepsColours);
        Grade(target, effects);
        painters.Canvases.DrawInView(camera, static canvas => canvas.KeepsColours);
    }

    private void Clear(Camera camera)
    {
        var colour = camera.Background;
        bool clearsColour = camera.Clear is ClearMode.Colour or ClearMode.Sky, clearsDepth = camera.Clear != ClearMode.Nothing;
        if (clearsColour || clearsDepth) gpu.ClearTarget(colour.R * colour.A, colour.G * colour.A, colour.B * colour.A, colour.A, clearsColour, clearsDepth);
    }

    private void Grade(GpuTarget target, PostProfile effects)
    {
        target.Finish();
        var graded = RenderTexture.Rent(target.Width, target.Height);
        graded.OnGpuTarget(gpu).Bind();
        painters.Passes.Grade(target.Colour, effects);
        target.Bind();
        painters.Passes.Copy(graded.OnGpu(gpu));
        graded.Release();
    }

    private void DrawShadows(Camera camera, in Lighting light)
    {
        var shadows = painters.Scenes.Shadows;
        shadows.Off();
        if (light.ShadowStrength <= 0 || !SeesShadows()) return;

        var reach = ShadowReachOf(camera);
        Bounds? around = null;
        long contents = 0;
        casters.Begin(default, Vector3.UnitZ);
        var view = new View(Matrix4x4.Identity, Matrix4x4.Identity, light.TowardsSun * 1000, -light.TowardsSun, IsFlat: true);
        foreach (var renderer in Renderer.All)
        {
            if (!renderer.CastsShadow || !renderer.Visible || renderer.OnlyShowsShadows) continue;
            if (((camera.LayerMask & ~camera.ThroughOpenings) >> renderer.Node.Layer & 1) == 0) continue;
            var box = renderer.WorldBounds;
            if (!box.Touches(reach) || IsEdgeOn(renderer, light.TowardsSun) || IsFaint(renderer)) continue;
            renderer.Collect(casters, gpu, view);
            if (!IsGround(box)) around = around?.Union(box) ?? box;
            contents = contents * 31 + HashCode.Combine(renderer.Id, renderer.Node.PoseVersion, renderer.ContentVersion, renderer.SharedMaterial?.MainTexture?.Id);
        }
        if (around is { } all && casters.Count > 0) painters.Scenes.DrawShadows(casters, all.Within(reach), light.TowardsSun, contents);
        casters.End();
    }

    /// <summary>Of a flat thing that the sun sees from its side, the shadow would be a row of dashes.</summary>
    private static bool IsEdgeOn(Renderer renderer, Vector3 towardsSun) =>
        renderer.LocalBounds.Extents.Z == 0 && MathF.Abs(Vector3.Dot(renderer.Node.Forward, towardsSun)) < 0.12f;

    /// <summary>What is still more air than thing, because it is just fading in or out.</summary>
    private static bool IsFaint(Renderer renderer) =>
        renderer.SharedMaterial is { } material && material.Has(PropertyNames.Colour) && material.Opacity < 0.5f;

    /// <summary>Wide and flat: it shades nothing but itself, and would only make the shadows coarse.</summary>
    private static bool IsGround(in Bounds box) => box.Extents.Y < 0.02f && Math.Max(box.Extents.X, box.Extents.Z) > 2;

    private bool SeesShadows()
    {
        for (int i = 0; i < seen.Count; i++)
            if (seen[i].Material.Shader.Definition.ShowsShadows) return true;
        return false;
    }
}
