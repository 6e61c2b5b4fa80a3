/*
 * Measures what a plan with sixty rooms adds to a frame, then what the recognising of rooms by the
 * camera does to the longest frame. Draw writes the plan as GeoJSON to a temporary file, and
 * Surround names that file as the device's map while the guide is being set up. EnterHall brings
 * the guide to a station, calibrates it and turns room tracking on; only then can Compare switch
 * the rooms off and on. The file has to outlive the guide and the place, so it is deleted last.
 */
using System.Globalization;
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.Simulation;

namespace Lumavo.Bench;

/// <summary>A house that knows its rooms: what that costs each frame, beside the same frame without it.</summary>
public static class EditionsRoomsBench
{
    private const int LongRun = 200, Rooms = 60, RoomsInRow = 10, Rounds = 4, Frames = 60;
    private const double RoomSize = 4, MostMilliseconds = 0.1, FrameLimit = 16;

    public static void Run()
    {
        string plan = Path.GetTempFileName();
        File.WriteAllText(plan, Draw());
        SimulatedPlace? place = null;
        using (new DemoGuide(HostMode.Window, () => place = Surround(plan), "mavren"))
        {
            Play(120);
            var manager = EnterHall();
            Compare(manager);
            // Taken while the manager is still in room tracking, as EnterHall left it; the next
            // line changes the mode, so this can't be measured later.
            double usual = Cost.OfPlayed(LongRun).Max();
            manager.UpdateMode(VisionMLManager.Mode.MachineLearning);
            Play(120);
            Console.WriteLine($"while the camera recognises rooms, the longest of {LongRun} frames takes {Cost.OfPlayed(LongRun).Max():0.0} ms "
                + $"(at most {FrameLimit}); while it doesn't, {usual:0.0} ms");
        }
        place?.Dispose();
        File.Delete(plan);
    }

    private static SimulatedPlace Surround(string plan)
    {
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        var place = SimulatedPlace.Open(Path.Combine(Edition.Shared, "../../places/museum"));
        Device.MapFile = plan;
        return place;
    }

    private static VisionMLManager EnterHall()
    {
        var global = Global.Instance;
        global.contentManager.BeginAt(global.databaseManager.stations.Find(station => station.stationID == "002")!);
        global.currentLocationManager.isCameraUIStarted = true;
        global.arCalibrationManager.OnCameraOnboardingFinished();
        Play(200);
        global.arCalibrationManager.FakeARCalibration(setObjectsOriginToLowestGroundPlane: false);
        var manager = VisionMLManager.GetInstance()!;
        manager.UpdateMode(VisionMLManager.Mode.RoomTracking);
        manager.RoomTracking.ToggleSigns(true);
        Play(200);
        return manager;
    }

    /// <summary>By turns, so that both meet the same disturbances.</summary>
    private static void Compare(VisionMLManager manager)
    {
        // The times of all rounds are kept and their median counts, while the bytes are
        // overwritten each round, so that the last round's remain, when the code has had longest
        // to warm up.
        List<double> with = [], without = [];
        long bytesWith = 0, bytesWithout = 0;
        var (plan, rooms) = (manager.RoomTracking, manager.RoomTracking.rooms);
        for (int round = 0; round < Rounds; round++)
        {
            foreach (bool isThere in new[] { true, false })
            {
                // Node and list are switched together: an inactive node alone would still leave
                // the rooms to whoever reads the list. The frames played next keep the cost of the
                // change itself out of the measurement.
                plan.Node.Active = isThere;
                plan.rooms = isThere ? rooms : [];
                Play(20);
                // The count also holds what Cost.OfPlayed allocates for itself, but that is alike
                // with and without rooms. The division is a whole one, so less than a byte a frame
                // shows as 0.
                long before = GC.GetAllocatedBytesForCurrentThread();
                double median = Cost.Percentile(Cost.OfPlayed(Frames), 0.5);
                long bytes = (GC.GetAllocatedBytesForCurrentThread() - before) / Frames;
                (isThere ? with : without).Add(median);
                if (isThere) bytesWith = bytes;
                else bytesWithout = bytes;
            }
        }
        (plan.Node.Active, plan.rooms) = (true, rooms);
        // A difference of two medians, so it can fall slightly below zero when the rooms cost less
        // than the frames vary.
        double more = Cost.Percentile([.. with], 0.5) - Cost.Percentile([.. without], 0.5);
        Console.WriteLine($"{rooms.Count} rooms and {plan.signs.Count} signs: {more:0.000} ms a frame (at most {MostMilliseconds}) "
            + $"over {Cost.Percentile([.. without], 0.5):0.00} ms without them; "
            + $"{bytesWith} B a frame, without them {bytesWithout}");
    }

    private static void Play(int frames)
    {
        for (int i = 0; i < frames; i++) Host.PlayFrame();
    }

    /// <summary>A house of equal rooms round the museum's middle.</summary>
    private static string Draw()
    {
        // Here metre is the part of a degree of latitude that one metre covers. Degrees of
        // longitude are narrower away from the equator: at this latitude the cosine is about 0.58,
        // so a metre eastwards takes about 1.73 times as many degrees.
        const double latitude = 54.6228, longitude = 10.9664, metre = 1 / 111319.49;
        double east = metre / Math.Cos(double.DegreesToRadians(latitude));
        return $$"""{"type": "FeatureCollection", "features": [{{string.Join(',', Enumerable.Range(0, Rooms).Select(Room))}}]}""";

        string Room(int number)
        {
            // Whole divisions put the rooms in 6 rows of 10 round the middle. Room 0 starts at x =
            // -20, z = -12 and room 59 at x = 16, z = 8; with 4 metres for each room the house
            // reaches from -20 to 20 and from -12 to 12.
            double x = (number % RoomsInRow - RoomsInRow / 2) * RoomSize, z = (number / RoomsInRow - Rooms / RoomsInRow / 2) * RoomSize;
            // GeoJSON wants the ring closed, hence the first corner again at the end, and
            // longitude before latitude. The invariant culture keeps the decimal point where the
            // system would write a comma, and eight decimals are about a millimetre.
            var corners = new[] { (0, 0), (1, 0), (1, 1), (0, 1), (0, 0) }.Select(corner => string.Create(CultureInfo.InvariantCulture,
                $"[{longitude + (x + corner.Item1 * RoomSize) * east:0.00000000}, {latitude + (z + corner.Item2 * RoomSize) * metre:0.00000000}]"));
            return $$$"""{"type": "Feature", "properties": {"kind": "room", "name": "R{{{number}}}"},"""
                + $$$""" "geometry": {"type": "Polygon", "coordinates": [[{{{string.Join(',', corners)}}}]]}}""";
        }
    }
}
