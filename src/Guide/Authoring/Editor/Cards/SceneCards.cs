namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>The scenes of a place, in the order in which they are played.</summary>
public sealed class SceneCards(Func<StationRecord> station) : CardList<SceneRecord>
{
    protected override IList<SceneRecord> Records => station().scenes;

    protected override string AddTerm => "Editor.AddScene";

    private static DatabaseManager Database => Global.databaseManager;

    protected override string TitleOf(SceneRecord record) => SceneOrganizer.TitleOf(record);

    protected override Task<Texture?> PictureOf(SceneRecord record) => SceneOrganizer.PictureOf(record, station());

    protected override object PictureKeyOf(SceneRecord record) => SceneOrganizer.PictureKeyOf(record, station());

    protected override void Bind(TimebaseContentInfo card, SceneRecord record) => card.Initialize(record);

    protected override void KeepOrder() => Database.KeepTourEdit();

    /// <summary>It begins where the author stands.</summary>
    protected override void Add()
    {
        Records.Add(Database.CreateScene(Global.currentLocationManager.GetCurrentLocation(), createTerms: true));
        Refresh();
        Database.KeepTourEdit();
    }

    /// <summary>Only what stands before the author's eyes is asked about. Other places that hold the scene keep it.</summary>
    protected override async void Remove(SceneRecord record)
    {
        if (!await Deletion.MayTake(record)) return;
        Records.Remove(record);
        if (!Database.stations.Exists(other => other.scenes.Contains(record))) Database.RemoveScene(record);
        Refresh();
        Database.KeepTourEdit(isDeletion: true);
    }
}
