/*
 * Measures single actions in the tour editor, such as opening a place or typing a letter, in a
 * tour of 300 places and in one of three. Measure starts a guide in a window, replaces the
 * database's content through Fill, opens the editor and returns one cost for each action, keyed by
 * its description. Run prints each cost of the large tour beside the small one's and their ratio,
 * so the descriptions have to be the same in both calls. The actions share the counters turn and
 * name, and each builds on the page that the step before has opened.
 */
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.General.Database;
using Lumavo.Location;
using Lumavo.UI.GuideMode;
using Lumavo.Users;
using Lumavo.Users.Persona.Personas;

namespace Lumavo.Bench;

/// <summary>An author's work in a tour of hundreds of places, beside the same in one of three, in a window.</summary>
public static class TourEditorBench
{
    /// <summary>
    /// ToRead is an index into the stations and has to stay below Few, because the small tour only
    /// has indices 0 to 2.
    /// </summary>
    private const int Many = 300, Few = 3, ToRead = 2, Times = 15;
    private const double MostMilliseconds = 16, MostTimes = 1.5;

    private static Global Global => Global.Instance;

    private static DatabaseManager Database => Global.databaseManager;

    public static void Run()
    {
        var few = Measure(Few);
        foreach (var (what, cost) in Measure(Many))
            Console.WriteLine($"{what} in a tour of {Many} places: {cost:0.0} ms in the dearest frame (at most {MostMilliseconds}); "
                + $"of {Few}: {few[what]:0.0} ms; {cost / few[what]:0.00} times (at most {MostTimes:0.0})");
    }

    private static Dictionary<string, double> Measure(int places)
    {
        using var guide = new DemoGuide(HostMode.Window);
        Cost.Play(300);
        UserManager.CurrentPersona = new Creator();
        Fill(places);
        var (editor, stations, scenes) = (Global.timebaseManager, Global.stationOrganizer, Global.sceneOrganizer);
        Show(() => editor.Show(true));
        var costs = new Dictionary<string, double>();

        int turn = 0;
        // The index goes 1, 2, 0, 1 and so on, so each opening leads to another place than the
        // last, and the large tour opens the same three as the small one.
        Tell("opening a place", () => stations.Open(Database.stations[++turn % Few]));
        string name = "";
        Show(() => stations.Open(Database.stations[ToRead]));
        Tell("a letter of a place's text", () => Write(stations));
        // The text grows by one letter a call, from "p" to "place " with six characters; the next
        // call finds a length above 5 and empties it. So the filter gets a changed text each time.
        Tell("a letter in the search for places", () => stations.filterListInput.Text = name = name.Length > 5 ? "" : "place "[..(name.Length + 1)]);

        Show(editor.GoToSceneScreen);
        Tell("opening a scene", () => scenes.Open(Database.scenes[++turn % Few]));
        Tell("a letter of a scene's story", () => Write(scenes));
        Tell("a letter in the search for scenes", () => scenes.filterListInput.Text = name = name.Length > 5 ? "" : "scene "[..(name.Length + 1)]);
        return costs;

        // The first times, the program is still being compiled.
        void Tell(string what, Action begin)
        {
            for (int i = 0; i < Times; i++) Cost.Dearest(begin, frames: 30);
            // The median over fifteen actions of each one's dearest frame, so a single hiccup
            // doesn't decide the result.
            costs[what] = Cost.Percentile([.. Enumerable.Range(0, Times).Select(_ => Cost.Dearest(begin, frames: 30))], 0.5);
        }
    }

    private static void Show(Action what)
    {
        what();
        Cost.Play(120);
    }

    private static void Write(AbstractOrganizer page) => page.openedListItemDetailView!.Node.Find<RichTextField>()!.Text += "a";

    /// <summary>Each place has a name, a scene and three things in it.</summary>
    private static void Fill(int places)
    {
        // ToArray takes the three things out now; a query left lazy would run after Clear and find
        // no scenes.
        var things = Database.scenes.SelectMany(scene => scene.objects).Take(3).ToArray();
        Database.Clear();
        for (int i = 0; i < places; i++)
        {
            // A step of 1e-5 degrees of latitude is about 1.1 m, so 300 places stretch over some
            // 330 m, in a band 17 steps wide.
            var spot = new GeoLocation(54.612 + i * 1e-5, 10.956 + i % 17 * 1e-5);
            var station = Database.CreateStation(spot, createTerms: false, dontInvokeEvent: true);
            station.titleTerm = RecordTerms.TypeText(RecordTerms.KeyOf(station, "title"), $"Place {i + 1}");
            var scene = Database.CreateScene(spot, createTerms: false);
            RecordTerms.TypeText(scene.titleTerm, $"Scene {i + 1}");
            foreach (var thing in things) scene.objects.Add(thing.AsNew());
            station.scenes.Add(scene);
            station.isARStation = i != ToRead;
        }
        // Once after the loop and not for each place, which was created with its event held back.
        RecordTerms.Publish();
        Database.KeepTourEdit();
    }
}
