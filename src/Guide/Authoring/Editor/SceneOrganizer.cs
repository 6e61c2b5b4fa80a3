/*
 * Lists the scenes of the database with their distance from the author, and makes new ones where
 * the author stands. InitItemList wraps each scene in a SceneItemData, and the overrides tell the
 * base class how to name, sort, search and mark these items. BuildItem makes a SceneListItem for a
 * row, which draws itself from such an item. Distances are worked out when the list is made and
 * don't follow the author afterwards.
 */
namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>A scene in the list, and how far it was from the author when the list was made, in metres.</summary>
public sealed record SceneItemData(SceneRecord scene, double distance);

/// <summary>All scenes, also those that belong to no place yet.</summary>
public sealed class SceneOrganizer : AbstractOrganizer<SceneItemData>
{
    protected override string SearchTerm => "Editor.Scenes.Search";

    protected override (string Icon, string Title, string Text) EmptyTerms => ("box", "Editor.Scenes.Empty", "Editor.Scenes.Empty.Hint");

    internal override string AddTerm => "Editor.AddScene";

    /// <summary>A scene where the author stands; it belongs to no place yet.</summary>
    internal override void AddNew()
    {
        var scene = Global.databaseManager.CreateScene(Global.currentLocationManager.GetCurrentLocation(), createTerms: true);
        Global.databaseManager.KeepEdit();
        ShowNew(item => item.scene == scene).Forget();
    }

    protected override Task<IReadOnlyList<SceneItemData>> InitItemList()
    {
        // Read once, so that all distances are measured from the same point.
        var here = Global.currentLocationManager.GetCurrentLocation();
        return Task.FromResult<IReadOnlyList<SceneItemData>>(
        [
            .. Global.databaseManager.scenes.Select(scene => new SceneItemData(scene, CurrentLocationManager.GeoDistance(here.latitude, here.longitude, scene.latitude, scene.longitude))),
        ]);
    }

    protected override TimebaseItem<SceneItemData> BuildItem(Node node) => node.Add(new SceneListItem());

    protected override string SortByNamePredicate(SceneItemData item) => Global.GetTermTranslationOrTerm(item.scene.titleTerm);

    protected override double SortByDistancePredicate(SceneItemData item) => item.distance;

    /// <summary>
    /// Texts match in any case, but an ID only as it is written.
    /// </summary>
    protected override bool FilterByStringPredicate(SceneItemData item, string filterString) =>
        TextsOf(item.scene).Any(text => text.Contains(filterString, StringComparison.OrdinalIgnoreCase)) || item.scene.sceneID.Contains(filterString, StringComparison.Ordinal);

    /// <summary>
    /// Without a current scene the right side is null, and no scene that has an ID is marked.
    /// </summary>
    protected override bool IsCurrent(SceneItemData item) => item.scene.sceneID == Global.contentManager.currentScene?.sceneID;

    /// <summary>
    /// A title of nothing but blanks counts as none.
    /// </summary>
    internal static string TitleOf(SceneRecord scene) =>
        Global.GetTermTranslationOrEmpty(scene.titleTerm) is { } title && !string.IsNullOrWhiteSpace(title) ? title : Global.GetTermTranslationOrTerm("Editor.Untitled");

    /// <summary>
    /// Only the voice of the current language is searched; a missing path becomes "" because the
    /// filter calls Contains on each text.
    /// </summary>
    private static IEnumerable<string> TextsOf(SceneRecord scene) =>
    [
        TitleOf(scene),
        Global.GetTermTranslationOrTerm(scene.descriptionTerm),
        Global.GetTermTranslationOrTerm(scene.locationTerm),
        scene.audioFiles.GetAssetPath(Localisation.CurrentCode) ?? "",
        scene.datetime,
    ];
}

/// <summary>A scene: its picture, its name, and the place that it belongs to.</summary>
internal sealed class SceneListItem : TimebaseItem<SceneItemData>
{
    private ItemFace face = null!;

    protected override void OnCreated() => face = ItemFace.Build(Node);

    protected override void Show(SceneItemData data)
    {
        // The first place that holds the scene; null if it belongs to none.
        var place = Global.Instance.databaseManager.stations.Find(station => station.scenes.Contains(data.scene));
        face.Show(SceneOrganizer.TitleOf(data.scene), place is null ? "Editor.NoPlaceYet" : StationOrganizer.TitleOf(place), IsChosen);
        // GetThumbnail is handed over without being called, so that the picture needn't be fetched
        // for rows that only fly past.
        face.Picture.Show(data.scene, data.scene.GetThumbnail);
    }
}
