using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>A soft shadow below the graphic of the same node.</summary>
[Content("Shadow")]
public sealed class Shadow : Decoration
{
    [Setting] public Colour Colour { get; set => Change(ref field, value); } = Colour.Hex("#16232E").WithAlpha(0.18f);
    [Setting] public Vector2 Offset { get; set => Change(ref field, value); } = new(0, -30);
    [Setting] public float Softness { get; set => Change(ref field, value); } = 100;

    internal override SKRect Overhang
    {
        get
        {
            float reach = Softness * SoftShadows.Reach;
            return new(Math.Max(0, reach - Offset.X), Math.Max(0, reach + Offset.Y), Math.Max(0, reach + Offset.X), Math.Max(0, reach - Offset.Y));
        }
    }

    internal override void Paint(SKCanvas canvas, Vector2 size)
    {
        if (Colour.A <= 0) return;
        var graphic = Decorated;
        SoftShadows.Paint(canvas, size, graphic?.Shape ?? default, Offset with { Y = -Offset.Y }, Softness, Colour, graphic is { IsOpaque: true });
    }
}

/// <summary>A line along the inner edge of the graphic of the same node.</summary>
[Content("Border")]
public sealed class Border : Decoration
{
    [Setting] public Colour Colour { get; set => Change(ref field, value); } = Colour.Hex("#EDE7DC");
    [Setting] public float Width { get; set => Change(ref field, value); } = 3;

    /// <summary>The length of each stroke of a broken line; 0 draws a whole one.</summary>
    [Setting] public float Dash { get; set => Change(ref field, value); }

    internal override void Paint(SKCanvas canvas, Vector2 size)
    {
        // Thinner than a pixel it would only look pale.
        float width = Math.Max(Width, 1 / Math.Max(0.01f, canvas.TotalMatrix.ScaleX));
        var inner = size - new Vector2(width * 2);
        if (Width <= 0 || Colour.A <= 0) return;
        var shape = (Decorated?.Shape ?? default).Within(size);
        using var outside = Shapes.Outline(new(0, 0, size.X, size.Y), shape);
        if (inner.X <= 0 || inner.Y <= 0)
        {
            canvas.DrawRoundRect(outside, Brushes.Of(Colour));
            return;
        }
        if (Dash > 0)
        {
            using var middle = Shapes.Outline(new(width / 2, width / 2, size.X - width / 2, size.Y - width / 2), shape.Grown(-width / 2));
            using var strokes = SKPathEffect.CreateDash([Dash, Dash], 0);
            using var pen = new SKPaint { IsAntialias = true, Style = SKPaintStyle.Stroke, StrokeWidth = width, Color = Colour.ToSkia(), PathEffect = strokes };
            canvas.DrawRoundRect(middle, pen);
            return;
        }
        using var inside = Shapes.Outline(new(width, width, size.X - width, size.Y - width), shape.Grown(-width));
        canvas.DrawRoundRectDifference(outside, inside, Brushes.Of(Colour));
    }
}

/// <summary>Colours the graphic of the same node from one side to the other.</summary>
[Content("Gradient")]
public sealed class Gradient : Decoration
{
    /// <summary>More than one can tell apart.</summary>
    private const int ColoursOfStrip = 512;

    [Setting] public Colour From { get; set => Change(ref field, value); } = Colour.White;
    [Setting] public Colour To { get; set => Change(ref field, value); } = Colour.White;

    /// <summary>Colours that it passes through, at even distances.</summary>
    public IReadOnlyList<Colour> Between { get; set => Change(ref field, value); } = [];

    /// <summary>0 runs from top to bottom, 90 from left to right.</summary>
    [Setting] public float Angle { get; set => Change(ref field, value); }

    /// <summary>The colour at a share of the way.</summary>
    public Colour At(float share)
    {
        float step = Math.Clamp(share, 0, 1) * (Between.Count + 1);
        int first = Math.Min((int)step, Between.Count);
        return Colour.Mix(Stop(first), Stop(first + 1), step - first);
    }

    private protected override void OnChanged(bool resizes)
    {
        if (IsAttached) Decorated?.Repaint();
    }

    private Colour Stop(int place) => place == 0 ? From : place <= Between.Count ? Between[place - 1] : To;

    internal SKShader ToShader(Vector2 size, Colour tint)
    {
        if (Angle % 90 == 0) return ToStrip(size, tint);
        float radians = Angle * MathF.PI / 180;
        var way = new Vector2(MathF.Sin(radians), MathF.Cos(radians));
        var reach = way * (MathF.Abs(way.X * size.X) + MathF.Abs(way.Y * size.Y)) / 2;
        var from = size / 2 - reach;
        var to = size / 2 + reach;
        var colours = Enumerable.Range(0, Between.Count + 2).Select(place => (Stop(place) * tint).ToSkia());
        return SKShader.CreateLinearGradient(new(from.X, from.Y), new(to.X, to.Y), [.. colours], SKShaderTileMode.Clamp);
    }

    /// <summary>A line of colours stretched over the whole: many times quicker than to work out each pixel.</summary>
    private SKShader ToStrip(Vector2 size, Colour tint)
    {
        bool isUpright = Angle % 180 == 0, isTurned = (Angle % 360 + 360) % 360 >= 180;
        Span<uint> colours = stackalloc uint[ColoursOfStrip];
        for (int i = 0; i < colours.Length; i++)
        {
            float share = (i + 0.5f) / colours.Length;
            colours[i] = (uint)SKPMColor.PreMultiply((At(isTurned ? 1 - share : share) * tint).ToSkia());
        }
        var info = new SKImageInfo(isUpright ? 1 : colours.Length, isUpright ? colours.Length : 1, SKImageInfo.PlatformColorType, SKAlphaType.Premul);
        using var strip = SKImage.FromPixelCopy(info, MemoryMarshal.AsBytes(colours));
        var stretch = SKMatrix.CreateScale(size.X / info.Width, size.Y / info.Height);
        return strip.ToShader(SKShaderTileMode.Clamp, SKShaderTileMode.Clamp, new SKSamplingOptions(SKFilterMode.Nearest), stretch);
    }
}
