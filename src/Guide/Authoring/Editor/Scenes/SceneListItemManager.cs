/*
 * Changes one scene in place. PopulateWithValues sets the record and fills the page; after that
 * the handlers behind the page's controls write into the record and have the change kept, through
 * Keep or the database. Popups and the media list answer later by callback, and the longer steps
 * hold the scene in a local so that they end on the scene they began with. When the page is seen
 * again, ShowAgain either fills it anew or closes it, depending on whether the scene is still in
 * the database.
 */
namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>The editor of a scene: its words, what stands there, and how it behaves. Each change goes straight into the tour.</summary>
public sealed partial class SceneListItemManager : RecordEditor
{
    /// <summary>
    /// Null until PopulateWithValues has run; the page's handlers and RefreshCellView count on it
    /// being set.
    /// </summary>
    public SceneRecord sceneRecord { get; private set; } = null!;

    private static Global Global => Global.Instance;

    private static TimebaseManager Editor => Global.timebaseManager;

    private static bool IsAREnabled => Global.arCalibrationManager.IsAREnabled;

    /// <summary>
    /// False as well when there is no current scene.
    /// </summary>
    private bool IsCurrent => sceneRecord.Equals(Global.contentManager.currentScene);

    private StationRecord? Station => SceneOrganizer.StationOf(sceneRecord);

    public void PopulateWithValues(SceneRecord scene)
    {
        // The record goes first, since RefreshCellView reads it.
        sceneRecord = scene;
        RefreshCellView();
    }

    protected override void ShowAgain()
    {
        // The page may be shown before it has been given a scene.
        if (sceneRecord == null) return;
        // It has to be the very same object: changes to one that is merely equal would not reach
        // the scene in the database.
        if (Database.scenes.Exists(scene => ReferenceEquals(scene, sceneRecord))) RefreshCellView();
        else Close();
    }

    /// <summary>The scene was deleted on another page; whatever else was written here would be lost. What is in front there stays so.</summary>
    private void Close()
    {
        // A page that isn't in a visible view has nothing to close.
        if (Node.Above<StackedView>() is not { isVisible: true } view) return;
        // Remembered before the pop and put back after it, unless the view in front is the very
        // one that goes.
        var front = Global.uiManager.CurrentStackedView;
        view.PopView(animate: false, onComplete: null);
        if (front != view) Global.uiManager.CurrentStackedView = front;
    }

    private void AskForTitle() => Global.CreatePopup("Popup.SceneTitle", LanguageNames.WrittenIn(),
        [new("Button.OK", AssignTitle, RecordTerms.TextOf(sceneRecord.titleTerm), 100), new("Button.Cancel")]);

    /// <summary>A scene that has a name keeps one, and a new one is found by its number.</summary>
    private void AssignTitle(string text)
    {
        // A scene with a title term keeps it, and one without gets a key made from the record. The
        // text now under that key is what an empty answer falls back to.
        string key = string.IsNullOrWhiteSpace(sceneRecord.titleTerm) ? RecordTerms.KeyOf(sceneRecord, "title") : sceneRecord.titleTerm, before = RecordTerms.TextOf(key);
        // With ID 012, an empty answer leaves an earlier name as it was, or gives "Untitled Scene
        // (012)" if there was none.
        if (string.IsNullOrWhiteSpace(text)) text = string.IsNullOrWhiteSpace(before) ? $"Untitled Scene ({sceneRecord.sceneID})" : before;
        // The key that SetText answers is stored, not the one passed in, as the two needn't be the
        // same.
        sceneRecord.titleTerm = RecordTerms.SetText(key, text.Trim());
        Keep();
    }

    private void AskForDay() => Global.CreatePopup("Popup.AssignDate", "", [new("Button.OK", AssignDate, sceneRecord.Day), new("Button.Cancel")]);

    private void AssignDate(DateOnly day)
    {
        sceneRecord.Day = day;
        Keep();
    }

    /// <summary>
    /// Without a day the page shows the scene's datetime text, as SceneOrganizer.DayOf decides.
    /// </summary>
    private void ClearDate()
    {
        sceneRecord.Day = null;
        Keep();
    }

    /// <summary>Each language has a voice of its own.</summary>
    private void SelectAudio()
    {
        // Held here because the choice is made later, on another page.
        var scene = sceneRecord;
        Editor.isAssigningAudioFile = true;
        Global.objectOrganizer.OpenObjectOrganizerForSelection(sound =>
        {
            // A medium without a sound leaves the scene as it is; the popup's button starts the
            // choice again.
            if (string.IsNullOrEmpty(sound.audioPath))
            {
                Global.CreatePopup("Popup.Error.Title", "Popup.Error.NoValidAudioPathObject", new PromptButton("Button.Okay", SelectAudio), Icon.Warning);
                return;
            }
            // Stored for the current language only; voices in other languages stay.
            scene.audioFiles.SetAsset(Localisation.CurrentCode, sound.audioPath);
            ComeBack();
        });
    }

    private void ClearAudio()
    {
        sceneRecord.audioFiles.SetAsset(Localisation.CurrentCode, "");
        Keep();
    }

    private void AskForStation()
    {
        // "No place" stands first, which moves each station up by one.
        List<string> places = [Localisation.Translate("Editor.Scene.NoPlace"), .. Database.stations.Select(station => $"{station.GetTitle()} ({station.GetNumber()})")];
        // The third station has index 2 and so is option 3; a scene without a place starts at 0.
        var choice = new PromptButton("Button.OK", AssignStation, places) { chosenOption = Station is { } station ? Database.stations.IndexOf(station) + 1 : 0 };
        Global.CreatePopup("Popup.AssignToStation", "", [choice, new("Button.Cancel")]);
    }

    /// <summary>From here a scene belongs to one place at most; 0 stands for none.</summary>
    private void AssignStation(int index)
    {
        // Undoes the shift: option 3 is the station at index 2, while option 0 asks for index -1
        // and gives null.
        var target = Database.stations.ElementAtOrDefault(index - 1);
        // Goes through all the others, so a scene that stood in several places is left in the
        // chosen one alone.
        foreach (var station in Database.stations)
            if (station != target) station.scenes.Remove(sceneRecord);
        // Adds nothing if no place was chosen, and a scene that is already there keeps its
        // position among the others.
        if (target?.scenes.Contains(sceneRecord) == false) target.scenes.Add(sceneRecord);
        Keep();
    }

    /// <summary>Before the scene itself, the new thing goes straight into the hand.</summary>
    private void AddObjectToScene()
    {
        if (IsAREnabled && IsCurrent)
        {
            Editor.GoToObjectsScreen();
            return;
        }
        var scene = sceneRecord;
        Editor.isAssigningObject = true;
        Global.objectOrganizer.OpenObjectOrganizerForSelection(medium =>
        {
            // The scene gets an object of its own from the medium. If the last thing is at (2, 0,
            // 5), the new one goes to (3, 0, 5); in an empty scene it stays where AsNew put it.
            var added = medium.AsNew();
            // Beside the last one, so that both can be seen and picked.
            if (scene.objects.LastOrDefault() is { } last) (added.sceneRelX, added.sceneRelY, added.sceneRelZ) = (last.sceneRelX + 1, last.sceneRelY, last.sceneRelZ);
            scene.objects.Add(added);
            ComeBack();
        });
    }

    /// <summary>After something was chosen among the media.</summary>
    private void ComeBack()
    {
        Keep();
        // Leads back to the list this editor was opened from, which may be that of the places. One
        // of the screens must have it as its organizer.
        Editor.GoToScreen(Editor.screens.Find(screen => screen.organizer == parentOrganizer)!.type);
    }

    private void ShowInAR()
    {
        var scene = sceneRecord;
        // A scene is visited by way of its place, so without one there is nowhere to go.
        if (Station is not { } station)
        {
            Global.CreatePopup("Popup.Error.CannotShowScene.Title", "Popup.Error.CannotShowScene.Message", new PromptButton("Button.Okay"), Icon.Warning);
            return;
        }
        Editor.MakeWay();
        // In AR and already at the place, the scene is shown directly. In AR elsewhere, the place
        // is entered first. Without AR, the visit begins at the station and a preview comes before
        // it.
        if (IsAREnabled && station.Equals(Global.contentManager.currentStation)) Global.stationVisit.ShowScene(scene.sceneID);
        else if (IsAREnabled) Show(Global.stationVisit.Enter(station));
        else
        {
            Global.contentManager.manuallySelectedStation = true;
            Global.contentManager.BeginAt(station);
            Global.previewPanelController.ShowPreviewedStation(hasEntered => Show(Task.FromResult(hasEntered)));
        }

        // The scene is shown only if the author really got into the place; otherwise nothing more
        // happens.
        async void Show(Task<bool> entering)
        {
            if (await entering) Global.stationVisit.ShowScene(scene.sceneID);
        }
    }

    internal async void DeleteScene()
    {
        var scene = sceneRecord;
        // Settled before the question, because a scene that is being seen is asked about through
        // Deletion instead of the plain popup.
        bool isSeen = IsAREnabled && IsCurrent;
        if (!await (isSeen ? Deletion.MayTake(scene) : ContentPopups.Ask("Popup.ConfirmSceneDeletion.Title", "Popup.ConfirmSceneDeletion.Message"))) return;
        // Taken out of the places as well, or they would go on listing a scene that the database
        // no longer has.
        foreach (var station in Database.stations) station.scenes.Remove(scene);
        Database.RemoveScene(scene);
        // The page may be gone by the time of the answer; the scene is deleted all the same.
        if (this.Exists()) Node.Above<StackedView>()!.PopView();
        Database.KeepTourEdit(isDeletion: true);
    }

    private async void DeleteAllObjects()
    {
        var scene = sceneRecord;
        // The question names the things that would go.
        string things = string.Join(", ", scene.objects.Select(ObjectCards.NameOf));
        string message = Localisation.Translate("Popup.ConfirmClearingScene.Message").Replace("{things}", things, StringComparison.Ordinal);
        if (!await ContentPopups.Ask("Popup.ConfirmClearingScene.Title", message)) return;
        // Asked anew after the answer, since the current scene may have changed meanwhile. If the
        // visit can't be left, nothing is deleted.
        if (IsAREnabled && scene.Equals(Global.contentManager.currentScene) && !Global.stationVisit.Leave()) return;
        // Each thing is taken away while the list still holds it; after Clear there would be
        // nothing left to go through.
        foreach (var thing in scene.objects) EditedThings.TakeAway(thing);
        scene.objects.Clear();
        // The undo steps could otherwise reach for things that are gone.
        if (scene.Equals(Global.contentManager.currentScene)) UndoRedoController.Instance!.undoRedoStack.Reset();
        Database.KeepTourEdit(isDeletion: true);
    }
}
