/*
 * Sorts devices by the shape and size of their screen and by their speed. The static methods read
 * the screen afresh at each call and go through TypeOf, which tells a tablet by its ratio and its
 * diagonal in inches. Speed is judged by an instance instead, for its public fields hold the
 * thresholds.
 */
namespace Lumavo.General;

/// <summary>Sizes of screen for which layouts keep a scale of their own.</summary>
public enum MobileDeviceClassByScreen
{
    iPhoneSE1 = 0,
    iPhone6sToXR = 1,
    iPhone6sPTo11 = 2,
    iPhoneXXS13 = 3,
    iPhoneXSMaxTo13Max = 4,
    iPadMini = 5,
    iPadPro = 6,
}

/// <summary>Tells phones from tablets and fast devices from slow ones.</summary>
public sealed class MobileDeviceInfo
{
    public enum MobileDeviceType
    {
        Tablet = 0,
        Phone = 1,
    }

    public int minimumAvailableRAMinMB = 2048;
    public int minimumGraphicsShaderLevel = 35;
    public int minimumProcessorCores = 6;
    public int minimumProcessorFrequencyInMHZ = 2600;
    /// <summary>
    /// Counts on handheld devices only; others pass without ASTC.
    /// </summary>
    public bool requireASTCSupport = true;
    public bool requireComputeShaderSupport;
    /// <summary>
    /// Holds the latest verdict of IsFastDevice, and is false until that has been called.
    /// </summary>
    public bool isFastDevice;

    public static MobileDeviceType GetDeviceType() =>
        TypeOf(Screen.Width, Screen.Height, AdjustedScreenDPI());

    public static MobileDeviceType TypeOf(int width, int height, float dpi)
    {
        // A screen without a size has no ratio to judge, so it passes for a phone.
        if (width == 0 || height == 0) return MobileDeviceType.Phone;
        float ratio = (float)Math.Max(width, height) / Math.Min(width, height);
        // Both must hold. 2048 x 1536 at 264 dpi has a ratio of 1.33 and a diagonal of 9.7 inches:
        // a tablet. 1920 x 1080 at 400 dpi passes the ratio with 1.778 but measures only 5.5
        // inches: a phone.
        return ratio <= 1.78f && Diagonal(width, height, dpi) > 6.8f ? MobileDeviceType.Tablet : MobileDeviceType.Phone;
    }

    public static float DeviceDiagonalSizeInInches() => Diagonal(Screen.Width, Screen.Height, AdjustedScreenDPI());

    public static float AdjustedScreenDPI() => Screen.Dpi;

    /// <summary>
    /// Tablets are settled first, so the height only divides phones: 1920 still gives iPhone6sToXR,
    /// 1921 gives iPhoneXXS13.
    /// </summary>
    public static MobileDeviceClassByScreen GetDeviceClassByScreenSize(MobileDeviceClassByScreen fallback = default) =>
        GetDeviceType() == MobileDeviceType.Tablet ? MobileDeviceClassByScreen.iPadMini
        : Screen.Height <= 1920 ? MobileDeviceClassByScreen.iPhone6sToXR
        : MobileDeviceClassByScreen.iPhoneXXS13;

    public static bool IsHumanOcclusionSupported() => ArOcclusion.SupportsPeople;

    public static bool IsEnvironmentOcclusionSupported() => ArOcclusion.SupportsEnvironment;

    /// <summary>Judges the device anew, and switches blurred panels off on a slow one.</summary>
    public bool IsFastDevice()
    {
        // One missed threshold is enough to make a device slow; a value equal to its minimum
        // passes.
        isFastDevice = Device.ShaderLevel >= minimumGraphicsShaderLevel
            && Device.Cores >= minimumProcessorCores
            && Device.MemoryMegabytes >= minimumAvailableRAMinMB
            && Device.CoreMegahertz >= minimumProcessorFrequencyInMHZ
            && (!requireComputeShaderSupport || Device.SupportsCompute)
            && (!requireASTCSupport || !Device.IsHandheld || Device.SupportsAstc);
        if (!isFastDevice) Shader.SetGlobal("_BlurDisabled", 1);
        return isFastDevice;
    }

    /// <summary>
    /// Turns pixels into inches along each side, then applies Pythagoras: 1200 x 1600 at 400 dpi is
    /// 3 by 4 inches, so 5.
    /// </summary>
    private static float Diagonal(int width, int height, float dpi) => MathF.Sqrt(MathF.Pow(width / dpi, 2) + MathF.Pow(height / dpi, 2));
}
