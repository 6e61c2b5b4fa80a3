/*
 * Registers commands that move and turn a simulated visitor, open links, and report where the
 * visitor and the aligned content are. The movement commands share one path: read the words, call
 * End, start an errand that is a Task<bool>, and hand it to Finish, which lets frames pass until
 * the errand is done. End comes before the errand starts, so a line with surplus words moves
 * nobody. Names are looked up among the guide's stations, the nodes in the scene and the place's
 * own things, in an order that differs between walking and looking.
 */
using System.Numerics;
using Lumavo.General.Database.Records;
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.Simulation;
using Lumavo.Simulation.Phone;
using Newtonsoft.Json.Linq;

namespace Lumavo.Desktop.Script;

/// <summary>What the visitor does in the simulated place: walk and look, at the pace of a person.</summary>
internal sealed class VisitorCommands
{
    /// <summary>Enough to cross any town on foot.</summary>
    private const double LongestWalk = 3600, LongestLook = 10;

    private readonly SimulatedPlace place;
    private readonly Pace pace;

    public VisitorCommands(ScriptPlayer player, SimulatedPlace place)
    {
        this.place = place;
        pace = player.Pace;
        // The player keeps commands in a dictionary that throws on a name added twice, so one
        // player can't also take WalkCommands, which adds "walk-to" as well.
        player.Add("walk-to", WalkTo);
        player.Add("walk", Walk);
        player.Add("look-at", LookAt);
        player.Add("look", Look);
        player.Add("orbit", Orbit);
        player.Add("link", Open);
        player.AddState("position", Position);
        player.AddState("content", ContentInPlace);
    }

    /// <summary>As if the visitor had touched it in a letter or on a web page.</summary>
    private static void Open(ScriptLine line)
    {
        // Nothing is awaited here: the command is done once OpenLink returns, so a script has to
        // wait for whatever the link brings up.
        string link = line.Text("a link");
        line.End();
        SimulatedPhone.OpenLink(link);
    }

    private void WalkTo(ScriptLine line)
    {
        // The word "station" makes a station compulsory. Without it a station still wins over
        // another place of the same name, but an unknown name is passed on to the place.
        var isStation = line.Takes("station");
        var name = line.Text("a station or another place");
        var stopAt = line.Number("metres", 0);
        line.End();
        var station = Station(name);
        if (isStation && station is null) throw new ScriptException($"There is no station \"{name}\".");
        Finish(station is null ? place.WalkTo(name, stopAt) : place.WalkTo(station.latitude, station.longitude, stopAt), LongestWalk, $"No way leads to \"{name}\".");
    }

    private void Walk(ScriptLine line)
    {
        // Words are read from left to right, east before north. The vector's Y carries the north
        // value that scripts call z.
        var to = new Vector2(line.Number("metres east (x)"), line.Number("metres north (z)"));
        line.End();
        Finish(place.Errand.WalkTo(to), LongestWalk, "No way leads there.");
    }

    private void LookAt(ScriptLine line)
    {
        var name = line.Text("a station, a marker or an object");
        line.End();
        // A station is looked at by its coordinates only if the place has nothing of that name.
        // Otherwise an active node in the scene comes next, and the place's own search last. So a
        // name known both as a station and to the place never uses the station's coordinates.
        Finish(Station(name) is { } station && place.Find(name) is null ? place.LookAt(station.latitude, station.longitude)
            : Content(name) is { } node ? place.LookAt(node.Position)
            : place.LookAt(name), LongestLook, $"There is no \"{name}\" to look at.");
    }

    private void Look(ScriptLine line)
    {
        var (yaw, pitch) = (line.Number("degrees to the right of north"), line.Number("degrees downwards", 0));
        line.End();
        Finish(place.Errand.Look(yaw, pitch), LongestLook, "Something kept the visitor from looking there.");
    }

    private void Orbit(ScriptLine line)
    {
        var degrees = line.Number("degrees to the right");
        line.End();
        Finish(place.Errand.GoRound(degrees), LongestWalk, "Something stands in the way round.");
    }

    private void Finish(Task<bool> errand, double limit, string refusal)
    {
        // Until's result isn't needed: the task itself shows whether the errand ended. Frames must
        // pass here, as the errand would otherwise have no time to proceed.
        pace.Until(() => errand.IsCompleted, limit);
        // Running out of time, an exception in the errand, cancellation and a plain false all give
        // the same refusal. IsCompletedSuccessfully is tested first, so GetResult neither blocks
        // nor rethrows. An errand that ran out of time isn't cancelled here.
        if (!errand.IsCompletedSuccessfully || !errand.GetAwaiter().GetResult()) throw new ScriptException(refusal);
    }

    private JToken Position()
    {
        // Six decimals of latitude are steps of about 0.1 m, in keeping with the one decimal of x
        // and z.
        var (latitude, longitude) = place.Position;
        var visitor = place.Visitor;
        return new JObject
        {
            ["x"] = Round(visitor.At.X, 1), ["z"] = Round(visitor.At.Y, 1),
            ["yaw"] = Round(visitor.Yaw, 0), ["pitch"] = Round(visitor.Pitch, 0),
            ["latitude"] = Round(latitude, 6), ["longitude"] = Round(longitude, 6),
        };
    }

    /// <summary>Where the station's content stands, in millimetres and hundredths of a degree; none before it was aligned.</summary>
    private JObject? ContentInPlace()
    {
        // isInstantiated is asked before Instance is touched. The null returned here matches the
        // value "none" in a condition such as: wait-for state content none.
        if (!Global.isInstantiated || Global.Instance is not { arCalibrationManager: var calibration } global) return null;
        if (!calibration.IsAREnabled || !calibration.IsCalibrated()) return null;
        // The origin's world pose is turned into the place's own coordinates, so the numbers are
        // told in the place's terms and not the scene's.
        var pose = place.ToPlace(global.objectsOrigin.WorldPose);
        return new JObject
        {
            ["x"] = Round(pose.Position.X, 3), ["y"] = Round(pose.Position.Y, 3), ["z"] = Round(pose.Position.Z, 3),
            ["heading"] = Round(Angles.From(pose.Rotation).Y, 2),
        };
    }

    /// <summary>
    /// Math.Round takes a midpoint to the even digit: 2.5 with no digits gives 2, and 3.5 gives 4.
    /// </summary>
    private static double Round(double value, int digits) => Math.Round(value, digits);

    /// <summary>None before the guide has begun.</summary>
    private static StationRecord? Station(string name) =>
        !Global.isInstantiated ? null
        : Global.Instance.databaseManager.stations.Find(
            station => station.stationID == name || Localisation.Translate(station.titleTerm) == name || station.titleTerm == name);

    /// <summary>A thing that the app has placed in the world.</summary>
    private static Node? Content(string name) =>
        Scenes.FindNodes(name).FirstOrDefault(node => node is { ActiveInTree: true, HasRect: false });
}
