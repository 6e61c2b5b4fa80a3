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
    public CanvasKind Kind { get; set { field = value; Layout.Mark(Node); } }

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
