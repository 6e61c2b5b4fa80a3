namespace Lumavo.Engine;

public enum DevicePermission { Location, Camera, Microphone, AlbumRead, AlbumWrite }

public enum PermissionState { NotAsked, Granted, Denied, DeniedForGood }

/// <summary>What the visitor lets the app do.</summary>
public static class Permissions
{
    private static readonly Dictionary<DevicePermission, Task<PermissionState>> Asked = [];
    private static PreferencesFile? file;
    private static Task last = Task.CompletedTask;

    static Permissions() => Host.OnReset(() =>
    {
        Asked.Clear();
        file = null;
        last = Task.CompletedTask;
        Changed = null;
    });

    // The device remembers them, so the app can't delete them with its own preferences.
    private static PreferencesFile Memory => file ??= new(Path.Combine(Files.DataFolder, DataFolder.DeviceMemory));

    public static event Action<DevicePermission>? Changed;

    public static PermissionState StateOf(DevicePermission permission) =>
        Enum.TryParse<PermissionState>(Memory.Read(KeyOf(permission), Newtonsoft.Json.Linq.JTokenType.String)?.ToString(), out var state)
            ? state
            : PermissionState.NotAsked;

    /// <summary>Shows the device's prompt, one at a time; the second refusal is for good.</summary>
    public static Task<PermissionState> Ask(DevicePermission permission)
    {
        if (Asked.TryGetValue(permission, out var running) && !running.IsCompleted) return running;
        return Asked[permission] = AskInTurn(permission);
    }

    /// <summary>The device's page where the visitor changes them later.</summary>
    public static void OpenSettings() => PermissionPage.Open();

    /// <summary>For the settings page, the simulation panel and tests.</summary>
    public static void Set(DevicePermission permission, PermissionState state)
    {
        if (StateOf(permission) == state) return;
        Memory.Write(KeyOf(permission), state.ToString());
        Memory.Save();
        Changed.Raise(permission);
    }

    private static async Task<PermissionState> AskInTurn(DevicePermission permission)
    {
        if (StateOf(permission) is PermissionState.Granted or PermissionState.DeniedForGood) return StateOf(permission);
        var before = last;
        var done = new TaskCompletionSource();
        last = done.Task;
        await before;
        var allowed = await PermissionPrompt.Show(permission);
        Set(permission, allowed ? PermissionState.Granted
            : StateOf(permission) == PermissionState.Denied ? PermissionState.DeniedForGood
            : PermissionState.Denied);
        done.SetResult();
        return StateOf(permission);
    }

    /// <summary>Asked for in every frame, so the names are made once.</summary>
    private static readonly string[] KeyNames = [.. Enum.GetNames<DevicePermission>().Select(name => $"permission.{name}")];

    private static string KeyOf(DevicePermission permission) => KeyNames[(int)permission];
}
