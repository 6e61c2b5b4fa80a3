/*
 * Sends 150 random actions into a visit and fails if one of them raises a script error. Three in
 * four touch a control that can be reached; the others press a key, look around, drag, pinch or
 * walk to a station. Each action is noted in steps before it is carried out, so a failure can name
 * the last twelve, the guilty one included.
 */
using Lumavo.Desktop.Script;
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.Users;
using Lumavo.Users.Persona.Personas;
using Xunit;

namespace Lumavo.Desktop.Tests;

/// <summary>Somebody touches whatever there is, in no order and at no pace. An error in the log ends the visit.</summary>
public sealed class RandomHandsTests
{
    /// <summary>
    /// The fixed seed repeats the same draws, so a failure can be played again. An added or removed
    /// draw changes all that follow it.
    /// </summary>
    private readonly Random random = new(11);
    private readonly Dictionary<string, int> touched = [];
    private readonly List<string> steps = [];

    [Theory]
    [InlineData("demo", "phone", false)]
    [InlineData("demo", "tablet", true)]
    [InlineData("memoriva", "phone", false)]
    public void Nothing_that_hands_can_do_ends_in_an_error(string edition, string device, bool isAuthor)
    {
        using var visit = Visit.Start(edition, device);
        Visit.AllowEverything();
        visit.Wait(3);
        if (isAuthor) UserManager.CurrentPersona = new Creator();
        try
        {
            for (int i = 0; i < 150; i++)
            {
                if (random.Next(4) > 0) TouchSomething(visit);
                else DoSomethingElse(visit);
                // Waits 0, 0.5, 1 or 1.5 seconds; with 0 the next action falls into whatever the
                // last one set going.
                visit.Wait(random.Next(4) * 0.5);
            }
        }
        catch (ScriptException fault)
        {
            Assert.Fail($"{fault.Message}\nBefore it: {string.Join("\n", steps.TakeLast(12))}");
        }
    }

    /// <summary>Most often what was touched least, so that the hands come far.</summary>
    private void TouchSomething(Visit visit)
    {
        var things = Canvas.All.Where(canvas => canvas is { IsRoot: true, IsOnDesk: false })
            .SelectMany(canvas => canvas.Node.FindAll<Control>(includeInactive: false)).Select(control => control.Node).Where(IsInReach).ToList();
        if (things.Count == 0) return;
        // One time in three any control is taken. Otherwise the least touched wins, and the second
        // random number decides between equals: of controls touched 2, 0 and 0 times, one of the
        // last two is chosen by lot.
        var thing = random.Next(3) == 0 ? things[random.Next(things.Count)] : things.MinBy(node => (touched.GetValueOrDefault(Sight.PathOf(node)), random.Next()))!;
        string path = Sight.PathOf(thing);
        // Counted by path rather than by node, so a view that is built again keeps its counts.
        touched[path] = touched.GetValueOrDefault(path) + 1;
        steps.Add("touch " + path);
        InputFeed.Press(0, Sight.PlaceToTouch(thing));
        visit.Wait(0.08);
        InputFeed.Release(0);
    }

    /// <summary>
    /// The draw has one more outcome than there are commands, and that last one means walking to a
    /// station. It is noted even when there is no station or the map isn't showing, in which case
    /// nothing happens.
    /// </summary>
    private void DoSomethingElse(Visit visit)
    {
        var stations = Global.isInstantiated ? Global.Instance.databaseManager.stations : [];
        string[] all = ["key Escape", "away 1", "type abc", "look 200 45", "pinch 1.5", "twist 40", "drag 640 600 640 200", "drag 500 300 800 300"];
        int choice = random.Next(all.Length + 1);
        steps.Add(choice < all.Length ? all[choice] : "go to a place");
        if (choice < all.Length) visit.Do(all[choice]);
        else if (stations.Count > 0 && visit.State("ui") == "map")
        {
            string station = stations[random.Next(stations.Count)].stationID;
            visit.WalkTo(station);
            visit.LookAt(station);
        }
    }

    /// <summary>
    /// PlaceToTouch throws when a node has no place a finger could reach, and that exception is the
    /// answer here, not an error of the visit.
    /// </summary>
    private static bool IsInReach(Node node)
    {
        try
        {
            Sight.PlaceToTouch(node);
            return true;
        }
        catch (ScriptException)
        {
            return false;
        }
    }
}
