using System.Collections;

namespace Lumavo.General;

/// <summary>How a request for a right ended.</summary>
public enum PermissionAnswer
{
    /// <summary>There was nothing to ask.</summary>
    None,
    Allowed,
    Denied,

    /// <summary>Refused for good: only the device's settings change it now.</summary>
    NeverShowAgain,
}

/// <summary>The one place that checks the device's rights and asks the visitor for them.</summary>
public sealed class PermissionsManager : Component
{
    public enum Permission
    {
        FineLocation = 0,
        BackgroundLocation = 1,
        Camera = 2,
        Microphone = 3,
        Album = 4,
        Null = 5,
    }

    private const double RecheckInterval = 0.5;

    protected override void OnEnabled() => Permissions.Changed += ForgetOldRefusal;
    protected override void OnDisabled() => Permissions.Changed -= ForgetOldRefusal;

    /// <summary>Asks the visitor unless the right is granted already; the answer is counted.</summary>
    public async Task<PermissionAnswer> RequestPermission(Permission permission)
    {
        if (permission == Permission.Null) return PermissionAnswer.None;
        var answer = CheckPermission(permission) ? PermissionAnswer.Allowed : await Ask(RightsOf(permission));
        Remember(permission, answer);
        Global.Instance.firebaseHandler.PermissionAnswerAnalytics(permission.ToString(), NameOf(answer));
        return answer;
    }

    public bool CheckPermission(Permission permission) => permission != Permission.Null && RightsOf(permission).All(IsGranted);

    /// <summary>The first right of the list that is still missing, or <see cref="Permission.Null"/>.</summary>
    public Permission GetNextUnallowedPermission(List<Permission> permissionList) =>
        permissionList.FirstOrDefault(permission => permission != Permission.Null && !CheckPermission(permission), Permission.Null);

    /// <summary>Asks for one after the other, a frame apart, whatever the answers are.</summary>
    public async Task AskForListOfPermissions(List<Permission> permissionList)
    {
        foreach (var permission in permissionList.ToArray())
        {
            if (!CheckPermission(permission) && await RequestPermission(permission) == PermissionAnswer.None) return;
            await Task.Yield();
        }
    }

    /// <summary>Looks again until the visitor has granted the right in the settings; ends with this component's routines.</summary>
    public Routine WaitForPermission(Permission permission, Action OnAllowed, float timeOut) =>
        StartRoutine(WaitUntilGranted(permission, OnAllowed, timeOut));

    /// <summary>False once the visitor has refused for good, and for what is never asked.</summary>
    public bool CanPermissionBeShown(Permission permission) =>
        permission != Permission.BackgroundLocation
        && (NeverAskAgainKey(permission) is not { } key || Preferences.GetInt(key) != 1);

    /// <summary>The device's page with the rights of this app.</summary>
    public void OpenSettings() => Permissions.OpenSettings();

    /// <summary>The device's page where location is switched on.</summary>
    public void AndroidLocationPopup() => Permissions.OpenSettings();

    public static int GetAndroidAPILevel() => Device.ApiLevel;

    private static DevicePermission[] RightsOf(Permission permission) => permission switch
    {
        Permission.FineLocation => [DevicePermission.Location],
        Permission.Camera => [DevicePermission.Camera],
        Permission.Microphone => [DevicePermission.Microphone],
        Permission.Album => [DevicePermission.AlbumWrite, DevicePermission.AlbumRead],
        _ => [],
    };

    private static bool IsGranted(DevicePermission right) => Permissions.StateOf(right) == PermissionState.Granted;

    private static async Task<PermissionAnswer> Ask(DevicePermission[] rights)
    {
        var answer = PermissionAnswer.Allowed;
        foreach (var right in rights)
        {
            var state = IsGranted(right) ? PermissionState.Granted : await Permissions.Ask(right);
            if (state == PermissionState.DeniedForGood) answer = PermissionAnswer.NeverShowAgain;
            else if (state != PermissionState.Granted && answer == PermissionAnswer.Allowed) answer = PermissionAnswer.Denied;
        }
        return answer;
    }

    private static void Remember(Permission permission, PermissionAnswer answer)
    {
        if (NeverAskAgainKey(permission) is not { } key) return;
        if (answer == PermissionAnswer.NeverShowAgain) Preferences.Set(key, 1);
        else if (answer == PermissionAnswer.Allowed) Preferences.Delete(key);
    }

    /// <summary>The settings page may take back what was refused for good.</summary>
    private static void ForgetOldRefusal(DevicePermission right)
    {
        if (Permissions.StateOf(right) == PermissionState.DeniedForGood) return;
        foreach (var permission in Enum.GetValues<Permission>())
            if (RightsOf(permission).Contains(right) && NeverAskAgainKey(permission) is { } key) Preferences.Delete(key);
    }

    private static string NameOf(PermissionAnswer answer) => answer switch
    {
        PermissionAnswer.Allowed => "allowed",
        PermissionAnswer.Denied => "denied",
        _ => "never_show_again",
    };

    private static string? NeverAskAgainKey(Permission permission) => permission switch
    {
        Permission.FineLocation => "NeverAskAgain_Location",
        Permission.Camera => "NeverAskAgain_Camera",
        Permission.Microphone => "NeverAskAgain_Microphone",
        Permission.Album => "NeverAskAgain_Album",
        _ => null,
    };

    private IEnumerator WaitUntilGranted(Permission permission, Action onAllowed, float timeOut)
    {
        for (double waited = 0; permission != Permission.Null && !CheckPermission(permission); )
        {
            yield return Wait.Seconds(RecheckInterval);
            waited += RecheckInterval;
            if (waited > timeOut) yield break;
        }
        yield return null;
        onAllowed();
    }
}

/// <summary>The right that the gallery of captured pictures needs.</summary>
public static class PermissionChecker
{
    public static bool HasGalleryReadPermission() =>
        Permissions.StateOf(DevicePermission.AlbumWrite) == PermissionState.Granted
        && Permissions.StateOf(DevicePermission.AlbumRead) == PermissionState.Granted;
}
