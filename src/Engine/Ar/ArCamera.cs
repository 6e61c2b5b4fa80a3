using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Values of the light that the camera can estimate.</summary>
[Flags]
public enum ArLights
{
    None = 0, Brightness = 1, Temperature = 2, Correction = 4, MainDirection = 8, MainColour = 16, MainIntensity = 32, Harmonics = 64,
}

/// <summary>Estimated light; only what was requested is set.</summary>
public readonly record struct ArLight
{
    /// <summary>0 dark to 1 bright.</summary>
    public float? Brightness { get; init; }

    /// <summary>In kelvin.</summary>
    public float? Temperature { get; init; }

    public Colour? Correction { get; init; }

    /// <summary>The way the strongest light travels, in the world of the app.</summary>
    public Vector3? MainDirection { get; init; }

    public Colour? MainColour { get; init; }

    /// <summary>In lumens.</summary>
    public float? MainIntensity { get; init; }

    /// <summary>Nine colours of order 2.</summary>
    public Vector3[]? Harmonics { get; init; }
}

/// <summary>One picture of the camera, with all that a material needs to draw it.</summary>
public readonly record struct ArFrame()
{
    public required double Time { get; init; }

    /// <summary>Textures by the number of their property.</summary>
    public (int Property, Texture Texture)[] Textures { get; init; } = [];

    /// <summary>From screen to picture coordinates.</summary>
    public Matrix4x4? Display { get; init; }

    public Matrix4x4? Projection { get; init; }
    public string[] KeywordsOn { get; init; } = [];
    public string[] KeywordsOff { get; init; } = [];
    public ArLight Light { get; init; }
}

/// <summary>Moves its node with the device and hands out the camera's pictures, 30 a second.</summary>
public sealed class ArCamera : Component
{
    static ArCamera() => Host.OnReset(() => Current = null);

    public static ArCamera? Current { get; private set; }

    /// <summary>Nothing else is estimated.</summary>
    public ArLights RequestedLight { get; set; }

    public event Action<ArFrame>? Frame;

    /// <summary>The latest picture for the app's own eyes: the place without any content. Release it soon.</summary>
    public ArImage? TakeImage() => ArDevice.Current?.TakePicture() is { } picture ? new ArImage(picture) : null;

    internal void Place(Pose inSession)
    {
        var pose = ArOrigin.Current?.ToWorld(inSession) ?? inSession;
        Node.Position = pose.Position;
        Node.Rotation = pose.Rotation;
    }

    internal void Tell(ArFrame frame) => Frame.Raise(frame);

    protected override void OnEnabled() => Current = this;

    protected override void OnDisabled()
    {
        if (Current == this) Current = null;
    }
}

public enum ArMirror { None, LeftRight, UpsideDown }

/// <summary>How a camera picture shall be converted.</summary>
public sealed record ArConversion
{
    /// <summary>In pixels of the picture, origin at the bottom left; none takes all of it.</summary>
    public Rectangle? Part { get; init; }

    public int Width { get; init; }
    public int Height { get; init; }
    public TextureFormat Format { get; init; } = TextureFormat.Rgba32;
    public ArMirror Mirror { get; init; }

    public int ByteCount => Width * Height * Format switch { TextureFormat.Alpha8 => 1, TextureFormat.Rgb24 => 3, _ => 4 };
}

/// <summary>A camera picture in memory, to be released after use.</summary>
public sealed class ArImage(IArPicture picture) : IDisposable
{
    private IArPicture? picture = picture;

    public int Width { get; } = picture.Width;
    public int Height { get; } = picture.Height;

    /// <summary>Converts away from the main thread. The result starts at the bottom left unless it is mirrored.</summary>
    /// <param name="reuse">An older result that may be overwritten, if it has the right size.</param>
    public async Task<byte[]> Convert(ArConversion wanted, byte[]? reuse = null)
    {
        var source = picture ?? throw new ObjectDisposedException(nameof(ArImage));
        var (width, height) = (Width, Height);
        if (wanted.Width <= 0 || wanted.Height <= 0) wanted = wanted with { Width = width, Height = height };
        var pixels = await source.Read();
        return await Work.Run(() => Resample(pixels, width, height, wanted, reuse));
    }

    public void Dispose() => picture = null;

    private static byte[] Resample(byte[] pixels, int width, int height, ArConversion wanted, byte[]? reuse)
    {
        var part = wanted.Part ?? new Rectangle(0, 0, width, height);
        var result = reuse?.Length == wanted.ByteCount ? reuse : new byte[wanted.ByteCount];
        var at = 0;
        for (var row = 0; row < wanted.Height; row++)
        {
            var up = wanted.Mirror == ArMirror.UpsideDown ? wanted.Height - 1 - row : row;
            var y = height - 1 - Source(part.Y, part.Height, up, wanted.Height, height);
            for (var column = 0; column < wanted.Width; column++)
            {
                var across = wanted.Mirror == ArMirror.LeftRight ? wanted.Width - 1 - column : column;
                var from = (y * width + Source(part.X, part.Width, across, wanted.Width, width)) * 4;
                at = Write(result, at, pixels, from, wanted.Format);
            }
        }
        return result;
    }

    private static int Source(float start, float length, int index, int count, int limit) =>
        Math.Clamp((int)(start + (index + 0.5f) * length / count), 0, limit - 1);

    private static int Write(byte[] to, int at, byte[] from, int index, TextureFormat format)
    {
        if (format == TextureFormat.Alpha8)
        {
            to[at] = (byte)((from[index] * 54 + from[index + 1] * 183 + from[index + 2] * 19) >> 8);
            return at + 1;
        }
        to[at] = from[index];
        to[at + 1] = from[index + 1];
        to[at + 2] = from[index + 2];
        if (format == TextureFormat.Rgb24) return at + 3;
        to[at + 3] = 255;
        return at + 4;
    }
}
