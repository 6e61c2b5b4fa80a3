namespace Lumavo.AR;

/// <summary>A picture of the camera in shades of grey, a byte for each pixel, rows from the top down.</summary>
public sealed record GreyPicture(byte[] Pixels, int Width, int Height);

/// <summary>Hands out pictures of the camera for reading codes, only when somebody asks.</summary>
public sealed class QRFrameCaptureManager(ArCamera camera) : Component
{
    /// <summary>Halves the picture's sides.</summary>
    public bool useScaling;

    /// <summary>None while the camera has no picture.</summary>
    public async Task<GreyPicture?> Capture()
    {
        using var image = camera.TakeImage();
        if (image is null) return null;
        int part = useScaling ? 2 : 1;
        var wanted = new ArConversion { Width = image.Width / part, Height = image.Height / part, Format = TextureFormat.Alpha8, Mirror = ArMirror.UpsideDown };
        return new GreyPicture(await image.Convert(wanted), wanted.Width, wanted.Height);
    }
}
