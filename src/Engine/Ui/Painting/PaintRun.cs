using System.Numerics;
using Lumavo.Engine.Rendering;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>Everything that decides how a visual is painted; as long as it is equal, nothing has to be done.</summary>
/// <param name="Place">From the rectangle's top left, y down, to the layer's pixels.</param>
internal readonly record struct PaintState(int Version, Matrix3x2 Place, Vector2 Size, Corners Shape, Veil? Veil, int VeilVersion);

/// <summary>Where and how a visual was painted last.</summary>
internal sealed class PaintRecord
{
    public PaintRun? Run;
    public int Round, Order;
    public PaintState State;
    public SKRectI Bounds;
}

/// <summary>Visuals that follow each other on one surface. Only what changed is painted and sent to the GPU.</summary>
internal sealed class PaintRun : IDisposable
{
    /// <summary>Surfaces grow in such steps, so that they rarely have to.</summary>
    private const int Step = 64;

    private readonly ChangedPixels unpainted = new(), unsent = new();
    private readonly List<Veil> open = [];
    private List<(Visual Visual, SKRectI Bounds)> visuals = [], before = [];
    private int lastOrder;
    private SKBitmap? pixels;
    private (nint Start, nuint Size) memory;
    private SKCanvas? canvas;
    private GpuTexture? texture;
    private SmallerCopies? smaller;

    /// <summary>The pixels that the visuals touch.</summary>
    public SKRectI Content { get; private set; }

    /// <summary>The pixels that the surface holds.</summary>
    public SKRectI Area { get; private set; }

    /// <summary>The pixels that there is anything in, as rectangles that lie below each other.</summary>
    public PixelBands Bands { get; } = new();

    public SKBitmap? Bitmap => pixels;

    /// <summary>Pixels painted since the program started, for tests and measurements.</summary>
    public static long PaintedPixels { get; private set; }

    public void Begin()
    {
        (visuals, before) = (before, visuals);
        visuals.Clear();
        Content = default;
        lastOrder = -1;
    }

    /// <summary>Takes the next visual and notes what differs from the last time.</summary>
    public void Add(Visual visual, in PaintState state, SKRectI bounds, int round)
    {
        var last = visual.Record ??= new PaintRecord();
        bool wasHere = last.Run == this && last.Round != round;
        if (!wasHere || last.Order <= lastOrder || last.State != state)
        {
            if (wasHere) unpainted.Add(last.Bounds);
            unpainted.Add(bounds);
        }
        if (wasHere) lastOrder = Math.Max(lastOrder, last.Order);
        (last.Run, last.Round, last.Order, last.State, last.Bounds) = (this, round, visuals.Count, state, bounds);
        visuals.Add((visual, bounds));
        Content = Pixels.Joined(Content, bounds);
    }

    /// <summary>Whatever was here the last time and didn't come again has to be wiped out.</summary>
    public void End(int round)
    {
        foreach (var (visual, bounds) in before)
        {
            var record = visual.Record!;
            if (record.Run == this && record.Round == round) continue;
            unpainted.Add(bounds);
            // Or it would count as painted when it comes back.
            if (record.Run == this) record.Run = null;
        }
        before.Clear();
        Bands.Begin(Content);
        foreach (var (_, bounds) in visuals) Bands.Add(bounds);
        Bands.End();
        if (visuals.Count == 0) Dispose();
    }

    /// <summary>Makes sure that what can be seen is painted.</summary>
    public void Paint(SKRectI view)
    {
        var needed = Pixels.Shared(Content, view);
        if (needed.IsEmpty && pixels is null)
        {
            unpainted.Clear();
            return;
        }
        if (!Pixels.Contains(Area, needed)) Cover(view);
        if (unpainted.IsEmpty || canvas is null) return;
        for (int i = 0; i < unpainted.Count; i++) Paint(canvas, Pixels.Shared(unpainted[i], Area));
        unpainted.Clear();
    }

    /// <summary>The surface on the GPU, with all that changed since the last call.</summary>
    /// <param name="shrinks">It may be shown much smaller than it is painted, from afar.</param>
    public GpuTexture? OnGpu(Gpu gpu, bool shrinks)
    {
        if (pixels is null) return null;
        if (texture is null || texture.Gpu != gpu || (texture.Width, texture.Height) != (pixels.Width, pixels.Height))
        {
            texture?.Dispose();
            smaller?.Dispose();
            texture = new GpuTexture(gpu, pixels.Width, pixels.Height, mipmaps: shrinks) { IsTopFirst = true, IsPremultiplied = true };
            smaller = shrinks ? new(pixels.Width, pixels.Height) : null;
            unsent.Clear();
            unsent.Add(Area);
        }
        if (unsent.IsEmpty) return texture;
        bool isBlueFirst = pixels.ColorType == SKColorType.Bgra8888;
        for (int i = 0; i < unsent.Count; i++)
        {
            var part = Pixels.Shared(unsent[i], Area);
            if (part.IsEmpty) continue;
            part.Offset(-Area.Left, -Area.Top);
            var start = pixels.GetPixels() + part.Top * pixels.RowBytes + part.Left * 4;
            texture.Upload(part.Left, part.Top, part.Width, part.Height, start, pixels.RowBytes, isBlueFirst);
            smaller?.Send(part, pixels.GetPixels(), texture, isBlueFirst);
        }
        unsent.Clear();
        return texture;
    }

    public void Dispose()
    {
        canvas?.Dispose();
        pixels?.Dispose();
        texture?.Dispose();
        smaller?.Dispose();
        SurfaceMemory.Return(memory);
        (canvas, pixels, texture, smaller, memory, Area) = (null, null, null, null, default, default);
        unpainted.Clear();
    }

    /// <summary>Makes a surface for what is seen now and may be seen soon; what was painted already is taken along.</summary>
    private void Cover(SKRectI view)
    {
        int marginX = view.Width / 2, marginY = view.Height / 2;
        bool isSmall = Content.Width <= view.Width + marginX && Content.Height <= view.Height + marginY;
        var wanted = isSmall ? Content : Pixels.Shared(Content, new(view.Left - marginX, view.Top - marginY, view.Right + marginX, view.Bottom + marginY));
        var area = new SKRectI(Down(wanted.Left), Down(wanted.Top), -Down(-wanted.Right), -Down(-wanted.Bottom));

        var (oldPixels, oldCanvas, oldArea, oldMemory) = (pixels, canvas, Area, memory);
        var info = new SKImageInfo(area.Width, area.Height, SKImageInfo.PlatformColorType, SKAlphaType.Premul);
        memory = SurfaceMemory.Rent(info.BytesSize);
        pixels = new SKBitmap();
        pixels.InstallPixels(info, memory.Start);
        canvas = new SKCanvas(pixels);
        canvas.Clear(SKColor.Empty);
        Area = area;
        var kept = Pixels.Shared(oldArea, area);
        if (oldPixels is not null && !kept.IsEmpty)
        {
            using var source = new SKPaint { BlendMode = SKBlendMode.Src };
            canvas.DrawBitmap(oldPixels, oldArea.Left - area.Left, oldArea.Top - area.Top, SKSamplingOptions.Default, source);
        }
        oldCanvas?.Dispose();
        oldPixels?.Dispose();
        SurfaceMemory.Return(oldMemory);
        unsent.Clear();
        unsent.Add(area);
        AddAround(kept, area);

        static int Down(int value) => (int)Math.Floor(value / (double)Step) * Step;
    }

    private void AddAround(SKRectI kept, SKRectI area)
    {
        if (kept.IsEmpty)
        {
            unpainted.Clear();
            unpainted.Add(area);
            return;
        }
        unpainted.Add(Valid(area.Left, area.Top, area.Right, kept.Top));
        unpainted.Add(Valid(area.Left, kept.Bottom, area.Right, area.Bottom));
        unpainted.Add(Valid(area.Left, kept.Top, kept.Left, kept.Bottom));
        unpainted.Add(Valid(kept.Right, kept.Top, area.Right, kept.Bottom));

        static SKRectI Valid(int left, int top, int right, int bottom) => left < right && top < bottom ? new(left, top, right, bottom) : default;
    }

    private void Paint(SKCanvas canvas, SKRectI part)
    {
        if (part.IsEmpty) return;
        PaintedPixels += Pixels.AreaOf(part);
        var toSurface = Matrix3x2.CreateTranslation(-Area.Left, -Area.Top);
        canvas.Save();
        canvas.ResetMatrix();
        canvas.ClipRect(new(part.Left - Area.Left, part.Top - Area.Top, part.Right - Area.Left, part.Bottom - Area.Top));
        canvas.Clear(SKColor.Empty);
        foreach (var (visual, bounds) in visuals)
        {
            if (!Pixels.Touch(bounds, part)) continue;
            var record = visual.Record!;
            Enter(canvas, record.State.Veil, toSurface);
            canvas.SetMatrix((record.State.Place * toSurface).ToSkia());
            visual.Paint(canvas, record.State.Size);
        }
        Enter(canvas, null, toSurface);
        canvas.Restore();
        unsent.Add(part);
    }

    /// <summary>Lifts the veils that don't hang over the next visual and lowers those that do.</summary>
    private void Enter(SKCanvas canvas, Veil? veil, in Matrix3x2 toSurface)
    {
        while (open.Count > 0 && (veil is null || !veil.IsWithin(open[^1])))
        {
            canvas.Restore();
            open.RemoveAt(open.Count - 1);
        }
        if (veil is not null && (open.Count == 0 || open[^1] != veil)) Lower(canvas, veil, toSurface);
    }

    private void Lower(SKCanvas canvas, Veil veil, in Matrix3x2 toSurface)
    {
        if (veil.Outer is { } outer && !open.Contains(outer)) Lower(canvas, outer, toSurface);
        if (veil.IsMask)
        {
            canvas.Save();
            canvas.SetMatrix((veil.ToPixels * toSurface).ToSkia());
            Shapes.Clip(canvas, new(0, 0, veil.Area.Width, veil.Area.Height), veil.Radii.Within(veil.Area.Size));
        }
        else canvas.SaveLayer(Brushes.Of(Colour.White.WithAlpha(veil.Alpha)));
        open.Add(veil);
    }
}
