/*
 * Opens log views in the window and keeps the list of open ones in the preferences. OnStarted
 * reads that list and sends its ids through the dropdown into AddLogView, the same path the button
 * takes. AddLogView and Forget change addedLogs and savedLogIds together and then save, so the two
 * must stay in step.
 */
using Newtonsoft.Json;

namespace Lumavo.General;

/// <summary>The log window: opens a view per log and remembers which ones were open.</summary>
public sealed partial class LogLogic : Component
{
    public sealed class SavedLogs
    {
        public List<int> savedLogIds = [];
    }

    private const string SavedLogsKey = "GuideLogs";

    private readonly HashSet<Logger.LogType> addedLogs = [];
    private SavedLogs savedLogs = new();

    public Dropdown? logDropdown;
    public Node? logWindowContent;

    public IReadOnlyCollection<Logger.LogType> AddedLogs => addedLogs;

    protected override void OnStarted()
    {
        savedLogs = Read();
        // An empty list, as after the last view was forgotten, means all options: 0 to 4, of which
        // AddLogView turns away 3 and 4. The copy keeps the loop apart from a list that AddLogView
        // can add to.
        int[] open = savedLogs.savedLogIds.Count > 0 ? [.. savedLogs.savedLogIds] : [.. Enumerable.Range(0, logDropdown!.Options.Count)];
        foreach (int id in open)
        {
            logDropdown!.SetQuietly(id);
            AddLogView();
        }
        logDropdown!.SetQuietly(0);
    }

    /// <summary>
    /// Hands the current ids to the Logger again and marks everything dirty, so that its next
    /// refresh fills the window.
    /// </summary>
    protected override void OnEnabled()
    {
        var content = Global.Instance.contentManager;
        if (content.currentScene is { } scene) Logger.LogToUI(Logger.LogType.SceneID, scene.sceneID);
        if (content.currentStation is { } station) Logger.LogToUI(Logger.LogType.StationID, station.stationID);
        Logger.ForceUpdate();
    }

    /// <summary>Opens the log that is chosen in the list; bound to the button beside it.</summary>
    public void AddLogView()
    {
        var type = (Logger.LogType)logDropdown!.Value;
        // SceneID and StationID have labels instead of views. They are turned away before Add,
        // which itself returns false for a kind that is already open.
        if (type > Logger.LogType.Scenes || !addedLogs.Add(type)) return;
        if (!savedLogs.savedLogIds.Contains((int)type)) savedLogs.savedLogIds.Add((int)type);
        var view = LogController.Template.Create<LogController>(logWindowContent, setup: root =>
        {
            var view = root.Get<LogController>()!;
            view.type = type;
            view.logLogic = this;
        });
        view.Initialize();
        SaveLogs();
        // Marks the lists dirty, so the new view also gets lines logged before it opened.
        Logger.ForceUpdate();
    }

    public void Forget(Logger.LogType type)
    {
        addedLogs.Remove(type);
        savedLogs.savedLogIds.Remove((int)type);
        SaveLogs();
    }

    public void SaveLogs() => Preferences.Set(SavedLogsKey, Json.Write(savedLogs));

    /// <summary>
    /// Unreadable JSON costs only the remembered choice: the empty result makes OnStarted open the
    /// list logs.
    /// </summary>
    private static SavedLogs Read()
    {
        try
        {
            return Json.Read<SavedLogs>(Preferences.GetText(SavedLogsKey)) ?? new SavedLogs();
        }
        catch (JsonException error)
        {
            Log.Warning($"The log window forgot its views: {error.Message}");
            return new SavedLogs();
        }
    }
}
