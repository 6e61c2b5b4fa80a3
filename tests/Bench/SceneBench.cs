using System.Diagnostics;
using System.Globalization;
using Lumavo.AR;
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.General.Database.Records;

namespace Lumavo.Bench;

/// <summary>A crowded scene: what placing it costs the frames, what it costs while it stands, and what it leaves behind.</summary>
public static class SceneBench
{
    private static int E(string n, int d) => int.TryParse(Environment.GetEnvironmentVariable(n), out int v) ? v : d;
    private static readonly int Pictures = E("P",100), Videos = E("V",3), Models = E("M",5), Visits = 100;
    private const double FrameLimit = 16;

    public static void Run()
    {
        string folder = Directory.CreateTempSubdirectory("lumavo-bench-").FullName;
        Place(folder);
        Host.Reset();
        if (Environment.GetEnvironmentVariable("ALL") != null) ComeAndGo(folder);
        Host.Reset();
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>In a window, where workers and frames run side by side as they do for a visitor.</summary>
    private static void Place(string folder)
    {
        var scenes = Enter(folder, HostMode.Window);
        var idle = Frames(200);
        long idleBytes = BytesPerFrame();
        foreach (string visit in new[] { "first", "second" })
        {
            var placing = new List<double> { Own(scenes.InitializeContentForCurrentScene) };
            while (!scenes.areARscenesInitialized) placing.Add(Frame());
            var showing = new[] { Own(() => scenes.ShowARScene(scenes.currentARSceneGO, true)) }.Concat(Frames(150)).ToArray();
            Console.WriteLine($"{visit} visit to {Pictures} pictures, {Videos} videos, {Models} models: longest of {placing.Count} frames {placing.Max():0.0} ms, "
                + $"while it appears {showing.Max():0.0} ms (at most {FrameLimit}); an idle frame: {Cost.Percentile(idle, 0.99):0.0} ms");
            if (visit == "first") scenes.DeleteAllScenes();
        }
        foreach (var player in scenes.currentARSceneGO!.FindAll<VideoPlayer>()) player.Pause();
        Frames(60);
        Console.WriteLine($"a running scene: {BytesPerFrame()} B a frame; without it: {idleBytes}");
    }

    private static void ComeAndGo(string folder)
    {
        var scenes = Enter(folder, HostMode.Headless);
        long second = 0;
        for (int visit = 1; visit <= Visits; visit++)
        {
            scenes.InitializeContentForCurrentScene();
            Host.RunUntil(() => scenes.areARscenesInitialized);
            scenes.ShowARScene(scenes.currentARSceneGO, true);
            Host.Run(0.2);
            scenes.DeleteAllScenes();
            Host.Run(0.1);
            if (visit == 2) second = Held();
        }
        Console.WriteLine($"held after {Visits} visits: {Held() >> 20} MB; after the second: {second >> 20} MB");
    }

    private static long Held()
    {
        for (int i = 0; i < 3; i++)
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
            Host.Run(0.1);
        }
        return GC.GetTotalMemory(forceFullCollection: true);
    }

    /// <summary>The main thread's own time, so that other programs on the machine don't count.</summary>
    private static double Own(Action action)
    {
        double before = OwnMilliseconds();
        action();
        return OwnMilliseconds() - before;
    }

    private static double Frame() => Own(Host.PlayFrame);

    private static double[] Frames(int count) => [.. Enumerable.Range(0, count).Select(_ => Frame())];

    private static long BytesPerFrame()
    {
        const int frames = 200;
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < frames; i++) Host.PlayFrame();
        return (GC.GetAllocatedBytesForCurrentThread() - before) / frames;
    }

    private static double OwnMilliseconds()
    {
        const string ledger = "/proc/thread-self/schedstat";
        return File.Exists(ledger) ? double.Parse(File.ReadAllText(ledger).Split(' ')[0], CultureInfo.InvariantCulture) / 1e6 : Stopwatch.GetTimestamp() * 1000.0 / Stopwatch.Frequency;
    }

    private static ARSceneManager Enter(string folder, HostMode mode)
    {
        Host.Start(new() { Mode = mode, DataFolder = Path.Combine(folder, "device") });
        Draw(Directory.CreateDirectory(Path.Combine(folder, "crowd")).FullName);
        Permissions.Set(DevicePermission.Location, PermissionState.Granted);
        MainScene.Define(Edition.Load("demo"));
        Resources.Folders.Add(folder);
        Scenes.Load(SceneLoadingHelpers.sceneNameMain);
        for (int i = 0; i < 60; i++)
            if (mode == HostMode.Window) Host.PlayFrame();
            else Host.Step(1 / 60.0);

        var content = Global.Instance!.contentManager!;
        var station = new StationRecord { stationID = "bench", active = true };
        station.scenes.Add(Crowd(folder));
        content.SetCurrentStation(station, false);
        content.SetCurrentScene(station.scenes[0]);
        return Global.Instance.arSceneManager!;
    }

    private static SceneRecord Crowd(string folder)
    {
        var scene = new SceneRecord { sceneID = "crowd", active = true };
        for (int i = 0; i < Pictures; i++) scene.objects.Add(Item(i, new() { imagePath = $"crowd/{i}" }));
        for (int i = 0; i < Videos; i++) scene.objects.Add(Item(i, new() { videoPath = "videos/rope-film" }));
        for (int i = 0; i < Models; i++) scene.objects.Add(Item(i, new() { prefabPath = i % 2 == 0 ? "models/weighed-whale" : "models/good-intent" }));
        return scene;

        SceneObjectRecord Item(int number, SceneObjectRecord record)
        {
            record.objectID = $"{scene.objects.Count}";
            (record.sceneRelX, record.sceneRelZ) = (number % 10 * 2, number / 10 * 2);
            return record;
        }
    }

    private static void Draw(string folder)
    {
        var texture = new Texture(1024, 768);
        var random = new Random(7);
        random.NextBytes(texture.Bytes.AsSpan(0, 1024 * 64));
        texture.Apply();
        byte[] file = texture.EncodeJpeg();
        for (int i = 0; i < Pictures; i++) File.WriteAllBytes(Path.Combine(folder, $"{i}.jpg"), file);
    }
}
