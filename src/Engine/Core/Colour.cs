/*
 * Holds a colour as four floats and converts it to and from hex text, HSV and Vector4. Hex goes
 * through TryHex and throws where that returns false. Nothing clamps the parts until ToHex turns
 * them into bytes, so values above 1 survive mixing, multiplying and HSV.
 */
using System.Globalization;
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>An sRGB colour with straight alpha, each part from 0 to 1.</summary>
public readonly record struct Colour(float R, float G, float B, float A = 1)
{
    public static readonly Colour White = new(1, 1, 1);
    public static readonly Colour Black = new(0, 0, 0);
    /// <summary>
    /// White with no alpha, so a Mix towards White changes only the alpha and doesn't darken on the
    /// way.
    /// </summary>
    public static readonly Colour Clear = new(1, 1, 1, 0);

    public Colour WithAlpha(float alpha) => new(R, G, B, alpha);

    /// <summary>Reads "#RGB", "#RRGGBB" or "#RRGGBBAA", with or without "#".</summary>
    public static Colour Hex(string text) =>
        TryHex(text, out var colour) ? colour : throw new FormatException($"\"{text}\" is no colour; expected #RRGGBB or #RRGGBBAA.");

    public static bool TryHex(string? text, out Colour colour)
    {
        // Callers that ignore a false result get white.
        colour = White;
        var digits = (text ?? "").TrimStart('#');
        // Short forms double each digit: "F80" becomes "FF8800", and a fourth digit becomes the
        // alpha.
        if (digits.Length is 3 or 4) digits = string.Concat(digits.Select(digit => new string(digit, 2)));
        if (digits.Length == 6) digits += "FF";
        if (digits.Length != 8 || !uint.TryParse(digits, NumberStyles.HexNumber, CultureInfo.InvariantCulture, out uint value)) return false;
        colour = new((value >> 24) / 255f, ((value >> 16) & 255) / 255f, ((value >> 8) & 255) / 255f, (value & 255) / 255f);
        return true;
    }

    public string ToHex() => $"#{Byte(R):X2}{Byte(G):X2}{Byte(B):X2}{Byte(A):X2}";

    /// <summary>Hue, saturation and value, each from 0 to 1; the value may be larger.</summary>
    public (float Hue, float Saturation, float Value) ToHsv()
    {
        float value = MathF.Max(R, MathF.Max(G, B)), spread = value - MathF.Min(R, MathF.Min(G, B));
        if (spread <= 0) return (0, 0, value);
        // Hue in sixths of the circle, offset by the largest part; it is negative when red leads
        // and blue exceeds green.
        float hue = value == R ? (G - B) / spread : value == G ? 2 + (B - R) / spread : 4 + (R - G) / spread;
        // Adding 1 before the remainder lifts negative hues: -1 sixth becomes 5/6.
        return ((hue / 6 + 1) % 1, spread / value, value);
    }

    public static Colour FromHsv(float hue, float saturation, float value)
    {
        float Part(float offset)
        {
            float place = (offset + hue * 6) % 6;
            // For hue 0 the places are 5, 3 and 1, clamped to 0, 1 and 1: full saturation leaves
            // only red.
            return value - value * saturation * Math.Clamp(Math.Min(place, 4 - place), 0, 1);
        }
        return new(Part(5), Part(3), Part(1));
    }

    /// <summary>
    /// The share isn't clamped; outside 0 to 1 it extrapolates.
    /// </summary>
    public static Colour Mix(Colour from, Colour to, float share) =>
        new(from.R + (to.R - from.R) * share, from.G + (to.G - from.G) * share, from.B + (to.B - from.B) * share, from.A + (to.A - from.A) * share);

    public static Colour operator *(Colour a, Colour b) => new(a.R * b.R, a.G * b.G, a.B * b.B, a.A * b.A);

    public static implicit operator Vector4(Colour colour) => new(colour.R, colour.G, colour.B, colour.A);
    public static explicit operator Colour(Vector4 value) => new(value.X, value.Y, value.Z, value.W);

    /// <summary>
    /// Clamping keeps each part at two hex digits; 0.5 gives 128.
    /// </summary>
    private static int Byte(float part) => (int)MathF.Round(Math.Clamp(part, 0, 1) * 255);
}
