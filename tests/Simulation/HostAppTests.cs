/*
 * Runs HostApp over a temporary folder of people and checks what it passes on to the guide. That
 * goes two ways: calls over HostChannel, which the constructor records in `calls`, and files in
 * Files.DataFolder, which Told reads back. The tests play the guide's part themselves by sending
 * messages over the same channel. In these tests `host` is the app, while `Host` is the engine
 * that moves the frames on.
 */
using Lumavo.Engine;
using Lumavo.Simulation.Hosting;
using Lumavo.Tests;
using Newtonsoft.Json.Linq;

namespace Lumavo.Simulation.Tests;

/// <summary>The town's own app, with people of the test's making and a guide that only listens.</summary>
public sealed class HostAppTests : HostTest
{
    private readonly string folder = Directory.CreateTempSubdirectory("lumavo-host-").FullName;
    private readonly List<string> calls = [];

    public HostAppTests()
    {
        Write("texts.csv", "Term,en,de\nTitle,Stones,Steine\n");
        // Ida has everything, Leo a name but a story that can't be parsed, and "none" a list where
        // an object belongs, so only Ida and Leo become stones.
        Write("ida/stone.json", """{"name": "Ida", "line": {"en": "Baker", "de": "Bäckerin"}, "candles": 2, "image": "stone.png"}""");
        Write("ida/tmp_stone.json", """{"story": {"titel": {"en": "Bread", "de": "Brot"}, "bild": {"url": "bread.png"},"""
            + """ "audio": {"url": {"en": "https://a.example/en.mp3", "de": "de.mp3"}}}}""");
        Write("ida/tmp_firebase.json", """{"ar_scene_id": "ar://031"}""");
        Write("leo/stone.json", """{"name": "Leo"}""");
        Write("leo/tmp_stone.json", "{ broken");
        Write("none/stone.json", "[]");
        // Trim takes off the blank that is left when an operation comes without a text, as with
        // "SelectDefaultStation".
        HostChannel.Called += (operation, text) => calls.Add($"{operation} {text}".Trim());
    }

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(folder, recursive: true);
        GC.SuppressFinalize(this);
    }

    [Fact]
    public void The_guide_gets_one_language_complete_addresses_and_the_candles_lit_since()
    {
        using var host = Open();
        host.SpeakNext();
        HostChannel.Send("""{"methodname": "readyToLoadStation"}""");
        // Drops what was called up to here, so that the list compared below holds just what Show
        // calls, in its order.
        calls.Clear();
        host.Show(host.Stones[0]);

        string image = Address("ida/stone.png");
        Assert.Equal(["SetLanguageCode de", "SetCondolencesCount 2", $"UpdateStoneImageURL {image}", "SelectDefaultStation"], calls);
        Assert.Equal("de", (string?)Told("tmp_settings.json")["language"]);
        var story = Told("tmp_stone.json")["story"]!;
        Assert.Equal("Brot", (string?)story["titel"]);
        // The file held a relative name and, for the sound, one entry per language. The guide gets
        // a single string each time, completed with the address of Ida's own folder.
        Assert.Equal(Address("ida/bread.png"), (string?)story["bild"]!["url"]);
        Assert.Equal(Address("ida/de.mp3"), (string?)story["audio"]!["url"]);
        // The mark is missing, not false, until a candle has been lit.
        Assert.Null(Told("tmp_firebase.json")["candleLighted"]);

        HostChannel.Send("""{"methodname": "addcounter"}""");
        // A second app over the same folder must find what the first one kept: the 2 candles of
        // stone.json plus the one just lit make 3, and the language is still German.
        using var nextDay = Open();
        nextDay.Show(nextDay.Stones[0]);
        Assert.Equal((3, true), ((int)Told("tmp_firebase.json")["counter_condulences"]!, (bool?)Told("tmp_firebase.json")["candleLighted"]));
        Assert.Equal("de", nextDay.Words.Language);
    }

    [Fact]
    public void What_a_stone_lacks_is_not_left_from_the_one_before()
    {
        using var host = Open();
        Assert.Equal(["Ida", "Leo"], host.Stones.Select(stone => stone.Name));
        host.Show(host.Stones[0]);
        host.Show(host.Stones[1]);
        // Ida's folder has this file and Leo's has not, so showing Leo must take it away. His
        // broken story is passed on as it stands, without being parsed.
        Assert.False(File.Exists(Path.Combine(Files.DataFolder, "tmp_firebase.json")));
        Assert.Equal("{ broken", File.ReadAllText(Path.Combine(Files.DataFolder, "tmp_stone.json")));
    }

    /// <summary>
    /// A web address counts without a file beside it, while a relative name counts only if the file
    /// is there. A list as the address, an empty list of pictures or plain text in place of the
    /// object mean no facade, and none of them may throw. The second stone is Leo, whose broken
    /// file gives him none either.
    /// </summary>
    [Theory]
    [InlineData("""{"adresse": {"adresse": {"fassaden_bilder": [{"url": "house.png"}]}}}""", true)]
    [InlineData("""{"adresse": {"adresse": {"fassaden_bilder": [{"url": {"en": "https://a.example/house.png"}}]}}}""", true)]
    [InlineData("""{"adresse": {"adresse": {"fassaden_bilder": [{"url": "lost.png"}]}}}""", false)]
    [InlineData("""{"adresse": {"adresse": {"fassaden_bilder": [{"url": []}]}}}""", false)]
    [InlineData("""{"adresse": {"adresse": {"fassaden_bilder": []}}}""", false)]
    [InlineData("""{"adresse": "Long Street"}""", false)]
    public void A_house_is_put_up_only_where_its_picture_is_left(string person, bool hasFacade)
    {
        Write("ida/house.png", "");
        Write("ida/tmp_stone.json", person);
        using var host = Open();
        Assert.Equal([hasFacade, false], host.Stones.Select(stone => stone.HasFacade));
    }

    [Fact]
    public void Whoever_looks_at_the_wire_before_the_guide_has_started_sees_then_what_it_can_do()
    {
        using var host = Open();
        // The key is pressed while the guide has not yet named its operations. They are set
        // afterwards, and the canvas must take them up without a second press.
        InputFeed.KeyDown(Key.F6);
        Host.Step(0.1);
        host.Step();
        HostChannel.Operations = [new("LoadStation", "ar://012")];
        Host.Step(0.1);
        host.Step();
        Assert.Single(Canvas.All, canvas => canvas.Node.FindNode("LoadStation") is not null);
    }

    [Fact]
    public void What_was_tapped_last_is_what_stays_however_late_the_guide_comes()
    {
        foreach (string name in (string[])["Splash", "Guide", "Facade"]) Scenes.Define(name, scene => scene.Root(name));
        using var host = HostApp.Open(folder, new("Guide", Facade: "Facade"))!;
        Scenes.Load("Splash");
        Step();
        // Holding the load keeps the guide unfinished while the facade is asked for, so it is
        // ready only after the later wish.
        var guide = Scenes.LoadInBackground("Guide", hold: true);
        host.ShowFacade(host.Stones[0]);
        Step();
        guide.Hold = false;
        Step();
        Assert.Equal("Facade", Assert.Single(Scenes.Loaded).Name);

        // The other way round: the facade is asked for again, then the guide is unloaded before a
        // frame has passed, and the guide's scene is the one that stays.
        host.ShowFacade(host.Stones[0]);
        HostChannel.Unload();
        Step();
        Assert.Equal("Guide", Assert.Single(Scenes.Loaded).Name);

        void Step()
        {
            for (int frame = 0; frame < 3; frame++)
            {
                host.Step();
                Host.Step(0.1);
            }
        }
    }

    private HostApp Open() => HostApp.Open(folder, new("Guide"))!;

    private string Address(string name) => new Uri(Path.Combine(folder, name)).AbsoluteUri;

    /// <summary>
    /// Throws if the file is missing or is no JSON object, so it can't be used for Leo's broken
    /// story.
    /// </summary>
    private static JObject Told(string name) => JObject.Parse(File.ReadAllText(Path.Combine(Files.DataFolder, name)));

    private void Write(string name, string text) => Files.Write(Path.Combine(folder, name), text);
}
