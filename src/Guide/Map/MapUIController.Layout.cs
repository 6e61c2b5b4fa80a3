using System.Numerics;

namespace Lumavo.Map;

// Settings at the left, progress in the middle, the visitor's own place at the right; a lying tablet has them all at the right.
public sealed partial class MapUIController
{
    private const float Margin = 54, Gap = 36;

    private TextGraphic progress = null!;
    private IconImage centreIcon = null!;

    internal static MapUIController Build(Node root, Global global, MapCameraMovementController movement, Node touch)
    {
        var view = root.Child("UI").Screen("Overlay UI", CanvasOrder.Map).Safe().Child("Map");
        view.Rect.Fill();
        var settings = view.RoundButton("settings", Messages.Get<ShowSettingsMsg>().Send).Node;
        var editor = view.RoundButton("pencil", Messages.Get<ShowTimebaseMsg>().Send).Node;
        var compass = view.RoundButton("navigation-2", movement.TurnNorth).Node;
        var centre = view.RoundButton("locate", Messages.Get<CenterMapOnUserMsg>().Send).Node;
        global.centerOnUserButton = centre;

        var pill = view.Row("Progress", padding: new Padding(48, 30));
        pill.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(60) });
        pill.Add(new Shadow { Softness = 42, Offset = new(0, -12), Colour = Theme.Colour(ColorName.ViewForegroundColor).WithAlpha(0.14f) });
        pill.Add(new SizeFitter { Horizontal = Fit.Preferred, Vertical = Fit.Preferred });
        var progress = pill.Say("Label", "");
        progress.Wraps = false;

        if (global.settings!.mapAttribution is { Length: > 0 } thanks) view.Say("Caption", thanks).Node.Rect.Pin(0, 1, 900, 48, Margin, -Margin - Pieces.RoundButtonSize - Gap);

        view.Add(new MapButtons { Settings = settings, Editor = editor, Centre = centre, Progress = pill });
        view.Add(new Compass(global.mapRenderer!, compass, editor));
        return view.Add(new MapUIController
        {
            movement = movement, map = global.mapController!, mapCamera = global.mapRenderer!.Camera, mapMarkerTouchInput = touch, timebaseButton = editor, progress = progress,
            centreIcon = centre.Find<IconImage>()!,
        });
    }

    /// <summary>A needle to the north, there while the map is turned. It lies below the other buttons at the right.</summary>
    private sealed class Compass(MapRenderer map, Node button, Node editor) : Component
    {
        private readonly IconImage needle = button.Find<IconImage>()!;
        private float shown = float.NaN;

        protected override void OnLateUpdate()
        {
            if (shown == map.Bearing) return;
            shown = map.Bearing;
            needle.Node.LocalAngles = new(0, 0, shown);
            (needle.Colour, needle.IsFilled) = (Theme.Colour("AccentColor"), true);
            int above = (Screen.Width > Screen.Height ? 2 : 1) + (editor.Active ? 1 : 0);
            button.Rect.Pin(1, 1, Pieces.RoundButtonSize, Pieces.RoundButtonSize, -Margin, -Margin - above * (Pieces.RoundButtonSize + Gap));
            button.Active = shown != 0;
        }
    }

    /// <summary>Puts the buttons where the device's shape has room for them.</summary>
    private sealed class MapButtons : Component, IUiComponent
    {
        public required Node Settings { get; init; }
        public required Node Editor { get; init; }
        public required Node Centre { get; init; }
        public required Node Progress { get; init; }

        protected override void OnEnabled() => Arrange();

        protected override void OnRectChanged() => Arrange();

        private void Arrange()
        {
            const float size = Pieces.RoundButtonSize, step = size + Gap;
            bool isWide = Screen.Width > Screen.Height;
            Pin(Settings, isWide ? 1 : 0, 0);
            Pin(Centre, 1, isWide ? step : 0);
            Pin(Editor, 1, isWide ? step * 2 : step);
            float edge = isWide ? 1 : 0.5f;
            Progress.Rect.Pivot = new(edge, 1);
            Progress.Rect.AnchorMin = Progress.Rect.AnchorMax = new(edge, 1);
            Progress.Rect.Anchored = new Vector2(isWide ? -Margin - step : 0, -Margin - 15);
        }

        private static void Pin(Node button, float side, float down) =>
            button.Rect.Pin(side, 1, Pieces.RoundButtonSize, Pieces.RoundButtonSize, side == 0 ? Margin : -Margin, -Margin - down);
    }
}
