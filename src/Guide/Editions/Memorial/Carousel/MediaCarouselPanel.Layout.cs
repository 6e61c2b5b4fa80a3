/*
 * Lays out the carousel card in code. Build makes the card, then a masked scroll view, one item,
 * the dots and the arrows, and hands these parts to a SnapScrollCtrl, which must exist first
 * because the item's voice control and the arrows call it. AddDots comes later, when the number of
 * pictures is known, and finds its way by the nesting that Dots made. CentredPicture and
 * CentredSize use the same measures as the layout, so they change with it.
 */
using System.Numerics;

namespace Lumavo.General;

// A white card: pictures at the top, below them what belongs to the one in the middle, at the foot arrows and dots.
public sealed partial class MediaCarouselPanel
{
    public const float Width = 2, Height = 1.92f;

    private const float Gap = 0.235f, PictureCorner = 0.05f;
    /// <summary>
    /// PicturesAt and WordsAt count from the middle of an item, FootAt from the middle of the card.
    /// The view ends at 0.96 - 1.54 = -0.58, and the buttons, 0.24 high around -0.78, begin at
    /// -0.66, just below it.
    /// </summary>
    private const float ViewHeight = 1.54f, PicturesAt = 0.16f, WordsAt = -0.57f, WordsHeight = 0.36f, FootAt = -0.78f, ButtonSize = 0.24f, DotSize = 0.1f, DotsScale = 0.3f, WidestDots = 1.1f;

    private const int MostDots = 12;

    private static readonly Vector2 PictureSize = new(0.963f, 0.73f);

    private static Material? moving;

    static MediaCarouselPanel() => Host.OnReset(() => moving = null);

    /// <summary>Where the picture in the middle stands, from the middle of the card.</summary>
    public static Vector2 CentredPicture => new(0, Height / 2 - ViewHeight / 2 + PicturesAt);

    /// <summary>How large a picture is in the middle.</summary>
    public static Vector2 CentredSize(Texture picture)
    {
        // Without the cast, whole numbers would be divided and an upright picture would get the
        // shape 0.
        float shape = (float)picture.Width / picture.Height;
        var size = PictureSize * SnapScrollCtrl.CentredScale;
        // The frame's shape is 0.963 / 0.73, about 1.32. A picture of 2:1 is wider, so it keeps
        // the full width and half of that as height; a square one keeps the full height.
        return shape > size.X / size.Y ? new(size.X, size.X / shape) : new(size.Y * shape, size.Y);
    }

    /// <summary>Pictures that the graphics card scales and moves: nothing is painted anew under the finger.</summary>
    internal static Material Moving => moving ??= new Material("Picture");

    /// <summary>Built hidden; the card is the first child, as whoever fades the panel expects.</summary>
    public static MediaCarouselPanel Build(Node under, PanelType type, Action close)
    {
        var root = Paper.OpenedCard(under, $"{type}", Width, Height, close, out var card);
        var panel = root.Add(new MediaCarouselPanel { my_Paneltype = type });
        var carousel = panel.scrollCtrl = card.Add(new SnapScrollCtrl { Spacing = Gap });
        carousel.scrollRect = View(card);
        carousel.item01 = Item(carousel.scrollRect.Content!.Node, type, carousel);
        carousel.Pagination = Dots(card);
        if (type == PanelType.Swipe) panel.words = card.Field("Title", 1.7f, 0.19f, 0, -0.25f).Letters("Title", "ViewForegroundColor");
        // The view's middle lies 0.19 above the card's, so -0.38 here is the same strip as WordsAt
        // in an item.
        if (type == PanelType.Gallery) panel.words = LongCaption.Build(card, "Description", 1.7f, WordsHeight, -0.38f);
        panel.words?.Align = TextAlign.Centre;
        panel.count = card.Field("Count", WidestDots, ButtonSize, 0, FootAt).Letters("Label", "SecondInkColor");
        panel.count.Align = TextAlign.Centre;

        // Arrows hang on the root, after the card, which has to stay its first child.
        carousel.PrevBtn = Arrow(root, "Prev", "chevron-left", -1, carousel.BtnPrevItem);
        carousel.NextBtn = Arrow(root, "Next", "chevron-right", 1, carousel.BtnNextItem);
        return panel;
    }

    private static ScrollView View(Node card)
    {
        // Raised by 0.19 to meet the card's upper edge, which is why only the upper corners are
        // rounded; 0.38 stays free at the foot.
        var view = card.Field("View", Width, ViewHeight, 0, (Height - ViewHeight) / 2);
        view.Add(new TouchSurface());
        view.Add(new Mask { Radii = new(Paper.CardCorner, Paper.CardCorner, 0, 0) });
        return view.Add(new ScrollView { Horizontal = true, Vertical = false, Content = view.Child("List").Rect });
    }

    private static MediaCarouselItem Item(Node list, PanelType type, SnapScrollCtrl carousel)
    {
        var root = list.Child("Item");
        root.Rect.SizeDelta = new(PictureSize.X, ViewHeight);
        var frame = root.Field("Picture", PictureSize.X, PictureSize.Y, 0, PicturesAt);
        var missing = frame.Field("Missing", PictureSize.X, PictureSize.Y);
        missing.Add(new RoundedImage { Colour = Theme.Colour("QuietFillColor"), Radii = new(PictureCorner) });
        missing.Field("Icon", 0.16f, 0.16f).Add(new IconImage { Name = "image-off", Stroke = 1.6f, Colour = Theme.Colour("ThirdInkColor"), TakesTouches = false });
        var picture = frame.Field("Image", PictureSize.X, PictureSize.Y);
        picture.Add(new AspectFitter { Mode = AspectMode.FitInParent, Ratio = PictureSize.X / PictureSize.Y });
        // Only the frame is scaled, so the words or the player below keep their size while the
        // picture grows.
        var item = new MediaCarouselItem { imgIcon = picture.Add(new RoundedImage { Material = Moving, Radii = new(PictureCorner) }), mScaleTarget = frame, Missing = missing };
        if (type == PanelType.Swipe)
        {
            item.AudioStory = root.Player(1.6f, WordsAt - 0.08f);
            // It sits on the voice's own node, where the item looks for it when it plays or stops.
            item.AudioStory.Node.Add(new AudioControl { AS = item.AudioStory, FillImage = item.AudioStory.Node.Parent!.Get<Image>(), ScrollCtrl = carousel });
        }
        else item.BasaleText = Caption(root);
        return root.Add(item);
    }

    /// <summary>It stands on the card itself; its ground is the fine line above it.</summary>
    private static Label Caption(Node item)
    {
        var caption = LongCaption.Build(item, "Caption", 1.7f, WordsHeight, WordsAt);
        caption.Margins = new(0, 0, 12, 0);
        // Must stay the caption's first child: Refresh hides Children[0] when there is no text.
        // Its size is in the label's own scaled units, not the card's.
        var ground = caption.Node.Child("Ground");
        ground.Rect.Pin(0.5f, 1, 120, 4);
        ground.Add(new Image { Colour = Theme.Colour("LineColor"), TakesTouches = false });
        return caption;
    }

    /// <summary>A dark bar that holds the dots; as wide as they need, and never wider than its place.</summary>
    private static Node Dots(Node card)
    {
        var bar = card.Field("Pagination", 0.75f, 0.26f, 0, FootAt);
        bar.LocalScale = new(DotsScale);
        var row = bar.Child("Bar");
        row.Rect.Fill();
        row.Add(new RoundedImage { Colour = Theme.Colour("ViewForegroundColor"), Radii = new(0.13f), TakesTouches = false });
        var middle = row.Child("Middle");
        middle.Rect.Fill();
        var dots = middle.Child("Dots");
        dots.Rect.Fill();
        // Gap and dot together make a step of 0.215, which AddDots counts with.
        dots.Add(new HorizontalLayout { Spacing = 0.215f - DotSize, Alignment = Alignment.MiddleCentre });
        return bar;
    }

    /// <summary>Of many pictures nobody counts the dots: there a number tells which one is in the middle.</summary>
    private void AddDots(int count)
    {
        var bar = scrollCtrl!.Pagination!;
        bar.Active = count <= MostDots;
        if (!bar.Active) return;
        // Twelve dots need 2.9, and 1.1 / 2.9 is 0.38, so DotsScale holds up to MostDots; the
        // width would only begin to limit at 16.
        bar.LocalScale = new(Math.Min(DotsScale, WidestDots / (count * 0.215f + 0.32f)));
        var dots = bar.Children[0].Children[0].Children[0];
        // Starts after the dots already there: five after three adds two, and a smaller count adds
        // and removes none.
        for (int i = dots.Children.Count; i < count; i++)
        {
            var dot = dots.Child("Dot");
            dot.Add(new LayoutElement { PreferredWidth = DotSize, PreferredHeight = DotSize });
            dot.Add(new RoundedImage { Radii = new(DotSize / 2), TakesTouches = false });
        }
    }

    private static Node Arrow(Node root, string name, string icon, int side, Action step)
    {
        // At 0.74 to either side the buttons leave 1.24 between them, enough for WidestDots.
        var place = root.Field(name, ButtonSize, ButtonSize, side * (Width / 2 - 0.26f), FootAt);
        var image = place.Field($"{name} Image", ButtonSize, ButtonSize);
        image.Round(icon, side < 0 ? "Memoriva.Previous" : "Memoriva.Next").Click += step;
        return place;
    }
}
