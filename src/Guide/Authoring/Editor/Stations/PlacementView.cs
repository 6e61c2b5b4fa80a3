/*
 * Turns the middle of the map into an answer that a caller can await. Choose sets the view up and
 * hands out a task, OnLateUpdate keeps the marks in step with the map, and TakeSpot and GoBack
 * both finish through End. A station that isn't null means that a choice is under way.
 */
namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>Has an author choose a spot: a pin stands in the middle, and the map moves below it.</summary>
internal sealed partial class PlacementView : AbstractViewController
{
    private const float NearEnough = 17.5f, Raised = 24, RiseSeconds = 0.15f, Rest = 0.12f;

    private StationRecord? station;
    private Action<GeoLocation?> choose = static _ => { };
    private int seenVersion;
    private double movedAt;
    private bool isRaised;

    private static Global Global => Global.Instance;

    private static MapRenderer Map => Global.mapRenderer;

    private Node? Marker => Global.mapController.stationMarkers.Find(marker => marker.station == station)?.Node;

    /// <summary>Answers the spot, or none from whoever gives up.</summary>
    public Task<GeoLocation?> Choose(StationRecord station)
    {
        var answer = new TaskCompletionSource<GeoLocation?>();
        (this.station, choose) = (station, place => answer.TrySetResult(place));
        SayFor(station);
        if (Marker is { } marker) marker.Active = false;
        Global.mapUIController.ShowOnlyMap(true);
        Global.mapController.ReleaseView();
        // Zooms in to 17.5 at least, but never out: a map at 19 stays at 19.
        Global.mapController.PutInMiddle(MapPoint.At(station.latitude, station.longitude), MathF.Max(Map.Zoom, NearEnough));
        Show();
        return answer.Task;
    }

    /// <summary>Everything stays where it was.</summary>
    public override void GoBack() => End(null);

    protected override void OnLateUpdate()
    {
        if (station is not { } placed) return;
        MarkOldSpot(Map.Camera.WorldToScreen(Map.ToWorld(new GeoLocation(placed.latitude, placed.longitude))));
        // Each new map version restarts the clock, so the pin comes down only once the map has
        // rested for 0.12 seconds.
        if (seenVersion != Map.Version) (seenVersion, movedAt) = (Map.Version, Clock.RealTime);
        Lift(Clock.RealTime - movedAt < Rest);
    }

    private void TakeSpot() => End(Map.Centre.ToGeo());

    private void End(GeoLocation? place)
    {
        // A second press finds no station and changes nothing.
        if (station is null) return;
        Global.mapController.KillMapAnimationTweens();
        // Has to come before station is emptied, because Marker is looked up by it.
        if (Marker is { } marker) marker.Active = true;
        station = null;
        Global.mapUIController.ShowOnlyMap(false);
        Hide();
        // Comes last, since whoever awaits the answer may go on within this call and should find
        // the map restored.
        choose(place);
    }
}
