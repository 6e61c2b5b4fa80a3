/*
 * Shows a page that moves in every frame in a web view, once as a phone and once as a tablet, and
 * measures what its pictures cost the main thread. Run writes the page into a temporary folder and
 * Measure starts a fresh host that reads from it. Play steps the host and sorts each step's cost
 * by whether a new picture arrived. BareUpload gives the price of uploading the same number of
 * pixels alone. In the end the page is told to rest, and the count of its pictures is printed
 * again.
 */
using System.Diagnostics;
using Lumavo.Engine;
using Lumavo.Engine.Rendering;

namespace Lumavo.Bench;

/// <summary>A web page that always moves: how many of its pictures arrive, and what each costs the main thread beside a bare upload.</summary>
public static class WebBench
{
    private const int Seconds = 5;

    /// <summary>
    /// The box moves one pixel each way a frame, so successive pictures differ; in frame 650 it
    /// stands at 50, 250. Count reports the page's own frames, and Rest ends the loop by not asking
    /// for another.
    /// </summary>
    private const string Page = """
        <body style="margin:0;background:#27628A"><div id=box style="position:absolute;width:200px;height:200px;background:#FFCB3D"></div>
        <script>
          let frames = 0, moves = true;
          const move = () => { frames++; box.style.transform = `translate(${frames % 600}px, ${frames % 400}px)`; if (moves) requestAnimationFrame(move); };
          move();
          Lumavo.Count = () => Lumavo.send('frames', {count: frames});
          Lumavo.Rest = () => { moves = false; };
        </script>
        """;

    public static void Run()
    {
        string folder = Directory.CreateTempSubdirectory("lumavo-bench-").FullName;
        Directory.CreateDirectory(Path.Combine(folder, "pages"));
        File.WriteAllText(Path.Combine(folder, "pages", "moving.html"), Page);
        try
        {
            foreach (var device in new[] { DeviceProfile.Phone, DeviceProfile.Tablet }) Measure(folder, device);
        }
        finally
        {
            // In the finally block, so neither the host nor the temporary folder outlives a failed
            // measurement.
            Host.Reset();
            Directory.Delete(folder, recursive: true);
        }
    }

    private static void Measure(string folder, DeviceProfile device)
    {
        Host.Reset();
        Host.Start(new() { Mode = HostMode.Offscreen, Device = device });
        Resources.Folders.Add(folder);
        var canvas = new Node("Canvas");
        canvas.Add(new Canvas());
        var node = canvas.Child("Page");
        node.Rect.Fill();
        var view = node.Add(new WebView());
        int count = 0;
        // The message's name is ignored because the page sends only one kind.
        view.Received += (_, values) => count = int.Parse(values["count"]);
        var loading = view.Load("moving.html");
        while (!loading.IsCompleted) Host.Step(1 / 60.0);
        if (!loading.Result)
        {
            Console.WriteLine($"Pages can't be measured here: {view.Fault}");
            return;
        }
        Host.Screenshot();
        // As in a window.
        Uploads.Start();
        // A second whose result is dropped, so that the start of the page isn't measured.
        Play(view, 1);

        // Asks the page for its counter and keeps stepping the host until the answer changes
        // count. After ten seconds without one it returns the old number.
        int Frames()
        {
            int before = count;
            view.Run("Lumavo.Count()");
            for (var patience = Stopwatch.StartNew(); count == before && patience.Elapsed.TotalSeconds < 10; Thread.Sleep(2)) Host.Step(1 / 60.0);
            return count;
        }

        int began = Frames();
        var clock = Stopwatch.StartNew();
        var (costs, idle) = Play(view, Seconds);
        // Frames may wait for its answer, so the rate divides by the time that really passed and
        // not by Seconds.
        double own = (Frames() - began) / clock.Elapsed.TotalSeconds;
        var texture = view.Source!;
        // Frames without a picture show what a step costs anyway; the difference is the picture's
        // share. Medians of 1.4 and 0.9 ms would give 0.5 ms.
        double each = costs.Count == 0 ? 0 : Cost.Percentile([.. costs], 0.5) - Cost.Percentile([.. idle], 0.5), bare = BareUpload(texture.Width, texture.Height);
        Console.WriteLine($"A moving page of {texture.Width} by {texture.Height}: {costs.Count / (double)Seconds:0} pictures a second of its own {own:0}; "
            + $"each {each:0.000} ms of the main thread, a bare upload {bare:0.000} ms; {each / bare:0.00} times (at most 1.5)");

        view.Run("Lumavo.Rest()");
        // Pictures still on their way may arrive in this second, so they don't count against the
        // page at rest.
        Play(view, 1);
        Console.WriteLine($"The same page at rest: {Play(view, 2).Pictures.Count} pictures in 2 s (none)");
    }

    /// <summary>The main thread's milliseconds in frames with a new picture, and in those without.</summary>
    private static (List<double> Pictures, List<double> Idle) Play(WebView view, double seconds)
    {
        var (pictures, idle) = (new List<double>(), new List<double>());
        for (var clock = Stopwatch.StartNew(); clock.Elapsed.TotalSeconds < seconds; Thread.Sleep(4))
        {
            int version = view.Source?.Version ?? 0;
            double start = Cost.OwnTime();
            Host.Step(1 / 120.0);
            // Inside the timed span, so that whatever bringing the picture to the graphics
            // processor costs is counted.
            view.Source?.OnGpu(Drawing.Gpu!);
            (view.Source?.Version == version ? idle : pictures).Add(Cost.OwnTime() - start);
        }
        // A single 0 stands in when each frame brought a picture, so the caller has something to
        // take a median of.
        return (pictures, idle.Count > 0 ? idle : [0]);
    }

    /// <summary>Of pixels that another thread has just made, as a page's are.</summary>
    private static double BareUpload(int width, int height)
    {
        var pixels = new byte[width * height * 4];
        using var texture = new GpuTexture(Drawing.Gpu!, width, height, isRedFirst: true);
        var times = new double[200];
        for (int i = 0; i < times.Length; i++)
        {
            byte shade = (byte)i;
            // The filling ends before the clock starts. The shade goes from 0 to 199 and fits a
            // byte, so no upload repeats the one before.
            Task.Run(() => Array.Fill(pixels, shade)).Wait();
            double start = Cost.OwnTime();
            texture.Upload(pixels);
            times[i] = Cost.OwnTime() - start;
        }
        return Cost.Percentile(times, 0.5);
    }
}
