/*
 * Builds the node tree of a card and moves its picture up and down. Build makes the card inactive,
 * Show fills in name and picture, and the grip's button calls TurnUp, which a hold of one second
 * reaches as well. PopOut and PopIn then call Rise and Sink, which shift only the face, so the
 * name below and the card's place in its row stay put.
 */
using System.Numerics;

namespace Lumavo.UI.GuideMode.Timebase;

// A picture with its grip, and the name below.
public sealed partial class TimebaseContentInfo
{
    internal const float PictureHeight = 330;

    private const float Height = 55, RiseSeconds = 0.2f, Grip = 84, Inset = 18;

    private Node face = null!, shadow = null!;
    private RecordPicture picture = null!;
    private TextGraphic name = null!;

    /// <summary>An inactive card, for the grid to place.</summary>
    internal static TimebaseContentInfo Build(Node under)
    {
        var node = under.Column("Card", 18);
        node.Active = false;
        node.Add(new TouchSurface());
        var frame = node.Sized("Frame", float.NaN, PictureHeight);
        var card = new TimebaseContentInfo { face = frame.Child("Face") };
        card.face.Rect.Fill();
        card.shadow = card.face.Child("Shadow");
        card.shadow.Rect.Fill();
        card.shadow.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.PictureRadius), TakesTouches = false });
        card.shadow.Add(new Shadow());
        // Only a risen card casts it: Rise switches it on and Sink off.
        card.shadow.Active = false;
        var image = card.face.Child("Picture");
        image.Rect.Fill();
        card.picture = RecordPicture.Fill(image, ground: "SurfaceColor");
        card.picture.StandIn = EditorPieces.NoPicture(image);
        card.BuildGrip();
        card.name = node.Say("Caption", "", ColorName.ViewForegroundColor.ToString());
        (card.name.Weight, card.name.Wraps, card.name.Shortens) = (600, false, true);
        return node.Add(card);
    }

    /// <param name="pictureOf">Another one stands for another picture.</param>
    internal void Show(string title, object pictureOf, Func<Task<Texture?>> thumbnail)
    {
        name.SetTerm(title);
        Node.Name = title;
        picture.Show(pictureOf, thumbnail);
    }

    /// <summary>Does the same as holding the card, so that nobody has to know.</summary>
    private void BuildGrip()
    {
        var grip = face.Child("Grip");
        grip.Rect.InReadingOrder().Pin(1, 1, Pieces.RoundButtonSize, Pieces.RoundButtonSize);
        grip.Add(new TouchSurface());
        var disc = grip.Child("Disc");
        // The disc is 84 wide and stands 18 in from the corner, while the grip around it takes
        // touches over its own RoundButtonSize, so Inset changes the look and not the touch area.
        disc.Rect.InReadingOrder().Pin(1, 1, Grip, Grip, -Inset, -Inset);
        var ground = disc.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor").WithAlpha(0.94f), Radii = new(Grip / 2), TakesTouches = false });
        disc.Picture("grip-vertical", 54, Theme.Colour(ColorName.ViewForegroundColor)).Node.Rect.Pin(0.5f, 0.5f, 54, 54);
        grip.Add(new Button { Face = ground }).Click += TurnUp;
        grip.Called("Editor.Card.Grip");
    }

    private void Rise()
    {
        shadow.Active = true;
        // The target counts from the resting place at zero, not from where the face is now, so a
        // card turned up again while it sinks still ends at 55.
        face.AnchoredTo(new Vector2(0, Height), RiseSeconds).Eased(Ease.OutCubic);
    }

    private void Sink()
    {
        face.AnchoredTo(Vector2.Zero, RiseSeconds).Eased(Ease.OutCubic);
        // The shadow goes at once, while the face still needs 0.2 seconds to come down.
        shadow.Active = false;
    }
}
