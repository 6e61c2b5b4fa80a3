/*
 * Brings the demo edition up to the point where its stations are loaded, and gives scene tests
 * short ways to choose, place and measure. A test calls Choose first, then Place, then ShowARScene
 * if it needs the scene to be seen.
 */
using System.Numerics;

namespace Lumavo.Tests.Scene;

/// <summary>The demo's main scene, with an objects origin that stands somewhere askew, as after a calibration.</summary>
public abstract class SceneTest : GuideTest
{
    protected SceneTest(Action<ProjectConfiguration>? setUp = null)
    {
        // No introduction: its film would cost every test a second.
        Preferences.Set(AppStatus.showStartOnboardingKey, 0);
        var edition = Edition.Load("demo");
        // The configuration has to be changed before Enter starts the edition with it.
        setUp?.Invoke(edition.Configuration);
        Enter(edition);
        Assert.True(Host.RunUntil(() => Global.databaseManager.stations.Count > 0, 5));
        // Turned and moved, so that a result left in the origin's own axes does not pass as a
        // world position.
        Global.objectsOrigin.WorldPose = new(new(12, -0.3f, 40), Angles.ToRotation(0, 130, 0));
    }

    protected static Global Global => Global.Instance;

    protected static ARSceneManager Scenes => Global.arSceneManager;

    protected static Node Origin => Global.objectsOrigin;

    /// <summary>The scenes that stand in the place now, hidden ones too.</summary>
    protected static IEnumerable<string> Placed => Origin.Children.Select(child => child.Name);

    protected static void Choose(string station, string scene)
    {
        var content = Global.contentManager;
        content.SetCurrentStation(Global.databaseManager.stations.Find(candidate => candidate.stationID == station), false);
        content.SetCurrentScene(Global.databaseManager.scenes.Find(candidate => candidate.sceneID == scene));
    }

    /// <summary>
    /// Wraps a hand-made scene in a station of its own, so that no demo record is touched.
    /// </summary>
    protected static void Choose(SceneRecord scene)
    {
        var station = new StationRecord { stationID = "test", active = true };
        station.scenes.Add(scene);
        Global.contentManager.SetCurrentStation(station, false);
        Global.contentManager.SetCurrentScene(scene);
    }

    /// <summary>
    /// Steps the host for up to 20 s and hands the scene back still hidden.
    /// </summary>
    protected static Node Place()
    {
        Scenes.InitializeContentForCurrentScene();
        Assert.True(Host.RunUntil(() => Scenes.areARscenesInitialized, 20), "The scene was not placed.");
        return Scenes.currentARSceneGO!;
    }

    protected static void Near(Vector3 expected, Vector3 actual, float metres = 0.001f) =>
        Assert.True(Vector3.Distance(expected, actual) < metres, $"{actual} is not {expected}");
}
