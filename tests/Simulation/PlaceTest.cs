using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Places;

[assembly: CollectionBehavior(DisableTestParallelization = true)]

namespace Lumavo.Simulation.Tests;

/// <summary>A headless program in the harbour town, with an AR rig if the test wants one.</summary>
public abstract class PlaceTest : IDisposable
{
    protected static readonly string Town = Path.Combine(Root(), "places", "town");

    private readonly List<string> errors = [];

    protected PlaceTest(HostMode mode = HostMode.Headless)
    {
        Host.Reset();
        Host.Start(new HostOptions { Mode = mode, DataFolder = Path.Combine(Path.GetTempPath(), "lumavo-test-" + Guid.NewGuid().ToString("N")) });
        Log.Written += line =>
        {
            if (line.Kind is LogKind.Error or LogKind.Exception) errors.Add(line.Stack ?? line.Text);
        };
        Place = SimulatedPlace.Open(Town);
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        Permissions.Set(DevicePermission.Location, PermissionState.Granted);
    }

    protected SimulatedPlace Place { get; }

    protected static bool Await(Task<bool> task, double limit = 900)
    {
        Assert.True(Host.RunUntil(() => task.IsCompleted, limit), "It did not end in time.");
        return task.Result;
    }

    protected static byte[] Await(Task<byte[]> task)
    {
        Assert.True(Host.RunUntil(() => task.IsCompleted, 5), "It did not end in time.");
        return task.Result;
    }

    /// <summary>Session, camera and managers, as an app would hold them.</summary>
    protected static Node SwitchArOn()
    {
        var rig = new Node("Rig");
        rig.Add(new ArSession());
        var origin = rig.Child("Origin");
        origin.Add(new ArOrigin());
        var camera = origin.Child("Camera");
        camera.Add(new Camera { IsMain = true });
        camera.Add(new ArCamera());
        rig.Add(new ArPlanes());
        rig.Add(new ArRaycasts());
        rig.Add(new ArPoints());
        rig.Add(new ArAnchors());
        rig.Add(new ArImages { Library = new ArImageLibrary([new("first-ship", 0.42f), new("old-light", 0.42f)]) });
        return rig;
    }

    protected void Stand(Vector2 at, float yaw) => Place.Visitor.Stand(at, yaw);

    public void Dispose()
    {
        Place.Dispose();
        Host.Reset();
        Assert.Empty(errors);
        GC.SuppressFinalize(this);
    }

    private static string Root()
    {
        var folder = AppContext.BaseDirectory;
        while (!Directory.Exists(Path.Combine(folder, "places"))) folder = Path.GetDirectoryName(folder) ?? throw new DirectoryNotFoundException("places");
        return folder;
    }
}
