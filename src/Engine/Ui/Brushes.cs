using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>What painting uses again and again. Main thread only; nobody keeps what he gets.</summary>
internal static class Brushes
{
    /// <summary>A filling paint; whoever takes it sets its colour.</summary>
    public static readonly SKPaint Fill = new() { IsAntialias = true };
}

internal static class SkiaValues
{
    public static SKColor ToSkia(this Colour colour) => new(Byte(colour.R), Byte(colour.G), Byte(colour.B), Byte(colour.A));

    private static byte Byte(float part) => (byte)MathF.Round(Math.Clamp(part, 0, 1) * 255);
}
