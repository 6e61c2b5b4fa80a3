using System.IO.Compression;
using System.Numerics;
using System.Text;

namespace Lumavo.Tests.Interactive;

/// <summary>A calibrated station in which pieces are put up as authors write them.</summary>
public abstract class InteractiveTest : ArTest
{
    protected readonly Node Scene;

    protected InteractiveTest()
    {
        SwitchOn(change: static station => station.scenes.ForEach(static scene => scene.objects.Clear()));
        Host.Run(0.1);
        Calibration.FakeARCalibration(setObjectsOriginToLowestGroundPlane: false);
        AppStatus.Instance!.arState = AppStatus.ARState.sceneVisible;
        Scene = Global.objectsOrigin.Child("scene");
        Scene.WorldPose = Pose.Identity;
        Eye = new(0, 0, -10);
    }

    /// <summary>What the pieces have called, in order: every "log.Write('…')" of theirs.</summary>
    protected string Heard => Scene.Find<ContentLog>(includeInactive: true)!.Text;

    protected static Vector3 Eye { set => Global.arSetupManager!.arCamera.Node.Position = value; }

    protected static void LookTowards(Vector3 point) => Global.arSetupManager!.arCamera.Node.LookAt(point);

    /// <summary>At half the screen's height; 0 is its left edge and 1 its right one. The program's own screens don't catch it.</summary>
    protected void Tap(float across)
    {
        foreach (var canvas in Canvas.All.ToArray()) canvas.Enabled &= canvas.Node.IsInside(Scene);
        InputFeed.Press(0, new(Screen.Width * across, Screen.Height * 0.5f));
        Host.Run(0.1);
        InputFeed.Release(0);
        Host.Run(0.6);
    }

    /// <summary>Puts up one of the cabinet's pieces at zero.</summary>
    protected Node Take(string name)
    {
        string folder = Path.Combine(Edition.Shared, "../cabinet/models", name + ".bundle");
        return Await(ContentBundle.Open(folder)).Templates[0].Create(Scene);
    }

    /// <summary>Puts up a piece at zero; without own nodes it is one node "thing" with these components.</summary>
    protected Node PutUp(string components, string nodes = "")
    {
        string text = $$"""
            {"format": 1, "templates": ["thing"], "nodes": [{"id": "thing", "components": [{{components}}]}, {{nodes}}
             {"id": "log", "parent": "thing", "components": [{"type": "ContentLog"}]}]}
            """;
        using var file = new MemoryStream();
        using (var archive = new ZipArchive(file, ZipArchiveMode.Create))
        using (var entry = archive.CreateEntry("bundle.json").Open()) entry.Write(Encoding.UTF8.GetBytes(text));
        var warnings = new List<string>();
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

    [Operation] public void Write(string text) => Text += text + " ";
    [Operation] public void Write(float number) => Text += FormattableString.Invariant($"{number:0.##} ");
    [Operation] public void Write(bool flag) => Text += flag ? "yes " : "no ";
}
