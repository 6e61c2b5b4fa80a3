using System.Numerics;

namespace Lumavo.General;

// Where the house shall stand: each number has its own paving stone, which turns while it waits.
public static partial class FacadeScenes
{
    private const float WidestList = 1400, StonePicture = 330, Margin = 60;
    private const int StonePixels = 440;

    private static readonly Colour Brass = Colour.Hex("#D9A93E");

    private static void BuildChoice(Scene scene)
    {
        var canvas = scene.Screen("Canvas", CanvasOrder.Views);
        canvas.Filling("Ground").Add(new Image { Colour = Theme.Colour(ColorName.ViewBackgroundColor) });
        var press = canvas.Add(new SetAnchorID());

        var safe = canvas.Safe();
        var list = safe.Filling("Numbers");
        list.Add(new TouchSurface());
        var content = list.Row("Content", 0, new Padding((int)Margin), Alignment.UpperCentre);
        content.Rect.Fill().Anchor(Vector2.UnitY, Vector2.One);
        content.Rect.Pivot = new(0.5f, 1);
        content.Add(new SizeFitter { Vertical = Fit.Preferred });
        list.Add(new preventClickDrag { Content = content.Rect });

        var column = content.Column("Column", 36);
        column.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = WidestList, FlexibleWidth = 0 });
        column.Tell("Display", "wahlTitel");
        column.Tell("Body", "wahlText", "SecondInkColor");
        column.Gap();
        var stones = scene.Root("Stones");
        stones.Position = new(0, -100, 0);
        var sun = stones.Child("Sun");
        sun.LocalAngles = new(42, 24, 0);
        sun.Add(new SunLight());
        foreach (int number in (int[])[AnchorToLook.AsTheStoneSays, AnchorToLook.ByHand])
            AddNumber(column, number, stones, () => press.SetID(number));
    }

    private static void AddNumber(Node column, int number, Node stones, Action choose)
    {
        var card = column.Row($"Number {number}", 48, new Padding(36, 60, 36, 36));
        var face = card.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.CardRadius) });
        card.Add(new Shadow());
        card.Sized("Stone", StonePicture, StonePicture).Add(new RawImage { Texture = Film(stones, number), Radii = new(Pieces.PictureRadius), TakesTouches = false });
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
        stage.LocalPosition = new(number * 20, 0, 0);
        var cube = stage.Child("Stone");
        cube.LocalAngles = new(number * 25, number * 140, 0);
        cube.Add(new MeshRenderer { Mesh = Mesh.Box(Vector3.One), SharedMaterial = new Material("Lit") { MainColour = Brass } });
        cube.Add(new RotateCube());
        foreach (var side in (Vector3[])[Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ, -Vector3.UnitX, -Vector3.UnitY, -Vector3.UnitZ])
        {
            var figure = cube.Child("Number");
            figure.LocalPosition = side * 0.505f;
            figure.LocalRotation = Angles.Look(-side, side.Y == 0 ? Vector3.UnitY : Vector3.UnitZ);
            figure.Add(new WorldText { Text = number.ToString(Localisation.Culture), Size = 0.8f, Weight = 700, Colour = Theme.Colour(ColorName.ViewForegroundColor) });
        }
        var film = new RenderTexture(StonePixels, StonePixels, samples: 4);
        var camera = stage.Child("Camera");
        camera.LocalPosition = new(0, 0, -4);
        camera.Add(new Camera { Target = film, Background = Theme.Colour("QuietFillColor"), FieldOfView = 30, Far = 10 });
        return film;
    }
}
