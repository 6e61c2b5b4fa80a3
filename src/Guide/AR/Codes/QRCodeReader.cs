using ZXing;
using ZXing.Common;

namespace Lumavo.AR;

/// <summary>Looks for QR codes in the camera's pictures, three times a second and away from the main thread.</summary>
public sealed class QRCodeReader : Singleton<QRCodeReader>
{
    private const double TimeToAim = 1, Pause = 0.33;

    /// <summary>Counts the times of scanning; a loop of an older one ends by itself.</summary>
    private int scan;

    public bool isScanning { get; private set; }

    /// <summary>The last text that was read, until somebody takes it away; "" for none.</summary>
    public string lastResult = "";

    private static QRFrameCaptureManager? Frames => Global.Instance.arSetupManager.OrNull()?.qrFrameCaptureManager;

    public void StartScanning()
    {
        if (isScanning) return;
        Logger.LogToUI(Logger.LogType.ARTracking, "starting to scan for QR codes");
        isScanning = true;
        if (Frames is { } frames) frames.Enabled = true;
        int number = ++scan;
        MainThread.Run(() => Scan(number));
    }

    public void StopScanning()
    {
        if (!isScanning) return;
        Logger.LogToUI(Logger.LogType.ARTracking, "stopping to scan for QR codes");
        isScanning = false;
        lastResult = "";
        if (Frames is { } frames) frames.Enabled = false;
    }

    private async Task Scan(int number)
    {
        await Clock.Delay(TimeToAim);
        while (isScanning && number == scan)
        {
            if (await Look() is { } text && isScanning && number == scan) lastResult = text;
            await Clock.Delay(Pause);
        }
    }

    private static async Task<string?> Look()
    {
        if (Frames is not { } frames || await frames.Capture() is not { } picture) return null;
        bool mayBeInverted = Global.Instance.settings.useInvertedQRCodes;
        try
        {
            return await Work.Run(() => Decode(picture, mayBeInverted));
        }
        catch (Exception error)
        {
            // Some pictures confuse the decoder; the next one comes at once.
            Logger.LogToUI(Logger.LogType.ARTracking, $"a picture could not be searched for codes: {error.Message}");
            return null;
        }
    }

    internal static string? Decode(GreyPicture picture, bool mayBeInverted) => new BarcodeReaderGeneric
    {
        AutoRotate = true,
        Options = new DecodingOptions { PossibleFormats = [BarcodeFormat.QR_CODE], TryHarder = true, TryInverted = mayBeInverted },
    }.Decode(new RGBLuminanceSource(picture.Pixels, picture.Width, picture.Height, RGBLuminanceSource.BitmapFormat.Gray8))?.Text;
}
