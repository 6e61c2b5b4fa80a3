using System.Numerics;
using Lumavo.Engine.Rendering;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>Text that stands in the 3D world, read by somebody who looks along +z; its size is the height of a line in metres.</summary>
[Content("WorldText")]
public sealed class WorldText : Renderer
{
    /// <summary>Height of the letters' square on the texture; long texts take less.</summary>
    private const float PixelsPerLetter = 80;

    private const float MostPixels = 2048;

    /// <summary>Width of the line round the letters.</summary>
    private const float LineShare = 0.05f;

    private Settings shown;
    private Rectangle place;
    private TextLayout? layout;
    private Texture? letters;
    private Mesh? surface;
    private Material? drawn;
    private (Material?, int) drawnFrom;

    private readonly record struct Settings(string Text, string Font, int Weight, float Size, Colour Colour, TextAlign Align, float Width, int MostLines);

    public WorldText() => CastsShadow = false;

    [Setting] public string Text { get; set; } = "";
    [Setting] public string Font { get; set; } = "Inter";
    [Setting] public int Weight { get; set; } = 600;
    [Setting] public float Size { get; set; } = 0.1f;
    [Setting] public Colour Colour { get; set; } = Colour.White;

    /// <summary>Which part of the text stands at the node: its start, middle or end.</summary>
    [Setting] public TextAlign Align { get; set; } = TextAlign.Centre;

    /// <summary>Width in metres at which lines break; 0 never breaks.</summary>
    [Setting] public float Width { get; set; }

    /// <summary>A longer text ends in dots; 0 shows it all.</summary>
    public int MostLines { get; set; }

    public override Bounds LocalBounds
    {
        get
        {
            Arrange();
            return new(new(place.Centre, 0), new(place.Size / 2, 0));
        }
    }

    internal override int ContentVersion => Now.GetHashCode();

    private Settings Now => new(Text, Font, Weight, Size, Colour, Align, Width, MostLines);

    internal override void Collect(DrawList list, Gpu gpu, in View view)
    {
        Arrange();
        if (layout is null) return;
        letters ??= Paint(layout);
        surface ??= Lay();
        list.Add(surface.OnGpu(gpu), 0, 6, WithLetters(letters), Node.WorldMatrix, WorldBounds.Centre, Overrides);
    }

    /// <summary>Breaks the text into lines and finds its rectangle in metres.</summary>
    private void Arrange()
    {
        if (shown == Now) return;
        shown = Now;
        letters?.DestroyNow();
        (letters, surface, layout, place) = (null, null, null, default);
        if (Text.Length == 0 || Size <= 0) return;

        var look = new TextLook { Font = Font, Weight = Weight, Size = PixelsPerLetter };
        float pixelsPerMetre = PixelsPerLetter / Size;
        var frame = Width > 0 ? TextFrame.Unbound with { Width = Width * pixelsPerMetre } : TextFrame.Unbound;
        if (MostLines > 0) frame = frame with { MaximumLines = MostLines, Shortens = true };
        layout = new TextLayout(Text, [new TextSpan(0, Text.Length, look)], frame);
        layout.Align(Align, layout.Size.X);
        var size = layout.Size * Size * layout.LineCount / layout.Size.Y;
        float left = Align switch { TextAlign.Left or TextAlign.Start or TextAlign.Justified => 0, TextAlign.Right or TextAlign.End => -size.X, _ => -size.X / 2 };
        place = new(left, -size.Y / 2, size.X, size.Y);
    }

    /// <summary>Red holds the letters, green the letters with a line round them.</summary>
    private static Texture Paint(TextLayout layout)
    {
        float scale = Math.Min(1, MostPixels / Math.Max(layout.Size.X, layout.Size.Y));
        int width = Math.Max(1, (int)MathF.Ceiling(layout.Size.X * scale)), height = Math.Max(1, (int)MathF.Ceiling(layout.Size.Y * scale));
        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        using var canvas = new SKCanvas(bitmap);
        canvas.Clear();
        canvas.Scale(width / layout.Size.X, -height / layout.Size.Y);
        canvas.Translate(0, -layout.Size.Y);
        layout.PaintOutline(canvas, new(0, 1, 0), PixelsPerLetter * LineShare * 2, int.MaxValue, null);
        layout.Paint(canvas, new(1, 1, 0), int.MaxValue, null);

        var texture = new Texture(width, height, mipmaps: true);
        texture.SetBytes(bitmap.GetPixelSpan());
        texture.Apply(makeUnreadable: true);
        return texture;
    }

    private Mesh Lay()
    {
        var mesh = Mesh.Quad();
        mesh.Positions = [new(place.Position, 0), new(place.X, place.Top, 0), new(place.Right, place.Top, 0), new(place.Right, place.Y, 0)];
        mesh.Colours = [Colour, Colour, Colour, Colour];
        mesh.Apply();
        return mesh;
    }

    /// <summary>A copy of the shared material that shows these letters.</summary>
    private Material WithLetters(Texture picture)
    {
        var shared = SharedMaterial.OrNull() ?? DefaultMaterials.Letters;
        if (drawn is null || drawnFrom != (shared, shared.Version))
        {
            drawn = new Material(shared);
            drawnFrom = (shared, shared.Version);
        }
        drawn.MainTexture = picture;
        return drawn;
    }
}
