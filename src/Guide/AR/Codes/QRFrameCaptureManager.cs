namespace Lumavo.AR;

/// <summary>A picture of the camera in shades of grey, a byte for each pixel, rows from the top down.</summary>
public sealed record GreyPicture(byte[] Pixels, int Width, int Height);

/// <summary>Hands out pictures of the camera for reading codes, only when somebody asks.</summary>
public sealed class QRFrameCaptureManager(ArCamera camera) : Component
{
    /// <summary>Halves the picture's sides.</summary>
    public bool useScaling;

    private byte[] lastCapturedPixels = [];

    /// <summary>None while the camera has no picture. It holds until the next one is asked for.</summary>
    public async Task<GreyPicture?> Capture()
    {
        using var image = Enabled ? camera.TakeImage() : null;
        if (image is null) return null;
        int part = useScaling ? 2 : 1;
        var wanted = new ArConversion { Width = image.Width / part, Height = image.Height / part, Format = TextureFormat.Alpha8, Mirror = ArMirror.UpsideDown };
        try
        {
            lastCapturedPixels = await image.Convert(wanted, lastCapturedPixels);
            return new GreyPicture(lastCapturedPixels, wanted.Width, wanted.Height);
        }
        catch (Exception error)
        {
            Logger.LogToUI(Logger.LogType.ARTracking, $"ConvertAsync image request failed with status {error.GetType().Name}");
            return null;
        }
    }
}
