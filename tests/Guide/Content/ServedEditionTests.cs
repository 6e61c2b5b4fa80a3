/*
 * Starts servers on an edition folder that the test writes itself and checks what they make of it:
 * tour, media, settings, texts and logins. Write puts files into the edition, and Serve starts a
 * server, hands it to the test and stops it again. Edition and data lie side by side in one
 * temporary folder, so several calls of Serve within a test find what the earlier ones left.
 * Mistakes in the edition show as a ServerException from the start itself, before the test's
 * action runs.
 */
using System.Net;
using System.Net.Sockets;
using Lumavo.ContentServer;
using Newtonsoft.Json.Linq;

namespace Lumavo.Tests.Content;

/// <summary>A server that begins with an edition of one's own.</summary>
public sealed class ServedEditionTests : ContentTest
{
    private readonly string folder = Directory.CreateTempSubdirectory("lumavo-edition-").FullName;

    private string EditionFolder => Path.Combine(folder, "edition");

    private string Data => Path.Combine(folder, "server");

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(folder, recursive: true);
    }

    [Theory]
    [InlineData("", 0, "true")]
    [InlineData("texts/tour.json", 1, "true")]
    [InlineData("texts/tour.json", 1, "false")]
    public void An_edition_may_keep_its_tour_anywhere_or_have_none(string tour, int scenes, string asksForMedia)
    {
        // The settings contain a comment, which must not make them unreadable.
        Write("configuration.json", $$"""{ /* mine */ "projectName": "own", "zozezizovudDatabase": "{{tour}}", "useCMSLocation": {{asksForMedia}} }""");
        // The object names a picture that exists and a prefab, hall/gate, that doesn't.
        Write("texts/tour.json", """{"stations": [], "scenes": [{"sceneID": "001", "objects": [{"imagePath": "hall/door", "prefabPath": "hall/gate"}]}]}""");
        Write("pictures/unused.png", "");
        Write("hall/door.png", "");
        Serve(server =>
        {
            // What lies in pictures is taken in even if no tour names it, while hall/door.png
            // comes in just because the tour asks for it.
            Assert.Equal(scenes == 0 ? ["unused.png"] : ["door.png", "unused.png"],
                server.Library.GetFiles().Select(file => file.filename_download).Order(StringComparer.Ordinal));
            string stored = Path.Combine(Data, "files", DatabaseManager.databaseFileName);
            // Without a tour in the settings none is stored, although texts/tour.json lies in the
            // edition.
            Assert.Equal(scenes == 1, File.Exists(stored));
            if (scenes != 1) return;
            string door = server.Library.GetFiles().Single(file => file.filename_download == "door.png").id;
            var item = JObject.Parse(File.ReadAllText(stored)).SelectToken("$..objects[0]")!;
            // If media come from the server, the address becomes the id of the stored file, and
            // one without a file is emptied. Otherwise both stay as they were written.
            Assert.Equal(asksForMedia == "true" ? (door, "") : ("hall/door", "hall/gate"), ((string?)item["imagePath"], (string?)item["prefabPath"]));
        });
    }

    [Fact]
    public void Only_files_that_the_settings_name_are_handed_out()
    {
        Write("configuration.json", """{"projectName": "own", "loadingScreenPath": "/feeds/events.xml"}""");
        Write("configuration.local.json", "{}");
        Write("feeds/events.xml", "<events/>");
        Resources.Folders.Add(EditionFolder);
        Assert.Equal("<events/>", Ask("/feeds/events.xml"));
        Serve(server =>
        {
            Network.ContentServer.TryUse(server.Address);
            // The file goes and comes back with other words while the server runs; the answers
            // follow, so nothing is kept from the start or from an earlier request.
            File.Delete(Path.Combine(EditionFolder, "feeds/events.xml"));
            Assert.Equal("", Ask("/feeds/events.xml"));
            Write("feeds/events.xml", "<later/>");
            Assert.Equal("<later/>", Ask("/feeds/events.xml"));
            // This file exists, but no setting names it.
            Assert.Equal("", Ask("/configuration.local.json"));
        });
        // A full web address passes unchanged, query included. An empty one, one without a leading
        // slash, one that climbs out of the folder and one of another scheme give null.
        Assert.Equal("https://example.org/a.xml?b", SettingAddress.Resolve("https://example.org/a.xml?b"));
        Assert.All(["", "feeds/events.xml", "/../secret", "file:///etc/passwd"], path => Assert.Null(SettingAddress.Resolve(path)));

        // A refusal and a missing file both come out as an empty text.
        static string Ask(string setting) => Await(Http.Get(SettingAddress.Resolve(setting)!)) is { IsSuccess: true } answer ? answer.Text : "";
    }

    [Theory]
    [InlineData("""{"basedOn": ["demo"]}""", "\"basedOn\" should be a text in quotes, not [\"demo\"]")]
    [InlineData("""{"projectName": {}}""", "\"projectName\" should be a text in quotes, not {}")]
    [InlineData("[]", "can't be read")]
    public void A_mistyped_setting_is_named(string settings, string problem)
    {
        Write("configuration.json", settings);
        // The message has to name the key and quote the value found, so that the person who wrote
        // the file can find it.
        Assert.Contains(problem, Assert.Throws<ServerException>(() => Serve(_ => { })).Message);
    }

    /// <summary>
    /// The message gives the whole way to the value. In the second row isLooping is right, so the
    /// complaint must be about videoPath.
    /// </summary>
    [Theory]
    [InlineData("\"isLooping\": \"maybe\"", "scenes[0].objects[0].isLooping should be true or false, not \"maybe\"")]
    [InlineData("\"isLooping\": true, \"videoPath\": [1]", "scenes[0].objects[0].videoPath should be a text in quotes, not [1]")]
    [InlineData("\"prefabPath\": {}", "scenes[0].objects[0].prefabPath should be a text in quotes, not {}")]
    public void A_mistyped_value_of_the_tour_is_named(string value, string problem)
    {
        Write("configuration.json", """{"projectName": "own", "zozezizovudDatabase": "tour.json"}""");
        Write("tour.json", $$"""{"stations": [], "scenes": [{"objects": [{ {{value}} }]}]}""");
        Assert.Contains(problem, Assert.Throws<ServerException>(() => Serve(_ => { })).Message);
    }

    [Fact]
    public void A_new_server_keeps_the_texts_that_lie_there_already()
    {
        Write("configuration.json", """{"projectName": "own"}""");
        Write("terms.csv", "Term,en,de\nhall,Hall,Halle\ngate,Gate,Tor\n");
        Directory.CreateDirectory(Data);
        File.WriteAllText(Path.Combine(Data, "terms.csv"), "Term,Deutsch,fr\nhall,Saal,Salle\nmine,Meins,\n");
        // The text that was there wins, Saal over Halle, and its heading Deutsch is taken for the
        // column de. French is added behind, gate comes from the edition, and the row mine stays
        // though the edition doesn't know it.
        Serve(server => Assert.Equal("Term,en,de,fr\nhall,Hall,Saal,Salle\ngate,Gate,Tor\nmine,,Meins,\n", File.ReadAllText(server.TextsFile).ReplaceLineEndings("\n")));
    }

    [Fact]
    public void A_running_server_knows_new_logins_and_stays_alone()
    {
        Write("configuration.json", """{"projectName": "own"}""");
        Serve(server =>
        {
            // A second store on the same folder stands for another process that adds a login while
            // the server runs. Capitals in the address make no difference at sign-in.
            using (var store = Store.In(Data)) new Accounts(store).Add("New@example.org", "secret");
            Assert.True(server.Accounts.IsRight("new@example.org", "secret"));
            string arriving = Path.Combine(Data, $"{Guid.NewGuid()}.part");
            File.WriteAllText(arriving, "half");
            // A second server on the same data has to give up before it clears away unfinished
            // uploads, which belong to the running one.
            Assert.Throws<ServerException>(() => Serve(_ => { }));
            Assert.True(File.Exists(arriving));
        });
    }

    /// <summary>Nobody would ever read its passwords, and its edition may still change.</summary>
    [Fact]
    public void A_server_that_finds_its_port_taken_leaves_nothing()
    {
        Write("configuration.json", """{"projectName": "own"}""");
        Write("terms.csv", "Term,en\nhall,Hall\n");
        using var other = new TcpListener(IPAddress.Loopback, 0);
        other.Start();
        // The port is held by the listener above. If this failed start had stored its texts, the
        // next would keep Hall instead of taking The hall from the changed edition.
        Assert.Throws<ServerException>(() => Serve(_ => { }, ((IPEndPoint)other.LocalEndpoint).Port));
        Write("terms.csv", "Term,en\nhall,The hall\n");
        Serve(server =>
        {
            Assert.Contains("The hall", File.ReadAllText(server.TextsFile));
            // The new logins and their readable passwords are told by the start that succeeds, and
            // they work.
            Assert.Equal(2, server.NewAuthors.Count);
            Assert.All(server.NewAuthors, author => Assert.True(server.Accounts.IsRight(author.Login, author.Password)));
        });
    }

    private void Serve(Action<Server> use, int port = 0)
    {
        // GetResult throws the ServerException itself, where Result or Wait would wrap it in an
        // AggregateException and the tests for it would fail. Port 0 lets the system choose a free
        // one.
        var server = Task.Run(() => Server.Start(new() { Port = port, Data = Data, Edition = EditionFolder })).GetAwaiter().GetResult();
        use(server);
        Task.Run(() => server.DisposeAsync().AsTask()).Wait();
    }

    private void Write(string name, string text)
    {
        string path = Path.Combine(EditionFolder, name);
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        File.WriteAllText(path, text);
    }
}
