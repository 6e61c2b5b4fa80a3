/*
 * Changes one place of the tour in answer to the rows and popups of its editor. PopulateWithValues
 * sets the record and must come first. After that most handlers follow one path: ask in a popup,
 * write the answer into stationRecord, then call Keep. Choosing a medium, moving the place and
 * deleting it leave the editor for a while, so they check that it still exists before they touch
 * it again.
 */
using System.Globalization;

namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>The editor of a place: each change goes straight into the tour, and every list and map shows it.</summary>
public sealed partial class StationListItemManager : RecordEditor
{
    /// <summary>
    /// Used for writing only. DayOf accepts other ways of writing a date too, so older or foreign
    /// texts can still be read.
    /// </summary>
    private const string StoredDay = "yyyy/MM/dd";

    public StationRecord stationRecord { get; private set; } = null!;

    private static Global Global => Global.Instance;

    private static TimebaseManager Editor => Global.timebaseManager;

    /// <summary>
    /// The record has to be set before the refresh, which reads nothing else.
    /// </summary>
    public void PopulateWithValues(StationRecord station)
    {
        stationRecord = station;
        RefreshCellView();
    }

    /// <summary>Leads to a place as visitors enter it, and closes the editor.</summary>
    internal static void LeadTo(StationRecord station)
    {
        Editor.MakeWay();
        // A place that is only read needs no camera, so it is entered at once, as is any place
        // while AR is running. Only an AR place with AR off goes on to the preview below.
        if (!station.isARStation || Global.arCalibrationManager.IsAREnabled)
        {
            Global.stationVisit.Enter(station).Forget();
            return;
        }
        Global.contentManager.manuallySelectedStation = true;
        Global.contentManager.BeginAt(station);
        Global.previewPanelController.ShowPreviewedStation(null);
    }

    /// <summary>Its scenes have editors of their own, and its row has a switch.</summary>
    protected override void ShowAgain()
    {
        // There is no record before the first PopulateWithValues, and a deleted one is no longer
        // in the tour. Neither is drawn.
        if (stationRecord != null && Database.stations.Contains(stationRecord)) RefreshCellView();
    }

    internal void AskForTitle() => Global.CreatePopup("Popup.StationTitle", LanguageNames.WrittenIn(),
        [new("Button.OK", AssignTitle, RecordTerms.TextOf(stationRecord.titleTerm), 100), new("Button.Cancel")]);

    /// <summary>A place that has a name keeps one.</summary>
    private void AssignTitle(string text)
    {
        if (string.IsNullOrWhiteSpace(text)) return;
        // An existing key is used again, so the name stays under the term that it already has.
        // Only a place without one gets a key made from its record.
        string key = stationRecord.titleTerm != "" ? stationRecord.titleTerm : RecordTerms.KeyOf(stationRecord, "title");
        stationRecord.titleTerm = RecordTerms.SetText(key, text.Trim());
        Keep();
    }

    private void AskForOrder()
    {
        // The options read 1 to the number of places, but the choice comes back as an index:
        // choosing 3 calls AssignOrder with 2.
        List<string> numbers = [.. Enumerable.Range(1, Database.stations.Count).Select(number => number.ToString(CultureInfo.InvariantCulture))];
        Global.CreatePopup("Popup.StationOrderIndex", "", [new("Button.OK", AssignOrder, numbers) { chosenOption = stationRecord.GetOrder() }, new("Button.Cancel")]);
    }

    /// <summary>The others move up.</summary>
    private void AssignOrder(int index)
    {
        // The index is checked first, so a bad one leaves the list whole. Remove comes last and
        // also fails for a place that has left the tour.
        if (index < 0 || index >= Database.stations.Count || !Database.stations.Remove(stationRecord)) return;
        // The index counts in the finished list: A moved to 2 in A, B, C, D gives B, C, A, D.
        Database.stations.Insert(index, stationRecord);
        Keep();
    }

    private void OnToggleAR(bool state)
    {
        stationRecord.isARStation = state;
        Keep();
    }

    private void OnToggleECA(bool state)
    {
        stationRecord.useCloudAnchors = state;
        Keep();
    }

    private void OnTogglePinned()
    {
        stationRecord.isPinned = !stationRecord.isPinned;
        Keep();
    }

    private void OnTagToggle(Tag tag)
    {
        if (stationRecord.HasTag(tag)) stationRecord.RemoveTag(tag);
        else stationRecord.AddTag(tag);
        Keep();
    }

    /// <summary>
    /// There is a button for each value of the enum, so a new mode turns up here by itself but
    /// needs its term.
    /// </summary>
    private void AskForCalibrationMethod() => Global.CreatePopup(
        "Editor.Place.FoundBy.Title",
        Localisation.Translate("Editor.Place.FoundBy.Hint").Replace("{id}", stationRecord.stationID, StringComparison.Ordinal),
        [.. Enum.GetValues<CalibrationMode>().Select(mode => new PromptButton("CalibrationMode." + mode, () => OnCalibrationMethodChanged(mode))), new("Button.Cancel")]);

    private void OnCalibrationMethodChanged(CalibrationMode mode)
    {
        stationRecord.calibrationMode = mode;
        // The mode decides both flags, so choosing one overrides what the switch for shared
        // anchors was set to.
        stationRecord.useCloudAnchors = mode is CalibrationMode.CloudAnchor or CalibrationMode.Geospatial;
        stationRecord.isHomeStation = mode == CalibrationMode.FreePlacement;
        Keep();
    }

    private async void MoveOnMap()
    {
        await Editor.EnableStationPlacementMode(TimebaseManager.PlacementMode.ExistingStation, stationRecord);
        // The author may have closed the editor while the map was open.
        if (this.Exists()) RefreshCellView();
    }

    private static void AskForDay(Action<DateOnly> assign, string day) =>
        Global.CreatePopup("Popup.AssignDate", "", [new("Button.OK", assign, DayOf(day)), new("Button.Cancel")]);

    /// <summary>A first day after the last one empties the field.</summary>
    private void AssignDateFrom(DateOnly day)
    {
        // The same day is allowed for both, which makes a place open for one day. Without a last
        // day there is nothing to compare, and any day passes.
        bool isTooLate = DayOf(stationRecord.toDateTime) is { } last && day > last;
        // dateTime always gets the same value as fromDateTime, here and in ClearDateFrom.
        stationRecord.fromDateTime = stationRecord.dateTime = isTooLate ? "" : Write(day);
        Keep();
    }

    private void AssignDateTo(DateOnly day)
    {
        bool isTooEarly = DayOf(stationRecord.fromDateTime) is { } first && day < first;
        stationRecord.toDateTime = isTooEarly ? "" : Write(day);
        Keep();
    }

    private void ClearDateFrom()
    {
        stationRecord.fromDateTime = stationRecord.dateTime = "";
        Keep();
    }

    private void ClearDateTo()
    {
        stationRecord.toDateTime = "";
        Keep();
    }

    private void SelectStationThumbnail()
    {
        // Set before Pick, so that it already holds when the organizer opens.
        Editor.isAssigningStationThumbnail = true;
        Pick(medium => stationRecord.thumbnailObject = medium);
    }

    /// <summary>Its first scene's picture then stands for the place.</summary>
    private void ClearStationThumbnail()
    {
        stationRecord.thumbnailObject = new();
        Keep();
    }

    private void OnSelectIntroVideo()
    {
        Editor.isAssigningVideoFile = true;
        // Only the path is taken, and only for the language current at the time of choosing. Films
        // for other languages stay.
        Pick(medium => stationRecord.introVideoLocalized.SetAsset(Localisation.CurrentCode, medium.videoPath));
    }

    private void ClearIntroVideo()
    {
        stationRecord.introVideoLocalized.SetAsset(Localisation.CurrentCode, "");
        Keep();
    }

    /// <summary>The same medium may be chosen for many places, each of which has a record of its own.</summary>
    private void Pick(Action<SceneObjectRecord> take) => Global.objectOrganizer.OpenObjectOrganizerForSelection(medium =>
    {
        // The record is changed and kept even if the editor has gone by now. Only the redrawing
        // depends on it.
        take(medium.AsNew());
        Database.KeepTourEdit();
        Editor.GoToStationsScreen();
        if (this.Exists()) RefreshCellView();
    });

    /// <summary>Anchors are left where they belong: on site, while the camera looks for a place that has none yet.</summary>
    private void AddAnchor()
    {
        var calibration = Global.arCalibrationManager;
        // The first obstacle decides: without AR the calibration isn't asked about, and the hint
        // on how to go on appears only when both are in order. The method itself only informs and
        // adds nothing.
        string message = !calibration.IsAREnabled ? "Popup.Error.FailedToAddAnchorAR"
            : !calibration.IsCalibrated() ? "Popup.Error.FailedToAddAnchorFirstResolved"
            : "Editor.Place.AddAnchor.Hint";
        Global.CreatePopup("Editor.Place.AddAnchor", message, new PromptButton("Button.Okay"), Icon.None);
    }

    private void DeleteAnchors()
    {
        // Empties the Earth pose and the cloud anchors alike, whatever the current mode, so none
        // are left over from a mode used before.
        stationRecord.anchorPose = new();
        stationRecord.mainCloudAnchor = null;
        stationRecord.additionalCloudAnchors.Clear();
        Global.arCalibrationManager.ResetARCalibration(focusLost: false, deleteScenes: false, hideScene: true);
        Keep();
    }

    private async void DeleteStation()
    {
        // Held apart from the property, which may show another place by the time the question is
        // answered.
        var station = stationRecord;
        bool isSeen = Global.arCalibrationManager.IsAREnabled && station.Equals(Global.contentManager.currentStation);
        if (!await (isSeen ? Deletion.MayTake(station) : ContentPopups.Ask("Popup.ConfirmStationDeletion.Title", "Popup.ConfirmStationDeletion.Message"))) return;
        Database.RemoveStation(station);
        Global.contentManager.Forget(station);
        // The place has to be out of the list by now, or it would count as an owner of its own
        // scenes and none would go. If it has A and B and another place also uses B, only A is
        // removed. The array fixes the choice before the removal starts.
        foreach (var scene in station.scenes.Where(scene => !Database.stations.Exists(other => other.scenes.Contains(scene))).ToArray()) Database.RemoveScene(scene);
        if (this.Exists()) parentOrganizer!.CloseDetailView();
        Database.KeepTourEdit(isDeletion: true);
    }

    private static string Write(DateOnly day) => day.ToString(StoredDay, CultureInfo.InvariantCulture);

    /// <summary>
    /// An empty or unreadable text gives null, which the callers treat as no limit.
    /// </summary>
    private static DateOnly? DayOf(string text) => DateTime.TryParse(text, CultureInfo.InvariantCulture, out var day) ? DateOnly.FromDateTime(day) : null;
}
