/*
 * Lays out samples of what can be drawn on a node: images with corners, borders and shadows, then
 * pictures, then fills, masks, fading and free painting. Build makes one landscape sprite and
 * shares it between the picture samples and AddFills. Samples that need several layers add them
 * from back to front, so the order of the calls is the order of drawing. PaintWaves draws the last
 * sample straight on the canvas.
 */
using Lumavo.Engine;
using SkiaSharp;

namespace Lumavo.Gallery.Pages;

/// <summary>Images and what can be laid under, over and round them.</summary>
public static class ShapesPage
{
    public static void Build(Node page, Look look)
    {
        var picture = new Sprite(Kit.Landscape(900, 600));

        var corners = page.Card(look, "Corners, borders, shadows").Shelf();
        corners.Sample(look, "Sharp", 360, 240).Add(new Image { Colour = look.Way });
        corners.Sample(look, "48", 360, 240).Add(new RoundedImage { Colour = look.Way });
        // A radius far above half the height of 144 asks for fully round ends without having to
        // know the size.
        corners.Sample(look, "Pill", 360, 144).Add(new RoundedImage { Colour = look.Way, Radii = new(999) });
        corners.Sample(look, "One by one", 360, 240).Add(new RoundedImage { Colour = look.Way, Radii = new(120, 0, 60, 24) });
        var bordered = corners.Sample(look, "Border", 360, 240);
        bordered.Add(new RoundedImage { Colour = look.Surface, Radii = new(72) });
        bordered.Add(new Border { Colour = look.Way, Width = 6 });
        var raised = corners.Sample(look, "Shadow", 360, 240);
        raised.Add(new RoundedImage { Colour = look.IsDark ? look.Quiet : look.Surface, Radii = new(72) });
        raised.Add(new Shadow());

        var pictures = page.Card(look, "Pictures").Shelf();
        pictures.Sample(look, "Rounded", 540, 360).Add(new RoundedImage { Sprite = picture, Radii = new(42) });
        pictures.Sample(look, "Keeps its shape", 360, 360).Add(new Image { Sprite = picture, KeepsAspect = true });
        pictures.Sample(look, "Tinted", 540, 360).Add(new RoundedImage { Sprite = picture, Radii = new(42), Colour = Colour.Hex("#F2B48C") });
        var veiled = pictures.Sample(look, "Under a gradient", 540, 360);
        veiled.Add(new RoundedImage { Sprite = picture, Radii = new(42) });
        // The veil lies over the picture as a child of its own and repeats the radius of 42, so
        // that it does not stick out at the corners. The title comes after it and is therefore not
        // darkened.
        var veil = veiled.Child("Veil").With(rect => rect.Fill());
        veil.Add(new RoundedImage { Radii = new(42) });
        veil.Add(new Gradient { From = Colour.Black.WithAlpha(0), To = Colour.Hex("#0A141C").WithAlpha(0.85f) });
        var title = veiled.Say("The quay at noon", Look.Name, Colour.White);
        title.Node.Rect.Fill(36, 36, 0, 30);
        title.Place = TextPlace.Bottom;

        AddFills(page, look, picture);
    }

    private static void AddFills(Node page, Look look, Sprite picture)
    {
        var row = page.Card(look, "Fill, mask, fade, paint").Shelf();
        row.Sample(look, "Across", 300, 240).Add(new Image { Colour = look.Accent, FillKind = FillKind.Horizontal, Fill = 0.7f });
        row.Sample(look, "Up", 300, 240).Add(new RoundedImage { Colour = look.Accent, FillKind = FillKind.Vertical, Fill = 0.7f });
        row.Sample(look, "Round", 240, 240).Add(new RoundedImage { Colour = look.Accent, Radii = new(120), FillKind = FillKind.Radial, Fill = 0.7f });

        var masked = row.Sample(look, "Mask", 360, 240);
        masked.Add(new Mask { Radii = new(120) });
        // The margin of -60 makes the picture larger than its mask, 480 by 360 in a field of 360
        // by 240. Turned by 8 it still covers the corners; with no such margin they would show
        // bare.
        masked.Child("Turned").With(rect => rect.Fill(-60)).Add(new Image { Sprite = picture });
        masked.Children[0].LocalAngles = new(0, 0, 8);

        var faded = row.Sample(look, "Half faded", 360, 240);
        // The group fades both children from above. They overlap by 120 by 96 in the middle, which
        // is where fading as a whole and fading one by one can be told apart.
        faded.Add(new CanvasGroup { Alpha = 0.5f });
        faded.Child("Below").With(rect => rect.Pin(0, 1, 240, 168)).Add(new RoundedImage { Colour = look.Way });
        faded.Child("Above").With(rect => rect.Pin(1, 0, 240, 168)).Add(new RoundedImage { Colour = look.Accent });

        var waves = new float[40];
        // Gives 40 heights between 0.25 and 1, the same on each run; the 0.25 keeps a bar from
        // vanishing.
        for (int i = 0; i < waves.Length; i++) waves[i] = 0.25f + 0.75f * MathF.Abs(MathF.Sin(i * 0.9f) * MathF.Cos(i * 0.23f));
        // Takes the six digits after the '#' and sets the alpha byte to full: "#C8431F" becomes
        // 0xFFC8431F. Any transparency of the accent is dropped.
        var accent = new SKColor((uint)Convert.ToInt32(look.Accent.ToHex()[1..7], 16) | 0xFF000000);
        row.Sample(look, "Painted by hand", 540, 240).Add(new Painting { Painter = (canvas, size) => PaintWaves(canvas, size.X, size.Y, waves, accent) });
    }

    private static void PaintWaves(SKCanvas canvas, float width, float height, float[] waves, SKColor colour)
    {
        using var paint = new SKPaint { Color = colour, IsAntialias = true, StrokeWidth = 7, StrokeCap = SKStrokeCap.Round };
        // At a width of 540 a bar has 13.5 to itself, and its stroke of 7 leaves a gap of 6.5.
        float step = width / waves.Length;
        for (int i = 0; i < waves.Length; i++)
        {
            // Half a step in from the left centres the bars, so the first is at 6.75. At a height
            // of 240 the tallest reaches 100.8 up and down from the middle, which leaves room for
            // the round ends.
            float x = (i + 0.5f) * step, half = waves[i] * height * 0.42f;
            canvas.DrawLine(x, height / 2 - half, x, height / 2 + half, paint);
        }
    }
}
