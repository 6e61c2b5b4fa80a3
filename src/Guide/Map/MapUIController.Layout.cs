using System.Numerics;

namespace Lumavo.Map;

// Settings where a line begins, progress in the middle, the visitor's own place where it ends; a lying tablet has them all there.
public sealed partial class MapUIController
{
    private const float Margin = 54, Gap = 36;
    private const int Inset = 48;

    private IconImage centreIcon = null!;
    private MapButtons buttons = null!;

    /// <summary>Where in the upper corner at a line's end there is room for more, from the edges of the screen's safe part.</summary>
    internal Vector2 FreeCorner => buttons.FreeCorner;

    internal static MapUIController Build(Node root, Global global, MapCameraMovementController movement, Node touch)
    {
        var view = root.Child("UI").Screen("Overlay UI", CanvasOrder.Map).Safe().Child("Map");
        view.Rect.Fill();
        var settings = BuildSettings(view);
        var column = view.Column("Buttons", Gap);
        var centre = column.RoundButton("locate", Messages.Get<CenterMapOnUserMsg>().Send).Node;
        var editor = column.RoundButton("pencil", Messages.Get<ShowTimebaseMsg>().Send).Node;
        var compass = column.RoundButton("navigation-2", movement.TurnNorth).Node;
        global.centerOnUserButton = centre;

        var pill = view.Row("Progress", padding: new Padding(Inset, 30));
        pill.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(60) });
        pill.Add(new Shadow { Softness = 42, Offset = new(0, -12), Colour = Theme.Colour(ColorName.ViewForegroundColor).WithAlpha(0.14f) });
        pill.Add(new SizeFitter { Horizontal = Fit.Preferred, Vertical = Fit.Preferred });
        var progress = pill.Say("Label", "");
        progress.Wraps = false;
        var spoken = progress.Node.Add(new ReaderElement());

        if (global.settings.mapAttribution is { Length: > 0 } thanks) BuildThanks(view, thanks);

        PlacesByEar.Build(view, global.mapController, global.mapRenderer);
        var buttons = view.Add(new MapButtons { Settings = settings, Others = column, Progress = pill, Words = progress, Spoken = spoken });
        view.Add(new Compass(global.mapRenderer, compass));
        return view.Add(new MapUIController
        {
            buttons = buttons, movement = movement, map = global.mapController, mapCamera = global.mapRenderer.Camera,
            mapMarkerTouchInput = touch, timebaseButton = editor,
            centreIcon = centre.Find<IconImage>()!,
            picture = global.settings.HasMap || global.settings.IsHosted ? null : BuildPicture(root, global.settings),
        });
    }

    private static Node BuildSettings(Node under)
    {
        var button = under.RoundButton("settings", Messages.Get<ShowSettingsMsg>().Send).Node;
        // Not the button itself: then nobody would hear of its badge.
        button.Child("Spoken").Called("Reader.settings");
        button.UnreadAnswers().Rect.InReadingOrder().Pin(1, 1, 66, 66, 12, 12);
        return button;
    }

    /// <summary>One line at the very foot, which the cards leave free.</summary>
    private static void BuildThanks(Node view, string thanks)
    {
        var line = view.Say("Caption", thanks);
        (line.Wraps, line.Align, line.AutomaticSize) = (false, TextAlign.End, (line.Size / 3, line.Size));
        line.Material = MapMaterials.HaloedText;
        var foot = line.Node.Rect.Anchor(Vector2.Zero, Vector2.UnitX);
        (foot.OffsetMin, foot.OffsetMax) = (new(Margin, 0), new(-Margin, 48));
    }

    /// <summary>What the introduction has shown stays behind the card with the next place.</summary>
    private static Node BuildPicture(Node root, ProjectConfiguration settings)
    {
        var picture = root.Child("Instead of a map").Screen("Picture Canvas", CanvasOrder.BelowMap);
        Film.Fill(picture, "Onboarding.Film");
        // A house that knows its rooms has "Start again" there.
        if (!settings.useMLRoomRecognition)
            BuildSettings(picture.Safe()).Rect.InReadingOrder().Pin(1, 1, Pieces.RoundButtonSize, Pieces.RoundButtonSize, -Margin, -Margin);
        picture.Active = false;
        return picture;
    }

    /// <summary>A needle to the north, there while the map is turned.</summary>
    private sealed class Compass(MapRenderer map, Node button) : Component
    {
        private readonly IconImage needle = button.Find<IconImage>()!;
        private float shown = float.NaN;

        protected override void OnCreated() => (needle.Colour, needle.IsFilled) = (Theme.Colour("AccentColor"), true);

        protected override void OnLateUpdate()
        {
            if (shown == map.Bearing) return;
            shown = map.Bearing;
            needle.Node.LocalAngles = new(0, 0, shown);
            button.Active = shown != 0;
        }
    }

    /// <summary>Puts the buttons where the device's shape has room for them.</summary>
    private sealed class MapButtons : Component, IUiComponent
    {
        public required Node Settings { get; init; }
        public required Node Others { get; init; }
        public required Node Progress { get; init; }
        public required TextGraphic Words { get; init; }
        public required ReaderElement Spoken { get; init; }

        private int shown;

        private string inShort = "";

        private CanvasGroup progressGroup = null!;

        public Vector2 FreeCorner { get; private set; }

        protected override void OnCreated()
        {
            Progress.Add(new SizeWatch(Arrange));
            progressGroup = Progress.Add(new CanvasGroup());
            foreach (var node in (Node[])[Settings, Others, Progress]) node.Add(new StaysInView());
        }

        /// <summary>Says how far the visitor has come, in figures alone where the buttons leave no room for words.</summary>
        public void Tell(string progress, string inShort)
        {
            (Spoken.Text, this.inShort) = (progress, inShort);
            Arrange();
        }

        /// <summary>Buttons come and go, and a tall card with a story would leave half of the progress.</summary>
        protected override void OnLateUpdate()
        {
            if (CountOthers() != shown) Arrange();
            progressGroup.Alpha = UIPushAway.TopWithin(UIPushAway.AreaOf(Progress.Rect)) > 0 ? 0 : 1;
        }

        protected override void OnEnabled() => Arrange();

        protected override void OnRectChanged() => Arrange();

        private void Arrange()
        {
            const float size = Pieces.RoundButtonSize, step = size + Gap;
            bool isWide = Screen.Width > Screen.Height;
            Settings.Rect.InReadingOrder().Pin(isWide ? 1 : 0, 1, size, size, isWide ? -Margin : Margin, -Margin);
            shown = CountOthers();
            Others.Rect.InReadingOrder().Pin(1, 1, size, shown * step - Gap, -Margin, isWide ? -Margin - step : -Margin);
            bool hasRoom = isWide || Words.Measure(Spoken.Text).X + 2 * Inset <= Node.Rect.Width - 2 * (Margin + step);
            Words.Text = hasRoom ? Spoken.Text : inShort;
            float edge = isWide ? 1 : 0.5f;
            Progress.Rect.InReadingOrder().Pivot = new(edge, 1);
            Progress.Rect.AnchorMin = Progress.Rect.AnchorMax = new(edge, 1);
            var at = new Vector2(isWide ? -Margin - step : 0, -Margin - 15);
            Progress.Rect.Anchored = at;

            float column = Margin + (isWide ? shown + 1 : shown) * step, top = MathF.Max(Margin + step, Progress.Rect.Height - at.Y + Gap / 2);
            FreeCorner = top + size < column ? new(Margin + step, top) : new(Margin, MathF.Max(top, column));
        }

        private int CountOthers()
        {
            int count = 0;
            for (int i = 0; i < Others.Children.Count; i++)
                if (Others.Children[i].Active) count++;
            return count;
        }
    }
}
