/*
 * Supplies the list of scenes with its records, rows and editor, and holds the static helpers by
 * which list, search and editor describe a scene alike. PlacedOrganizer drives it: it turns
 * Records into items through ItemOf, and calls Create and OpenEditor to add and open a scene. A
 * touch on a row goes through Open, which finds the scene among the items shown. An editor can
 * also be laid over that of a place, by OpenDetailViewForScene, and then refreshes the place's
 * page when it closes.
 */
namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>
/// The distance is the one the base declares, and equality leaves it out: the same scene at 10 m
/// and at 25 m makes equal items.
/// </summary>
public sealed record SceneItemData(SceneRecord scene, double distance) : PlacedItemData<SceneRecord>(scene, distance);

/// <summary>All scenes, also those that belong to no place yet.</summary>
public sealed class SceneOrganizer : PlacedOrganizer<SceneItemData, SceneRecord>
{
    protected override string SearchTerm => "Editor.Scenes.Search";

    protected override (string Icon, string Title, string Text) EmptyTerms => ("box", "Editor.Scenes.Empty", "Editor.Scenes.Empty.Hint");

    internal override string AddTerm => "Editor.AddScene";

    protected override IEnumerable<SceneRecord> Records => Database.scenes;

    protected override SceneRecord? Current => Global.contentManager.currentScene;

    /// <summary>It belongs to no place yet.</summary>
    protected override SceneRecord Create(GeoLocation here) => Database.CreateScene(here, createTerms: true);

    protected override SceneItemData ItemOf(SceneRecord record) => new(record, MetresTo(record.latitude, record.longitude));

    /// <summary>
    /// The template makes an editor without a scene; the callback gives it one.
    /// </summary>
    protected override void OpenEditor(SceneItemData item) =>
        OpenDetailView<SceneListItemManager>(SceneListItemManager.Template, item, editor => editor.PopulateWithValues(item.scene));

    /// <summary>Opens the editor of a scene over that of its place, which shows what has changed when it is seen again.</summary>
    public void OpenDetailViewForScene(AbstractOrganizer parentOrganizer, SceneRecord scene, StackedView? on)
    {
        // Does nothing while another page is moving, without a view to push on, or if the push
        // gives no page. The animation is put off so that the page can be filled first.
        if (Global.uiManager.ViewControllersAnimating > 0 || on?.PushView(SceneListItemManager.Template, deferAnimation: true) is not { } node) return;
        // The page may not be active yet, as its animation hasn't begun.
        var editor = node.Find<SceneListItemManager>(includeInactive: true)!;
        // The editor finds its way back through this after a medium was chosen, so it must be the
        // organizer of the place, not this one.
        editor.parentOrganizer = parentOrganizer;
        // Runs when the scene's page is popped. The place's editor may be gone by then, hence
        // OrNull.
        node.Get<StackedView>()!.onPopView += () =>
        {
            parentOrganizer.isPoppedOut = false;
            parentOrganizer.openedListItemDetailView.OrNull()?.RefreshCellView();
        };
        editor.PopulateWithValues(scene);
        // Only now, with the scene's values in it, does the page move in.
        on.StartPushViewAnimation(node);
    }

    /// <summary>Its name, or what stands for it until it has one.</summary>
    internal static string TitleOf(SceneRecord scene) =>
        Localisation.TranslateIntoAny(scene.titleTerm) is var title && !string.IsNullOrWhiteSpace(title) ? title : WithNumber("Editor.UntitledScene", scene);

    /// <summary>"Scene 12".</summary>
    internal static string NumberOf(SceneRecord scene) => WithNumber("Editor.SceneNumber", scene);

    /// <summary>
    /// The first place that holds the scene, null for none. Each call searches the stations anew,
    /// so callers that need it twice keep the answer.
    /// </summary>
    internal static StationRecord? StationOf(SceneRecord scene) => Database.stations.Find(station => station.scenes.Contains(scene));

    internal static string DistanceTo(SceneRecord scene) => DistanceTo(scene.latitude, scene.longitude);

    /// <summary>That of the first thing that has one, else that of its place.</summary>
    internal static async Task<Texture?> PictureOf(SceneRecord scene, StationRecord? station)
    {
        // Goes over a copy, because scene.objects may change during an await, and a changed list
        // can't be gone through further. Pictures are asked for one after another until one is
        // there.
        foreach (var thing in ThingsToShow(scene, station).ToArray())
            if (await thing.GetThumbnail() is { } picture) return picture;
        return null;
    }

    /// <summary>By this lists know whether the picture is still the same.</summary>
    internal static object PictureKeyOf(SceneRecord scene, StationRecord? station) =>
        string.Join('|', ThingsToShow(scene, station).Select(static thing => thing.GetPathFromAssetType()));

    /// <summary>
    /// The place's thumbnail comes last, so it serves only when no thing has a picture. Things A
    /// and B with thumbnail T give A, B, T, and by their paths the key changes when one is added,
    /// removed or moved.
    /// </summary>
    private static IEnumerable<SceneObjectRecord> ThingsToShow(SceneRecord scene, StationRecord? station) =>
        station is null ? scene.objects : scene.objects.Append(station.thumbnailObject);

    /// <summary>Beside the list stands what to do, until a scene is open.</summary>
    protected override void OnStarted()
    {
        var hint = EmptyPage.Build(startingStackedView.Node, static () => { });
        // Decided again each time the list is made, since the first scene may come or the last one
        // go.
        OnInitializedItemList += () =>
        {
            if (Shown.Any()) hint.Show("box", "Editor.ChooseScene", "Editor.ChooseScene.Hint", null);
            else hint.Node.Active = false;
        };
    }

    protected override TimebaseItem<SceneItemData> BuildItem(Node node) => SceneListItem.Build(node);

    /// <summary>
    /// An untitled scene is sorted under the name that its row shows.
    /// </summary>
    protected override string SortByNamePredicate(SceneItemData item) => TitleOf(item.scene);

    /// <summary>
    /// Searches the full ID, zeros included: both "12" and "012" find scene 012, though rows show
    /// only 12.
    /// </summary>
    protected override bool FilterByStringPredicate(SceneItemData item, string filterString) =>
        TextsOf(item.scene).Any(text => text.Contains(filterString, StringComparison.OrdinalIgnoreCase))
        || item.scene.sceneID.Contains(filterString, StringComparison.Ordinal);

    /// <summary>
    /// Yields one text at a time, and the search stops at the first that matches. The voice's name,
    /// which has to be looked up, therefore comes last.
    /// </summary>
    private static IEnumerable<string> TextsOf(SceneRecord scene)
    {
        yield return TitleOf(scene);
        yield return Global.GetTermTranslationOrEmpty(scene.descriptionTerm);
        yield return Global.GetTermTranslationOrEmpty(scene.locationTerm);
        yield return scene.datetime;
        // The day as shown, besides the plain datetime text, so that a search for what the author
        // reads finds it.
        yield return DayOf(scene);
        // Without a voice there is nothing more to search.
        if (scene.GetVoice() is not { } voice) yield break;
        yield return voice;
        yield return UploadDownloadManager.GetCMSHandler()?.FindAssetListEntryForUuid(voice).name ?? "";
    }

    /// <summary>As the editor writes it.</summary>
    internal static string DayOf(SceneRecord scene) => scene.Day is { } day ? Localisation.WriteDay(day, "MMMM yyyy") : scene.datetime;

    /// <summary>
    /// Leading zeros are dropped: ID 012 fills "{number}" with 12.
    /// </summary>
    private static string WithNumber(string term, SceneRecord scene) =>
        Localisation.Translate(term).Replace("{number}", scene.sceneID.TrimStart('0'), StringComparison.Ordinal);
}

/// <summary>A scene: its picture, its name, the place that it belongs to, and its number.</summary>
internal sealed class SceneListItem : TimebaseItem<SceneItemData>
{
    private ItemFace face = null!;

    public static SceneListItem Build(Node node)
    {
        var item = new SceneListItem { face = ItemFace.Build(node) };
        // The scene is read at the touch, not when the row is built, so the row opens whatever it
        // shows by then.
        node.Add(new Button()).Click += () => Global.Instance.sceneOrganizer.Open(item.Data!.scene);
        return node.Add(item);
    }

    protected override void Show(SceneItemData data)
    {
        string title = SceneOrganizer.TitleOf(data.scene);
        Node.Name = title;
        var station = SceneOrganizer.StationOf(data.scene);
        face.Show(title, station?.GetTitle() ?? Localisation.Translate("Editor.NoPlaceYet"), data.scene.sceneID.TrimStart('0'), IsChosen);
        // The picture goes by the things' paths and not by the scene: showing the row again with
        // the same key keeps the picture, while a changed set of things has it fetched anew.
        face.Picture.Show(SceneOrganizer.PictureKeyOf(data.scene, station), () => SceneOrganizer.PictureOf(data.scene, station));
    }
}
