/*
 * Builds the node tree of one medium's card and keeps the pieces that change with the medium.
 * Build makes the picture, then the words, and adds the card to its node last. The fields are null
 * until it has run, so Show and ShowProgress need a card that came from Build.
 */
using System.Numerics;

namespace Lumavo.UI.GuideMode.Timebase;

// The picture, and below it two lines; what belongs to the author has a button for what can be done with it.
public sealed partial class ObjectItemCellManager
{
    /// <summary>
    /// ObjectOrganizer.ItemHeight adds this same height to the picture's, and the picture's frame
    /// leaves it free at the bottom, so a change here moves both.
    /// </summary>
    internal const float WordsHeight = 192;

    private const float Small = 45, Dots = 126;

    private RecordPicture picture = null!;
    private IconImage standIn = null!, kindIcon = null!;
    private TextGraphic name = null!, kind = null!, percentage = null!;
    private Node actionsButton = null!, progress = null!;
    private RoundedImage shade = null!;

    internal static ObjectItemCellManager Build(Node node)
    {
        var card = new ObjectItemCellManager();
        node.Add(new Button { Face = card.BuildPicture(node) }).Click += card.OnSelect;
        card.BuildWords(node);
        return node.Add(card);
    }

    private RoundedImage BuildPicture(Node node)
    {
        node.Add(new TouchSurface());
        var frame = node.Child("Picture");
        frame.Rect.Fill(0, 0, 0, WordsHeight);
        picture = RecordPicture.Fill(frame, ground: "SurfaceColor");
        standIn = frame.Picture("", 96, Theme.Colour("LineColor"));
        standIn.Node.Rect.Pin(0.5f, 0.5f, 96, 96);
        picture.StandIn = standIn.Node;

        progress = frame.Child("Progress");
        progress.Rect.Fill();
        var rest = progress.Child("Shade");
        rest.Rect.Fill();
        // ShowProgress sets the fill to what is still missing: at a share of 0.25 it is 0.75. The
        // mirrored scale below keeps the right three quarters covered.
        shade = rest.Add(new RoundedImage
        {
            Colour = Theme.Colour(ColorName.ViewForegroundColor).WithAlpha(0.5f), Radii = new(Pieces.PictureRadius),
            FillKind = FillKind.Horizontal, TakesTouches = false,
        });
        // It draws back before the picture, from its left to its right.
        rest.LocalScale = new Vector3(-1, 1, 1);
        percentage = progress.Chip("0 %");
        var chip = percentage.Node.Parent!;
        chip.Add(new SizeFitter { Horizontal = Fit.Preferred, Vertical = Fit.Preferred });
        chip.Rect.InReadingOrder().Pin(0, 0, 150, 78, 24, 24);
        chip.Get<RoundedImage>()!.Colour = Theme.Colour(ColorName.ViewForegroundColor);
        percentage.Colour = Theme.Colour("SurfaceColor");
        progress.Active = false;
        return frame.Get<RoundedImage>()!;
    }

    private void BuildWords(Node node)
    {
        var words = node.Child("Words");
        words.Rect.Anchor(Vector2.Zero, Vector2.UnitX);
        words.Rect.Pivot = Vector2.Zero;
        words.Rect.SizeDelta = new(0, WordsHeight);
        var line = words.Row("Lines", 12);
        line.Rect.InReadingOrder().Fill(6, 0, 18, 54);
        var lines = line.Column("Words", 0);
        // With no width of its own the column takes what the button leaves over, so a long name is
        // shortened and doesn't push the button out.
        lines.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = 0, FlexibleWidth = 1 });
        name = lines.Write("Label");
        (name.Wraps, name.Shortens) = (false, true);
        var below = lines.Row("Kind", 12);
        kindIcon = below.Picture("", Small, Theme.Colour("ThirdInkColor"));
        kind = below.Write("Caption", colour: "ThirdInkColor");
        (kind.Wraps, kind.Shortens) = (false, true);
        kind.Node.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = 0, FlexibleWidth = 1 });

        actionsButton = line.Row("Button.More", 0, alignment: Alignment.MiddleRight);
        // The smallest and the preferred size are equal, so the words beside it can't squeeze the
        // button.
        actionsButton.Add(new LayoutElement { MinimumWidth = Dots, PreferredWidth = Dots, MinimumHeight = Dots, PreferredHeight = Dots });
        actionsButton.Add(new TouchSurface());
        actionsButton.Picture("ellipsis", 66, Theme.Colour(ColorName.ViewForegroundColor));
        actionsButton.Add(new Button()).Click += ToggleContextMenu;
        // Show turns it on for the author's own media. By then Data is set, which
        // ToggleContextMenu relies on.
        actionsButton.Active = false;
    }
}
