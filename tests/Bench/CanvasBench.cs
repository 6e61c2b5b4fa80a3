/*
 * Measures what a canvas of the engine costs. Run builds twelve cards from two tables, Boxes and
 * Texts, and times a full repaint of their layer against Bare, which paints the same tables with
 * SkiaSharp calls only. Then it times sliding one card against repainting that card where it
 * stands. Both sides take their places from PlaceOf and share Scale, so a change to the tables or
 * the layout reaches both. The host is global state, hence the reset before and after.
 */
using System.Numerics;
using Lumavo.Engine;
using SkiaSharp;

namespace Lumavo.Bench;

/// <summary>Twelve cards with shadows, chips, buttons and texts, painted by a canvas and by SkiaSharp alone; and one of them sliding.</summary>
public static class CanvasBench
{
    private const int Cards = 12;
    /// <summary>
    /// About 0.313 pixels to a unit, so a card of 870 x 660 units covers about 272 x 206 pixels.
    /// Shadow and the line that draws its picture have such pixel sizes written out, so they must
    /// follow when this changes.
    /// </summary>
    private const float Scale = 0.67f * 0.467f;

    private static readonly Colour Ink = Colour.Hex("#16232E"), Quiet = Colour.Hex("#F1ECE3"), Accent = Colour.Hex("#C8431F");

    /// <summary>
    /// Units from the card's upper left corner, y downwards, in painting order. The first box is
    /// the card itself, which AddCard recognises by its X of 0; a further box needs another X.
    /// </summary>
    private static readonly (float X, float Y, float Width, float Height, float Radius, Colour Colour)[] Boxes =
    [
        (0, 0, 870, 660, 72, Colour.White),
        (48, 368, 200, 84, 42, Quiet), (272, 368, 200, 84, 42, Quiet), (496, 368, 200, 84, 42, Quiet),
        (48, 478, 774, 156, 48, Accent),
    ];

    private static readonly (float X, float Y, float Width, float Height, string Text, float Size, int Weight, Colour Colour)[] Texts =
    [
        (48, 48, 600, 54, "Next place", 39, 600, Ink), (48, 108, 700, 78, "The Lighthouse", 60, 700, Ink),
        (48, 200, 780, 69, "Walk at your own pace; pictures and", 45, 400, Ink), (48, 269, 780, 69, "voices appear where they belong.", 45, 400, Ink),
        (84, 368, 200, 84, "On site", 36, 600, Ink), (308, 368, 200, 84, "12 min", 36, 600, Ink), (532, 368, 200, 84, "3 scenes", 36, 600, Ink),
        (200, 478, 600, 156, "Open the camera here", 45, 600, Colour.White),
    ];

    public static void Run()
    {
        Host.Reset();
        Host.Start(new HostOptions());
        var canvas = new Node("Canvas");
        canvas.Add(new Canvas { ScaleFactor = 0.67f });
        canvas.Child("Ground").Add(new Image { Colour = Quiet }).Node.Rect.Fill();
        for (int i = 0; i < Cards; i++) AddCard(canvas, PlaceOf(i));
        Host.Step(0.01);
        var layer = canvas.Rect.Layer = new Layer(canvas) { IsLasting = true };
        var all = canvas.FindAll<Visual>();
        // Fills the layer once, so that the first painting isn't left to the measured frames.
        layer.Refresh(Scale);

        Report.Compare("repaint twelve cards", limit: 1.3,
            Cost.OfFrames(() =>
            {
                foreach (var visual in all) visual.Repaint();
                layer.Refresh(Scale);
            }, 300),
            "SkiaSharp alone", Bare());

        var nothing = new Ignored();
        // Ground is the first child, so this is the third card, the one at PlaceOf(2) = (1920,
        // 60).
        var card = canvas.Children[3];
        var cardVisuals = card.FindAll<Visual>();
        // Both sides run through the same Compose and so share the cost of the step; they differ
        // only in the change made before it.
        Report.Compare("slide one card", limit: 0.2, Cost.OfFrames(() => Compose(() => card.Rect.Anchored += Vector2.UnitX)),
            "repaint it in its place", Cost.OfFrames(() => Compose(() => cardVisuals.ForEach(visual => visual.Repaint()))));
        Host.Reset();

        void Compose(Action change)
        {
            change();
            Host.Step(0.01);
            layer.Refresh(Scale);
            layer.Compose(nothing);
        }
    }

    /// <summary>
    /// Four cards to a row, by integer division: card 5 is in column 1 of row 1, at (60 + 930, 60 +
    /// 760) = (990, 820).
    /// </summary>
    private static Vector2 PlaceOf(int card) => new(60 + card % 4 * 930, 60 + card / 4 * 760);

    private static void AddCard(Node canvas, Vector2 place)
    {
        var card = canvas.Child("Card");
        // The tables and PlaceOf count y downwards, as Skia does; here it has to be negated.
        card.Rect.Pin(0, 1, 870, 660, place.X, -place.Y);
        card.Add(new Shadow());
        foreach (var box in Boxes)
        {
            var node = box.X == 0 ? card : card.Child("Box");
            if (node != card) node.Rect.Pin(0, 1, box.Width, box.Height, box.X, -box.Y);
            node.Add(new RoundedImage { Colour = box.Colour, Radii = new(box.Radius) });
        }
        foreach (var text in Texts)
        {
            var node = card.Child("Text");
            node.Rect.Pin(0, 1, text.Width, text.Height, text.X, -text.Y);
            node.Add(new Label { Text = text.Text, Size = text.Size, Weight = text.Weight, Colour = text.Colour });
        }
    }

    private static Cost Bare()
    {
        using var picture = new SKBitmap(new SKImageInfo(1280, 832, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        using var surface = new SKCanvas(picture);
        using var paint = new SKPaint { IsAntialias = true };
        using var shadow = Shadow();
        // Shaped before the measurement, so that the frames only draw finished glyphs. The order
        // is that of Texts, since the loop below uses one index for both.
        var blobs = Texts.Select(text =>
        {
            using var font = new SKFont(Fonts.Find("Inter", text.Weight, false), text.Size) { Subpixel = true, Hinting = SKFontHinting.None };
            return SKTextBlob.Create(text.Text, font)!;
        }).ToArray();
        // The frames use the bitmap, paint and shadow, which are disposed when this method
        // returns, so they have to run before that.
        return Cost.OfFrames(() =>
        {
            // Scale multiplies the matrix that is there: without the reset the second frame would
            // be drawn at 0.313 x 0.313, about 0.098.
            surface.ResetMatrix();
            surface.Clear(SKColors.Empty);
            surface.Scale(Scale);
            paint.Color = Quiet.ToSkia();
            surface.DrawRect(0, 0, 3821, 2388, paint);
            for (int i = 0; i < Cards; i++)
            {
                var place = PlaceOf(i);
                surface.Save();
                // The shadow is a picture in pixels already, so it is drawn without the scale,
                // which Restore then brings back.
                surface.ResetMatrix();
                surface.DrawImage(shadow, (int)(place.X * Scale) - 48, (int)(place.Y * Scale) - 39, SKSamplingOptions.Default);
                surface.Restore();
                surface.Save();
                surface.Translate(place.X, place.Y);
                foreach (var box in Boxes)
                {
                    paint.Color = box.Colour.ToSkia();
                    surface.DrawRoundRect(box.X, box.Y, box.Width, box.Height, box.Radius, box.Radius, paint);
                }
                for (int t = 0; t < Texts.Length; t++)
                {
                    paint.Color = Texts[t].Colour.ToSkia();
                    // DrawText wants the baseline, not the top: "Next place" goes to 48 + 54 *
                    // 0.68 = 84.72.
                    surface.DrawText(blobs[t], Texts[t].X, Texts[t].Y + Texts[t].Height * 0.68f, paint);
                }
                surface.Restore();
            }
        }, 300);
    }

    private static SKImage Shadow()
    {
        using var surface = SKSurface.Create(new SKImageInfo(368, 302, SKImageInfo.PlatformColorType, SKAlphaType.Premul));
        using var blur = SKMaskFilter.CreateBlur(SKBlurStyle.Normal, 16);
        using var paint = new SKPaint { MaskFilter = blur, Color = Ink.WithAlpha(0.18f).ToSkia() };
        // The margin of 48 is three times the blur's sigma of 16, so the soft edge fits: 48 + 272
        // + 48 = 368. Drawn 48 to the left but only 39 up, the shadow lies 9 pixels lower than its
        // card.
        surface.Canvas.DrawRoundRect(48, 48, 272, 206, 22, 22, paint);
        return surface.Snapshot();
    }

    /// <summary>
    /// Takes what the layer hands over and does nothing with it, so that only the composing itself
    /// is timed.
    /// </summary>
    private sealed class Ignored : ILayerTarget
    {
        public void PushMask(in Matrix4x4 toCanvas, Rectangle area, Corners radii) { }
        public void PopMask() { }
        public void Draw(PaintRun run, SKRectI seen, Rectangle area, in Matrix4x4 toCanvas, float alpha) { }
        public void DrawLive(Graphic graphic, in Matrix4x4 toCanvas, Rectangle area, Colour tint) { }
    }
}
