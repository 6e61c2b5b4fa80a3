namespace Lumavo.General;

/// <summary>The name under which a visitor who refused a right is led to the device's settings.</summary>
public static class iOSSettings
{
    public static void OpenSettings() => Permissions.OpenSettings();
}
