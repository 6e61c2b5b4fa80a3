using Lumavo.Engine;
using Lumavo.General;
using Lumavo.Simulation;

namespace Lumavo.Bench;

/// <summary>A memorial with 500 candles: what they cost while they are set down and while they stand, beside as many bare meshes in their places.</summary>
public static class EditionsCandlesBench
{
    private const int Candles = 500, Rounds = 6, Frames = 60, Patience = 5000, LongRun = 1100;
    private const double MostTimes = 1.5, FrameLimit = 16;

    public static void Run()
    {
        SimulatedPlace? place = null;
        using (new DemoGuide(HostMode.Window, () => place = Surround(), "memoriva"))
        {
            Cost.OfPlayed(120);
            FlutterManager.CurrentMemorivaCondolencesCounter = Candles;
            var field = Enter();
            SetDown(field);
            // The second time all is warm.
            Global.Instance.arCalibrationManager.FakeARCalibration(setObjectsOriginToLowestGroundPlane: false);
            double settingDown = SetDown(field), standing = Cost.OfPlayed(LongRun).Max();
            Console.WriteLine($"while {Candles} candles are set down anew, the longest frame takes {settingDown:0.0} ms (at most {FrameLimit}); "
                + $"while they stand, the longest of {LongRun} takes {standing:0.0} ms");
            Compare(field);
        }
        place?.Dispose();
    }

    private static SimulatedPlace Surround()
    {
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        return SimulatedPlace.Open(Path.Combine(Edition.Shared, "../../places/town"));
    }

    private static CandleDistribution Enter()
    {
        var global = Global.Instance;
        global.contentManager.BeginAt(global.databaseManager.stations.Find(station => station.stationID == "031")!);
        global.currentLocationManager.isCameraUIStarted = true;
        global.arCalibrationManager.OnCameraOnboardingFinished();
        Cost.OfPlayed(200);
        // As from a window: the camera sees them all.
        global.objectsOrigin.Position = new(0, -4, 10);
        global.arCalibrationManager.FakeARCalibration(setObjectsOriginToLowestGroundPlane: false);
        Cost.OfPlayed(200);
        return Scenes.Find<CandleDistribution>()!;
    }

    /// <summary>The longest frame until all stand and have grown.</summary>
    private static double SetDown(CandleDistribution field)
    {
        double longest = 0;
        int frames = 0;
        bool AllStand() => field.candleParent!.Children.Count > Candles && frames > Candles;
        while (!AllStand() && frames++ < Patience) longest = Math.Max(longest, Cost.OfPlayed(1)[0]);
        return Math.Max(longest, Cost.OfPlayed(600).Max());
    }

    /// <summary>By turns, so that both meet the same disturbances.</summary>
    private static void Compare(CandleDistribution field)
    {
        var candles = field.candleParent!;
        int seen = candles.Children.Count(candle => candle.Get<MeshRenderer>() is { IsSeen: true });
        var meshes = new Node("Bare meshes");
        foreach (var candle in candles.Children)
        {
            if (candle.Get<MeshRenderer>() is not { } look) continue;
            var bare = meshes.Child("Mesh");
            (bare.WorldPose, bare.LocalScale) = (candle.WorldPose, candle.WorldScale);
            bare.Add(new MeshRenderer { Mesh = look.Mesh, SharedMaterial = look.SharedMaterial, CastsShadow = false });
        }
        double standing = 0, plain = 0, bytes = double.MaxValue, plainBytes = double.MaxValue;
        for (int round = 0; round < Rounds; round++)
        {
            (candles.Active, meshes.Active) = (false, true);
            plain += Usual(ref plainBytes) / Rounds;
            (candles.Active, meshes.Active) = (true, false);
            standing += Usual(ref bytes) / Rounds;
        }
        Console.WriteLine($"a frame with {seen} candles in view: {standing:0.00} ms, with as many bare meshes {plain:0.00} ms: "
            + $"{standing / plain:0.00} times (at most {MostTimes}); "
            + $"{bytes - plainBytes} B a frame more (none)");
    }

    /// <summary>Milliseconds of a frame. The compiler is done with it at some time; what it leaves to the garbage collector from then on is the least.</summary>
    private static double Usual(ref double leastBytes)
    {
        Cost.OfPlayed(20);
        leastBytes = Math.Min(leastBytes, Garbage());
        return Cost.Percentile(Cost.OfPlayed(Frames), 0.5);
    }

    /// <summary>What most frames leave to the garbage collector; now and then a word on the screen changes.</summary>
    private static double Garbage()
    {
        var bytes = new double[Frames];
        for (int i = 0; i < Frames; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            Host.PlayFrame();
            bytes[i] = GC.GetAllocatedBytesForCurrentThread() - before;
        }
        return Cost.Percentile(bytes, 0.5);
    }
}
