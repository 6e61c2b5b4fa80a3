namespace Lumavo.General;

/// <summary>Keeps content from taking more memory than a device of this size can spare. Sizes are in MiB.</summary>
public static class NativeMemoryUsage
{
    private static int Budget => Math.Max(0, GetDeviceMaxMemory());

    public static long GetMemoryUsage() => Device.MemoryInUse / 1048576;

    public static bool IsMemoryAvailable(long additionalMemNeeded) => GetMemoryUsage() + additionalMemNeeded < Budget;

    public static bool HasEnoughMemoryForAmount(long memoryAmount) => memoryAmount < Budget;

    public static int GetDeviceMaxMemory() => Device.MemoryMegabytes / 2 + 200;
}
