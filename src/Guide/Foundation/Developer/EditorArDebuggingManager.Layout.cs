/*
 * Lays out the window of AR aids and wires its buttons to the methods of this class. The component
 * lives on the window itself, and Build returns that node so that the caller can open and close
 * it.
 */
namespace Lumavo.Helpers;

public sealed partial class EditorArDebuggingManager
{
    private const int RandomStations = 20;

    /// <summary>A column of buttons at the right edge; starts closed.</summary>
    public static Node Build(Node canvas)
    {
        var window = canvas.Child("AR aids");
        window.Active = false;
        window.Rect.Pin(1, 1, 420, 0, offsetX: -24, offsetY: -24);
        window.Add(new RoundedImage { Colour = Colour.Hex("#16232E").WithAlpha(0.94f), Radii = new(42) });
        window.Add(new VerticalLayout { Padding = new(36), Spacing = 18, ExpandsWidth = true });
        window.Add(new SizeFitter { Vertical = Fit.Preferred });

        var aids = window.Add(new EditorArDebuggingManager());
        // The order counts: the label comes from the index, so the entry at 0 becomes "Scan code
        // 1".
        Action[] codes = [aids.QRMarker001, aids.QRMarker002, aids.QRMarker003, aids.QRMarker004, aids.QRMarker005];
        for (int i = 0; i < codes.Length; i++) DeveloperTools.AddButton(window, $"Scan code {i + 1}", codes[i]);
        DeveloperTools.AddButton(window, "Scan marker", aids.ARMarker001);
        DeveloperTools.AddButton(window, "Add stations", () => aids.CreateRandomStations(RandomStations));
        // The pages hang on the canvas beside this window, while the buttons that open them go
        // into it.
        DeveloperPages.AddTo(window, canvas);
        DeveloperTools.AddButton(window, "Streaming", () => Global.Instance.livestreamModeController.Toggle());
        return window;
    }
}
