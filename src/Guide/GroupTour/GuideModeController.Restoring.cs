using System.Globalization;

namespace Lumavo.UI.GuideMode;

// A guide whose program died in the middle of a tour goes on where the guests still are.
public sealed partial class GuideModeController
{
    private const long RestorableMilliseconds = 299999, SlipMilliseconds = 60000;

    /// <summary>Longer than any walk, and than any goodbye at its end.</summary>
    private const long WalkMilliseconds = 6 * 3600000, GoodbyeMilliseconds = 30 * 60000;

    private const double PauseBeforeStart = 1, BetweenSigns = 60, BetweenLooks = 0.5;

    /// <summary>The last one tells until when a group that opens is still the one of before.</summary>
    private const string LastSetKey = "guide_state_last_set", StartedKey = "guide_state_station_started",
        StationKey = "guide_state_current_station", SceneKey = "guide_state_current_scene", ExpectedKey = "guide_state_expected_guests",
        GroupKey = "guide_state_group_until";

    private Timer? signOfLife, question;

    /// <summary>When the places seen last changed.</summary>
    private long lastSeen = Now;

    private static bool IsStateFresh => Now - ReadMoment(LastSetKey) <= RestorableMilliseconds;

    private static bool IsLeading => Global.relayTransport is { IsLeading: true };

    private static long Now => new DateTimeOffset(Clock.UtcNow).ToUnixTimeMilliseconds();

    /// <summary>The next group begins the tour anew. One whose guide was away for some minutes goes on.</summary>
    internal void BeginGroup()
    {
        if (!isTourStarted && Now > ReadMoment(GroupKey)) Global.contentManager.ClearStationsVisitedDictionary();
        RememberState();
    }

    /// <summary>The guide expects nobody any more, or the finger has slipped.</summary>
    internal void EndGroup()
    {
        WriteMoment(GroupKey, Now + SlipMilliseconds);
        RememberState();
    }

    /// <summary>Where the tour stands, kept at once, and again while it runs or has guests, for a guide may talk long about one scene.</summary>
    internal void RememberState()
    {
        signOfLife?.Abort();
        if (UserManager.CurrentPersona is not (Guide or Creator)) return;
        var content = Global.contentManager;
        Preferences.Set(StationKey, content.currentStation?.stationID ?? "");
        Preferences.Set(SceneKey, content.currentScene?.sceneID ?? "");
        // Whoever walks alone leaves nobody behind.
        Preferences.Set(StartedKey, isTourStarted && IsLeading ? 1 : 0);
        Preferences.Set(ExpectedKey, Global.guideIndicatorController.GetExpectedGuests());
        WriteMoment(LastSetKey, Now);
        if (IsLeading) WriteMoment(GroupKey, Now + RestorableMilliseconds);
        Preferences.Save();
        if (isTourStarted || IsLeading) signOfLife = Timers.After(BetweenSigns, GiveSign, real: true);
    }

    /// <summary>Where the program stays open after the last place or over night, with the number of its guests, another group comes next.</summary>
    private void GiveSign()
    {
        long pause = Global.contentManager.HasMoreToday ? WalkMilliseconds : GoodbyeMilliseconds;
        bool isOver = IsLeading && !isTourStarted && Now - lastSeen > pause;
        if (isOver) Global.contentManager.ClearStationsVisitedDictionary();
        RememberState();
    }

    private static long ReadMoment(string key) => long.Parse(Preferences.GetText(key, "0"), CultureInfo.InvariantCulture);

    private static void WriteMoment(string key, long moment) => Preferences.Set(key, moment.ToString(CultureInfo.InvariantCulture));

    /// <summary>Takes the tour up where the guide's device left it some minutes ago.</summary>
    public void RestoreSavedGuideState()
    {
        if (!IsStateFresh) return;
        var (content, database) = (Global.contentManager, Global.databaseManager);
        Logger.LogToUI(Logger.LogType.Logic, "Restoring the guide's scene state from stored preferences");
        content.SetCurrentStation(database.stations.Find(station => station.stationID == Preferences.GetText(StationKey)), true);
        content.SetCurrentScene(database.scenes.Find(scene => scene.sceneID == Preferences.GetText(SceneKey)));
        if (Preferences.GetInt(StartedKey) == 1)
            Timers.After(PauseBeforeStart, () =>
            {
                isTourStarted = true;
                Global.stationVisit.Resume();
                // Opens the group; guests who come back then hear that the tour runs.
                Global.guideIndicatorController.SetExpectedGuests(Preferences.GetInt(ExpectedKey));
            });
        Bus.SendCurrentGuideSceneState();
    }

    /// <summary>Asked once the map is there, and before the group opens.</summary>
    private void OfferToGoOn()
    {
        question?.Abort();
        if (MultipeerManager.IsGuideSyncOn && !isTourStarted && IsStateFresh && Preferences.GetInt(StartedKey) == 1)
            question = Timers.Every(0, BetweenLooks, Ask, real: true);
    }

    private void Ask()
    {
        if (AppStatus.Instance is not { appUIState: AppStatus.AppUIState.map }) return;
        if (Global.databaseManager.stations.Find(station => station.stationID == Preferences.GetText(StationKey)) is not { } station) return;
        question?.Abort();
        string message = Global.GetTermTranslationOrTerm("Popup.GoOn.Message").Replace("{station}", station.GetTitle(), StringComparison.Ordinal);
        PromptButton[] choices = [new("Popup.GoOn.Yes", RestoreSavedGuideState), new("Popup.GoOn.No", () => Preferences.Set(StartedKey, 0))];
        Global.CreatePopup("Popup.GoOn.Title", message, choices, IconRepository.Icon.WalkingFeet);
    }
}
