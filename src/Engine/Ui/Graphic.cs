using System.Numerics;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>Anything that a canvas shows. Changing a property repaints only this rectangle.</summary>
public abstract class Graphic : Component, IUiComponent
{
    public Colour Colour { get; set => Change(ref field, value); } = Colour.White;

    /// <summary>Multiplied with the colour while painting: how controls show their state.</summary>
    internal Colour Tint { get; set => Change(ref field, value); } = Colour.White;

    /// <summary>Whether touches stop here.</summary>
    public bool TakesTouches { get; set; } = true;

    /// <summary>Draws on the GPU with this material instead of being painted.</summary>
    public Material? Material { get; set => Change(ref field, value); }

    /// <summary>Paints into the node's rectangle: origin top-left, y down, in UI units.</summary>
    internal virtual void Paint(SKCanvas canvas, Vector2 size) { }

    /// <summary>Asks for a repaint of this rectangle.</summary>
    public void Repaint()
    {
        if (IsAttached) CanvasChanges.Mark(Node);
    }

    /// <summary>Sets a field and repaints if it changed; with <paramref name="resizes"/> the layout follows.</summary>
    protected void Change<T>(ref T field, T value, bool resizes = false)
    {
        if (EqualityComparer<T>.Default.Equals(field, value) || IsDestroyed) return;
        field = value;
        OnChanged(resizes);
        Repaint();
        if (resizes && IsAttached) Layout.Mark(Node);
    }

    /// <summary>A property has a new value.</summary>
    private protected virtual void OnChanged(bool resizes) { }
}

/// <summary>Catches touches and shows nothing.</summary>
public sealed class TouchSurface : Graphic;

/// <summary>Painted by the app itself, in UI units, origin top-left.</summary>
public sealed class Painting : Graphic
{
    public Action<SKCanvas, Vector2>? Painter { get; set => Change(ref field, value); }

    internal override void Paint(SKCanvas canvas, Vector2 size) => Painter?.Invoke(canvas, size);
}

public enum FillKind { None, Horizontal, Vertical, Radial }

/// <summary>A sprite or a plain colour, with rounded corners, fill and soft shadow.</summary>
public class Image : Graphic
{
    /// <summary>None shows the plain colour.</summary>
    public Sprite? Sprite { get; set => Change(ref field, value, resizes: true); }

    /// <summary>Share of the picture that is shown, 0 to 1.</summary>
    public float Fill { get; set => Change(ref field, value); } = 1;

    public FillKind FillKind { get; set => Change(ref field, value); }

    /// <summary>Fits the picture inside the rectangle instead of stretching it.</summary>
    public bool KeepsAspect { get; set => Change(ref field, value); }

    /// <summary>Nine-slice borders in the sprite's pixels.</summary>
    public Padding Borders { get; set => Change(ref field, value); }

    public float PixelsPerUnitMultiplier { get; set => Change(ref field, value); } = 1;

    /// <summary>The rectangle takes the sprite's own size.</summary>
    public void TakeNativeSize()
    {
        if (Sprite is { } sprite) Node.Rect.SetSize(sprite.Rectangle.Size / PixelsPerUnitMultiplier);
    }
}

/// <summary>An image with a radius per corner; radii beyond half the height make a pill.</summary>
public sealed class RoundedImage : Image
{
    public Corners Radii { get; set => Change(ref field, value); } = new(48);
}

public readonly record struct Corners(float TopLeft, float TopRight, float BottomRight, float BottomLeft)
{
    public Corners(float all) : this(all, all, all, all) { }
}

/// <summary>Shows a texture, also a live one, or a part of it.</summary>
public sealed class RawImage : Graphic
{
    public Texture? Texture { get; set => Change(ref field, value); }

    /// <summary>Part of the texture, each value from 0 to 1.</summary>
    public Rectangle Part { get; set => Change(ref field, value); } = new(0, 0, 1, 1);

    public Corners Radii { get; set => Change(ref field, value); }
}

/// <summary>A soft shadow below the graphic of the same node.</summary>
public sealed class Shadow : Component, IUiComponent
{
    public Colour Colour { get; set; } = Colour.Hex("#16232E").WithAlpha(0.18f);
    public Vector2 Offset { get; set; } = new(0, -30);
    public float Softness { get; set; } = 100;
}

/// <summary>A line along the edge of the graphic of the same node.</summary>
public sealed class Border : Component, IUiComponent
{
    public Colour Colour { get; set; } = Colour.Hex("#EDE7DC");
    public float Width { get; set; } = 3;
}

/// <summary>Colours the graphic of the same node from one side to the other.</summary>
public sealed class Gradient : Component, IUiComponent
{
    public Colour From { get; set; }
    public Colour To { get; set; }

    /// <summary>0 runs from top to bottom, 90 from left to right.</summary>
    public float Angle { get; set; }
}

/// <summary>Cuts everything below it to its rectangle and corners.</summary>
public sealed class Mask : Component, IUiComponent
{
    public Corners Radii { get; set; }
}
