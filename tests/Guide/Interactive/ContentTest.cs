/*
 * Calibrates a station and lets derived tests put up pieces from JSON. The constructor runs before
 * each test and leaves Scene at zero, with the eye ten units away. PutUp packs the JSON into a zip
 * in memory, opens it as a bundle and creates its template below Scene, together with a ContentLog
 * from which Heard reads.
 */
using System.IO.Compression;
using System.Numerics;
using System.Text;
using Lumavo.Engine;
using Lumavo.General;

namespace Lumavo.Tests.Interactive;

/// <summary>A calibrated station in which pieces are put up as authors write them.</summary>
public abstract class ContentTest : ArTest
{
    protected readonly Node Scene;

    protected ContentTest()
    {
        SwitchOn();
        FindFloor();
        SeePrint(new(0, 0, 3), Angles.ToRotation(-90, 0, 0));
        Assert.True(Host.RunUntil(() => Calibration.IsCalibrated(), 20), "The station is not calibrated.");
        AppStatus.Instance!.arState = AppStatus.ARState.sceneVisible;
        Scene = Global.objectsOrigin.Child("scene");
        Scene.WorldPose = Pose.Identity;
        Eye = new(0, 0, -10);
    }

    /// <summary>What the pieces have called, in order: every "log.Write('…')" of theirs.</summary>
    protected string Heard => Scene.Find<ContentLog>(includeInactive: true)!.Text;

    protected static Vector3 Eye { set => Global.arSetupManager!.arCamera.Node.Position = value; }

    protected static void LookTowards(Vector3 point) => Global.arSetupManager!.arCamera.Node.LookAt(point);

    /// <summary>Puts up a piece at zero; without own nodes it is one node "thing" with these components.</summary>
    protected Node PutUp(string components, string nodes = "")
    {
        // Further nodes stand before the log node, so the text given for them must end with a
        // comma.
        string text = $$"""
            {"format": 1, "templates": ["thing"], "nodes": [{"id": "thing", "components": [{{components}}]}, {{nodes}}
             {"id": "log", "parent": "thing", "components": [{"type": "ContentLog"}]}]}
            """;
        using var file = new MemoryStream();
        // The zip is complete only once the archive is disposed, so the bytes may be fetched only
        // after this statement.
        using (var archive = new ZipArchive(file, ZipArchiveMode.Create))
        using (var entry = archive.CreateEntry("bundle.json").Open()) entry.Write(Encoding.UTF8.GetBytes(text));
        var warnings = new List<string>();
        // Listens just while the piece is opened and created; a warning that starts with the
        // piece's name fails the test.
        void Collect(LogLine line) => warnings.Add(line.Text);
        Log.Written += Collect;
        var thing = Await(ContentBundle.Open(file.ToArray(), "thing")).Templates[0].Create(Scene);
        Log.Written -= Collect;
        Assert.DoesNotContain(warnings, warning => warning.StartsWith("thing"));
        return thing;
    }
}

/// <summary>Writes down what it is told.</summary>
[Content("ContentLog")]
public sealed class ContentLog : Component
{
    public string Text { get; private set; } = "";

    /// <summary>
    /// Each entry ends with a space, and so must the text that a test expects.
    /// </summary>
    [Operation] public void Write(string text) => Text += text + " ";
    [Operation] public void Write(float number) => Text += FormattableString.Invariant($"{number:0.##} ");
    [Operation] public void Write(bool flag) => Text += flag ? "yes " : "no ";
}
