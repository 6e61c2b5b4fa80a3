using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>Hands the painted layers and live textures of a canvas to the composer, in the order of the tree.</summary>
internal static class CanvasPainter
{
    /// <summary>All places are given in the canvas's own units: a node's world matrix times the inverse of the canvas's.</summary>
    public static void Compose(Canvas canvas, Composer composer)
    {
    }
}
