using System.Numerics;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>Anything that paints into its node's rectangle: graphics and what lies under or over them.</summary>
public abstract class Visual : Component, IUiComponent
{
    /// <summary>Grows with every change that has to be painted.</summary>
    internal int PaintVersion { get; private set; }

    /// <summary>How it was painted last.</summary>
    internal PaintRecord? Record;

    /// <summary>Asks for a repaint of this rectangle.</summary>
    public void Repaint()
    {
        PaintVersion++;
        if (IsAttached) CanvasChanges.MarkContent(Node);
    }

    /// <summary>Paints into the node's rectangle: origin top-left, y down, in UI units.</summary>
    internal virtual void Paint(SKCanvas canvas, Vector2 size) { }

    /// <summary>How far it paints beyond the rectangle: left, top, right, bottom.</summary>
    internal virtual SKRect Overhang => SKRect.Empty;

    /// <summary>Whether its edges keep to whole pixels.</summary>
    internal virtual bool IsSnapped => true;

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

/// <summary>Something that changes how the graphic of the same node looks.</summary>
public abstract class Decoration : Visual
{
    /// <summary>The graphic that is decorated.</summary>
    private protected Graphic? Decorated
    {
        get
        {
            foreach (var component in Node.Components)
                if (component is Graphic graphic) return graphic;
            return null;
        }
    }

    protected override void OnEnabled() => Decorated?.Repaint();

    protected override void OnDisabled() => Decorated?.Repaint();
}
