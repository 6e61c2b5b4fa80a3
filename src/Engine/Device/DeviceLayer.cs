using System.Numerics;

namespace Lumavo.Engine;

/// <summary>What the device itself shows: above all canvases of the app, and outside its scenes and searches.</summary>
public static class DeviceLayer
{
    private const int FirstOrder = 1_000_000;

    /// <summary>A tablet is held farther away, yet its pixels are larger.</summary>
    private const float TabletScale = 0.67f;

    /// <summary>The window in units of what lies on the desk, so that it reads well beside every device.</summary>
    private static readonly Vector2 DeskSize = new(1900, 2300);

    private static readonly Lazy<TermSource> Terms = new(ReadTerms);
    private static Scene? scene;

    static DeviceLayer() => Host.OnReset(() =>
    {
        scene?.End();
        scene = null;
    });

    /// <summary>Adds a canvas over the whole screen; higher ones lie in front. On the desk it is seen only beside the device.</summary>
    public static Node AddCanvas(string name, int order = 0, bool isOnDesk = false)
    {
        if (scene is null)
        {
            scene = new Scene("Device");
            scene.Start();
        }
        var root = scene.Root(name);
        root.Add(new Canvas
        {
            SortOrder = FirstOrder + order, ScaleFactor = Screen.Device.Class == DeviceClass.Tablet ? TabletScale : 1,
            IsOnDesk = isOnDesk, ReferenceSize = isOnDesk ? DeskSize : null,
        });
        return root;
    }

    /// <summary>Whether the device itself, or another app on it, has this node.</summary>
    internal static bool Holds(Node? node) => node is not null && scene is not null && node.Scene == scene;

    /// <summary>Room on the desk to the left of the device, in the units of canvases there.</summary>
    public static float RoomOnDesk =>
        Desk.Area is { Width: > 0 } area ? -area.X / Math.Min(area.Width / DeskSize.X, area.Height / DeskSize.Y) : 0;

    /// <summary>A text of the device in the current language, else in English, with the app's name and perhaps a value put in.</summary>
    internal static string Say(string term, object? value = null)
    {
        var text = Terms.Value.Find(term, Localisation.CurrentCode) ?? Terms.Value.Find(term, "en") ?? term;
        return string.Format(Localisation.Culture, text, App.Name, value);
    }

    private static TermSource ReadTerms()
    {
        var source = new TermSource("Device");
        source.ImportCsv(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "Texts", "device.csv")), replace: true);
        return source;
    }
}
