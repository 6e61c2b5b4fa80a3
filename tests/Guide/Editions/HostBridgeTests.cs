/*
 * Plays the app that embeds the guide: it calls in through `HostChannel.Call` and collects in
 * `heard` what the guide sends back. The constructor loads the edition and waits for the ready
 * message, so a test starts with that message already in the list, unless it clears it. Tests then
 * compare the whole list, which also catches messages that should not have been sent.
 */
namespace Lumavo.Tests.Editions;

/// <summary>What another app may say to the guide, rightly and wrongly, and what it hears.</summary>
public sealed class HostBridgeTests : GuideTest
{
    /// <summary>
    /// Compared character by character, the three blanks included.
    /// </summary>
    private const string Quit = """{"id": 0,   "methodname": "quit"}""", Ready = """{"id": 1,   "methodname": "readyToLoadStation"}""";

    private readonly List<string> heard = [];

    /// <summary>
    /// Listening has to start before the edition does, or the ready message could pass unheard.
    /// </summary>
    public HostBridgeTests()
    {
        HostChannel.Sent += heard.Add;
        Begin(Edition.Load("memoriva"));
        Assert.True(Host.RunUntil(() => heard.Contains(Ready), 5));
    }

    private static string? Station => Global.Instance.contentManager.currentStation?.stationID;

    [Theory]
    [InlineData("""{"ar_scene_id": "ar://016", "stone_id": 7}""", "016")]
    [InlineData("""{"ar_scene_id": "ar://"}""", "031")]
    [InlineData("""{"stone_id": 7}""", "031")]
    [InlineData("""{"stone_id": "7"}""", "031")]
    [InlineData("""{"counter_condulences": 3}""", "016")]
    [InlineData("[]", "016")]
    [InlineData("{", "016")]
    [InlineData(null, "016")]
    public void The_hosts_file_says_where_to_go_and_without_it_there_is_a_place_for_everybody(string? file, string station)
    {
        string path = Path.Combine(Files.DataFolder, "tmp_firebase.json");
        if (file is null) File.Delete(path);
        else File.WriteAllText(path, file);
        HostChannel.Call("SelectDefaultStation");
        Assert.True(Host.RunUntil(() => Global.Instance.cameraOnboardingViewController.isVisible, 5));
        Assert.Equal(station, Station);
    }

    /// <summary>
    /// The first count is good and stays: "12a" is no number, and 9999999999 is beyond a 32-bit
    /// integer. The last two calls must not make the guide answer.
    /// </summary>
    [Fact]
    public void What_makes_no_sense_changes_nothing()
    {
        HostChannel.Call("SetCondolencesCount", "12");
        HostChannel.Call("SetCondolencesCount", "12a");
        HostChannel.Call("SetCondolencesCount", "9999999999");
        Assert.Equal(12, FlutterManager.CurrentMemorivaCondolencesCounter);
        HostChannel.Call("OnAddCounterClicked");
        HostChannel.Call("Destroy", "all");
        Host.Run(0.5);
        Assert.Equal([Ready], heard);
    }

    /// <summary>
    /// An address without an id counts as a place that does not exist, and the guide answers with
    /// quit.
    /// </summary>
    [Fact]
    public void A_place_that_does_not_exist_brings_the_host_back()
    {
        HostChannel.Call("LoadStation", "ar://");
        Host.Run(0.3);
        Assert.Equal([Ready, Quit], heard);
    }

    /// <summary>
    /// Once the host has chosen, a plain assignment inside the guide is ignored, and so is an
    /// unknown code from the host itself.
    /// </summary>
    [Fact]
    public void The_hosts_language_holds_whatever_else_changes_it()
    {
        HostChannel.Call("SetLanguageCode", "de");
        Localisation.CurrentLanguage = "en";
        Assert.Equal("de", Localisation.CurrentCode);
        HostChannel.Call("SetLanguageCode", "xx");
        Assert.Equal("de", Localisation.CurrentCode);
    }

    /// <summary>
    /// The same address comes twice, with frames between, and the event must fire for the first
    /// alone.
    /// </summary>
    [Fact]
    public void A_new_address_of_the_picture_is_told_once()
    {
        int told = 0;
        FlutterManager.OnMemorivaImageURLChanged += () => told++;
        for (int i = 0; i < 2; i++)
        {
            HostChannel.Call("UpdateStoneImageURL", "https://stones.example/hanna.jpg");
            Host.Run(0.1);
        }
        Assert.Equal(1, told);
    }

    /// <summary>Until the server has a tour there is nothing to open; a page of another kind is none.</summary>
    [Fact]
    public void The_host_waits_until_there_is_a_tour()
    {
        // Drops the ready message of the constructor, so that the list shows what the second start
        // sends.
        heard.Clear();
        int asked = 0;
        // Requests for terms.csv get the login page and, through the short circuit, are not
        // counted. Of the others the first two get it as well and the third gets a tour: `++asked
        // < 3` holds for 1 and 2. The guide therefore has to ask again by itself, and an empty
        // list of stations is enough for it to be ready.
        Http.Handler = (call, _) => Task.FromResult(call.Address.EndsWith("terms.csv") || ++asked < 3
            ? new HttpAnswer(HttpOutcome.Success, 200, "<html>Please log in</html>"u8.ToArray(), null, null)
            : new HttpAnswer(HttpOutcome.Success, 200, """{"stations": []}"""u8.ToArray(), null, null));
        Scenes.Load("Lumavo_Main");
        Host.Run(4);
        Assert.Empty(heard);
        Host.Run(4);
        Assert.Equal([Ready], heard);
    }

    /// <summary>Its host may begin something else at any moment.</summary>
    [Fact]
    public void A_guide_that_ends_while_it_reads_its_tour_takes_nothing_over()
    {
        // Leaves the loading scene after one to five frames, so that the change falls into
        // different moments of the reading.
        for (int frames = 1; frames < 6; frames++)
        {
            Scenes.Load("Lumavo_Main");
            Host.Run(frames / 60.0);
            Scenes.Load(FacadeScenes.Manager);
            Host.Run(0.2);
            // What counts is a message that arrives late, in the four seconds after the last
            // round.
            heard.Clear();
        }
        Host.Run(4);
        Assert.Empty(heard);
    }
}
