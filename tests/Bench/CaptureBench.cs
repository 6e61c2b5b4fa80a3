/*
 * Measures photos and films taken with the open camera of a simulated town. Run takes three
 * measurements in turn: the time of one photo, the frame rate while filming, and the memory and
 * GPU objects held after many of both. Each starts a fresh host through Begin and disposes of its
 * place at the end. The results are printed beside their limits, and nothing is thrown when one is
 * passed.
 */
using System.Diagnostics;
using Lumavo.Engine;
using Lumavo.Engine.Rendering;
using Lumavo.General;
using Lumavo.Simulation;

namespace Lumavo.Bench;

/// <summary>What a photo and a film cost while the camera is open in the harbour town, and what many of them leave behind.</summary>
public static class CaptureBench
{
    private const int Photos = 50, Films = 10;
    private const double MostForPhoto = 1.5, LeastWhileFilming = 0.65, Seconds = 6;

    /// <summary>
    /// Made once, when the class is first used, and shared by the host's data and the films until
    /// Run deletes it.
    /// </summary>
    private static readonly string Folder = Directory.CreateTempSubdirectory("lumavo-bench-").FullName;

    public static void Run()
    {
        MeasurePhoto();
        MeasureFilm();
        TakeMany();
        // The host's data folder lies in the folder that is deleted next, so the host is reset
        // first.
        Host.Reset();
        Directory.Delete(Folder, recursive: true);
    }

    /// <summary>Beside the same picture drawn into a texture that is there already.</summary>
    private static void MeasurePhoto()
    {
        using var place = Begin(HostMode.Offscreen);
        var (camera, capture) = (Camera.Main!, new MediaCapture());
        var target = new RenderTexture(Screen.Width, Screen.Height, samples: 4);
        var quality = Drawing.Painters!.Cameras.Quality;

        Photo? taken = null;
        // The wait for the file and the release of the picture are in the second action, which
        // isn't timed; only the capture itself counts.
        double photo = Median(() => taken = capture.CapturePhoto(camera), () =>
        {
            Host.RunUntil(() => taken!.File.IsCompleted);
            taken!.Picture.Destroy();
        });
        (camera.Target, quality.IsForPhoto) = (target, true);
        double once = Median(camera.RenderOnce, static () => { });
        (camera.Target, quality.IsForPhoto) = (null, false);
        Console.WriteLine($"a photo of {target.Width} x {target.Height}: {photo:0} ms; RenderOnce: {once:0} ms; {photo / once:0.00} times (at most {MostForPhoto:0.0#})");

        static double Median(Action take, Action rest)
        {
            var times = new double[9];
            for (int i = 0; i < times.Length; i++)
            {
                Host.Step(1 / 60.0);
                // Waits for the GPU work of the step, which would otherwise be counted with the
                // photo. The second Finish makes the GPU's share of the work itself count.
                Drawing.Gpu!.Gl.Finish();
                long start = Stopwatch.GetTimestamp();
                take();
                Drawing.Gpu!.Gl.Finish();
                times[i] = Stopwatch.GetElapsedTime(start).TotalMilliseconds;
                rest();
            }
            return Cost.Percentile(times, 0.5);
        }
    }

    private static void MeasureFilm()
    {
        using var place = Begin(HostMode.Window);
        // Warms up; the result is dropped.
        Play(3);
        var without = Play(Seconds);
        var film = Film();
        // One second passes before counting, so that the start of the recorder doesn't weigh on
        // the rate.
        Play(1);
        int before = film.Pictures;
        var filming = Play(Seconds);
        int taken = film.Pictures - before;
        film.Stop().Wait();
        // The film should have 30 pictures a second, or as many as were drawn if that is fewer: at
        // 24 drawn the bound is 24, at 58 it is 30.
        Console.WriteLine($"while filming {filming.Rate:0.0} pictures a second; without {without.Rate:0.0}; "
            + $"{filming.Rate / without.Rate:0.00} times (at least {LeastWhileFilming}); "
            + $"in the film {taken / Seconds:0.0} a second (at least {Math.Min(30, filming.Rate):0.0}); {filming.Bytes - without.Bytes} B a frame more");
    }

    private static void TakeMany()
    {
        using var place = Begin(HostMode.Offscreen);
        var capture = new MediaCapture();
        (double Megabytes, int Objects) afterSecond = default;
        for (int i = 1; i <= Photos; i++)
        {
            var photo = capture.CapturePhoto(Camera.Main!);
            Host.RunUntil(() => photo.File.IsCompleted);
            photo.Picture.Destroy();
            if (i <= Films)
            {
                var film = Film();
                Host.Run(0.5);
                film.Stop().Wait();
            }
            // The baseline is taken after two rounds, so that what is set up once and kept is in
            // it already; what the later rounds add shows as growth.
            if (i == 2) afterSecond = Held();
        }
        var (megabytes, objects) = Held();
        Console.WriteLine($"held after {Photos} photos and {Films} films: {megabytes:0.0} MB, {objects} GPU objects; "
            + $"after the second of each: {afterSecond.Megabytes:0.0} MB, {afterSecond.Objects}");
    }

    private static SimulatedPlace Begin(HostMode mode)
    {
        Host.Reset();
        Host.Start(new() { Mode = mode, DataFolder = Path.Combine(Folder, "device") });
        var place = SimulatedPlace.Open(TownBench.Folder());
        // Granted before the camera is opened, and then twenty frames pass for it to come up.
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        TownBench.OpenCamera();
        for (int i = 0; i < 20; i++) Frame();
        return place;
    }

    private static void Frame()
    {
        // A stepped host is moved on by a fixed sixtieth of a second; any other plays a frame in
        // its own time.
        if (Host.IsStepped) Host.Step(1 / 60.0);
        else Host.PlayFrame();
    }

    private static Recorder Film()
    {
        var (width, height) = Vedir.VedirViewController.VideoSize(Screen.Width, Screen.Height);
        // A new name for each film, as TakeMany leaves ten of them in one folder.
        return Recorder.Start(new() { Path = Path.Combine(Folder, $"{Guid.NewGuid():N}.mp4"), Width = width, Height = height });
    }

    /// <summary>Pictures that were drawn each second, and bytes that each frame left on the main thread.</summary>
    private static (double Rate, long Bytes) Play(double seconds)
    {
        long start = Stopwatch.GetTimestamp(), bytes = GC.GetAllocatedBytesForCurrentThread();
        int pictures = Drawing.Pictures, frames = 0;
        // Runs by the real clock, not the host's, and looks at it only between frames, so it lasts
        // up to a frame longer than asked. The rate is therefore divided by the time that really
        // passed.
        for (; Stopwatch.GetElapsedTime(start).TotalSeconds < seconds; frames++) Frame();
        // Only this thread's allocations are counted, and the division drops fractions of a byte.
        // At least one frame is needed, so the seconds must be above zero.
        return ((Drawing.Pictures - pictures) / Stopwatch.GetElapsedTime(start).TotalSeconds, (GC.GetAllocatedBytesForCurrentThread() - bytes) / frames);
    }

    private static (double Megabytes, int Objects) Held()
    {
        // Finalizers can let go of objects that only a later collection finds, and the host gets a
        // second each round for work of its own, so one round might count too much.
        for (int i = 0; i < 4; i++)
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
            Host.Run(1);
        }
        return (GC.GetTotalMemory(forceFullCollection: true) / 1e6, Graphics.CountObjects());
    }
}
