/*
 * Plays one author as a process of its own and prints each finished step as a word and a number,
 * such as "saved 12", for the parent process to compare with the disk. Work builds the app through
 * Begin, then steps it frame by frame while Hurry logs in, loads the tour and repeats WorkOn. One
 * version number ties all of it together: it is the tour's version, the number in the title and
 * the number of the film. Film derives a film's bytes from that number, so another process can
 * check them without a copy.
 */
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.General.Database;
using Lumavo.General.Database.Records;
using Lumavo.Network;
using Lumavo.UI;
using Lumavo.UI.Widgets;
using Lumavo.Users;

namespace Lumavo.Plug;

/// <summary>
/// An author in a hurry: logs in, edits the tour and its texts, sends them, sends a film and fetches it again, over and
/// over, and says what is done.
/// Ends only by being killed, or when the disk refuses something. A server that doesn't answer in time is asked again.
/// </summary>
internal static class Author
{
    public const string Login = "author@example.org";

    private const int EditsEach = 8;

    /// <summary>
    /// This text is rewritten with each edit, so its number shows whether the texts kept pace with
    /// the tour's version.
    /// </summary>
    private const string Title = Login + "-station001.title";

    private static readonly DatabaseManager Database = new();

    public static int Work(string data, string server, string password)
    {
        var users = Begin(data, server, Database);
        var work = Hurry(users, password);
        while (!work.IsCompleted) Host.Step(1 / 60.0);
        // Rethrows what Hurry failed with, so that a failed run doesn't end with 0.
        work.GetAwaiter().GetResult();
        return 0;
    }

    /// <summary>What of the guide an author needs who sees nothing.</summary>
    public static UserManager Begin(string data, string server, DatabaseManager database)
    {
        Host.Start(new() { DataFolder = data });
        Log.Written += line =>
        {
            // Line breaks become spaces, because the reader takes one line of output for one
            // message.
            if (line.Kind is LogKind.Error or LogKind.Exception) Console.WriteLine($"error {line.Text.ReplaceLineEndings(" ")}");
        };
        Network.ContentServer.TryUse(server);
        var (root, users, backend) = (new Node("Main"), new UserManager(), new FirebaseHandler());
        Theme.Use(Edition.Load("demo").Configuration.theme!);
        var global = root.Add(new Global
        {
            settings = new() { projectName = "demo" }, databaseManager = database, firebaseHandler = backend,
            userManager = users, contentManager = new(), uiManager = new(),
        });
        global.genericPopup = PopupWindow.Build(root, global.iconRepository);
        global.infoOverlay = InfoOverlay.Build(root);
        root.Add(users);
        root.Add(backend);
        Localisation.Sources.Add(new("Terms") { Languages = { new("English", "en") }, RemoteAddress = backend.TermSheetAddress });
        return users;
    }

    private static async Task Hurry(UserManager users, string password)
    {
        await Database.LoadJsonFile(fallbackFile: null, ignorePersistentFile: false);
        Console.WriteLine($"found {Database.dataRoot.version}");
        // A refused login is tried again at once and without limit.
        while (!(await users.LoginWithUserAndPassword(Login, password)).IsSuccess) { }
        await Database.DownloadDatabaseFromLogin(null);
        await DatabaseManager.DownloadTerms();
        Console.WriteLine($"in {Database.dataRoot.version}");
        // A missing text counts as 0; "title 12" gives 12.
        Console.WriteLine($"reads {Localisation.Translate(Title) switch { "" => "0", var text => text.Split(' ')[1] }}");

        var media = new WebUploadDownloadHandler();
        // Starts one above the loaded version. WorkOn raises the version itself, so the next call
        // goes on from there.
        while (await WorkOn(Database.dataRoot.version + 1, media)) { }
    }

    /// <summary>False when the disk is full.</summary>
    private static async Task<bool> WorkOn(int version, WebUploadDownloadHandler media)
    {
        for (int last = version + EditsEach; version <= last; version++)
        {
            Database.dataRoot.version = version;
            Database.stations.Add(new StationRecord { stationID = $"{Database.stations.Count:000}", titleTerm = $"title {version}" });
            Database.KeepEdit();
            RecordTerms.SetText(Title, $"title {version}");
            // "saved" is a promise that the parent holds against the disk after a kill, so it may
            // be printed only once the edit is stored.
            await Database.EditsStored;
            if (Database.WasRefused)
            {
                Console.WriteLine("refused");
                return false;
            }
            Console.WriteLine($"saved {version}");
        }
        // The loop leaves the number one past the last saved version: after 19 was saved it is 20,
        // and 19 is what gets sent.
        version--;
        if (await Database.UploadDatabase(allowNotLoggedIn: false)) Console.WriteLine($"sent {version}");

        // The random part keeps paths apart, while the name still ends in film0019.mp4, which the
        // search below and NumberOf rely on.
        string film = Path.Combine(Path.GetTempPath(), $"{Guid.NewGuid():N}-{Film.Name(version)}");
        File.WriteAllBytes(film, Film.Make(version));
        var sent = await media.UploadAsset(film, null, null);
        File.Delete(film);
        // True lets Hurry go on with the next version; a film that failed to arrive is never
        // reported as uploaded.
        if (!sent.IsSuccess) return true;
        Console.WriteLine($"uploaded {version}");

        await media.ReloadFileList();
        if (media.AssetListDownloadResult is not { } list) return true;
        // Last throws when the film isn't in the list, which ends the program.
        string id = list.assets
            .Last(entry => entry.name.EndsWith(Path.GetFileNameWithoutExtension(Film.Name(version)), StringComparison.Ordinal)).address;
        var fetched = await media.DownloadAsset<VideoClip>(id, null);
        // A failed download prints the same word as a refused save and ends the work too, so
        // whoever waits for "refused" hears of either.
        Console.WriteLine(fetched.IsSuccess ? $"fetched {version}" : $"refused {fetched.Message}");
        return fetched.IsSuccess;
    }
}

/// <summary>Films whose bytes follow from their number, so that a missing one is noticed.</summary>
internal static class Film
{
    /// <summary>
    /// 3 MiB, or 3145728 bytes.
    /// </summary>
    private const int Length = 3 << 20;

    /// <summary>
    /// Padded to four digits because NumberOf reads back exactly four characters: 12 becomes
    /// film0012.mp4 and 12 again.
    /// </summary>
    public static string Name(int number) => $"film{number:0000}.mp4";

    public static byte[] Make(int number)
    {
        byte[] bytes = new byte[Length];
        // The same seed gives the same bytes in each process that runs on the same runtime.
        new Random(number).NextBytes(bytes);
        return bytes;
    }

    /// <summary>The number at the end of a film's name, or none.</summary>
    public static int? NumberOf(string name) =>
        int.TryParse(Path.GetFileNameWithoutExtension(name)[^4..], out int number) ? number : null;
}
