/*
 * Gives the tests derived from it a simulated town on a host of their own, with camera and
 * location already granted. The constructor lets the base class start the host and then opens the
 * place on it; Dispose goes the other way round. A test puts the visitor somewhere with Stand and
 * builds the AR rig with SwitchArOn if it needs one. Build makes a small town from a plan instead
 * of the files.
 */
using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation.Places;
using Lumavo.Simulation.Town;

namespace Lumavo.Simulation.Tests;

/// <summary>A headless program in the harbour town, with an AR rig if the test wants one.</summary>
public abstract class PlaceTest : HostTest
{
    internal static readonly string Town = Path.Combine(Root(), "places", "town");

    protected PlaceTest(HostMode mode = HostMode.Headless) : base(new HostOptions { Mode = mode })
    {
        Place = SimulatedPlace.Open(Town);
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        Permissions.Set(DevicePermission.Location, PermissionState.Granted);
    }

    protected SimulatedPlace Place { get; }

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
        // Each entry pairs the name of a picture with the width of its print.
        rig.Add(new ArImages { Library = new ArImageLibrary([new("first-ship", 0.42f), new("old-light", 0.42f)]) });
        return rig;
    }

    protected void Stand(Vector2 at, float yaw) => Place.Visitor.Stand(at, yaw);

    /// <summary>Another place, with the pictures of the town.</summary>
    internal static TownModel Build(GroundPlan plan, params Board[] boards) =>
        new(new PlaceData { Name = "Test", Folder = Town, PlanFile = "", Frame = new GeoFrame(54.6, 10.9), Plan = plan, Boards = boards });

    public override void Dispose()
    {
        // The place closes first, while the host it was opened on still runs.
        Place.Dispose();
        base.Dispose();
    }

    private static string Root()
    {
        // Climbs from the test binaries until a folder contains "places". Above the root
        // GetDirectoryName gives null, and the search ends in the exception.
        var folder = AppContext.BaseDirectory;
        while (!Directory.Exists(Path.Combine(folder, "places"))) folder = Path.GetDirectoryName(folder) ?? throw new DirectoryNotFoundException("places");
        return folder;
    }
}
