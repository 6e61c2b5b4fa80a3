using System.Numerics;

namespace Lumavo.AR;

/// <summary>Something to look for. What is drawn of it counts, for a ship's node may lie far below her sails.</summary>
internal sealed class Landmark(Node node)
{
    /// <summary>It is in view once this share of it, about its middle, begins to show.</summary>
    private const float Heart = 0.5f;

    private readonly Renderer[] shape = [.. node.FindAll<Renderer>().Where(part => part.CastsShadow)];

    public Vector3 Middle => Find().Centre;

    public bool IsInView(Camera camera)
    {
        var heart = Find();
        if (heart.Extents != Vector3.Zero) return camera.Sees(heart);
        var (size, point) = (Screen.Size, camera.WorldToScreen(heart.Centre));
        return point.Z > 0 && point.X > 0 && point.X < size.X && point.Y > 0 && point.Y < size.Y;
    }

    private Bounds Find()
    {
        Bounds? all = null;
        foreach (var part in shape)
            if (part.Exists()) all = all?.Union(part.WorldBounds) ?? part.WorldBounds;
        return all is { } whole ? new(whole.Centre, whole.Extents * Heart) : new(node.Position, Vector3.Zero);
    }
}
