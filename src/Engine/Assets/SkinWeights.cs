using System.Numerics;

namespace Lumavo.Engine;

/// <summary>How much each of four bones pulls at a corner of a mesh.</summary>
public static class SkinWeights
{
    private const float Whole = 255;

    /// <summary>
    /// Weights in whole 255ths, as the graphics card keeps them. They add up to one exactly, or a mesh would lose its shape
    /// the more the further it stands from the world's origin.
    /// </summary>
    public static Vector4 Balance(Vector4 weights)
    {
        float sum = Vector4.Dot(weights, Vector4.One);
        if (sum <= 0) return Vector4.UnitX;
        var parts = Vector4.Round(weights * (Whole / sum));
        int largest = 0;
        for (int i = 1; i < 4; i++)
            if (parts[i] > parts[largest]) largest = i;
        parts[largest] += Whole - Vector4.Dot(parts, Vector4.One);
        return parts / Whole;
    }
}
