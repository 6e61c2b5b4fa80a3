/*
 * Measures the large map in a plain guide and then the small one in a windowed guide.
 * UnderManyStations fills the database with scattered stations through Fill, pans over them, and
 * zooms with ten thousand to find the slowest frame. OnTheWalk lets a simulated visitor walk to
 * and fro, by turns with and without the small map, and compares the processor time that Walk
 * returns. The guide must stand before either begins, since both work on the one Global instance.
 */
using System.Diagnostics;
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.General.Database;
using Lumavo.Map;
using Lumavo.Simulation;

namespace Lumavo.Bench;

/// <summary>
/// The map under many stations: a frame while it is panned, the slowest frame while it is zoomed, and the making of its markers.
/// Then the small map on a walk.
/// </summary>
public static class MapBench
{
    /// <summary>
    /// In degrees. Fill strews stations up to 0.015 to each side of the middle, and 1.7 times as
    /// far in longitude, because a degree of longitude is shorter by about that much here. That
    /// makes a field of roughly 3.3 kilometres each way.
    /// </summary>
    private const double Middle = 54.612, Meridian = 10.956, Breadth = 0.03;

    private static Global Found => Global.Instance;

    public static void Run()
    {
        UnderManyStations();
        OnTheWalk();
    }

    /// <summary>Along the quay with the camera open. All processors count, for without a graphics card they draw.</summary>
    private static void OnTheWalk()
    {
        const int rounds = 4;
        // Set by the callback given to the guide, which has to have run before the first Walk uses
        // it.
        SimulatedPlace place = null!;
        using var guide = new DemoGuide(HostMode.Window, () =>
        {
            place = SimulatedPlace.Open(TownBench.Folder());
            Device.MapFile = place.Data.PlanFile;
            Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
            Preferences.Set(AppStatus.camOnboardingShownKey, 1);
        });
        for (int i = 0; i < 120; i++) Host.PlayFrame();
        Found.arCalibrationManager.StartAR();
        Found.guideModeController.isTourStarted = true;
        double with = 0, without = 0;
        long bytesWith = 0, bytesWithout = 0;
        // Round -1 is walked but not counted, so that compiling and first loading fall into it.
        // The four others go into the sums with a quarter each.
        for (int round = -1; round < rounds; round++)
        {
            // The state decides whether the small map shows: calibrated is the walk without it,
            // directingToScene the one with it.
            var (plain, small) = (Walk(place, AppStatus.ARState.calibrated), Walk(place, AppStatus.ARState.directingToScene));
            if (round < 0) continue;
            (without, bytesWithout) = (without + plain.Milliseconds / rounds, bytesWithout + plain.BytesPerFrame / rounds);
            (with, bytesWith) = (with + small.Milliseconds / rounds, bytesWith + small.BytesPerFrame / rounds);
        }
        Report.Compare("a walk with the small map", limit: 1.25, new(with, bytesWith), "without it", new(without, bytesWithout));
        place.Dispose();
    }

    private static Cost Walk(SimulatedPlace place, AppStatus.ARState state)
    {
        const int frames = 150;
        AppStatus.Instance!.arState = state;
        // Lets the change of state settle before processor time and bytes are counted.
        for (int i = 0; i < 30; i++) Host.PlayFrame();
        var worked = Environment.CpuUsage.TotalTime;
        var bytes = new double[frames];
        for (int i = 0; i < frames; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            // Sends the visitor back whenever an errand is over: from x = 0 he goes to -90, and
            // from there, no longer above -40, to 0 again. So he is under way in all measured
            // frames.
            if (!place.Errand.IsWalking) place.Errand.WalkTo(new(place.Visitor.At.X > -40 ? -90 : 0, -114));
            Host.PlayFrame();
            bytes[i] = GC.GetAllocatedBytesForCurrentThread() - before;
        }
        // Most frames paint no new ground.
        return new((Environment.CpuUsage.TotalTime - worked).TotalMilliseconds / frames, (long)Cost.Percentile(bytes, 0.5));
    }

    private static void UnderManyStations()
    {
        using var guide = new DemoGuide();
        Host.Run(2);
        var (view, start) = (Found.mapRenderer, MapPoint.At(Middle, Meridian));
        Console.WriteLine($"panning a map with 1,000 stations: {Pan(view, start, 1000).Milliseconds:0.00} ms a frame "
            + $"beside the ground's painting (at most 4); with 10: {Pan(view, start, 10).Milliseconds:0.00} ms");

        double making = Fill(10_000);
        // Both rounds write into the same array, so only the second is reported; the first has by
        // then been through all the same views. The zoom swings between 13.5 and 17.5, nearly four
        // times in 1200 frames.
        var frames = new double[1200];
        for (int round = 0; round < 2; round++)
            for (int i = 0; i < frames.Length; i++)
            {
                view.SetView(start, 15.5f + 2 * MathF.Sin(i * 0.02f));
                frames[i] = Step();
            }
        double slowest = frames.Max();
        Console.WriteLine($"zooming a map with 10,000 stations: slowest frame {slowest:0.0} ms (at most 16), "
            + $"99 of 100 under {Cost.Percentile(frames, 0.99):0.0} ms; making their markers: {making:0} ms");
    }

    private static Cost Pan(MapRenderer view, MapPoint start, int stations)
    {
        Fill(stations);
        int frame = 0;
        return Cost.OfFrames(() =>
        {
            // Swings 400 to each side of the start at a fixed zoom, by at most 8 a frame, so that
            // consecutive views overlap.
            view.SetView(start + new MapPoint(Math.Sin(frame++ * 0.02) * 400, 0), 17);
            Host.Step(1 / 60.0);
        });
    }

    /// <summary>Answers the milliseconds that the new database takes, markers and all.</summary>
    private static double Fill(int stations)
    {
        // The fixed seed strews the same stations in each run, and the ten of the short
        // measurement are the first ten of the long one.
        var dice = new Random(1);
        var root = new DataRoot();
        for (int i = 1; i <= stations; i++)
            root.stations.Add(new()
            {
                stationID = $"{i:000}", stationIDInt = i,
                latitude = Middle + (dice.NextDouble() - 0.5) * Breadth, longitude = Meridian + (dice.NextDouble() - 0.5) * Breadth * 1.7,
            });
        long started = Stopwatch.GetTimestamp();
        Found.databaseManager.LoadFromParsedJSON(root);
        double time = Stopwatch.GetElapsedTime(started).TotalMilliseconds;
        // The frame in which the new stations first appear is played here, after the clock was
        // read, and so falls neither to this time nor to the caller's frames.
        Host.Run(1);
        return time;
    }

    /// <summary>
    /// The time of a single step by Cost.OwnTime, kept for each frame because the zoom is judged by
    /// its slowest one and not by an average.
    /// </summary>
    private static double Step()
    {
        double start = Cost.OwnTime();
        Host.Step(1 / 60.0);
        return Cost.OwnTime() - start;
    }
}
