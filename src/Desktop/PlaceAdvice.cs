using Lumavo.AR;
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.General.Database.Records;
using Lumavo.Simulation.Places;

namespace Lumavo.Desktop;

/// <summary>Tells whoever brings a place, a tour or boards of their own what these lack to belong together, and how to mend it.</summary>
internal sealed class PlaceAdvice(Func<PlaceData> place, Edition edition)
{
    /// <summary>Metres from the middle of the place. Nobody walks farther to begin a tour.</summary>
    private const float Reach = 3000;

    /// <summary>Seconds without news: at the start, and when somebody logs in, one tour follows the other.</summary>
    private const float Settling = 2;

    private readonly HashSet<string> told = [];
    private Engine.Timer? look;

    /// <summary>The tour is there, and none of its places can be walked to.</summary>
    public bool IsTourElsewhere { get; private set; }

    public void Begin() => Scenes.SceneLoaded += scene =>
    {
        if (scene.Name != SceneLoadingHelpers.sceneNameMain) return;
        Global.Instance.databaseManager.OnDatabaseChanged += LookAgain;
        Global.Instance.databaseManager.OnTourEdited += LookSoon;
        Global.Instance.mapLocationService.OnLocationInited += LookSoon;
    };

    /// <summary>The tour or the place is another one.</summary>
    public void LookAgain()
    {
        IsTourElsewhere = false;
        LookSoon();
    }

    private void LookSoon()
    {
        look?.Abort();
        look = Timers.After(Settling, Look);
    }

    private void Look()
    {
        if (!Global.isInstantiated) return;
        var stations = Global.Instance.databaseManager.stations;
        // A new tour begins where its author stands, as soon as that is known.
        if (Global.Instance.currentLocationManager.IsLocationKnown) LookForPlaces(stations.Where(station => station is { active: true, isHomeStation: false }));
        LookAtBoards(stations);
    }

    private void LookForPlaces(IEnumerable<StationRecord> stations)
    {
        var here = place();
        float[] distances = [.. stations.Select(station => here.Frame.ToPlaceVector(station.latitude, station.longitude).Length()).Order()];
        IsTourElsewhere = distances.Length > 0 && distances[0] > Reach;
        if (IsTourElsewhere)
            Tell($"No place of this tour lies in \"{here.Name}\"; the nearest is {distances[0] / 1000:N0} km away. "
                + "If it was made in another place, name that one with --place. Else take --edition with a tour that lies here, or begin one here with --edition workshop.");
    }

    /// <summary>Its code leads to the place, but the camera then looks for a picture that it doesn't know.</summary>
    private void LookAtBoards(List<StationRecord> stations)
    {
        var known = XRReferenceImageLibraryRef.Of(edition.Configuration).Images.Select(image => image.Name).ToHashSet();
        string file = Resources.FindFile(XRReferenceImageLibraryRef.MarkersFile) ?? Path.Combine(edition.Folder, XRReferenceImageLibraryRef.MarkersFile + ".json");
        foreach (var board in place().Boards.Where(board => !known.Contains(board.Marker)))
            if (stations.Exists(station => station.isARStation && station.stationID == ARCalibrationManager.StationIn(board.Code)))
                Tell($"The board \"{board.Title}\" ({board.Id}) will never be recognised, as the edition doesn't know its print. "
                    + FormattableString.Invariant($"Add {{\"name\": \"{board.Marker}\", \"width\": {board.Width}}} to {file}."));
    }

    private void Tell(string advice)
    {
        if (told.Add(advice)) Log.Warning(advice);
    }
}
