using System.Numerics;

namespace Lumavo.Tests.Editions;

/// <summary>The guide of the house that knows its rooms, with the camera on and the floor found.</summary>
public abstract class HouseTest : ArTest
{
    protected HouseTest() : base(seesCamera: true, edition: "mavren", map: Path.Combine(Edition.Shared, "../../places/museum/plan.geojson"))
    {
        Assert.True(Host.RunUntil(() => Manager.RoomTracking.rooms.Count > 0, 5), "The house has no rooms.");
        Log.Written += line => { if (line.Kind == LogKind.Warning) Warnings.Add(line.Text); };
    }

    protected List<string> Warnings { get; } = [];

    protected static VisionMLManager Manager => VisionMLManager.GetInstance()!;

    /// <summary>The code on the card.</summary>
    protected static string Room => Manager.roomIndicator!.Text;

    protected static bool Offers => Manager.LoadNewSceneButton!.ActiveInTree;

    protected static string? Station => Global.contentManager.currentStation?.stationID;

    /// <summary>Opens the camera there, with the board found already. What stands in the scene, its own exit too, stays away.</summary>
    protected static void Calibrate(string station)
    {
        if (!Calibration.IsAREnabled) SwitchOn(station, static record => record.scenes.ForEach(static scene => scene.objects.Clear()));
        Host.Run(0.5);
        InFrame(() => Calibration.FakeARCalibration(setObjectsOriginToLowestGroundPlane: false));
        AppStatus.Instance!.arState = AppStatus.ARState.sceneVisible;
        Host.Run(0.1);
    }

    /// <summary>Calibrates the hall; the plan lies on the world's own axes, turned by so many degrees.</summary>
    protected static void LayPlan(float turn = 0)
    {
        Calibrate("002");
        var exit = new Node("my-exit-K13") { WorldPose = new(Turned(new(0, -3), turn), Angles.ToRotation(0, turn, 0)) };
        exit.Add(new RoomExitBehaviour());
        Host.Run(0.1);
    }

    /// <summary>To a spot of the plan, in metres from its middle.</summary>
    protected static void StandAt(float x, float z, float turn = 0)
    {
        Global.arSetupManager!.arCamera.Node.Position = Turned(new(x, z), turn);
        Host.Run(0.05);
    }

    private static Vector3 Turned(Vector2 at, float turn) => Vector3.Transform(new(at.X, 0, at.Y), Angles.ToRotation(0, turn, 0));
}
