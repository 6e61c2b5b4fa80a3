/*
 * Lets two device processes work against one server, kills some of the three and then searches the
 * folders for each place that was reported. PlayRound is the parent's side and Work the child's;
 * they are tied by the lines "saved" and "sent", each followed by a place. A place is a text of
 * device, login and a random id, so the parent can tell from it where it has to be found. The sets
 * of places grow over all rounds, as do the folders.
 */
using Lumavo.Engine;
using Lumavo.General.Database;
using Lumavo.General.Database.Records;
using Lumavo.UI.Widgets;
using Newtonsoft.Json.Linq;

namespace Lumavo.Plug;

/// <summary>
/// Two authors take turns at two devices, add places and send them, neither waiting for the other; whoever comes late takes
/// what is there. Whatever is killed meanwhile, no place that was sent leaves its author's tour on the server, and none that
/// was saved leaves its device.
/// </summary>
internal sealed class TwoDevices(string folder, string password)
{
    /// <summary>
    /// The names serve both as folders and as the first word of each place; the checks need them to
    /// stay the same.
    /// </summary>
    private static readonly string[] Names = ["first", "second"], Logins = [Author.Login, "another@example.org"];

    private readonly string server = Path.Combine(folder, "server");
    private readonly HashSet<string> saved = [], sent = [];

    public int Places => saved.Count;

    public void PlayRound(int round, Action<bool, string> check)
    {
        // The server's folder outlives the round, so the accounts are made only once.
        foreach (string login in round == 1 ? Logins : [])
            using (var account = new Child("server", "--data", server, "--empty", "--add-login", login, password)) account.WaitForEnd();
        using (var serving = new Child("server", "--data", server, "--empty", "--port", "0"))
        {
            string address = serving.WaitFor("http");
            var devices = Names.Select(name => new Child("device", Path.Combine(folder, name), address, password)).ToArray();
            // From here on each device has a place to lose.
            foreach (var device in devices) device.WaitFor("saved");
            Thread.Sleep(Random.Shared.Next(500, 4000));
            // Draws with repetition, so the same one can come twice and only one of the three is
            // killed here.
            foreach (var child in Random.Shared.GetItems([serving, .. devices], 2)) child.Kill();
            foreach (var device in devices)
            {
                // Kills a device that is still running and waits for its output to end, so the
                // lines are complete before they are taken.
                device.Dispose();
                Take("saved ", saved);
                Take("sent ", sent);

                void Take(string word, HashSet<string> places) =>
                    places.UnionWith(device.Lines.Where(line => line.StartsWith(word, StringComparison.Ordinal)).Select(line => line[word.Length..]));
            }
        }
        // The folders are read only after all three processes have ended, so no file changes
        // meanwhile.
        var served = new HashSet<string>();
        foreach (string login in Logins)
        {
            var own = PlacesBelow(Path.Combine(server, "files", "guides", login));
            // The login stands between spaces within a place, which picks those that must be in
            // this author's tour.
            string[] gone = [.. sent.Where(place => place.Contains($" {login} ", StringComparison.Ordinal)).Except(own)];
            check(gone.Length == 0, $"two devices, round {round}: {string.Join(", ", gone)} were sent, but aren't there");
            served.UnionWith(own);
        }
        foreach (string name in Names)
        {
            // A saved place may have moved on: it counts as kept when it is in either author's
            // tour on the server or below the folder of the device that wrote it.
            var own = saved.Where(place => place.StartsWith(name, StringComparison.Ordinal)).Except(served).Except(PlacesBelow(Path.Combine(folder, name))).ToArray();
            check(own.Length == 0, $"two devices, round {round}: {string.Join(", ", own)} were saved, but are nowhere");
        }
    }

    /// <summary>The device, until it is killed.</summary>
    public static int Work(string data, string server, string password)
    {
        var database = new DatabaseManager();
        // Builds the Global that the next lines reach through its Instance, so it has to come
        // first.
        var users = Author.Begin(data, server, database);
        var popup = General.Global.Instance.genericPopup;
        // As in an edition where each author begins with nothing.
        General.Global.Instance.settings.requireLogin = true;
        var work = Hurry();
        while (!work.IsCompleted)
        {
            Host.Step(1 / 60.0);
            // Nobody sits at this device, so an open popup is answered with the first Yes or Okay
            // found; otherwise the task could wait for an answer forever.
            if (!popup.currentlyActive
                || popup.Node.FindAll<TextGraphic>().FirstOrDefault(label => label.Text is "Button.Yes" or "Button.Okay") is not { } answer) continue;
            Pointer.Click(answer.Node.Above<Button>()!.Node);
            Host.Run(1);
        }
        work.GetAwaiter().GetResult();
        return 0;

        async Task Hurry()
        {
            await database.LoadJsonFile(fallbackFile: null, ignorePersistentFile: false);
            while (true)
            {
                string login = Random.Shared.GetItems(Logins, 1)[0];
                // A failed login draws an author anew, perhaps the other one.
                if (!(await users.LoginWithUserAndPassword(login, password)).IsSuccess) continue;
                await database.DownloadDatabaseFromLogin(null);
                await WriteOn(login, places: Random.Shared.Next(1, 20));
                // This author's tour goes before the logout, since the next turn may belong to the
                // other author.
                await database.DeleteCurrentDatabase(reload: true);
                await users.Logout(signInAgainAnonymously: false);
            }
        }

        async Task WriteOn(string login, int places)
        {
            while (places-- > 0)
            {
                // The last part of the data folder is the device's name, by which the parent finds
                // the place again.
                string place = $"{Path.GetFileName(data)} {login} {Guid.NewGuid():N}";
                database.stations.Add(new StationRecord { stationID = $"{database.stations.Count:000}", titleTerm = place });
                database.KeepEdit();
                await database.EditsStored;
                Console.WriteLine($"saved {place}");
                // Two times out of three nothing is sent, so several places can wait on the
                // device.
                if (Random.Shared.Next(3) > 0) continue;
                // Noted before the upload: all that the tour holds now is promised if it succeeds,
                // also places that came from the server or the other device. If it fails, none is
                // reported.
                string[] all = [.. database.stations.Select(station => station.titleTerm)];
                if (!await database.UploadDatabase(allowNotLoggedIn: false)) continue;
                foreach (string one in all) Console.WriteLine($"sent {one}");
            }
        }
    }

    /// <summary>Those in the tour itself, and in all that was put aside for another one.</summary>
    private static HashSet<string> PlacesBelow(string folder) =>
        [.. (Directory.Exists(folder) ? Directory.GetFiles(folder, "*Database.json", SearchOption.AllDirectories) : [])
            .Where(file => !file.Contains("DatabaseCache", StringComparison.Ordinal))
            .SelectMany(file => JObject.Parse(File.ReadAllText(file))["stations"]!.Select(station => (string)station["titleTerm"]!))];
}
