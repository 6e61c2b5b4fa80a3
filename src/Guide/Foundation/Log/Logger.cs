namespace Lumavo.General;

/// <summary>
/// The developer's log: three lists of lines and two values, written from any thread and shown in the log window.
/// Silent unless the program runs for a developer; but errors are always heard.
/// </summary>
public sealed partial class Logger : Component
{
    public enum LogType
    {
        Logic = 0,
        ARTracking = 1,
        Scenes = 2,
        SceneID = 3,
        StationID = 4,
    }

    private static readonly LogLines[] Lists = [new(), new(), new()];
    private static readonly string[] Values = ["", ""];
    private static readonly bool[] ValuesDirty = [false, false];

    static Logger() => Host.OnReset(() =>
    {
        foreach (var list in Lists) list.Clear();
        Values.AsSpan().Fill("");
        ValuesDirty.AsSpan().Clear();
    });

    public static void LogToUI(LogType logType, string message)
    {
        bool isError = message.StartsWith("Error", StringComparison.Ordinal);
        if (isError) Log.Error(message);
        if (!App.IsDevelopment) return;
        if (logType >= LogType.SceneID)
        {
            Values[logType - LogType.SceneID] = message;
            ValuesDirty[logType - LogType.SceneID] = true;
            return;
        }
        Lists[(int)logType].Add(FormattableString.Invariant($"[{Clock.Now:HH:mm:ss}] {message}"));
        if (!isError) Log.Info(message);
    }

    public static void LogFormatToUI(LogType logType, string format, params object?[] args)
    {
        if (App.IsDevelopment) LogToUI(logType, string.Format(format, args));
    }

    public static void LogToConsole(string message)
    {
        if (App.IsDevelopment) Log.Info(message);
    }

    /// <summary>
    /// What to log of content that doesn't come: an error, unless the device has no network or its author has deleted it. What the
    /// tour's own files lack is told to its author in other words.
    /// </summary>
    public static string Missing(string message, string address) =>
        Engine.Network.Connection == Connection.None || Network.UploadDownloadManager.IsOwn(address) || Network.UploadDownloadManager.IsGone(address)
            ? message : $"Error: {message}";

    /// <summary>Shows everything anew in the log window.</summary>
    public static void ForceUpdate()
    {
        foreach (var list in Lists) list.IsDirty = true;
        ValuesDirty.AsSpan().Fill(true);
    }
}
