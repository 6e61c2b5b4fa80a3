using System.Numerics;

namespace Lumavo.General;

// The small card. The order of its parts is that of GazeBehaviour: card, cover, words; among the words icon, two lines, picture.
public sealed partial class StonePanel
{
    private const float Pixels = 1400, Corner = 0.03f, PictureSide = 0.35f, TextWidth = 0.35f;

    /// <summary>As it is seen from two steps away, on a phone as on a tablet.</summary>
    private const float Size = 1.35f;

    /// <summary>Metres for a unit of what opens, and how far it stands before the card.</summary>
    private const float ContentScale = 0.42f, ContentBefore = 0.3f;

    /// <summary>What choosing does to the card.</summary>
    private const float ChosenScale = 1.2f;

    private static readonly Vector3 ChosenDepth = new(0, 0, -0.03f);
    private static readonly Vector2 CardSize = new(0.42f, 0.56f);
    private static readonly Colour Resting = Colour.Hex("#4A5A67").WithAlpha(0.9f), LookedAt = Colour.Hex("#5F7482").WithAlpha(0.96f);

    /// <summary>Degrees to the right of the stone, seen by the visitor.</summary>
    internal float Angle { get; set; }

    public static StonePanel Build(Node under, GazeBehaviour.PanelType type, string icon, StonePanels ring)
    {
        var root = under.Child($"{type}");
        root.Active = false;
        root.LocalScale = new(Size);
        var card = root.Child("Gaze");
        Sheet(card.Child("Card"), CardSize, Corner);
        var plate = Sheet(card.Child("Cover"), new(PictureSide), Corner * 0.7f);
        plate.Node.LocalPosition = new(0, PictureSide - CardSize.Y / 2, -0.001f);

        var words = card.Sheet("Words", CardSize.X, CardSize.Y, Pixels);
        words.Rect.Pivot = new(0.5f, 0);
        words.LocalPosition = new(0, -CardSize.Y / 2, -0.002f);
        words.Add(new TouchSurface());
        var place = words.Field("Icon", 0.12f, 0.12f, 0, PictureSide - CardSize.Y / 2);
        place.Field("Drawing", 0.1f, 0.1f).Add(new IconImage { Name = icon, Stroke = 1.6f, Colour = Colour.White, TakesTouches = false });
        var title = words.Field("Title", TextWidth, 0.08f, 0, 0.107f - CardSize.Y / 2).Letters("Label", "SurfaceColor", TextPlace.Bottom);
        var line = words.Field("Line", TextWidth, 0.036f, 0, 0.044f - CardSize.Y / 2).Letters("Caption", "SurfaceColor");
        Picture(words);
        var gaze = card.Add(new GazeBehaviour { my_Paneltype = type, NormalColor = Resting, HoverColor = LookedAt, SelectedColor = Colour.White.WithAlpha(0) });
        var panel = root.Add(new StonePanel(ring, gaze, words, plate, title, line));
        words.Add(new Button()).Click += () => ring.Choose(panel);
        return panel;
    }

    private static MeshRenderer Sheet(Node node, Vector2 size, float radius) =>
        node.Add(new MeshRenderer { Mesh = RoundedSheet.Make(size, radius), SharedMaterial = new Material("Particle"), CastsShadow = false });

    private static void Picture(Node words)
    {
        var picture = words.Child("Picture");
        picture.Active = false;
        picture.Add(new Mask { Radii = new(Corner * 0.7f) });
        var image = picture.Child("Image");
        image.Add(new AspectFitter { Mode = AspectMode.EnvelopeParent });
        image.Add(new Image { Material = MediaCarouselPanel.Moving, TakesTouches = false });
        picture.Add(new CanvasGroup());
        picture.Add(new CanvasAppear());
        picture.Add(new GazeMove());
    }
}
