using System.Numerics;

namespace Lumavo.Helpers;

/// <summary>Measures a piece of content and puts its middle on the origin. Nothing here creates it.</summary>
public sealed class TemplateBounds : Component
{
    public Bounds bounds;

    public void RecalculateBounds()
    {
        bounds = Node.Get<Renderer>()?.WorldBounds ?? new Bounds(Node.Position, Vector3.Zero);
        foreach (var renderer in Node.FindAll<Renderer>()) bounds = bounds.Union(renderer.WorldBounds);
    }

    public void SetCenterPosition()
    {
        Node.Position = Vector3.Zero;
        RecalculateBounds();
        Node.Position = -bounds.Centre;
    }
}
