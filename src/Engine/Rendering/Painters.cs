/*
 * Builds and holds the painters that share one Gpu and one set of ShaderPrograms, and offers a few
 * drawing jobs that use them directly. Blit and Stamp bind a target of their own, draw, and put
 * the earlier target back, so a caller can use them in the middle of other drawing. After drawing
 * into a RenderTexture they call Finish and then Overwritten on it.
 */
namespace Lumavo.Engine.Rendering;

/// <summary>Everything that draws on one GPU.</summary>
internal sealed class Painters : IDisposable
{
    private readonly Gpu gpu;
    private bool areFilmsReady;

    public Painters(Gpu gpu)
    {
        this.gpu = gpu;
        // The order matters: the painters below take Programs as it is now. Newcomers is already
        // there, since initializers run before this body.
        Programs = new ShaderPrograms(gpu);
        Scenes = new ScenePainter(gpu, Programs, Newcomers);
        Composer = new Composer(gpu, Programs);
        Passes = new Passes(gpu, Programs);
        Cameras = new CameraPainter(gpu, this);
        Canvases = new CanvasComposer(gpu, this);
    }

    public ShaderPrograms Programs { get; }
    public Newcomers Newcomers { get; } = new();
    public ScenePainter Scenes { get; }
    public Composer Composer { get; }
    public Passes Passes { get; }
    public CameraPainter Cameras { get; }
    public CanvasComposer Canvases { get; }

    /// <summary>Makes ready what takes long when it is first needed, one thing a call.</summary>
    public void Prepare(GpuTarget screen)
    {
        // While Cameras.Prepare returns true the films have to wait for a later call; their own
        // step runs once.
        if (Cameras.Prepare(screen) || areFilmsReady) return;
        areFilmsReady = true;
        VideoTexture.Prepare(gpu, Passes);
    }

    /// <summary>Draws a texture through a full-screen shader; no target means the device's screen.</summary>
    public void Blit(Texture from, RenderTexture? to, Material? through)
    {
        // This comes before the target is noted and bound, so that its drawing can't come between
        // binding and copying.
        VideoTexture.DrawChanged(gpu, Passes);
        var before = gpu.Target;
        if (to is null) Drawing.BindScreen();
        else to.OnGpuTarget(gpu).Bind();
        if (through.OrNull() is { } material)
        {
            // The material keeps this texture after the call.
            material.MainTexture = from;
            Scenes.Cover(material);
        }
        else Passes.Copy(from.OnGpu(gpu));
        if (to is not null)
        {
            to.OnGpuTarget(gpu).Finish();
            to.Overwritten();
        }
        gpu.Target = before;
    }

    public void Stamp(Texture picture, RenderTexture onto, Rectangle place)
    {
        var before = gpu.Target;
        var target = onto.OnGpuTarget(gpu);
        target.Bind();
        Passes.Stamp(picture.OnGpu(gpu), place);
        target.Finish();
        onto.Overwritten();
        gpu.Target = before;
    }

    public void Dispose()
    {
        Cameras.Dispose();
        Scenes.Dispose();
        Composer.Dispose();
        // Last, because the painters above were built with these programs.
        Programs.Dispose();
    }
}
