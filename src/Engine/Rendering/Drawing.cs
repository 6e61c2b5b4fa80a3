using System.Diagnostics;
using System.Numerics;
using Lumavo.Engine.Platform;
using Silk.NET.OpenGL;

namespace Lumavo.Engine.Rendering;

/// <summary>Step 10 of a frame: cameras by their order, then the canvases, then the window. Without a GPU only the notices remain.</summary>
internal static class Drawing
{
    /// <summary>The first pictures of a program shall come soon; what can wait is made ready after them.</summary>
    private const int HurriedPictures = 8;

    private static readonly List<Camera> Ordered = [];
    private static Window? window;
    private static DeviceStage? stage;
    private static Painters? painters;
    private static GpuTarget? screen;
    private static bool isShown, targetsAreDrawn = true, picturesAreHere;
    private static long presented, seen;

    /// <summary>Before the first camera of a frame draws: pictures from outside the app, such as that of the device's camera.</summary>
    public static event Action<Gpu>? Preparing;

    /// <summary>Nothing has moved since the last frame: who will need time before long takes some of it now.</summary>
    public static event Action<Gpu>? Resting;

    /// <summary>None when headless.</summary>
    public static Gpu? Gpu => window?.Gpu;

    /// <summary>None when headless.</summary>
    public static Window? Window => window;

    public static Painters? Painters => painters;

    /// <summary>Pixels drawn per pixel of the device: the screen is painted at the size at which it is shown, a photo at its own.</summary>
    public static float Sharpness => window is null || Screen.Width == 0 || painters!.Cameras.Quality.IsForPhoto ? 1 : Desk.DevicePlace.Width / (float)Screen.Width;

    public static void Start(HostMode mode)
    {
        if (mode == HostMode.Headless) return;
        // Opening a window mostly waits for others; the fonts can be read meanwhile.
        var text = Work.EndsBeforeProgram(Task.Run(FirstText.Paint));
        window = new Window(Desk.UsualSize, offscreen: mode == HostMode.Offscreen, Host.Options);
        painters = new Painters(window.Gpu);
        stage = new DeviceStage(window.Gpu, painters.Programs, painters.Passes);
        Fit();
        text.Wait();
        Log.Info($"Drawing with {window.Gpu.RendererName}.");
    }

    public static void Stop()
    {
        Uploads.Stop();
        screen?.Dispose();
        painters?.Dispose();
        window?.Dispose();
        (screen, painters, window, stage, isShown, targetsAreDrawn, presented, seen) = (null, null, null, null, false, true, 0, 0);
    }

    public static void Step()
    {
        Fit();
        // Also where no frame is shown: programs driven by a script may run for hours without a picture.
        Gpu?.FreeRetired();
        Order();
        Visibility.Step(Ordered);
        ReadBacks.Step(Gpu);
        RenderTexturePool.Step();
        painters?.Cameras.Step();
        targetsAreDrawn = picturesAreHere = false;
        Recorder.Step();
        if (window is { IsOffscreen: false }) Present(window);
        else if (window is not null && Recorder.Current is { IsDue: true }) Compose(window);
        foreach (var camera in Ordered) camera.TellDrawn();
    }

    /// <summary>Draws the targets of this frame's cameras if nobody has yet.</summary>
    public static void FinishTargets()
    {
        if (targetsAreDrawn || painters is null) return;
        targetsAreDrawn = true;
        BringPictures();
        foreach (var camera in Ordered)
            if (camera.Target.OrNull() is { } target) painters.Cameras.Refresh(camera, target);
    }

    /// <summary>One picture of a camera outside the frame's order.</summary>
    public static void Draw(Camera camera)
    {
        if (painters is not null && camera.Target.OrNull() is { } target)
        {
            BringPictures();
            painters.Cameras.Draw(camera, target);
            target.Overwritten();
        }
        camera.TellDrawn();
    }

    /// <summary>What a camera sees, with all pixels of the device and smooth edges, however large the window is.</summary>
    public static void Photograph(Camera camera, RenderTexture into)
    {
        if (painters is not null)
        {
            var (target, quality) = (camera.Target, painters.Cameras.Quality);
            // Pictures that others bring are as fine as they are needed: now, and again for the screen.
            (camera.Target, quality.IsForPhoto, picturesAreHere) = (into, true, false);
            BringPictures();
            painters.Cameras.Photograph(camera, into);
            (camera.Target, quality.IsForPhoto, picturesAreHere) = (target, false, false);
        }
        camera.TellDrawn();
    }

    /// <summary>Lets code with OpenGL calls of its own draw into a texture; its frame buffer and viewport are set. False when headless.</summary>
    public static bool Into(RenderTexture texture, Action<GL> draw)
    {
        if (Gpu is not { } gpu || texture.IsDestroyed) return false;
        var before = gpu.Target;
        var target = texture.OnGpuTarget(gpu);
        gpu.NoScissor();
        gpu.Apply(new DrawState());
        target.Bind();
        draw(gpu.Gl);
        gpu.Forget();
        target.Finish();
        texture.Overwritten();
        gpu.Target = before;
        return true;
    }

    /// <summary>What the window shows, drawn now; none when headless.</summary>
    public static DecodedImage? Screenshot()
    {
        if (window is null || painters is null || stage is null) return null;
        // A scene that has just come waits for the next step to be laid out.
        Layout.AllNow();
        Compose(window);
        Show();
        var (width, height) = window.PixelSize;
        var pixels = new byte[width * height * 4];
        window.Gpu.ReadWindow(width, height, pixels);
        return new(width, height, pixels);
    }

    /// <summary>The window system has lost what the window showed.</summary>
    public static void PresentAgain() => presented = 0;

    /// <summary>Counts how often the device's screen was put together.</summary>
    public static int Pictures { get; private set; }

    /// <summary>A small blurred copy of what the screen holds so far, in a rented texture.</summary>
    public static RenderTexture? SoftScreen(int shrink, int rounds)
    {
        if (screen is null || painters is null) return null;
        var before = screen.Colour.Gpu.Target;
        var soft = painters.Passes.Blur(screen.Colour, shrink, rounds);
        screen.Colour.Gpu.Target = before;
        return soft;
    }

    /// <summary>Puts the last frame into a window whose size just changed, between two frames.</summary>
    public static void Refit()
    {
        if (window is null || painters is null || stage is null || !isShown) return;
        Fit();
        Compose(window);
        Show();
        window.Swap();
    }

    /// <summary>Lets passes draw over what the device shows.</summary>
    public static void BindScreen() => screen?.Bind();

    private static void Present(Window window)
    {
        long started = Stopwatch.GetTimestamp();
        // Not before the first picture: it shall come soon.
        if (isShown) Uploads.Start();
        FinishTargets();
        var (_, _, width, height) = Desk.DevicePlace;
        var quality = painters!.Cameras.Quality;
        long cameras = CameraPainter.OfScreen(Ordered, width, height);
        long picture = PictureChanges.OfWindow(cameras, window.PixelSize);
        if (cameras != seen) quality.Moves();
        bool refines = cameras == seen && quality.Rests();
        seen = cameras;
        bool isNew = picture != presented || refines;
        if (screen is not null && (!isNew || Pictures > HurriedPictures)) painters.Prepare(screen);
        if (!isNew)
        {
            Resting.Raise(window.Gpu);
            return;
        }
        presented = picture;
        Compose(window);
        Show();
        window.Swap();
        quality.Took(Stopwatch.GetElapsedTime(started).TotalMilliseconds);
        if (isShown) return;
        isShown = true;
        window.Show();
        WindowEvents.DrawWhileResizing();
    }

    /// <summary>Once a frame: what others and films have to show.</summary>
    private static void BringPictures()
    {
        if (picturesAreHere) return;
        picturesAreHere = true;
        Preparing.Raise(window!.Gpu);
        VideoTexture.DrawChanged(window!.Gpu, painters!.Passes, takingTurns: !Host.IsStepped);
    }

    /// <summary>Puts the device's screen together.</summary>
    private static void Compose(Window window)
    {
        Pictures++;
        FinishTargets();
        var (_, _, width, height) = Desk.DevicePlace;
        if (screen is null || (screen.Width, screen.Height) != (width, height))
        {
            screen?.Dispose();
            screen = new GpuTarget(window.Gpu, width, height);
        }
        painters!.Cameras.DrawScreen(Ordered, screen);
        Recorder.Current?.Take(window.Gpu, screen, painters.Passes);
        painters.Canvases.DrawOverlays(screen, new Vector2(Screen.Width, Screen.Height));
    }

    /// <summary>Brings the device and what lies beside it into the window.</summary>
    private static void Show()
    {
        stage!.Present(screen!);
        painters!.Canvases.DrawOnDesk();
    }

    /// <summary>Follows the window's size and the way the device is held.</summary>
    private static void Fit()
    {
        var size = window?.PixelSize;
        Desk.Fit(size is var (width, height) ? new(width, height) : Desk.UsualSize, Screen.Size);
    }

    private static void Order()
    {
        Ordered.Clear();
        for (int i = 0; i < Camera.All.Count; i++) Ordered.Add(Camera.All[i]);
        // Few cameras, nearly always in order: insertion keeps equal ones as they are and needs no memory.
        for (int i = 1; i < Ordered.Count; i++)
            for (int k = i; k > 0 && Ordered[k].Order < Ordered[k - 1].Order; k--)
                (Ordered[k], Ordered[k - 1]) = (Ordered[k - 1], Ordered[k]);
    }
}
