using System.Numerics;

namespace Lumavo.AR;

/// <summary>White shapes with soft edges, to be laid on the floor in any colour.</summary>
internal static class SoftShapes
{
    private static Texture? shade, spot, ring;

    static SoftShapes() => Host.OnReset(() => shade = spot = ring = null);

    /// <summary>A square that is gone at its edges.</summary>
    public static Texture Shade => shade ??= Make(32, place => Rise(1 - MathF.Abs(place.X)) * Rise(1 - MathF.Abs(place.Y)));

    /// <summary>A disc in a pale rim.</summary>
    public static Texture Spot => spot ??= Make(128, place => Disc(place, 0.55f) + 0.35f * (Disc(place, 0.95f) - Disc(place, 0.55f)));

    /// <summary>A line round an empty middle.</summary>
    public static Texture Ring => ring ??= Make(512, place => Rise((0.985f - place.Length()) / 0.012f) * Rise((place.Length() - 0.925f) / 0.012f));

    private static float Disc(Vector2 place, float radius) => Rise((radius - place.Length()) / 0.05f);

    private static float Rise(float share)
    {
        share = Math.Clamp(share, 0, 1);
        return share * share * (3 - 2 * share);
    }

    /// <summary>Places run from -1 to 1 on both axes.</summary>
    private static Texture Make(int side, Func<Vector2, float> opacityAt)
    {
        var texture = new Texture(side, side);
        for (int y = 0; y < side; y++)
            for (int x = 0; x < side; x++)
                texture.SetPixel(x, y, Colour.White.WithAlpha(opacityAt(new Vector2(x + 0.5f, y + 0.5f) * 2 / side - Vector2.One)));
        texture.Apply();
        return texture;
    }
}
