/*
 * Builds a page that fills its parent with a drawing, two texts and a button, and stays hidden
 * until Show gives it its words. Build makes all nodes once and keeps the parts that change, so
 * Show only sets icons and terms and can be called again for another reason. Whether the drawing
 * is seen is decided apart from that, by Arrange, whenever the page's size or the letters change.
 * Nothing here hides the page again; that is left to its owner.
 */
using System.Numerics;

namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>What stands in the middle where there is nothing to show: why, and the one thing to do about it.</summary>
internal sealed class EmptyPage : Component, IUiComponent
{
    private const float Width = 960, WidthOnPhone = 1600, ButtonWidth = 780;

    /// <summary>Lower pages and larger letters need the drawing's room.</summary>
    private const float LeastWithDrawing = 800;

    /// <summary>So much smaller the letters may be before words lie on each other.</summary>
    private const float SmallestShare = 0.7f;

    private IconImage mark = null!, actionIcon = null!;
    private TextGraphic title = null!, text = null!, action = null!;
    private Node button = null!;

    public static EmptyPage Build(Node under, Action click)
    {
        var node = under.Column("Empty", 0, default, Alignment.MiddleCentre);
        // Keeps the page out of its parent's layout, so that it can lie over the whole parent
        // instead of taking a place in a row or column.
        node.Add(new LayoutElement { Ignored = true });
        node.Rect.Fill();
        var words = node.Column("Words", 30, default, Alignment.MiddleCentre);
        words.Add(new LayoutElement { MinimumWidth = 0, PreferredWidth = DetailPieces.IsPhone ? WidthOnPhone : Width });
        // The order matters: Draw runs first and so makes the drawing the first child of the
        // column, which Arrange relies on.
        var page = new EmptyPage { mark = Draw(words), title = words.Say("Title", ""), text = words.Say("Label", "", "SecondInkColor") };
        page.title.Align = page.text.Align = TextAlign.Centre;
        page.text.Weight = 400;
        // A text of size 40 may shrink to 28 to fit, but not further.
        foreach (var part in (TextGraphic[])[page.title, page.text]) part.AutomaticSize = (part.Size * SmallestShare, part.Size);
        words.Sized("Gap", 0, 12);
        page.button = words.PrimaryButton("Button.Empty", click, "plus").Node;
        page.button.Get<LayoutElement>()!.PreferredWidth = ButtonWidth;
        (page.action, page.actionIcon) = (page.button.Find<RichLabel>()!, page.button.Find<IconImage>()!);
        node.Active = false;
        node.Add(new SizeWatch(Arrange));
        node.Add(new LetterWatch(_ => Arrange()));
        return node.Add(page);

        // The first child is the drawing; a node put before it would be hidden in its place. The
        // limit grows with the letters: at a font scale of 1.5 the page must be 1200 high, not
        // 800.
        void Arrange() => words.Children[0].Active = node.Rect.Height >= LeastWithDrawing * NativeFontSettings.GetFontScale();
    }

    /// <summary>Without an action there is no button.</summary>
    public void Show(string icon, string titleTerm, string textTerm, string? actionTerm, string actionPicture = "plus")
    {
        mark.Name = icon;
        actionIcon.Name = actionPicture;
        title.SetTerm(titleTerm);
        text.SetTerm(textTerm);
        // A null term also takes the button out of the column, so the texts move to the middle.
        button.Active = actionTerm != null;
        action.SetTerm(actionTerm);
        Node.Active = true;
    }

    /// <summary>A corner of a town, with a pin in it.</summary>
    private static IconImage Draw(Node under)
    {
        var picture = under.Sized("Picture", 660, 390);
        var accent = Theme.Colour("AccentColor");
        // Parts are laid from back to front: streets, then houses and small pieces, then the pin.
        // Moving a call changes what covers what.
        Street(-115, -100, 240, -16);
        Street(200, -100, 420, 11.5f);
        Street(170, 82, 300, -11);
        Street(30, 120, 120, -82);
        House(-105, 24, 138, 6);
        House(155, -12, 174, -6);
        Part(290, -12, 42, 42, 21, 0, Colour.Hex("#CFE0C3"));
        Part(330, -51, 30, 30, 15, 0, Colour.Hex("#CFE0C3"));
        Part(0, -72, 66, 20, 10, 0, Colour.Hex("#C3BDB2"));
        // Both pins share one centre, and the white one is 30 larger, so it shows as a rim of
        // about 15 round the coloured one.
        Pin(228, Colour.White);
        Pin(198, accent);
        // The pin has a hole where the mark goes.
        Part(0, 54, 72, 72, 36, 0, accent);
        var mark = picture.Picture("plus", 72, Colour.White);
        // The same centre and size as the disc just before it; move both together.
        mark.Node.Rect.Pin(0.5f, 0.5f, 72, 72, 0, 54);
        mark.Stroke = 2.5f;
        return mark;

        // Places count from the middle of the picture. The radius is half of the width of 36,
        // which rounds the ends.
        void Street(float x, float y, float length, float turn) => Part(x, y, length, 36, 18, turn, Colour.Hex("#FFFFFF"));

        void House(float x, float y, float width, float turn) => Part(x, y, width, 105, 15, turn, Colour.Hex("#DED3C1"));

        void Part(float x, float y, float width, float height, float radius, float turn, Colour colour)
        {
            var part = picture.Child("Part");
            part.Rect.Pin(0.5f, 0.5f, width, height, x, y);
            // The sign is turned round: a street with turn -16 gets an angle of +16.
            part.LocalAngles = new Vector3(0, 0, -turn);
            part.Add(new RoundedImage { Colour = colour, Radii = new(radius), TakesTouches = false });
        }

        void Pin(float size, Colour colour)
        {
            var pin = picture.Picture("map-pin", size, colour);
            pin.IsFilled = true;
            pin.Node.Rect.Pin(0.5f, 0.5f, size, size, 0, 39);
        }
    }
}
