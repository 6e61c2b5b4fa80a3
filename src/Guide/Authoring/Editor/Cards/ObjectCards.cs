namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>Cards of media, with the switches of their kind.</summary>
public abstract class MediumCards : CardList<SceneObjectRecord>
{
    protected override Task<Texture?> PictureOf(SceneObjectRecord record) => record.GetThumbnail();

    protected override void Bind(TimebaseContentInfo card, SceneObjectRecord record) => card.Initialize(record);

    private protected override IEnumerable<CardSwitch> SwitchesOf(SceneObjectRecord record)
    {
        bool isPicture = record.imagePath != "", isFilm = record.videoPath != "";
        if (!isPicture && !isFilm) yield break;
        yield return Switch("flip-horizontal-2", "Editor.Card.Backside", record.showBackside, isOn => Look(record, () => record.showBackside = isOn));
        if (isPicture) yield return Switch("scissors", "Editor.Card.Cutout", record.cutoutTransparency, isOn => Look(record, () => record.cutoutTransparency = isOn));
        yield return Switch("expand", "Editor.Card.Fullscreen", record.allowFullscreenPlayback, isOn => record.allowFullscreenPlayback = isOn);
        if (isFilm) yield return Switch("play", "Editor.Card.AutoPlay", record.autoPlay, isOn => record.autoPlay = isOn);
    }

    /// <summary>Changes how a medium looks, at once where it stands before the author.</summary>
    private static void Look(SceneObjectRecord record, Action change)
    {
        change();
        EditedThings.Find(record.objectID, SceneObjectType.Object)?.Find<TimedSurfaceBehaviour>(includeInactive: true)?.TakeLook();
    }

    private static CardSwitch Switch(string icon, string term, bool isOn, Action<bool> set) => new(icon, term, isOn, value =>
    {
        set(value);
        Global.databaseManager.KeepEdit();
    });
}

/// <summary>What stands in a scene. The scene's editor knows how something is added.</summary>
public sealed class ObjectCards(Func<SceneRecord> scene, Action add) : MediumCards
{
    protected override IList<SceneObjectRecord> Records => scene().objects;

    protected override string AddTerm => "Editor.AddObject";

    protected override string TitleOf(SceneObjectRecord record) => NameOf(record);

    /// <summary>Its title, else its kind and the name of its file.</summary>
    internal static string NameOf(SceneObjectRecord record) =>
        Global.GetTermTranslationOrEmpty(record.titleTerm) is { Length: > 0 } title
            ? title
            : $"{Global.GetTermTranslationOrTerm("Edit.Kind." + record.GetAssetType())} {SceneObjectRecord.NameIn(record.objectID)}";

    protected override void Add() => add();

    protected override void KeepOrder() => Global.databaseManager.KeepEdit();

    /// <summary>What stands before the author goes with it. In the scene in which they are at work they can have it back.</summary>
    protected override void Remove(SceneObjectRecord record)
    {
        if (scene().Equals(Global.contentManager.currentScene)) Global.objectManipulation.Remove(record);
        else if (Records.Remove(record)) EditedThings.TakeAway(record);
        Refresh();
        Global.databaseManager.KeepTourEdit();
    }
}

/// <summary>What a place without the camera has to show. Its media stay in the order in which they came.</summary>
public sealed class MediaCards(Func<StationRecord> station) : MediumCards
{
    protected override IList<SceneObjectRecord> Records => station().noARObjects;

    protected override string AddTerm => "Editor.AddMedium";

    protected override bool CanMove => false;

    protected override string TitleOf(SceneObjectRecord record) =>
        Global.GetTermTranslationOrEmpty(record.titleTerm) is { Length: > 0 } title ? title : SceneObjectRecord.NameIn(record.objectID);

    /// <summary>The medium goes to the place that asked, whatever has become current since.</summary>
    protected override void Add()
    {
        var asking = station();
        Global.timebaseManager.isAssigningNoARObject = true;
        Global.objectOrganizer.OpenObjectOrganizerForSelection(medium =>
        {
            asking.noARObjects.Add(medium.AsNew());
            Global.databaseManager.KeepTourEdit();
            Global.timebaseManager.GoToStationsScreen();
            if (this.Exists() && station() == asking) Refresh();
        });
    }

    protected override void KeepOrder() { }

    protected override void Remove(SceneObjectRecord record)
    {
        Records.Remove(record);
        Refresh();
        Global.databaseManager.KeepTourEdit(isDeletion: true);
    }
}
