namespace Lumavo.Engine;

public enum DevicePermission { Location, Camera, Microphone, AlbumRead, AlbumWrite }

public enum PermissionState { NotAsked, Granted, Denied, DeniedForGood }

/// <summary>What the visitor lets the app do.</summary>
public static class Permissions
{
    private static readonly Dictionary<DevicePermission, PermissionState> States = [];
    private static readonly Queue<(DevicePermission Permission, TaskCompletionSource<PermissionState> Answer)> Waiting = [];
    private static bool isLoaded;

    static Permissions() => Host.OnReset(() =>
    {
        States.Clear();
        Waiting.Clear();
        isLoaded = false;
        Changed = null;
        PromptChanged = null;
    });

    public static event Action<DevicePermission>? Changed;

    /// <summary>The prompt that is on the screen now.</summary>
    public static DevicePermission? Prompt => Waiting.TryPeek(out var next) ? next.Permission : null;

    /// <summary>Another prompt, or none, is to be shown.</summary>
    public static event Action? PromptChanged;

    private static string StateFile => Path.Combine(Files.DataFolder, "permissions.txt");

    public static PermissionState StateOf(DevicePermission permission)
    {
        Load();
        return States.GetValueOrDefault(permission);
    }

    /// <summary>Shows the device's prompt, one at a time; the second refusal is for good.</summary>
    public static Task<PermissionState> Ask(DevicePermission permission)
    {
        var state = StateOf(permission);
        if (state is PermissionState.Granted or PermissionState.DeniedForGood) return Task.FromResult(state);
        var answer = new TaskCompletionSource<PermissionState>();
        Waiting.Enqueue((permission, answer));
        if (Waiting.Count == 1) PromptChanged.Raise();
        return answer.Task;
    }

    /// <summary>The visitor's answer to the prompt on the screen.</summary>
    public static void Answer(bool granted)
    {
        if (!Waiting.TryDequeue(out var asked)) return;
        var state = granted ? PermissionState.Granted
            : StateOf(asked.Permission) == PermissionState.Denied ? PermissionState.DeniedForGood
            : PermissionState.Denied;
        Set(asked.Permission, state);
        PromptChanged.Raise();
        asked.Answer.SetResult(state);
    }

    /// <summary>The device's page where the visitor changes them later.</summary>
    public static void OpenSettings() => throw new NotImplementedException();

    /// <summary>For the settings page, the simulation panel and tests.</summary>
    public static void Set(DevicePermission permission, PermissionState state)
    {
        if (StateOf(permission) == state) return;
        States[permission] = state;
        Save();
        Changed.Raise(permission);
    }

    private static void Load()
    {
        if (isLoaded) return;
        isLoaded = true;
        if (!File.Exists(StateFile)) return;
        foreach (var line in File.ReadAllLines(StateFile))
        {
            var parts = line.Split(' ');
            if (parts.Length == 2 && Enum.TryParse<DevicePermission>(parts[0], out var permission) && Enum.TryParse<PermissionState>(parts[1], out var state))
                States[permission] = state;
        }
    }

    private static void Save() => Files.Write(StateFile, string.Join('\n', States.Select(s => $"{s.Key} {s.Value}")));
}
