/*
 * Runs the whole trial: it starts servers, authors and guests as child processes, kills them at
 * random moments and compares what they said with what the folders and a restarted server hold.
 * Pull goes through the author's rounds, the guests, the two devices and the full disk, in that
 * order. The author's rounds share one server folder and one device folder, and the static fields
 * carry what was promised from round to round, so a loss shows up later too. Check only collects
 * faults, and Pull prints them at the end.
 */
using System.Diagnostics;
using Lumavo.Engine;
using Newtonsoft.Json.Linq;

namespace Lumavo.Plug;

/// <summary>
/// Kills an author's program, the server or both at any moment, fills the disk, and looks whether anything that was said
/// to be stored is lost or half.
/// </summary>
internal static class Plug
{
    private const string Database = "zozezizovudDatabase.json", Password = "secret";

    private static readonly string Folder = Directory.CreateTempSubdirectory("lumavo-plug-").FullName;
    private static readonly string Device = Path.Combine(Folder, "device"), Server = Path.Combine(Folder, "server");
    private static readonly string SentTour = Path.Combine(Server, "files", "guides", Author.Login, Database);
    private static readonly List<string> Faults = [];

    /// <summary>
    /// The first two are the newest versions promised so far; shared counts the guests' captures
    /// that earlier rounds already found on the server.
    /// </summary>
    private static int saved, sent, photos, shared;
    private static readonly HashSet<int> Uploaded = [];

    public static int Pull(int rounds)
    {
        // This child ends by itself once the account exists, and no author can log in before that.
        using (var account = new Child("server", "--data", Server, "--empty", "--add-login", Author.Login, Password)) account.WaitForEnd();
        for (int round = 1; round <= rounds; round++) PlayRound(round);
        // A quarter of the rounds, but at least two: 20 rounds give 5.
        for (int round = 1; round <= Math.Max(2, rounds / 4); round++) KillGuest(round);
        var devices = new TwoDevices(Path.Combine(Folder, "two"), Password);
        for (int round = 1; round <= rounds; round++) devices.PlayRound(round, Check);
        FillDisk();
        Directory.Delete(Folder, recursive: true);

        foreach (string fault in Faults) Console.WriteLine($"FAULT {fault}");
        Console.WriteLine($"{rounds} times killed, {saved} saves, {Uploaded.Count} films, {photos} captures, {devices.Places} places from two devices: "
            + (Faults.Count == 0 ? "nothing lost, nothing half" : $"{Faults.Count} faults"));
        return Faults.Count == 0 ? 0 : 1;
    }

    private static void PlayRound(int round)
    {
        // Port 0 lets the system choose a free one; the address is read from the line that begins
        // with "http".
        using var server = new Child("server", "--data", Server, "--empty", "--port", "0");
        using var author = new Child("author", Device, server.WaitFor("http"), Password);
        author.WaitFor("found");
        // A higher version is right as well, because the kill can fall between the storing and the
        // line that reports it.
        Check(author.Last("found") >= saved, $"round {round}: the program begins with version {author.Last("found")} after {saved} was saved");
        // Each fourth round skips this wait, so its kill can also fall into the login.
        if (round % 4 != 0)
        {
            author.WaitFor("reads");
            Check(author.Last("in") >= saved, $"round {round}: version {author.Last("in")} is left after the login of {saved}");
            Check(author.Last("reads") >= saved, $"round {round}: the title is that of {author.Last("reads")}, not of {saved}");
        }

        // The kill falls after 50 to 2499 milliseconds. In rounds 3, 6, 9 and so on the server
        // dies first and the author goes on alone for up to half a second; in the others the
        // author dies first.
        Thread.Sleep(Random.Shared.Next(50, 2500));
        (Child first, Child second) = round % 3 == 0 ? (server, author) : (author, server);
        first.Kill();
        if (round % 3 == 0) Thread.Sleep(Random.Shared.Next(500));
        second.Kill();

        // A program whose server is gone can't know that what it sends is lost, but it must say so.
        if (author.Last("saved") > 0) saved = author.Last("saved");
        // Last gives 0 when nothing was said, and then the promise of an earlier round stands.
        // Rounds in which the server died first add no sent version.
        if (round % 3 != 0 && author.Last("sent") > 0) sent = author.Last("sent");
        Uploaded.UnionWith(author.Lines.Where(line => line.StartsWith("uploaded ", StringComparison.Ordinal)).Select(line => int.Parse(line.Split(' ')[1])));
        foreach (string error in author.Lines.Where(line => line.StartsWith("error ", StringComparison.Ordinal))) Check(false, $"round {round}: {error}");
        Look(round);
    }

    private static void Look(int round)
    {
        // A missing file counts as version 0 and an unreadable one as -1, so a half-written tour
        // fails even when nothing was saved yet.
        Check(VersionOf(Path.Combine(Device, Database)) >= saved, $"round {round}: version {saved} was saved, but isn't there");
        Check(VersionOf(SentTour) >= sent, $"round {round}: version {sent} was sent, but isn't there");

        // A fresh server on the same folder shows what it still knows after the kill, not only
        // what lies on the disk.
        using var server = new Child("server", "--data", Server, "--empty", "--port", "0");
        // A number can appear only once, or ToDictionary throws. That holds because a film is sent
        // after its version was saved, and the next run starts one higher.
        var listed = ListOf(server.WaitFor("http"))
            .ToDictionary(file => Film.NumberOf((string)file["filename_download"]!)!.Value, file => (string)file["filename_disk"]!);
        foreach (int number in Uploaded) Check(listed.ContainsKey(number), $"round {round}: film {number} was uploaded, but isn't listed");
        foreach (var (number, name) in listed)
        {
            byte[] whole = Film.Make(number);
            Check(IsSame(Path.Combine(Server, "assets", name), whole), $"round {round}: the server's film {number} is damaged");
            string copy = Path.Combine(Device, name);
            // The device may lack a film, as the kill can come before it was fetched; but one that
            // is there must be whole.
            Check(!File.Exists(copy) || IsSame(copy, whole), $"round {round}: the device's film {number} is damaged");
        }
        // Counted once the new server is up, so only leftovers that outlive its start are faults.
        Check(Directory.GetFiles(Server, "*.part", SearchOption.AllDirectories).Length == 0, $"round {round}: the server keeps unfinished files");
    }

    /// <summary>What a guest has taken is in the album afterwards, or on the server, though the program ended in the middle of it.</summary>
    private static void KillGuest(int round)
    {
        // All guest rounds use this one folder, so the server's list grows from round to round.
        using var server = new Child("server", "--data", Path.Combine(Folder, "quay"), "--edition", Guest.Edition, "--network", "--port", "0");
        string device = Path.Combine(Folder, $"guest{round}"), address = server.WaitFor("http");
        int taken;
        using (var guest = new Child("guest", device, address))
        {
            guest.WaitFor("ready");
            Thread.Sleep(Random.Shared.Next(500, 9000));
            guest.Kill();
            // Read after the kill, which waits for the last of the output.
            taken = guest.Last("taken");
        }
        // A second guest on the same device reports the album as the first one left it; its own
        // captures start only after "ready".
        using var again = new Child("guest", device, address);
        again.WaitFor("ready");
        // With 7 captures listed and 4 known from earlier rounds, this guest sent 3.
        int sent = ListOf(address).Count(file => ((string)file["filename_download"]!).StartsWith("Vedir_", StringComparison.Ordinal)) - shared;
        shared += sent;
        // The sum may exceed what was taken, since a capture can be stored before it is reported.
        Check(again.Last("album") + sent >= taken, $"guest {round}: {taken} were taken, but {sent} were sent and {again.Last("album")} are in the album");
        Check(again.Last("damaged") == 0, $"guest {round}: {again.Last("damaged")} in the album can't be opened");
        photos += taken;
    }

    /// <summary>On a disk of its own that is too small. That needs the right to mount one.</summary>
    private static void FillDisk()
    {
        string small = Path.Combine(Folder, "small");
        Directory.CreateDirectory(small);
        // Five films of 3 MiB fit at most. Only the device's folder lies here; the server writes
        // elsewhere, so the author is the one to be refused.
        if (!Run("mount", "-t", "tmpfs", "-o", "size=16m", "tmpfs", small))
        {
            Console.WriteLine("The disk wasn't filled: only root can mount a small one.");
            return;
        }
        try
        {
            using var server = new Child("server", "--data", Server, "--empty", "--port", "0");
            string address = server.WaitFor("http"), device = Path.Combine(small, "device");
            using var author = new Child("author", device, address, Password);
            Console.WriteLine(author.WaitFor("refused"));
            author.WaitForEnd();
            // Equal, not at least: this author ended by itself, so nothing was cut off between the
            // storing and the report.
            Check(VersionOf(Path.Combine(device, Database)) == author.Last("saved"), "the full disk holds another version than the last that was saved");
            Check(Directory.GetFiles(device, "*.part", SearchOption.AllDirectories).Length == 0, "the full disk is full of unfinished files");

            // What was refused works again as soon as there is room.
            foreach (string film in Directory.GetFiles(device, "*.mp4")) File.Delete(film);
            // Reaching "fetched" takes a save, an upload and a download; WaitFor throws if the
            // author ends before that.
            using var again = new Child("author", device, address, Password);
            again.WaitFor("fetched");
        }
        finally
        {
            // The children are disposed on leaving the try block, before this runs, so none of
            // them still holds the disk. It must be gone before Pull deletes the folder around it.
            Run("umount", small);
        }
    }

    /// <summary>
    /// The server's line holds its address and the access token, parted by '#'.
    /// </summary>
    private static JToken ListOf(string server)
    {
        string[] address = server.Split('#');
        using var web = new HttpClient();
        return JObject.Parse(web.GetStringAsync($"{address[0]}/cms/files/?access_token={address[1]}&limit=-1").Result)["data"]!;
    }

    /// <summary>-1 for a file that is no tour.</summary>
    private static int VersionOf(string path)
    {
        if (!File.Exists(path)) return 0;
        try { return (int)JObject.Parse(File.ReadAllText(path))["version"]!; }
        catch (Newtonsoft.Json.JsonException) { return -1; }
    }

    /// <summary>
    /// The length counts too, so a film that was cut short is not the same.
    /// </summary>
    private static bool IsSame(string path, byte[] whole) => File.ReadAllBytes(path).AsSpan().SequenceEqual(whole);

    private static bool Run(string program, params string[] arguments)
    {
        using var process = Process.Start(program, arguments);
        process.WaitForExit();
        return process.ExitCode == 0;
    }

    private static void Check(bool isRight, string fault)
    {
        if (!isRight) Faults.Add(fault);
    }
}
