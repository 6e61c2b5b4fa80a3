using System.Numerics;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>Pictures of single nodes.</summary>
public static class Preview
{
    /// <summary>False in a program that draws nothing: then pictures are empty and not worth keeping.</summary>
    public static bool CanDraw => Drawing.Painters != null;

    /// <summary>Whether there is anything to draw: some things only make a sound, or come later.</summary>
    public static bool ShowsAnything(Node node) => PartsOf(node).Any();

    /// <summary>The node may be inactive; what it hides below itself stays hidden.</summary>
    internal static IEnumerable<Renderer> PartsOf(Node node) =>
        node.FindAll<Renderer>(includeInactive: true).Where(renderer => renderer.Visible && !IsHidden(renderer.Node, node));

    private static bool IsHidden(Node part, Node under)
    {
        for (var at = part; at is not null && at != under; at = at.Parent)
            if (!at.Active) return true;
        return false;
    }

    /// <summary>Draws the node itself, fitted, from a direction, on transparent white; an inactive one, too.</summary>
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
