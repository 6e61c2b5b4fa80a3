/*
 * Gives the tests of the map a running program, a tour of their own and a visitor to move about.
 * Found starts the program at its first use, and the properties built on it do so too. Open loads
 * stations at distances in metres from Start, Stand feeds a position, and TapAt and OnScreen join
 * the map to touches on the screen.
 */
using System.Numerics;

namespace Lumavo.Tests.Map;

/// <summary>The main scene with stations laid out in metres round the start of the map.</summary>
public abstract class MapTest : GuideTest
{
    protected static readonly GeoLocation Start = new(54.612, 10.956);

    /// <summary>The program starts with the first question to it: inside the test, whose thread it takes over.</summary>
    protected static Global Found
    {
        get
        {
            if (Global.isInstantiated) return Global.Instance;
            // An edition that a test has entered itself is kept, as this is reached only when
            // there is no Global yet.
            Enter("self-guided");
            Host.Run(0.5);
            return Global.Instance;
        }
    }

    protected static ContentManager Content => Found.contentManager;
    protected static MapController Map => Found.mapController;
    protected static MapRenderer View => Found.mapRenderer;
    protected static ProjectConfiguration Settings => Found.settings;

    /// <summary>Stations 1, 2, 3 … with one scene each.</summary>
    protected static void Open(params (double East, double North)[] places)
    {
        var root = new DataRoot();
        for (int i = 0; i < places.Length; i++)
        {
            // Places are given as east, north, but Away takes north first.
            var at = Away(places[i].North, places[i].East);
            var scene = new SceneRecord { sceneID = $"s{i + 1}", active = true };
            root.scenes.Add(scene);
            root.stations.Add(new()
            {
                stationID = $"{i + 1:000}", stationIDInt = i + 1, latitude = at.latitude, longitude = at.longitude, scenes = [scene], tags = [Tag.OnSite],
            });
        }
        // With no current station left over, loading has to choose one itself: the first not yet
        // seen.
        Content.currentStation = null;
        Content.currentScene = null;
        View.SetView(Start, 17);
        Found.databaseManager.LoadFromParsedJSON(root);
        Host.Run(0.1);
    }

    /// <summary>
    /// Goes by position in the list and asks the database again, so after a load the same number
    /// gives the new record.
    /// </summary>
    protected static StationRecord Station(int number) => Found.databaseManager.stations[number - 1];

    /// <summary>
    /// Throws if the station has no marker or more than one.
    /// </summary>
    protected static StationMarkerBehaviour Marker(int number) => Map.stationMarkers.Single(marker => marker.station == Station(number));

    protected static GeoLocation Away(double north, double east)
    {
        // AddMeters changes the location it is called on, and Start is shared, so this works on a
        // copy.
        var place = new GeoLocation(Start.latitude, Start.longitude);
        place.AddMeters(north, east);
        return place;
    }

    /// <summary>The visitor's device finds itself there.</summary>
    protected static void Stand(double north, double east, float heading = 0)
    {
        // The program has to run before the position is fed.
        _ = Found;
        var at = Away(north, east);
        Lumavo.Engine.Location.Feed(new(at.latitude, at.longitude, 0, 4, 4, Clock.UtcNow), heading);
        Host.Run(0.1);
    }

    protected static Vector2 OnScreen(Node node)
    {
        var at = View.Camera.WorldToScreen(node.Position);
        return new(at.X, at.Y);
    }

    /// <summary>
    /// Takes 0.1 seconds in all, half of it with the finger down; tests that time their taps count
    /// on it.
    /// </summary>
    protected static void TapAt(Vector2 place)
    {
        InputFeed.Press(0, place);
        Host.Run(0.05);
        InputFeed.Release(0);
        Host.Run(0.05);
    }
}
