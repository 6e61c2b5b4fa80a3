using System.Numerics;

namespace Lumavo.Engine;

public enum CanvasKind
{
    /// <summary>Above everything: a world unit is a pixel, zero is the screen's bottom left.</summary>
    Overlay,

    /// <summary>Drawn by a camera at a distance, filling its view.</summary>
    Camera,

    /// <summary>A surface that stands in the world.</summary>
    World,
}

/// <summary>Draws and takes touches for the UI nodes below it.</summary>
public sealed class Canvas : Component, IUiComponent
{
    private static readonly List<Canvas> Shown = [];

    static Canvas() => Host.OnReset(Shown.Clear);

    /// <summary>All enabled canvases, nested ones too, in the order in which they were switched on.</summary>
    public static IReadOnlyList<Canvas> All => Shown;

    public CanvasKind Kind { get; set { field = value; if (IsAttached) Layout.Mark(Node); } }

    /// <summary>Without one, a camera canvas lies on the screen like an overlay.</summary>
    public Camera? Camera { get; set; }

    /// <summary>Metres before the camera.</summary>
    public float Distance { get; set; } = 1;

    /// <summary>Pixels per unit of a world canvas.</summary>
    public float Density { get; set; } = 1;

    /// <summary>Screen pixels per UI unit; the root's size is the screen divided by it.</summary>
    public float ScaleFactor { get; set { field = value; if (IsAttached) Layout.Mark(Node); } } = 1;

    /// <summary>Canvases with higher numbers lie in front.</summary>
    public int SortOrder { get; set; }

    /// <summary>When set, the scale factor follows so that the content keeps this size along the nearer axis.</summary>
    public Vector2? ReferenceSize { get; set; }

    /// <summary>Whether another canvas above paints this one as a part of itself.</summary>
    public bool IsNested => Above(Node.Parent) is not null;

    /// <summary>The nearest enabled canvas from this node up, or none.</summary>
    internal static Canvas? Above(Node? node)
    {
        for (; node is not null; node = node.Parent)
            foreach (var component in node.Components)
                if (component is Canvas { IsEnabledNow: true } canvas) return canvas;
        return null;
    }

    /// <summary>Gives the roots of all canvases on the screen their size, scale and place.</summary>
    internal static void FitAll()
    {
        foreach (var canvas in Shown) canvas.Fit();
    }

    /// <summary>Where the ray through a screen point meets the plane of a UI node, in that node's space; null when it doesn't.</summary>
    internal static Vector2? ToLocal(Node node, Vector2 screenPoint)
    {
        var canvas = Above(node);
        while (canvas is not null && Above(canvas.Node.Parent) is { } outer) canvas = outer;
        if (canvas?.Viewer is not { } camera)
        {
            var local = node.ToLocal(new(screenPoint, 0));
            return new(local.X, local.Y);
        }
        var ray = camera.RayAt(screenPoint);
        var from = node.ToLocal(ray.Origin);
        var way = node.ToLocal(ray.At(1)) - from;
        float distance = -from.Z / way.Z;
        return distance > 0 && float.IsFinite(distance) ? new(from.X + way.X * distance, from.Y + way.Y * distance) : null;
    }

    /// <summary>The camera that sees this canvas; none when it lies on the screen.</summary>
    internal Camera? Viewer => Kind switch
    {
        CanvasKind.Overlay => null,
        CanvasKind.World => Camera.OrNull() ?? Camera.Main,
        _ => Camera.OrNull(),
    };

    protected override void OnEnabled()
    {
        Shown.Add(this);
        Fit();
    }

    protected override void OnDisabled() => Shown.Remove(this);

    private void Fit()
    {
        if (Kind == CanvasKind.World || IsNested) return;
        var screen = Viewer is { } seen ? seen.PixelSize : Screen.Size;
        if (ReferenceSize is { } wanted) ScaleFactor = Math.Min(screen.X / wanted.X, screen.Y / wanted.Y);
        var rect = Node.Rect;
        rect.Anchor(Vector2.Zero, Vector2.Zero);
        rect.Pivot = new(0.5f);
        rect.SizeDelta = screen / ScaleFactor;
        if (Viewer is { } camera) Stand(before: camera, screen.Y);
        else Place(new(screen / 2, 0), Quaternion.Identity, ScaleFactor);
    }

    private void Stand(Camera before, float pixels)
    {
        float height = before.Orthographic ? before.HalfHeight * 2 : 2 * Distance * MathF.Tan(before.FieldOfView * MathF.PI / 360);
        Place(before.Node.Position + before.Node.Forward * Distance, before.Node.Rotation, ScaleFactor * height / pixels);
    }

    private void Place(Vector3 position, Quaternion rotation, float scale)
    {
        Node.LocalScale = new(scale);
        if (Node.Parent is null) (Node.LocalPosition, Node.LocalRotation) = (position, rotation);
        else (Node.Rotation, Node.Position) = (rotation, position);
    }
}

/// <summary>Fades a subtree and decides about its touches.</summary>
public sealed class CanvasGroup : Component, IUiComponent
{
    /// <summary>Multiplies down the tree.</summary>
    public float Alpha { get; set { if (field == value) return; field = value; if (IsAttached) Node.MarkVisualChange(); } } = 1;

    /// <summary>Off: controls below look and act disabled, but still shield what lies behind.</summary>
    public bool Interactable { get; set; } = true;

    /// <summary>Off: touches pass through.</summary>
    public bool BlocksInput { get; set; } = true;
}

/// <summary>Notes which canvases have to be put together anew; painted rectangles stay as they are.</summary>
internal static class CanvasChanges
{
    public static int Version { get; private set; }

    public static void Mark(Node node) => Version++;
}
