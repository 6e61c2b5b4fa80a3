/*
 * Runs a whole group on one machine by starting the programs in the order in which they need each
 * other: content server, relay, then the devices. The constructor brings up the first two and,
 * when the data folder holds no guide yet, walks a beginner through becoming one. After that the
 * caller opens either scripted copies with Open, each behind a lossy link of its own, or windows
 * with Show. Whatever is started is kept in one list, which Dispose ends from the back.
 */
using System.Globalization;
using System.Security.Cryptography;
using Newtonsoft.Json.Linq;

namespace Lumavo.Group;

/// <summary>Everything that a group needs on one machine: content server, relay, and a device for each person.</summary>
internal sealed class Desk : IDisposable
{
    private const string Author = "author@lumavo.example", Edition = "group";

    private readonly GroupOptions options;
    private readonly string data, server;
    private readonly List<IDisposable> children = [];
    private readonly Guard guard = new();
    /// <summary>
    /// Changes with each restart; the earlier ones stay in the list of children, where a second
    /// Dispose does nothing.
    /// </summary>
    private Child relay;

    /// <param name="data">Where all of them keep what is theirs.</param>
    public Desk(GroupOptions options, string data)
    {
        (this.options, this.data) = (options, data);
        string serverData = Path.Combine(data, "server"), password = RandomNumberGenerator.GetHexString(12);
        // Asked before the server is started on this folder, as the answer decides where the
        // password comes from.
        bool isNew = !Directory.Exists(serverData);
        // Server data without a guide is what an interrupted start leaves behind. The author then
        // gets a login with the password made above, and that run must have ended before the
        // server itself starts on the same data.
        if (!HasGuide && !isNew)
            using (var account = new Child(BuiltProgram("Content", "Lumavo.ContentServer"), "--data", serverData, "--add-login", Author, password)) account.WaitForEnd();
        // Port 0 lets the system pick a free one. The first line that the server says is then
        // handed to the devices as its address.
        var content = Start(BuiltProgram("Content", "Lumavo.ContentServer"), "--port", "0", "--data", serverData);
        server = content.Hear() ?? throw new InvalidOperationException("The content server doesn't start; perhaps another group walks already.");
        // Once, the server tells with which password its own author logs in.
        if (isNew) password = content.Hear()!.TrimEnd('.').Split(' ')[^1];
        // Only a played visit needs the extra scenes: enough for the steps asked for and those of
        // the trouble.
        if (options.IsHeadless) Lengthen(Path.Combine(serverData, "files", "guides", Author, "zozezizovudDatabase.json"), options.Steps + Trouble.Steps);
        relay = StartRelay(0);
        RelayLine = relay.Hear() ?? throw new InvalidOperationException("The relay doesn't start.");
        // Comes last, because the beginner's device already needs the server's address and the
        // relay's line.
        if (!HasGuide) MakeGuide(password);
    }

    /// <summary>HOST:PORT#KEY</summary>
    public string RelayLine { get; }

    public static string Root { get; } = FindRoot();

    public static string Script(string name) => Path.Combine(Root, "tests", "visits", "group", name);

    private int RelayPort => int.Parse(RelayLine.Split(':', '#')[1], CultureInfo.InvariantCulture);

    /// <summary>What the edition keeps on the guide's device.</summary>
    private string GuideData => Path.Combine(data, "guide", Edition);

    /// <summary>
    /// The folder gets its place only by the move at the end of MakeGuide, so a guide left half
    /// made doesn't count.
    /// </summary>
    private bool HasGuide => Directory.Exists(GuideData);

    /// <summary>The guide holds a tablet, guests their phones.</summary>
    public Copy Open(string name, out RoughLink link)
    {
        link = new RoughLink(RelayPort, options.Loss, options.Delay);
        children.Add(link);
        // The device is given the link's port in place of the relay's, with the same key, so its
        // packets pass through the loss and delay.
        string line = string.Create(CultureInfo.InvariantCulture, $"127.0.0.1:{link.Port}#{RelayLine.Split('#')[1]}");
        return Keep(new Copy(name, GuideProgram, [.. Arguments(name, line), "--script", "-", "--headless", "--pace", "real"]));
    }

    /// <summary>With windows of their own, side by side. Answers the guide's.</summary>
    public Child Show()
    {
        int windows = options.Guests + 1;
        var guide = Show("guide", "Guide", 1);
        // With two guests there are three windows: the guide takes 1/3, the guests 2/3 and 3/3.
        for (int number = 1; number <= options.Guests; number++) Show($"guest-{number}", $"Guest {number}", number + 1);
        return guide;

        Child Show(string name, string title, int place) =>
            Keep(new Child(GuideProgram, [.. Arguments(name, RelayLine), "--title", title, "--tile", string.Create(CultureInfo.InvariantCulture, $"{place}/{windows}")]));
    }

    public void KillRelay() => relay.Dispose();

    public void RestartRelay()
    {
        // It must be the old port: RelayLine isn't set again, and the open links were made for
        // that port. Hearing its first line waits until the new relay speaks, and takes the line
        // out of the way.
        relay = StartRelay(RelayPort);
        relay.Hear();
    }

    public void Dispose()
    {
        // It must not end strangers that have got the same numbers by then.
        guard.Dispose();
        // Devices go before the links they talk through, and those before relay and server.
        foreach (var child in Enumerable.Reverse(children)) child.Dispose();
        children.Clear();
    }

    private Child Start(string program, params IEnumerable<string> arguments) => Keep(new Child(program, arguments));

    private Child StartRelay(int port) =>
        Start(BuiltProgram("Relay", "Lumavo.Relay"), "--port", port.ToString(CultureInfo.InvariantCulture), "--data", Path.Combine(data, "relay"));

    private T Keep<T>(T child) where T : IDisposable
    {
        children.Add(child);
        // A Copy is a Child as well, so devices are watched just like the servers.
        if (child is Child program) guard.Watch(program);
        return child;
    }

    /// <summary>
    /// The name is also the folder below data, so two devices must not share one. Whatever begins
    /// with "guide" gets the tablet, "guide-to-be" included.
    /// </summary>
    private string[] Arguments(string name, string relayLine) =>
    [
        "--edition", Edition, "--relay", relayLine, "--server", server, "--data", Path.Combine(data, name),
        "--device", name.StartsWith("guide", StringComparison.Ordinal) ? "tablet" : "phone",
    ];

    /// <summary>Gives the first station so many more scenes, all at the place of its first.</summary>
    private static void Lengthen(string tour, int scenes)
    {
        var root = JObject.Parse(File.ReadAllText(tour));
        root["timestamp"] = DateTime.UtcNow.ToString("yyyy-MM-ddTHH-mm-ssZ", CultureInfo.InvariantCulture);
        var (all, station) = ((JArray)root["scenes"]!, (JArray)root["stations"]![0]!["scenes"]!);
        for (int number = 0; number < scenes; number++)
        {
            string id = (500 + number).ToString(CultureInfo.InvariantCulture);
            // New scenes are appended, so the first entry stays the pattern for all copies. Each
            // copy loses its audio and has one sign as its only object.
            var scene = (JObject)all[0].DeepClone();
            var sign = new JObject(new JProperty("objectID", "sign-" + id), new JProperty("imagePath", "pictures/landing"));
            (scene["sceneID"], scene["audioFiles"], scene["objects"]) = (id, null, new JArray(sign));
            all.Add(scene);
            // Goes in behind the station's first scene and keeps the order of the numbers: first,
            // 500, 501, 502, then the scenes that were there before.
            station.Insert(1 + number, new JObject(new JProperty("sceneID", id)));
        }
        File.WriteAllText(tour, root.ToString());
    }

    /// <summary>By the same steps as a person. Whoever is interrupted in them begins anew the next time.</summary>
    private void MakeGuide(string password)
    {
        const string beginner = "guide-to-be";
        string folder = Path.Combine(data, beginner);
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
        string script = Path.Combine(data, "become-guide.txt");
        File.WriteAllText(script, File.ReadAllText(Script("become-guide.txt"))
            .Replace("$LOGIN", Author, StringComparison.Ordinal).Replace("$PASSWORD", password, StringComparison.Ordinal));
        // The device has to be gone before its folder is moved, so the block ends here and not
        // with the method.
        using (var device = new Copy(beginner, GuideProgram, [.. Arguments(beginner, RelayLine), "--script", "-", "--headless"]))
        {
            device.Play(script);
            device.WaitForEnd();
        }
        File.Delete(script);
        // A move creates no folders on the way, so the parent must be there first.
        Directory.CreateDirectory(Path.GetDirectoryName(GuideData)!);
        Directory.Move(Path.Combine(folder, Edition), GuideData);
        Directory.Delete(folder, recursive: true);
    }

    /// <summary>
    /// Played visits take the plain build, windows the published program, so each has to be built
    /// in its own way beforehand.
    /// </summary>
    private string GuideProgram => options.IsHeadless ? BuiltProgram("Desktop", "lumavo") : Path.Combine(Root, "artifacts", "publish", "Desktop", "release", "lumavo");

    private static string BuiltProgram(string project, string name) => Path.Combine(Root, "artifacts", "bin", project, "release", name);

    /// <summary>
    /// Climbs from the program's own folder to the first one that holds the solution, so the
    /// working directory doesn't matter.
    /// </summary>
    private static string FindRoot()
    {
        var folder = new DirectoryInfo(AppContext.BaseDirectory);
        while (!File.Exists(Path.Combine(folder.FullName, "Lumavo.slnx"))) folder = folder.Parent!;
        return folder.FullName;
    }
}
