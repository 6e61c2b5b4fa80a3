using System.Numerics;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>Pictures of single nodes.</summary>
public static class Preview
{
    /// <summary>False in a program that draws nothing: then pictures are empty and not worth keeping.</summary>
    public static bool CanDraw => Drawing.Painters != null;

    /// <summary>Draws the node itself, fitted, from a direction, on transparent white; inactive nodes too.</summary>
    /// <param name="direction">Where the viewer looks.</param>
    public static Texture Render(Node node, Vector3 direction, int size, bool readable = false) =>
        Render(node, direction, size, size, readable);

    /// <inheritdoc cref="Render(Node, Vector3, int, bool)"/>
    public static Texture Render(Node node, Vector3 direction, int width, int height, bool readable = false)
    {
        if (Drawing.Painters is not { } painters) return new Texture(width, height);
        var picture = painters.Cameras.DrawAlone(node, direction, width, height);
        if (!readable) return picture;
        var copy = picture.Read();
        picture.DestroyNow();
        return copy;
    }
}
