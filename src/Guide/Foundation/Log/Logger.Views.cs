/*
 * Carries logged lines and values to the log window, once a frame at most. Other code only marks
 * the static lists and values as dirty; OnUpdate passes dirty lists to their open views and writes
 * dirty values into the labels. It does so only for a developer, with logging enabled and after
 * the first delay.
 */
namespace Lumavo.General;

public sealed partial class Logger
{
    /// <summary>Time for the views to open before they are filled.</summary>
    private const double FirstRefresh = 0.5;

    private static readonly LogType[] RefreshOrder = [LogType.ARTracking, LogType.Logic, LogType.Scenes];

    /// <summary>
    /// Indexed by LogType, so there is room for 0 to 2 only; SceneID or StationID would be out of
    /// range.
    /// </summary>
    private readonly LogController?[] views = new LogController?[3];
    private double begin;

    public TextGraphic? SceneIDText;
    public TextGraphic? StationIDText;
    public bool loggingEnabled;

    /// <summary>The open view of a list log, or none.</summary>
    public LogController? this[LogType logType]
    {
        get => views[(int)logType].OrNull();
        set => views[(int)logType] = value;
    }

    protected override void OnStarted() => begin = Clock.Time + FirstRefresh;

    protected override void OnUpdate()
    {
        if (!loggingEnabled || !App.IsDevelopment || Clock.Time < begin) return;
        foreach (var logType in RefreshOrder)
            if (Lists[(int)logType].IsDirty) this[logType]?.UpdateFrom(Lists[(int)logType]);
        ShowValue(LogType.SceneID, SceneIDText);
        ShowValue(LogType.StationID, StationIDText);
    }

    private static void ShowValue(LogType logType, TextGraphic? label)
    {
        int index = logType - LogType.SceneID;
        // Without a label or a text the flag stays set, so the value appears once both are there.
        if (!ValuesDirty[index] || Values[index].Length == 0 || !label.Exists()) return;
        label.Text = Values[index];
        ValuesDirty[index] = false;
    }
}
