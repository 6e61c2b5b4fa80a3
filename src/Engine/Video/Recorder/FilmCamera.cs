using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>
/// Takes pictures off the screen and signs them. Each is fetched from the GPU at the beginning of the next frame, when nothing
/// has to wait for it.
/// </summary>
internal sealed class FilmCamera(Gpu gpu, FilmPlan plan, int width, int height) : IDisposable
{
    private readonly GpuTarget target = new(gpu, width, height, hasDepth: false);
    private double? taken;

    public bool HasRoom => taken is null;

    public void Take(GpuTarget screen, Passes passes, double time)
    {
        taken = time;
        var before = gpu.Target;
        if ((screen.Width, screen.Height) == (width, height)) screen.FinishInto(target);
        else
        {
            target.Bind();
            passes.Copy(screen.Colour);
        }
        if (plan.Signature is var (picture, place) && picture.Exists())
        {
            target.Bind();
            float scale = width / (float)plan.Width;
            passes.Stamp(picture.OnGpu(gpu), new(place.X * scale, place.Y * scale, place.Width * scale, place.Height * scale));
        }
        gpu.Target = before;
    }

    public void Deliver(FilmWriter film)
    {
        if (taken is not { } time || film.Rent() is not { } picture) return;
        target.Read(0, 0, width, height, picture.Pixels);
        picture.Time = time;
        film.Add(picture);
        taken = null;
    }

    public void Dispose() => target.Dispose();
}
