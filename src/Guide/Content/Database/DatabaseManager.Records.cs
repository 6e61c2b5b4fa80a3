using System.Globalization;

namespace Lumavo.General.Database;

/// <summary>Making, moving and removing records. They reach the stored file with the next save.</summary>
public sealed partial class DatabaseManager
{
    public event Action? OnStationCreated, OnStationRemoved, OnSceneRemoved, OnSceneCreated;

    /// <summary>Stands before the keys of all terms that the user who is logged in makes.</summary>
    public string LoginTermPrefix => RecordTerms.Prefix;

    /// <summary>Fetches the texts of all terms anew; requests wait for each other.</summary>
    public static Task DownloadTerms() => RecordTerms.Download();

    /// <summary>The title's term is made, too, but the station refers to it only once it has a title.</summary>
    public StationRecord CreateStation(GeoLocation? location, bool createTerms, bool dontInvokeEvent)
    {
        int number = stations.Count == 0 ? 1 : stations.Max(station => station.stationIDInt) + 1;
        while (stations.Exists(station => station.stationID == ToId(number))) number++;
        var station = new StationRecord { stationIDInt = number, stationID = ToId(number), tags = [Tag.OnSite] };
        if (location != null) (station.latitude, station.longitude) = (location.latitude, location.longitude);
        if (createTerms) RecordTerms.Add(RecordTerms.KeyOf(station, "title"));

        stations.Add(station);
        Logger.LogToUI(Logger.LogType.Scenes, "Created new station record");
        if (!dontInvokeEvent) OnStationCreated.Raise();
        return station;
    }

    /// <summary>The new scene belongs to no station yet.</summary>
    public SceneRecord CreateScene(GeoLocation? location, bool createTerms)
    {
        var scene = new SceneRecord { sceneID = ToId(scenes.Max(NumberOf) + 1 ?? 1), active = true };
        if (location != null) (scene.latitude, scene.longitude) = (location.latitude, location.longitude);
        scene.titleTerm = RecordTerms.KeyOf(scene, "title");
        scene.descriptionTerm = RecordTerms.KeyOf(scene, "description");
        scene.locationTerm = RecordTerms.KeyOf(scene, "location");
        if (createTerms) RecordTerms.Add(scene.titleTerm, scene.descriptionTerm, scene.locationTerm);
        scene.showSceneDistance = Global.Instance.settings.defaultShowSceneDistance;

        scenes.Add(scene);
        Logger.LogToUI(Logger.LogType.Scenes, "Created new scene record");
        OnSceneCreated.Raise();
        return scene;
    }

    /// <summary>Afterwards no other station has the scene. Where it belonged already, it keeps its place.</summary>
    public void AddSceneToStation(SceneRecord scene, StationRecord station)
    {
        foreach (var owner in stations)
        {
            int place = owner.scenes.IndexOf(scene);
            if (place >= 0) owner.scenes.RemoveAt(place);
            if (owner.stationID != station.stationID || owner.scenes.Contains(scene)) continue;
            owner.scenes.Insert(place >= 0 ? place : owner.scenes.Count, scene);
        }
        if (!UsesCustomTours) GenerateToursFromStations();
    }

    /// <summary>Its scenes stay in the database.</summary>
    public void RemoveStation(StationRecord station)
    {
        stations.Remove(station);
        RecordTerms.RemoveOwn(station.titleTerm, station.noARTextTerm);
        OnStationRemoved.Raise();
    }

    /// <summary>Stations that hold it keep it until the caller takes it out of them.</summary>
    public void RemoveScene(SceneRecord scene)
    {
        scenes.Remove(scene);
        RecordTerms.RemoveOwn(scene.titleTerm, scene.descriptionTerm, scene.locationTerm);
        OnSceneRemoved.Raise();
    }

    /// <summary>A medium exists no more: nothing in the tour shows it or lets it be heard.</summary>
    public void RemoveMedium(string address)
    {
        if (DoWithout(address)) KeepTourEdit(isDeletion: true);
    }

    /// <summary>A visitor misses nothing where its author has deleted a medium. The tour itself stays: an author's is changed by nobody else.</summary>
    internal void LeaveOut(string address)
    {
        if (UserManager.CurrentPersona is not (Creator or Guide) && DoWithout(address)) OnTourEdited.Raise();
    }

    /// <summary>False when nothing had it.</summary>
    private bool DoWithout(string address)
    {
        // Each of them, not only the first that has it.
        return scenes.Count(scene => scene.DoWithout(address)) + stations.Count(station => station.DoWithout(address)) > 0;
    }

    private static string ToId(int number) => number.ToString("000", CultureInfo.InvariantCulture);

    /// <summary>None for ids that are no numbers.</summary>
    private static int? NumberOf(SceneRecord scene) =>
        int.TryParse(scene.sceneID.TrimStart('0'), NumberStyles.None, CultureInfo.InvariantCulture, out int number) ? number : null;
}
