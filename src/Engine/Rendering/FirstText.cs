using SkiaSharp;

namespace Lumavo.Engine.Rendering;

/// <summary>The first text of a program is slow: fonts are read, shapers built. Painting a word unseen takes that away from the first picture.</summary>
internal static class FirstText
{
    public static void Paint()
    {
        const string word = "Lumavo";
        using var bitmap = new SKBitmap(64, 32);
        using var canvas = new SKCanvas(bitmap);
        foreach (var (font, weight) in new[] { ("Inter", 400), ("Inter", 600), ("Inter Display", 700) })
        {
            var look = new TextLook { Font = font, Weight = weight, Size = 16 };
            var layout = new TextLayout(word, [new TextSpan(0, word.Length, look)], TextFrame.Unbound);
            layout.Align(TextAlign.Left, 64);
            layout.Paint(canvas, Colour.Black, int.MaxValue, null);
        }
    }
}
