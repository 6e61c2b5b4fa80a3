namespace Lumavo.Engine;

public enum DevicePermission { Location, Camera, Microphone, AlbumRead, AlbumWrite }

public enum PermissionState { NotAsked, Granted, Denied, DeniedForGood }

/// <summary>What the visitor lets the app do.</summary>
public static class Permissions
{
    public static PermissionState StateOf(DevicePermission permission) => throw new NotImplementedException();

    /// <summary>Shows the device's prompt, one at a time; the second refusal is for good.</summary>
    public static Task<PermissionState> Ask(DevicePermission permission) => throw new NotImplementedException();

    /// <summary>The device's page where the visitor changes them later.</summary>
    public static void OpenSettings() => throw new NotImplementedException();

    /// <summary>For the settings page, the simulation panel and tests.</summary>
    public static void Set(DevicePermission permission, PermissionState state) => throw new NotImplementedException();

    public static event Action<DevicePermission>? Changed;

    private static void Tell(DevicePermission permission) => Changed.Raise(permission);
}
