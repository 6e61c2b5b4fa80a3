/*
 * Checks the small map that leads to a scene while the camera view is on. OpenCamera enters an
 * edition with that map allowed and puts the program into the camera view. WayBegun then brings
 * the small map, and SceneShown or Escape leads away from it. The small and the large map share
 * one View, which is why its centre, zoom and target are compared before and after.
 */
namespace Lumavo.Tests.Map;

public sealed class MiniMapTests : MapTest
{
    private static void OpenCamera()
    {
        var edition = Load("self-guided");
        // Has to be set before Enter. Nothing may ask for Found earlier, as that would start the
        // program with an edition that lacks it.
        edition.Configuration.useMiniMap = true;
        Enter(edition);
        Open((0, 0), (0, 50));
        Host.Run(1);
        Found.arCalibrationManager.IsAREnabled = true;
        AppStatus.Instance!.appUIState = AppStatus.AppUIState.AR;
        Found.guideModeController.isTourStarted = true;
    }

    [Fact]
    public void It_leads_to_the_scene_and_leaves_the_large_map_as_it_was()
    {
        OpenCamera();
        // What the large map has to return to once the small one is gone.
        var (centre, zoom) = (View.Centre, View.Zoom);
        var goal = Away(north: 0, east: 40);
        (Station(1).scenes[0].latitude, Station(1).scenes[0].longitude) = (goal.latitude, goal.longitude);

        Found.stationVisit.WayBegun();
        Host.Run(0.1);
        // Told once more while the small map still comes.
        Found.guideModeController.isTourStarted = true;
        Host.Run(0.5);
        Assert.True(View.IsSmall);
        Assert.NotNull(View.Camera.Target);
        // The scene has its own coordinates, 40 metres east of the station, and the marker has to
        // move there.
        Assert.Equal(MapPoint.At(goal), Marker(1).Place);

        var picture = Scenes.Find<MiniMapViewController>()!.Node.Find<RawImage>()!;
        Found.stationVisit.SceneShown();
        Host.Run(0.1);
        Assert.False(View.IsSmall);
        Assert.Null(View.Camera.Target);
        Assert.Equal((centre, zoom, 0), (View.Centre, View.Zoom, View.Bearing));
        // What fades away isn't empty.
        Assert.True(picture.Texture.Exists());
        // Half a second after SceneShown the picture has faded and must let go of its texture.
        Host.Run(0.4);
        Assert.Null(picture.Texture);
    }

    [Fact]
    public void It_marks_the_station_whose_board_was_found()
    {
        OpenCamera();
        // Chosen while the camera view is on, when markers don't follow by themselves; the small
        // map has to catch up.
        Content.BeginAt(Station(2));
        Found.stationVisit.WayBegun();
        Host.Run(0.5);
        Assert.Equal([StationMarkerBehaviour.StationMarkerState.Neutral, StationMarkerBehaviour.StationMarkerState.Next], Map.stationMarkers.Select(marker => marker.markerState));
    }

    [Fact]
    public void Escape_leads_back_to_the_map()
    {
        OpenCamera();
        Found.stationVisit.WayBegun();
        Host.Run(0.5);
        InputFeed.KeyDown(Key.Escape);
        Host.Run(0.1);
        Assert.Equal(AppStatus.AppUIState.map, AppStatus.Instance!.appUIState);
    }

    [Fact]
    public void What_stands_at_home_needs_no_map()
    {
        OpenCamera();
        Station(1).calibrationMode = CalibrationMode.FreePlacement;
        Found.stationVisit.WayBegun();
        Host.Run(0.5);
        Assert.False(View.IsSmall);
    }
}
