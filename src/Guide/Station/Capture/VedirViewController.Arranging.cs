/*
 * Computes where the capture view's parts stand from the size of the screen. Arrange is the way
 * in: it places the way back and the controls, then the gallery page, side by side on a wide
 * screen and one below the other on an upright or square one. The result also depends on whether
 * side and codeCard are active, so Arrange has to run again when they change as well as when the
 * size does.
 */
using System.Numerics;

namespace Lumavo.Vedir;

// Where things stand, however the device is held.
public sealed partial class VedirViewController
{
    private const float WideColumn = 780, NarrowColumn = 640, SmallCode = 480, WordsHeight = 312, NoticeWidth = 1160, Gap = 72;

    /// <summary>Looks and ring need so much of a wide screen before the modes fit beside them.</summary>
    private const float RoomForModes = 2800;

    private void Arrange()
    {
        // Before the parent has a measured width the sizes below would come out as zero or less,
        // so nothing is placed.
        if (frame?.Parent is not { HasRect: true } safe || safe.Rect.Width <= 0) return;
        var size = safe.Rect.Size;
        Put(wayBack, 0, 1, Pieces.RoundButtonSize, Pieces.RoundButtonSize, Margin, -Margin);
        ArrangeControls();
        if (size.X > size.Y) PlaceSideBySide(size, LowScreen.IsLow(size.Y));
        else PlaceOneBelowTheOther(size);
    }

    private void ArrangeControls()
    {
        var size = modeSwitch.Parent!.Rect.Size;
        bool isWide = size.X > size.Y, hasRoom = size.X > RoomForModes;
        float aboveRing = Foot + Ring + 42;
        lookName.Node.Parent!.Rect.Anchored = new(0, isWide ? aboveRing : aboveRing + ModeHeight + 42);
        // With room for it the switch is centred on the ring's height. Otherwise it stands above
        // the ring, and on an upright screen lookName moves up by its height.
        Put(modeSwitch, isWide ? 1 : 0.5f, 0, 2 * ModeWidth, ModeHeight, isWide ? -Margin : 0, hasRoom ? Foot + (Ring - ModeHeight) / 2 : aboveRing + 18);
        float width = 2 * SmallPicture + 24;
        // A single one stands at the edge, too.
        smallPictures.Get<HorizontalLayout>()!.Alignment = isWide ? Alignment.MiddleLeft : Alignment.MiddleRight;
        if (isWide) Put(smallPictures, 0, 0, width, SmallPicture, Margin, Foot + (Ring - SmallPicture) / 2);
        else Put(smallPictures, 1, 1, width, SmallPicture, -Margin, -Margin);
    }

    /// <summary>On a low screen the way back stands beside the picture instead of above it.</summary>
    private void PlaceSideBySide(Vector2 size, bool isLow)
    {
        float column = isLow ? NarrowColumn : WideColumn, bar = 2 * Margin + Pieces.RoundButtonSize;
        var (left, top) = isLow ? (bar, Margin) : (Margin, bar);
        var picture = Show(new(left, Margin, size.X - left - Margin - Gap - column, size.Y - top - Margin));
        var (low, high) = isLow ? (Margin, size.Y - Margin) : (picture.Y, picture.Top);

        Put(anotherButton, 1, 0, column, Pieces.ButtonHeight, -Margin, low);
        // The code is a square that gives way first: it shrinks until the words below it keep at
        // least WordsHeight.
        float height = high - low - Pieces.ButtonHeight - Margin, code = Math.Min(column, height - WordsHeight - Margin);
        Put(side, 1, 1, column, height, -Margin, high - size.Y);
        Put(codeCard, 0.5f, 1, code, code);
        if (codeCard.Active) Put(side.FindNode("Words")!, 0, 1, column, height - code - Margin, 0, -code - Margin);
        else Put(side.FindNode("Words")!, 0, 1, column, height);
        qrCodeImage.Node.Rect.Fill(code * 0.09f);
    }

    private void PlaceOneBelowTheOther(Vector2 size)
    {
        // The picture's lower edge rises by the code's height and a margin only while side is
        // active.
        float column = size.X - 2 * Margin, above = 2 * Margin + Pieces.ButtonHeight, foot = above + (side.Active ? SmallCode + Margin : 0);
        Show(new(Margin, foot, column, size.Y - 2 * Margin - Pieces.RoundButtonSize - foot));

        Put(anotherButton, 0.5f, 0, column, Pieces.ButtonHeight, 0, Margin);
        Put(side, 0.5f, 0, column, SmallCode, 0, above);
        Put(codeCard, 0, 0.5f, SmallCode, SmallCode);
        Put(side.FindNode("Words")!, 1, 1, codeCard.Active ? column - SmallCode - Margin : column, SmallCode);
        qrCodeImage.Node.Rect.Fill(30);
    }

    /// <summary>As large as its shape allows, in the middle of the room that there is.</summary>
    private Rectangle Show(Rectangle room)
    {
        // Room of 1000 by 500 gives a shape of 1.5 the size 750 by 500, bound by height; a shape
        // of 4 gets 1000 by 250, bound by width.
        float width = Math.Min(room.Width, room.Height * galleryGroup.AspectRatio), height = width / galleryGroup.AspectRatio;
        var place = new Rectangle(room.Centre.X - width / 2, room.Centre.Y - height / 2, width, height);
        Put(frame, 0, 0, width, height, place.X, place.Y);
        // A narrow picture leaves the words more of its width, and they take several lines.
        float inset = width < NarrowColumn ? Gap / 4 : Gap / 2;
        // A picture 600 wide has an inset of 18 and a notice of 564; one 1400 wide has 36 and
        // 1088.
        Put(notice, 0.5f, 1, Math.Min(width, NoticeWidth) - 2 * inset, 138, 0, -inset);
        return place;
    }

    private static void Put(Node node, float along, float up, float width, float height, float x = 0, float y = 0) =>
        node.Rect.InReadingOrder().Pin(along, up, width, height, x, y);
}
