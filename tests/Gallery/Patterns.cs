using System.Numerics;
using Lumavo.Engine;

namespace Lumavo.Gallery;

/// <summary>Pictures made on the spot, so that samples need no files.</summary>
public static class Patterns
{
    private const int Size = 128;

    /// <summary>A sunny hill under a wide sky.</summary>
    public static Texture Landscape() => Paint(Size, (x, y) =>
    {
        float hill = 0.32f + 0.1f * MathF.Sin(x * 5) + 0.05f * MathF.Sin(x * 13);
        if (Vector2.Distance(new(x, y), new(0.72f, 0.75f)) < 0.09f) return Colour.Hex("#F6D58A");
        return y > hill
            ? Colour.Mix(Colour.Hex("#F4EEE2"), Colour.Hex("#8FB9D6"), (y - hill) * 1.4f)
            : Colour.Mix(Colour.Hex("#0E6F73"), Colour.Hex("#CFE0C3"), y / hill);
    });

    /// <summary>A soft star on nothing.</summary>
    public static Texture Spark() => Paint(Size, (x, y) => Colour.Hex("#E0801F").WithAlpha(Star(x, y)));

    public static Texture Tiles() => Paint(Size, (x, y) =>
    {
        bool isJoint = x * 4 % 1 < 0.06f || y * 4 % 1 < 0.06f;
        return isJoint ? Colour.Hex("#F4EEE2") : ((int)(x * 4) + (int)(y * 4)) % 2 == 0 ? Colour.Hex("#0E6F73") : Colour.Hex("#DDB892");
    });

    /// <summary>Colours on the left, their opacity in red on the right, as such films are packed.</summary>
    public static Texture Packed() => Paint(Size * 2, (x, y) =>
        x < 0.5f ? Colour.Mix(Colour.Hex("#C8431F"), Colour.Hex("#1E73D8"), y) : new Colour(Star(x * 2 - 1, y), 0, 0));

    private static float Star(float x, float y)
    {
        float across = x * 2 - 1, up = y * 2 - 1, distance = MathF.Sqrt(across * across + up * up);
        float edge = 0.6f + 0.3f * MathF.Cos(5 * MathF.Atan2(across, up));
        return Math.Clamp((edge - distance) * 12, 0, 1);
    }

    private static Texture Paint(int width, Func<float, float, Colour> colour)
    {
        var texture = new Texture(width, Size);
        for (int y = 0; y < Size; y++)
            for (int x = 0; x < width; x++) texture.SetPixel(x, y, colour((x + 0.5f) / width, (y + 0.5f) / Size));
        texture.Apply();
        return texture;
    }
}
