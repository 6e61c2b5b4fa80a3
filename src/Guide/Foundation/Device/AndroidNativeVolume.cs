namespace Lumavo.UI;

/// <summary>How loud the device plays media.</summary>
public static class AndroidNativeVolume
{
    public static int GetDeviceMaxVolume() => Device.MediaVolumeSteps;

    /// <summary>From 0 to 1.</summary>
    public static float GetSystemVolume() => (float)Device.MediaVolume / GetDeviceMaxVolume();

    /// <summary>From 0 to 1, in the device's whole steps. The device shows its own bar with it.</summary>
    public static void SetSystemVolume(float volumeValue)
    {
        Device.MediaVolume = (int)(GetDeviceMaxVolume() * volumeValue);
        Device.ShowVolume();
    }
}
