/*
 * Compares what it costs to start a host, load a scene and play two frames of it, for the main
 * scene and for one with a single root node. Each Visit counts as one "frame" of Cost.OfFrames,
 * and both kinds share a temporary data folder that is deleted once they are done.
 */
using Lumavo.Engine;
using Lumavo.General;

namespace Lumavo.Bench;

/// <summary>What a test pays for the whole main scene, beside a scene with nothing in it.</summary>
public static class GuideBench
{
    public static void Run()
    {
        string data = Directory.CreateTempSubdirectory("lumavo-bench-").FullName;
        var main = Cost.OfFrames(() => Visit(data, static () => MainScene.Define(Edition.Load("demo")), SceneLoadingHelpers.sceneNameMain), 100);
        var empty = Cost.OfFrames(() => Visit(data, () => Scenes.Define("Empty", scene => scene.Root("Root")), "Empty"), 100);
        Directory.Delete(data, recursive: true);
        Console.WriteLine($"creating and ending the main scene: {main.Milliseconds:0.0} ms; an empty one: {empty.Milliseconds:0.0} ms");
    }

    private static void Visit(string data, Action define, string scene)
    {
        // Ends what the visit before has left, so each measured visit pays for one ending as well
        // as one creation.
        Host.Reset();
        Host.Start(new HostOptions { DataFolder = data });
        Device.MapFile = Directory.GetFiles(TownBench.Folder(), "*.geojson")[0];
        define();
        Scenes.Load(scene);
        Host.Step(1 / 60.0);
        Host.Step(1 / 60.0);
    }
}
