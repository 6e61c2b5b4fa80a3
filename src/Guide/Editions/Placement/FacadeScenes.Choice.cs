/*
 * Builds the scene in which the visitor chooses how the façade gets its place, with one card for
 * each of the two numbers in AnchorToLook. BuildChoice lays out the scrolling list, adds the
 * heading and the way out, then films a turning stone for each card. A press runs through
 * SetAnchorID to AnchorToLook, which keeps the number and loads the place. The stones stand under
 * a root of their own and reach the cards only as render textures.
 */
using System.Numerics;

namespace Lumavo.General;

// Where the house shall stand: each number has its own paving stone, which turns while it waits.
public static partial class FacadeScenes
{
    private const int StonePixels = 640, Inset = 60;

    private static readonly Colour Brass = Colour.Hex("#D9A93E");

    private static bool IsPhone => MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Phone;

    private static void BuildChoice(Scene scene)
    {
        var canvas = scene.Screen("Canvas", CanvasOrder.Views);
        canvas.Filling("Ground").Add(new Image { Colour = Theme.Colour(ColorName.ViewBackgroundColor) });
        var press = canvas.Add(new SetAnchorID());
        var column = AddList(canvas.Safe());
        // Below each other on a phone, beside each other on a tablet.
        var numbers = IsPhone ? column.Column("Stones", 36) : column.Row("Stones", 48, alignment: Alignment.UpperLeft);
        // The tablet's row has this layout, and its cards stretch to the height of the row; the
        // phone's column is passed over.
        if (numbers.Get<HorizontalLayout>() is { } row) row.ExpandsHeight = true;
        AddWayOut(scene, canvas, column);

        var stones = scene.Root("Stones");
        var sun = stones.Child("Sun");
        sun.LocalAngles = new(42, 24, 0);
        sun.Add(new SunLight());
        // The number also goes into names, text keys and positions: 2 gives the card "Number 2",
        // the texts wahl2 and wahl2Text, and a stage at x = 40. A further number needs its own
        // texts.
        foreach (int number in (int[])[AnchorToLook.AsTheStoneSays, AnchorToLook.ByHand])
            AddNumber(numbers, number, Film(stones, number), () => press.SetID(number));
    }

    /// <summary>Hands back to whoever has opened these scenes.</summary>
    private static void AddWayOut(Scene scene, Node canvas, Node column)
    {
        var curtain = canvas.Filling("Curtain", visible: false);
        curtain.Add(new Image { Colour = Theme.Colour(ColorName.ViewBackgroundColor) });
        var harness = scene.Root("Host").Add(new HostMessageTestHarness { dummyScreen = curtain, currentstoneid = DataConfig.main?.myglobalvariables.stoneID ?? 0 });
        // AddList has to run before this, as it makes the empty row that is looked up here by
        // name.
        var top = column.FindNode("Top")!;
        top.Tell("Display", "wahlTitel").Node.Add(new LayoutElement { FlexibleWidth = 1 });
        var leave = top.QuietButton("verlassen", harness.OnQuitClicked, "AccentColor").FromTable();
        leave.Node.Find<RichLabel>()!.Wraps = false;
        leave.Node.Add(new ClosesByEscape(harness.OnQuitClicked));
    }

    private static Node AddList(Node safe)
    {
        var list = safe.Filling("Numbers");
        list.Add(new TouchSurface());
        var content = list.Row("Content", 0, new Padding(Inset, Inset, IsPhone ? Inset : 5 * Inset, Inset), Alignment.UpperCentre);
        // Held to the top edge across the full width, with the pivot there too, so the content
        // grows downwards when the fitter sets its height.
        content.Rect.Fill().Anchor(Vector2.UnitY, Vector2.One);
        content.Rect.Pivot = new(0.5f, 1);
        content.Add(new SizeFitter { Vertical = Fit.Preferred });
        list.Add(new preventClickDrag { Content = content.Rect });

        var column = content.Column("Column", 36);
        // Prefers 1900 and may shrink on a narrower screen. Two tablet cards of 926 and the 48
        // between them make exactly 1900.
        column.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = 1900, FlexibleWidth = 0 });
        column.Row("Top", 36);
        column.Tell("Body", "wahlText", "SecondInkColor");
        column.Gap();
        return column;
    }

    private static void AddNumber(Node under, int number, Texture stone, Action choose)
    {
        var card = IsPhone ? under.Row($"Number {number}", 42, new Padding(36)) : under.Column($"Number {number}", 42, new Padding(48));
        if (!IsPhone) card.Add(new LayoutElement { PreferredWidth = 926, FlexibleWidth = 1 });
        var face = card.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.CardRadius) });
        card.Add(new Shadow());
        // On a tablet, the card's 926 less a padding of 48 on either side leaves these 830.
        var picture = IsPhone ? card.Sized("Stone", 240, 240) : card.Sized("Stone", 830, 720);
        // Neither layer of the picture takes touches, so a press on the stone goes to the card,
        // which is the button as a whole.
        picture.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(Pieces.PictureRadius), TakesTouches = false });
        var turning = picture.Child("Picture");
        turning.Rect.Pin(0.5f, 0.5f, IsPhone ? 220 : 680, IsPhone ? 220 : 680);
        turning.Add(new RawImage { Texture = stone, TakesTouches = false });

        var words = card.Column("Words", 12);
        words.Add(new LayoutElement { FlexibleWidth = 1 });
        words.Tell("Title", $"wahl{number}");
        words.Tell("Body", $"wahl{number}Text", "SecondInkColor");
        card.Add(new Button { Face = face }).Click += choose;
    }

    /// <summary>The stones lie far apart, each before a camera of its own.</summary>
    private static RenderTexture Film(Node stones, int number)
    {
        var stage = stones.Child($"Stage {number}");
        // The stages are 20 apart and each camera sees no further than 10, so neither stone gets
        // into the other's film.
        stage.LocalPosition = new(number * 20, 0, 0);
        var cube = stage.Child("Stone");
        cube.LocalAngles = new(number * 25, number * 140, 0);
        cube.Add(new MeshRenderer { Mesh = Mesh.Box(Vector3.One), SharedMaterial = new Material("Lit") { MainColour = Brass } });
        cube.Add(new RotateCube());
        foreach (var side in (Vector3[])[Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ, -Vector3.UnitX, -Vector3.UnitY, -Vector3.UnitZ])
        {
            var figure = cube.Child("Number");
            // Half the cube is 0.5; the further 0.005 lifts the figure off the face, as two
            // surfaces in one plane would flicker.
            figure.LocalPosition = side * 0.505f;
            // The upward direction must not run along the line of sight, so the top and bottom
            // faces take Z where the other four take Y.
            figure.LocalRotation = Angles.Look(-side, side.Y == 0 ? Vector3.UnitY : Vector3.UnitZ);
            figure.Add(new WorldText { Text = number.ToString(Localisation.Culture), Size = 0.8f, Weight = 700, Colour = Theme.Colour(ColorName.ViewForegroundColor) });
        }
        var film = new RenderTexture(StonePixels, StonePixels, samples: 4);
        var camera = stage.Child("Camera");
        // From 4 away, a unit cube with its half diagonal of 0.866 reaches at most about 12.5
        // degrees from the centre. The view of 28 has 14 to each side, so no turn cuts off a
        // corner; a nearer camera or a narrower view might.
        camera.LocalPosition = new(0, 0, -4);
        camera.Add(new Camera { Target = film, Background = Theme.Colour("QuietFillColor"), FieldOfView = 28, Far = 10 });
        return film;
    }
}
