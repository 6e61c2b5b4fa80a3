using System.Numerics;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>Pictures of single nodes.</summary>
public static class Preview
{
    /// <summary>Draws the node itself, fitted, from a direction, on transparent white; inactive nodes too.</summary>
    /// <param name="direction">Where the viewer looks.</param>
    public static Texture Render(Node node, Vector3 direction, int size, bool readable = false)
    {
        if (Drawing.Painters is not { } painters) return new Texture(size, size);
        var picture = painters.Cameras.DrawAlone(node, direction, size);
        if (!readable) return picture;
        var copy = picture.Read();
        picture.DestroyNow();
        return copy;
    }
}
