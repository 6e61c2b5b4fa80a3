/*
 * Measures a scene of 108 objects in a window, then the memory that a hundred short visits leave
 * behind. Both parts open a DemoGuide, let Enter supply the pictures and fetch the scene manager,
 * and then go the same way: choose a scene, initialise it, step frames until it is ready, show it,
 * delete it. Frames must be stepped by hand throughout, since the preparation goes on across them.
 * The results are printed, and no limit is enforced.
 */
using Lumavo.AR;
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.General.Database.Records;

namespace Lumavo.Bench;

/// <summary>A crowded scene: what placing it costs the frames, what it costs while it stands, and what visits leave behind.</summary>
public static class SceneBench
{
    private const int Pictures = 100, Videos = 3, Models = 5, Visits = 100;
    private const double FrameLimit = 16;

    public static void Run()
    {
        Place();
        ComeAndGo();
    }

    /// <summary>In a window, where workers and frames run side by side as they do for a visitor.</summary>
    private static void Place()
    {
        using var guide = new DemoGuide(HostMode.Window);
        var scenes = Enter(guide, Host.PlayFrame);
        Choose(Crowd());
        var camera = LookAtScene();
        scenes.Node.Get<Rehearsal>()!.Play(camera).Forget();
        // The median without the scene, but with the camera already playing, so that the scene is
        // the only difference later.
        double idle = Cost.Percentile(Frames(200), 0.5);
        long idleBytes = BytesPerFrame();
        foreach (string visit in new[] { "first", "second" })
        {
            // The call itself counts as the first frame; each frame until the scene is ready
            // follows.
            var placing = new List<double> { Own(scenes.InitializeContentForCurrentScene) };
            while (!scenes.areARscenesInitialized) placing.Add(Own(Host.PlayFrame));
            // The dearest moment may be the call or one of the frames after it, so the greater
            // counts.
            double showing = Math.Max(Own(() => scenes.ShowARScene(scenes.currentARSceneGO, true)), Frames(150).Max());
            double running = Cost.Percentile(Frames(100), 0.5);
            Console.WriteLine($"{visit} visit to {Pictures} pictures, {Videos} videos, {Models} models: longest of {placing.Count} frames {placing.Max():0.0} ms, "
                + $"while it appears {showing:0.0} ms (at most {FrameLimit}); a frame without the scene: {idle:0.0} ms, with it {running:0.0} ms");
            // Deleted so that the second visit has to place the scene again. The second scene
            // stays for the measurement of bytes below.
            if (visit == "first") scenes.DeleteAllScenes();
        }
        Frames(300);
        Console.WriteLine($"a running scene: {BytesPerFrame()} B a frame; without it: {idleBytes}");
        scenes.DeleteAllScenes();
        Frames(2);
    }

    /// <summary>Like a visitor's camera, with the map closed, and far enough away that everything is drawn.</summary>
    private static Camera LookAtScene()
    {
        // The pictures stand on a grid from 0 to 18 in x and z; the camera looks down on it from
        // outside, near its middle in x.
        Global.Instance.mapUIController.HideMap();
        var eye = new Node("Camera") { Position = new(10, 12, -16), LocalAngles = new(30, 0, 0) };
        eye.Add(new ArCamera());
        return eye.Add(new Camera { IsMain = true, Far = 200 });
    }

    private static void ComeAndGo()
    {
        using var guide = new DemoGuide();
        var scenes = Enter(guide, () => Host.Step(1 / 60.0));
        long afterSecond = 0;
        for (int visit = 1; visit <= Visits; visit++)
        {
            // Visits alternate between the first two scenes, so the database must hold at least
            // two.
            Choose(Global.Instance.databaseManager.scenes[visit % 2]);
            scenes.InitializeContentForCurrentScene();
            Host.RunUntil(() => scenes.areARscenesInitialized);
            scenes.ShowARScene(scenes.currentARSceneGO, true);
            Host.Run(0.2);
            scenes.DeleteAllScenes();
            Host.Run(0.1);
            // By now each scene has been visited once, so what is loaded only once is in the
            // baseline. The hundredth visit is to the same scene as the second, which makes the
            // two readings comparable.
            if (visit == 2) afterSecond = Held();
        }
        Console.WriteLine($"held after {Visits} visits: {Held() / 1e6:0.0} MB; after the second: {afterSecond / 1e6:0.0} MB");
    }

    private static long Held()
    {
        // Finalizers and the frames between can let go of further objects, which only another
        // collection finds; hence several rounds. Native memory isn't counted.
        for (int i = 0; i < 6; i++)
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
            Host.Run(0.1);
        }
        return GC.GetTotalMemory(forceFullCollection: true);
    }

    private static double[] Frames(int count) => [.. Enumerable.Range(0, count).Select(_ => Own(Host.PlayFrame))];

    private static long BytesPerFrame()
    {
        const int frames = 200;
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < frames; i++) Host.PlayFrame();
        // Counts this thread only, not the workers, and rounds down: fewer than 200 bytes in all
        // give 0.
        return (GC.GetAllocatedBytesForCurrentThread() - before) / frames;
    }

    private static double Own(Action action)
    {
        double before = Cost.OwnTime();
        action();
        return Cost.OwnTime() - before;
    }

    private static ARSceneManager Enter(DemoGuide guide, Action frame)
    {
        // The pictures are on disk before their folder is announced to Resources, and the frames
        // give the guide time to start before its manager is read.
        Draw(Directory.CreateDirectory(Path.Combine(guide.Folder, "crowd")).FullName);
        Resources.Folders.Add(guide.Folder);
        for (int i = 0; i < 60; i++) frame();
        return Global.Instance.arSceneManager;
    }

    private static void Choose(SceneRecord scene)
    {
        // The scene gets a station of its own with the same id, made current before the scene is.
        var station = new StationRecord { stationID = scene.sceneID, active = true };
        station.scenes.Add(scene);
        Global.Instance.contentManager.SetCurrentStation(station, false);
        Global.Instance.contentManager.SetCurrentScene(scene);
    }

    private static SceneRecord Crowd()
    {
        var scene = new SceneRecord { sceneID = "crowd", active = true };
        for (int i = 0; i < Pictures; i++) Add(i, new() { imagePath = $"crowd/{i}" });
        for (int i = 0; i < Videos; i++) Add(i, new() { videoPath = "videos/rope-film" });
        // Numbers 0, 2 and 4 are whales, 1 and 3 the other model.
        for (int i = 0; i < Models; i++) Add(i, new() { prefabPath = i % 2 == 0 ? "models/weighed-whale" : "models/good-intent" });
        return scene;

        void Add(int number, SceneObjectRecord record)
        {
            // Taken before the object is added, so the ids run from 0 to 107 without a repeat. The
            // places do repeat, for each kind counts from 0: number 37 stands at x 14, z 6, and
            // the first video where the first picture is.
            record.objectID = $"{scene.objects.Count}";
            (record.sceneRelX, record.sceneRelZ) = (number % 10 * 2, number / 10 * 2);
            scene.objects.Add(record);
        }
    }

    private static void Draw(string folder)
    {
        // Encoded once and written a hundred times, so that each picture has a file and path of
        // its own.
        byte[] file = new Texture(1024, 768).EncodeJpeg();
        for (int i = 0; i < Pictures; i++) File.WriteAllBytes(Path.Combine(folder, $"{i}.jpg"), file);
    }
}
