using System.Numerics;
using Lumavo.Engine;
using Lumavo.Engine.Rendering;
using Lumavo.Simulation.Phone;
using Lumavo.Simulation.Town;

namespace Lumavo.Simulation.View;

/// <summary>
/// Draws the place as the phone's camera sees it, once a frame and only if somebody looks: the same picture serves
/// background, occlusion and codes. Without a GPU the textures exist but are never read. All that a first picture needs is
/// made ready before, mostly beside the frames.
/// </summary>
internal sealed class PlaceCamera : IDisposable
{
    private const float Near = 0.12f, Far = 4500;
    private const float SecondsToSettle = 3;
    private const double SecondsOfReading = 3;

    private readonly TownModel town;
    private readonly Crowd crowd;
    private readonly Lumavo.Engine.Timer? preparing;
    private Task<Scenery>? building;
    private TownOpening? opening;
    private PlaceTarget? target, photo;
    private double lastPhoto;
    private Gpu? drawnOn;
    private (Lens Lens, Daylight Light)? wanted;
    private (Lens Lens, Daylight Light, RenderTexture Into)? eyes;
    private Lens here;
    private readonly Action<Silk.NET.OpenGL.GL> paintEyes;
    private bool withMetres, isAwaited, isForEyes;
    private double lastRead = double.NegativeInfinity;

    public PlaceCamera(TownModel town)
    {
        (this.town, crowd) = (town, new Crowd(town));
        var frame = town.Place.Frame;
        Light = Daylight.At(Clock.UtcNow, frame.Latitude, frame.Longitude, (float)frame.North);
        Picture = new PlaceTexture(gpu => TargetOn(gpu).Colour);
        Metres = new PlaceTexture(gpu => TargetOn(gpu).Metres);
        paintEyes = _ => Paint(eyes!.Value.Lens, eyes.Value.Light);
        // Long before the first camera is opened, but after the app's own start.
        if (Host.Options.Mode != HostMode.Headless) preparing = Timers.After(SecondsToSettle, Build);
        Drawing.Preparing += Draw;
        Drawing.Resting += UseRest;
    }

    /// <summary>The camera's picture without any content of the app.</summary>
    public Texture Picture { get; }

    /// <summary>The distance of each pixel.</summary>
    public Texture Metres { get; }

    /// <summary>How the place is lit, also while nobody looks.</summary>
    public Daylight Light { get; private set; }

    /// <summary>Whether a picture delays no frame. Where frames are stepped, they wait.</summary>
    public bool IsReady => Host.IsStepped || opening is { IsDone: true } && drawnOn == Drawing.Gpu;

    /// <summary>Time that the last picture took on the main thread, in milliseconds.</summary>
    public double Cost { get; private set; }

    /// <summary>Somebody wants to look as soon as possible: the app, or the visitor's own eyes.</summary>
    public void Open(bool forEyes)
    {
        Build();
        (isAwaited, isForEyes) = (true, forEyes);
        opening?.Hurry(forEyes);
    }

    /// <summary>From where one would look, also while nobody does.</summary>
    public void Stand(Lens lens, Daylight light) => (here, Light) = (lens, light);

    public void Show(Lens lens, Daylight light, bool withMetres) =>
        (wanted, this.withMetres) = ((lens, light), withMetres);

    /// <summary>One picture for the window behind the device.</summary>
    public void ShowEyes(Lens lens, Daylight light, RenderTexture into) => eyes = (lens, light, into);

    /// <summary>The app looks for something in the picture itself.</summary>
    public void Read() => lastRead = Clock.RealTime;

    /// <summary>Nobody looks any more.</summary>
    public void Rest() => wanted = null;

    public void Dispose()
    {
        Drawing.Preparing -= Draw;
        Drawing.Resting -= UseRest;
        preparing?.Abort();
        // Once its window is closed, all that it has drawn with is gone already.
        if (drawnOn == Drawing.Gpu) opening?.Close();
        (target ?? opening?.Target)?.Dispose();
        photo?.Dispose();
        Picture.Destroy();
        Metres.Destroy();
    }

    private void Draw(Gpu gpu)
    {
        if (photo != null && Clock.RealTime - lastPhoto > PictureQuality.SecondsBetweenPhotos)
        {
            photo.Dispose();
            photo = null;
        }
        if (eyes != null) DrawEyes(gpu, eyes.Value.Lens, eyes.Value.Light);
        else if (wanted == null && !Host.IsStepped && (drawnOn == gpu || building != null)) Prepare(gpu);
        if (wanted is not var (lens, light)) return;
        var started = System.Diagnostics.Stopwatch.GetTimestamp();
        var into = TargetOn(gpu);
        var before = gpu.Target;
        gpu.NoScissor();
        Follow(lens, light);
        into.Bind(withMetres);
        Paint(lens, light);
        into.Finish(withMetres);
        gpu.Forget();
        gpu.Target = before;
        Cost = System.Diagnostics.Stopwatch.GetElapsedTime(started).TotalMilliseconds;
    }

    private void Build()
    {
        if (Host.Options.Mode == HostMode.Headless || building != null || drawnOn != null) return;
        preparing?.Abort();
        var light = Light;
        building = Task.Run(() => new Scenery(town, Crowd.Shapes, light));
    }

    private void DrawEyes(Gpu gpu, Lens lens, Daylight light)
    {
        OpeningOn(gpu).Finish();
        Refresh(gpu, lens, light);
        Drawing.Into(eyes!.Value.Into, paintEyes);
        eyes = null;
    }

    /// <summary>Shadows and sky for this view: a little with every frame, but all at once where frames are stepped.</summary>
    private bool Follow(Lens lens, Daylight light)
    {
        var eye = EyeOf(lens);
        var painter = opening!.Painter!;
        painter.PaintSky(light);
        if (!painter.Shade(eye, light)) return false;
        while (Host.IsStepped && painter.Shade(eye, light)) { }
        return true;
    }

    /// <summary>The same between drawings of others.</summary>
    private void Refresh(Gpu gpu, Lens lens, Daylight light)
    {
        var before = gpu.Target;
        gpu.NoScissor();
        if (!Follow(lens, light)) return;
        gpu.Forget();
        gpu.Target = before;
    }

    private void Paint(Lens lens, Daylight light)
    {
        crowd.Place(Clock.Time, lens.Device.Position.Flat());
        opening!.Painter!.Draw(EyeOf(lens), light, Clock.Time, crowd.Movers);
    }

    private static Eye EyeOf(Lens lens) => new(lens.Device.Position, lens.View, lens.Projection(Near, Far));

    /// <summary>A little with every frame, and the first look needn't wait.</summary>
    private void Prepare(Gpu gpu)
    {
        var opening = OpeningOn(gpu);
        if (opening.IsDone) Refresh(gpu, here, Light);
        else if (!opening.WantsRest) opening.GoOn();
    }

    private void UseRest(Gpu gpu)
    {
        if (drawnOn == gpu && opening is { IsDone: false }) opening.GoOn();
    }

    private TownOpening OpeningOn(Gpu gpu)
    {
        if (opening != null && drawnOn == gpu) return opening;
        (target, photo, drawnOn) = (null, null, null);
        Build();
        opening = new TownOpening(gpu, town, building!, EyeOf(here), Size(1));
        if (isAwaited) opening.Hurry(isForEyes);
        (drawnOn, building) = (gpu, null); // the painter keeps what it still needs
        return opening;
    }

    /// <summary>Photos have one of their own: making it takes longer than drawing.</summary>
    private PlaceTarget TargetOn(Gpu gpu)
    {
        var opening = OpeningOn(gpu);
        opening.Finish();
        target ??= opening.Target;
        var quality = Drawing.Painters?.Cameras.Quality;
        if (quality is not { IsForPhoto: true }) return Fit(ref target, gpu, quality);
        lastPhoto = Clock.RealTime;
        return Fit(ref photo, gpu, quality);
    }

    private PlaceTarget Fit(ref PlaceTarget? target, Gpu gpu, PictureQuality? quality)
    {
        var isSmooth = quality?.IsSmooth ?? true;
        var (width, height) = Size(quality?.Share ?? 1);
        if (target != null && (target.Width, target.Height, target.IsSmooth) == (width, height, isSmooth)) return target;
        var before = gpu.Target;
        target?.Dispose();
        target = new PlaceTarget(gpu, width, height, isSmooth);
        gpu.Forget();
        gpu.Target = before;
        return target;
    }

    /// <summary>
    /// As large as the device is shown in the window, less while the processor can't keep up, but never too small for a code that the
    /// app wants to read.
    /// </summary>
    private (int Width, int Height) Size(float share)
    {
        const float readable = 960, recognisable = 560;
        var least = Clock.RealTime - lastRead < SecondsOfReading ? readable : recognisable;
        share = Math.Clamp(Drawing.Sharpness * share, least / Math.Max(Screen.Width, Screen.Height), 1);
        return ((int)(Screen.Width * share), (int)(Screen.Height * share));
    }

    /// <summary>A texture whose pixels this camera draws.</summary>
    private sealed class PlaceTexture(Func<Gpu, GpuTexture> find) : Texture(16, 16)
    {
        internal override GpuTexture OnGpu(Gpu gpu) => IsDestroyed ? gpu.White : find(gpu);
    }
}
