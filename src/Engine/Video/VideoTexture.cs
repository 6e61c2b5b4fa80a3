using System.Numerics;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>The picture of a video. It keeps the decoder's planes; colours are made of them when somebody looks.</summary>
internal sealed class VideoTexture(int width, int height, bool isHighDefinition) : Texture(width, height)
{
    /// <summary>Where the processor has to do the graphics card's work, larger pictures are coloured smaller.</summary>
    private const int LongestSideInSoftware = 960;

    private static readonly List<VideoTexture> Changed = [];

    private readonly Vector4[] colours = MakeColours(isHighDefinition);
    private VideoFrame? frame;
    private GpuTexture[] planes = [];
    private GpuTarget? drawn;
    private byte[]? pixels;

    static VideoTexture() => Host.OnReset(Changed.Clear);

    /// <summary>Where to draw instead of into a picture of its own.</summary>
    public RenderTexture? Target { get; set; }

    private protected override byte[] Pixels => pixels ??= MakePixels();

    /// <summary>Takes over the frame, which ends when the next one comes.</summary>
    public void Show(VideoFrame next)
    {
        frame?.Dispose();
        frame = next;
        pixels = null;
        MarkChanged();
        if (!Changed.Contains(this)) Changed.Add(this);
    }

    /// <summary>
    /// Turns the planes of new frames into colours, before anything that may show them is drawn. A film's first picture takes
    /// long: when several begin together, they may take turns, one a frame.
    /// </summary>
    public static void DrawChanged(Gpu gpu, Passes passes, bool takingTurns = false)
    {
        bool mayBegin = true;
        for (int i = 0; i < Changed.Count; i++)
        {
            var texture = Changed[i];
            bool begins = texture.planes.Length == 0;
            if (texture.frame != null && begins && !mayBegin) continue;
            if (texture.frame != null) texture.Draw(gpu, passes);
            if (begins) texture.MarkChanged();
            mayBegin &= !begins || !takingTurns;
            Changed.RemoveAt(i--);
        }
    }

    /// <summary>The very first picture takes longer still, while the driver builds the program for it. Call it before there is a film.</summary>
    public static void Prepare(Gpu gpu, Passes passes)
    {
        const int side = 6;
        var texture = new VideoTexture(side, side, isHighDefinition: false) { frame = new VideoFrame(side, side, time: 0) };
        texture.Draw(gpu, passes);
        texture.DestroyNow();
    }

    internal override GpuTexture OnGpu(Gpu gpu) => drawn?.Colour ?? gpu.Clear;

    private protected override void OnDestroyNow()
    {
        base.OnDestroyNow();
        frame?.Dispose();
        frame = null;
        pixels = null;
        Forget();
    }

    private void Forget()
    {
        foreach (var plane in planes) plane.Dispose();
        drawn?.Dispose();
        (planes, drawn) = ([], null);
    }

    private void Draw(Gpu gpu, Passes passes)
    {
        if (planes.Length == 0 || planes[0].Gpu != gpu)
        {
            Forget();
            planes =
            [
                new(gpu, Width, Height, PixelLayout.R8),
                new(gpu, frame!.ColourWidth, frame.ColourHeight, PixelLayout.R8),
                new(gpu, frame.ColourWidth, frame.ColourHeight, PixelLayout.R8),
            ];
        }
        planes[0].Upload(frame!.Brightness);
        planes[1].Upload(frame.Blue);
        planes[2].Upload(frame.Red);

        var target = Target.OrNull()?.OnGpuTarget(gpu) ?? (drawn ??= MakeTarget(gpu));
        var before = gpu.Target;
        target.Bind();
        passes.Colour(planes, colours);
        target.Finish();
        gpu.Target = before;
    }

    private GpuTarget MakeTarget(Gpu gpu)
    {
        var share = gpu.IsSoftware ? Math.Min(1, LongestSideInSoftware / (float)Math.Max(Width, Height)) : 1;
        return new GpuTarget(gpu, Math.Max(1, (int)(Width * share)), Math.Max(1, (int)(Height * share)), hasDepth: false);
    }

    /// <summary>The same on the CPU, for those who read pixels: RGBA from the bottom row up.</summary>
    private byte[] MakePixels()
    {
        var made = new byte[Width * Height * 4];
        if (frame == null) return made;
        for (var y = 0; y < Height; y++)
        {
            var row = made.AsSpan((Height - 1 - y) * Width * 4, Width * 4);
            var bright = frame.Brightness.Slice(y * Width, Width);
            var half = y / 2 * frame.ColourWidth;
            for (var x = 0; x < Width; x++)
            {
                var mixed = new Vector4(bright[x] / 255f, frame.Blue[half + x / 2] / 255f, frame.Red[half + x / 2] / 255f, 1);
                for (var part = 0; part < 3; part++) row[4 * x + part] = (byte)(Math.Clamp(Vector4.Dot(colours[part], mixed), 0, 1) * 255 + 0.5f);
                row[4 * x + 3] = 255;
            }
        }
        return made;
    }

    /// <summary>One row each for red, green and blue: their shares of brightness, blue difference, red difference and 1.</summary>
    private static Vector4[] MakeColours(bool isHighDefinition)
    {
        const float bright = 255f / 219, black = 16f / 255, middle = 128f / 255;
        var (red, greenOfRed, greenOfBlue, blue) = isHighDefinition ? (1.7927f, 0.5329f, 0.2132f, 2.1124f) : (1.5960f, 0.8130f, 0.3918f, 2.0172f);
        return
        [
            new(bright, 0, red, -bright * black - red * middle),
            new(bright, -greenOfBlue, -greenOfRed, -bright * black + (greenOfBlue + greenOfRed) * middle),
            new(bright, blue, 0, -bright * black - blue * middle),
        ];
    }
}
