using System.Numerics;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>Anything that a canvas shows. Changing a property repaints only this rectangle.</summary>
public abstract class Graphic : Visual
{
    [Setting] public Colour Colour { get; set => Change(ref field, value); } = Colour.White;

    /// <summary>Multiplied with the colour while painting: how controls show their state.</summary>
    internal Colour Tint { get; set => Change(ref field, value); } = Colour.White;

    /// <summary>The colour as it is painted.</summary>
    internal Colour Ink => Colour * Tint;

    /// <summary>Whether touches stop here.</summary>
    [Setting] public bool TakesTouches { get; set; } = true;

    /// <summary>Draws on the GPU with this material instead of being painted; texts are painted in its face and outline colours.</summary>
    [Setting] public Material? Material { get; set => Change(ref field, value); }

    /// <summary>Whether a touch in its own space stops here; pictures may have holes.</summary>
    internal virtual bool IsTouchedAt(Vector2 place) => TakesTouches;

    /// <summary>The outline's corners, for shadows and borders.</summary>
    internal virtual Corners Shape => default;

    /// <summary>Whether nothing behind its shape can be seen.</summary>
    internal virtual bool IsOpaque => false;

    /// <summary>The texture that is shown, if any.</summary>
    internal virtual Texture? Source => null;

    /// <summary>The part of it that is shown, 0 to 1 from the bottom left.</summary>
    internal virtual Rectangle SourcePart => new(0, 0, 1, 1);

    /// <summary>Whether the GPU draws it instead of the painter.</summary>
    internal virtual bool IsLive => Material.Exists() || Source.OrNull() is { } texture && Pictures.IsLive(texture);

    /// <summary>The paint for this graphic's surface: its colour or the gradient on the same node.</summary>
    private protected SKPaint Brush(Vector2 size)
    {
        foreach (var component in Node.Components)
            if (component is Gradient { IsEnabledNow: true } gradient) return Brushes.Of(gradient.ToShader(size, Ink));
        return Brushes.Of(Ink);
    }
}

/// <summary>Catches touches and shows nothing.</summary>
[Content("TouchSurface")]
public sealed class TouchSurface : Graphic;

/// <summary>Painted by the app itself, in UI units, origin top-left.</summary>
public sealed class Painting : Graphic
{
    public Action<SKCanvas, Vector2>? Painter { get; set => Change(ref field, value); }

    internal override void Paint(SKCanvas canvas, Vector2 size)
    {
        try
        {
            Painter?.Invoke(canvas, size);
        }
        catch (Exception error)
        {
            Log.Exception(error);
        }
    }
}

public readonly record struct Corners(float TopLeft, float TopRight, float BottomRight, float BottomLeft)
{
    public Corners(float all) : this(all, all, all, all) { }

    internal bool IsSquare => TopLeft <= 0 && TopRight <= 0 && BottomRight <= 0 && BottomLeft <= 0;

    /// <summary>Radii that fit: no corner is larger than half the shorter side.</summary>
    internal Corners Within(Vector2 size)
    {
        float most = Math.Max(0, Math.Min(size.X, size.Y) / 2);
        return new(Math.Clamp(TopLeft, 0, most), Math.Clamp(TopRight, 0, most), Math.Clamp(BottomRight, 0, most), Math.Clamp(BottomLeft, 0, most));
    }

    internal Corners Grown(float by) => new(Grown(TopLeft, by), Grown(TopRight, by), Grown(BottomRight, by), Grown(BottomLeft, by));

    private static float Grown(float radius, float by) => radius <= 0 ? 0 : Math.Max(0, radius + by);
}

/// <summary>Cuts everything below it to its rectangle and corners.</summary>
[Content("Mask")]
public sealed class Mask : Visual
{
    [Setting] public Corners Radii { get; set => Change(ref field, value); }

    internal readonly Veil Veil = new();
}
