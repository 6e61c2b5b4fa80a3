using System.Numerics;

namespace Lumavo.General;

// The small card. The order of its parts is that of GazeBehaviour: card, cover, words; among the words icon, two lines, picture.
public sealed partial class StonePanel
{
    private const float Pixels = 1150, Corner = 0.03f, PictureSide = 0.35f;

    /// <summary>From the card's foot to where its words are counted from, and from its middle to that of the picture.</summary>
    private const float Foot = 0.045f, PictureAt = Foot + 0.35f - 0.61f / 2, LineAt = -0.24f, SmallIcon = 0.042f, LargeIcon = 0.14f;

    /// <summary>As it is seen from two steps away, on a phone as on a tablet.</summary>
    private const float Size = 1.35f;

    /// <summary>Metres for a unit of what opens, and how far it stands before the card.</summary>
    private const float ContentScale = 0.42f, ContentBefore = 0.3f;

    /// <summary>What choosing does to the card.</summary>
    private const float ChosenScale = 1.2f;

    private static readonly Vector3 ChosenDepth = new(0, 0, -0.03f);
    private static readonly Vector2 CardSize = new(0.42f, 0.61f);
    private static readonly Colour Resting = Colour.Hex("#E4E8EA").WithAlpha(0.93f);

    /// <summary>Degrees to the right of the stone, seen by the visitor.</summary>
    internal float Angle { get; set; }

    public static StonePanel Build(Node under, GazeBehaviour.PanelType type, string icon, StonePanels ring)
    {
        var root = under.Child($"{type}");
        root.Active = false;
        root.LocalScale = new(Size);
        var ink = Theme.Colour("ViewForegroundColor");
        var card = root.Child("Gaze");
        Sheet(card.Child("Card"), CardSize, Corner);
        var plate = Sheet(card.Child("Cover"), new(PictureSide), Corner * 0.7f);
        plate.Node.LocalPosition = new(0, PictureAt, -0.001f);

        var words = card.Sheet("Words", CardSize.X, CardSize.Y, Pixels);
        words.Rect.Pivot = new(0.5f, Foot / CardSize.Y);
        words.LocalPosition = new(0, Foot - CardSize.Y / 2, -0.002f);
        words.Add(new TouchSurface());
        // Sounds have no picture: their icon takes its place. For all others it is a small sign beside the words.
        bool isLarge = type == GazeBehaviour.PanelType.Others;
        float iconSize = isLarge ? LargeIcon : SmallIcon;
        var place = words.Field("Icon", iconSize, iconSize, isLarge ? 0 : 0.152f, isLarge ? PictureAt : LineAt);
        place.Field("Drawing", iconSize, iconSize).Add(new IconImage { Name = icon, Stroke = isLarge ? 1.4f : 2, Colour = ink, TakesTouches = false });
        var title = words.Field("Title", PictureSide, 0.094f, 0, -0.163f).Letters("Title", "ViewForegroundColor", TextPlace.Bottom);
        var line = words.Field("Line", 0.3f, 0.045f, -0.025f, LineAt).Letters("Label", "ViewForegroundColor");
        line.Weight = 400;
        Picture(words);
        var gaze = card.Add(new GazeBehaviour { my_Paneltype = type, Ink = ink, NormalColor = Resting, HoverColor = Colour.White, SelectedColor = Colour.White.WithAlpha(0) });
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
