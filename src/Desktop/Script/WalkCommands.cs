/*
 * Adds walking and looking commands to a player, plus the state "position". Each command settles
 * what its name means, starts a task on the place or its errand, and lets Await play frames until
 * it ends. Stations are found through a function given to the constructor, so this class needs no
 * knowledge of the guide's database. The order of the lookups decides which thing is meant when a
 * name is shared.
 */
using System.Numerics;
using Lumavo.Engine;
using Lumavo.Simulation;
using Newtonsoft.Json.Linq;

namespace Lumavo.Desktop.Script;

/// <summary>What legs and eyes do: walk somewhere, look at something.</summary>
public sealed class WalkCommands
{
    /// <summary>
    /// In seconds of the program's clock, as Pace.Until counts them.
    /// </summary>
    private const float Patience = 1800;

    private readonly SimulatedPlace place;
    private readonly Pace pace;
    private readonly Func<string, (double Latitude, double Longitude)?> findStation;

    /// <param name="findStation">Where the guide says that the station of this id or title lies.</param>
    public WalkCommands(ScriptPlayer player, SimulatedPlace place, Func<string, (double Latitude, double Longitude)?> findStation)
    {
        (this.place, this.findStation, pace) = (place, findStation, player.Pace);
        player.Add("walk-to", WalkTo);
        player.Add("walk", line => Await(place.Errand.WalkTo(new Vector2(line.Number("x"), line.Number("z"))), "There is no way there."));
        player.Add("look-at", LookAt);
        player.Add("look", line => Await(place.Errand.Look(line.Number("a heading"), line.Number("a tilt", 0)), "Something else caught the eye."));
        player.AddState("position", Position);
    }

    private void WalkTo(ScriptLine line)
    {
        // The word is optional and its result is ignored: it doesn't limit the search to stations.
        line.Takes("station");
        var name = line.Text("a station's id or title");
        var stopAt = line.Number("metres", 0);
        line.End();
        // Without a distance the place's own thing wins over a station of the same name. With one,
        // such as walk-to Gate 5, the station's coordinates are tried first and the place's thing
        // only afterwards.
        if (stopAt <= 0 && place.Find(name) != null) Await(place.WalkTo(name), $"There is no way to \"{name}\".");
        else if (findStation(name) is var (latitude, longitude)) Await(place.WalkTo(latitude, longitude, stopAt), $"There is no way to \"{name}\".");
        else if (place.Find(name) != null) Await(place.WalkTo(name, stopAt), $"There is no way to \"{name}\".");
        else throw new ScriptException($"Nothing here is called \"{name}\".");
    }

    private void LookAt(ScriptLine line)
    {
        var name = line.Text("a station, a marker or an object");
        line.End();
        // Here the place's own things come first, then a node in the scene, and stations last.
        if (place.Find(name) != null) Await(place.LookAt(name), "Something else caught the eye.");
        else if (Scenes.FindNode(name) is { } node) Await(place.LookAt(node.Position), "Something else caught the eye.");
        else if (findStation(name) is var (latitude, longitude)) Await(place.LookAt(latitude, longitude), "Something else caught the eye.");
        else throw new ScriptException($"Nothing here is called \"{name}\".");
    }

    private void Await(Task<bool> task, string otherwise)
    {
        // Until is false when time runs out or the program is quitting, and then Result isn't
        // read; reading it on an unfinished task would block the thread that plays the frames.
        if (!pace.Until(() => task.IsCompleted, Patience) || !task.Result) throw new ScriptException(otherwise);
    }

    private JObject Position()
    {
        // Seven decimals of latitude are steps of about 1 cm, matching the two decimals of x and
        // z. The Y of the flat vector is told as z.
        var (latitude, longitude) = place.Position;
        return new JObject
        {
            ["x"] = Math.Round(place.Visitor.At.X, 2),
            ["z"] = Math.Round(place.Visitor.At.Y, 2),
            ["latitude"] = Math.Round(latitude, 7),
            ["longitude"] = Math.Round(longitude, 7),
            ["heading"] = Math.Round(place.Visitor.Yaw, 1),
        };
    }
}
