/*
 * Plays guides and fellow guests as raw clients on a real relay and watches what the program does
 * with their messages. A test usually opens a group with request 3, joins further clients with
 * request 1 under the group's name plus ".1", enters the group edition and waits until Transport
 * has a PeerId. From then on Command sends JSON orders in the guide's name, and the scene, the
 * popups or the bytes that come back show the effect. Two tests hold back answers of a faked
 * content server to force an unlucky order, and the last ones make the program itself the guide.
 */
using System.IO.Compression;
using System.Text;
using Lumavo.Relay.Tests;
using static Lumavo.Relay.Tests.RawClient;

namespace Lumavo.Tests.GroupTour;

/// <summary>How guests find their guide, and whom they obey.</summary>
public sealed class RelayTransportTests : RelayedTest
{
    private static readonly byte[] App = Text("group");

    private static RelayTransport Transport => Global.relayTransport!;

    private static string Scene => Global.contentManager.currentScene!.sceneID;

    /// <summary>
    /// Builds a message from the speaker's id, a 0, the time in milliseconds as eight bytes, a flag
    /// for packed text and the text itself. The sending connection and the speaker named are
    /// separate, so a client can speak in another's name. If text is given it replaces the JSON.
    /// </summary>
    private static void Command(RawClient sender, string speaker, string json, bool isPacked = false, byte[]? text = null) =>
        sender.Send(2,
        [
            .. Text(speaker), 0, .. BitConverter.GetBytes((ulong)new DateTimeOffset(Clock.UtcNow).ToUnixTimeMilliseconds()),
            isPacked ? (byte)1 : (byte)0, .. text ?? Encoding.UTF8.GetBytes(json),
        ]);

    /// <summary>
    /// With two dollar signs only double braces are filled in, so the single ones stay as JSON.
    /// </summary>
    private static string SceneCommand(string sender, string scene) =>
        $$"""{"command":10,"param":{"stringParam":"{{scene}}"},"schedule":0,"fromPeer":"{{sender}}","toPeer":"","scheduleEpochTime":0}""";

    [Fact]
    public void A_guest_finds_the_only_group_and_obeys_its_guide_alone()
    {
        var (guide, other) = (Meet(), Meet());
        // The group's name joins the guide's number, 417, and a mark that tells devices apart.
        guide.Ask(3, 3, App, Text("417-k3f9x2"));
        other.Ask(3, 1, App, Text("417-k3f9x2.1"));
        Enter("../../editions/group");
        WaitFor(() => Transport.PeerId != "", "No group is found");
        Assert.Equal((417, true), (Transport.Group!.Number, Transport.IsLed));

        // Four messages that must have no effect come before the valid one: a guest in its own
        // name, the same guest in the guide's name, bytes that can't be unpacked, and a text that
        // unpacks to far too much.
        Command(other, other.Id, SceneCommand(other.Id, "002"));
        Command(other, guide.Id, SceneCommand(guide.Id, "002"));
        Command(guide, guide.Id, "", isPacked: true, text: [1, 2, 3]);
        Command(guide, guide.Id, "", isPacked: true, text: Bomb());
        Command(guide, guide.Id, SceneCommand(guide.Id, "003"));
        // Waits for any change and not for "003", so that a "002" that gets through first is
        // caught by the next line.
        WaitFor(() => Scene != "001", "The guide isn't followed");
        Assert.Equal("003", Scene);
        // A led guest can't move on alone: neither choosing a station nor a forced scan of another
        // station's code may change the place or open a popup.
        Global.stationVisit.ChangeStationTogether("102");
        Assert.Equal("101", Global.contentManager.currentStation!.stationID);
        Global.arCalibrationManager.HandleQRCodeDetected("#103", force: true);
        Assert.False(Global.genericPopup.currentlyActive);

        // The same guide comes back under another id of the relay.
        guide.Dispose();
        WaitFor(() => Transport.PeerId == "", "The end of the group isn't heard");
        // PeerId is empty while the guide is away, but the guest still counts as led and so waits
        // for this guide.
        Assert.True(Transport.IsLed);
        Meet().Ask(3, 3, App, Text("417-k3f9x2"));
        WaitFor(() => Transport.PeerId != "", "The guide isn't found again", seconds: 3);
    }

    /// <summary>It was on its way before the guide came.</summary>
    [Fact]
    public void A_guest_keeps_the_guides_tour_when_the_tour_of_all_comes_late()
    {
        // These steer the order: isAsked tells that the download has begun, answers lets it
        // finish, and hasCome tells that the file is written.
        bool isAsked = false, answers = false, hasCome = false;
        Http.Handler = async (call, _) =>
        {
            if (call.Address.EndsWith("/terms.csv", StringComparison.Ordinal))
            {
                while (!answers) await Clock.Delay(0.1);
                return new(HttpOutcome.Success, 200, "Term,en\nstation101.title,Sent before"u8.ToArray(), null, null);
            }
            if (call.Address.EndsWith("/sign-in", StringComparison.Ordinal)) return new(HttpOutcome.Success, 200, """{"token":"session","login":""}"""u8.ToArray(), null, null);
            if (call.SaveTo is not { } path || !call.Address.EndsWith("/files/zozezizovudDatabase.json", StringComparison.Ordinal)) return new(HttpOutcome.HttpError, 404, [], "nothing", null);
            // Reports the request and then holds it, so that the guide's group can be found while
            // the download is still open.
            for (isAsked = true; !answers;) await Clock.Delay(0.1);
            File.WriteAllText(path, """{"stations":[{"stationID":"201"}]}""");
            hasCome = true;
            return new(HttpOutcome.Success, 200, [], null, null);
        };
        // Comes before Enter, so the program already knows this server when it starts.
        Network.ContentServer.TryUse("http://127.0.0.1:9#token");
        var guide = Meet();
        Enter("../../editions/group");
        WaitFor(() => isAsked, "Nobody asks for the tour of all");
        guide.Ask(3, 3, App, Text("417-k3f9x2"));
        WaitFor(() => Transport.PeerId != "", "No group is found");
        // The names travel as JSON inside a JSON string, hence the escaped quotes. Three dollar
        // signs leave the double braces of the text alone.
        Command(guide, guide.Id, $$$"""{"command":27,"param":{"stringParam":"{\"station101.title\":{\"en\":\"Named today\"}}"},"fromPeer":"{{{guide.Id}}}"}""");
        WaitFor(() => Localisation.Translate("station101.title") == "Named today", "The guide's names don't come");
        answers = true;
        WaitFor(() => hasCome, "The tour doesn't come");
        // Gives the program time to take in the late tour and the late terms. Without it the
        // checks below would pass before either could do harm.
        Host.Run(3);
        Assert.DoesNotContain(Global.databaseManager.stations, station => station.stationID == "201");
        Assert.Equal("Named today", Localisation.Translate("station101.title"));
    }

    /// <summary>Its server was busy at first, and takes its time now.</summary>
    [Fact]
    public void A_shared_tour_that_opens_by_itself_leaves_a_guest_with_their_guide()
    {
        bool isBusy = true, isAsked = false, answers = false;
        Http.Handler = async (call, _) =>
        {
            if (call.Address.EndsWith("/sign-in", StringComparison.Ordinal)) return new(HttpOutcome.Success, 200, """{"token":"session","login":""}"""u8.ToArray(), null, null);
            if (!call.Address.EndsWith("/codes/Ab-_09", StringComparison.Ordinal)) return new(HttpOutcome.HttpError, 404, [], "nothing", null);
            // While busy the server answers 503, which leads to the popup awaited below. After
            // that the program has to ask again by itself.
            if (isBusy) return new(HttpOutcome.HttpError, 503, [], "busy", null);
            for (isAsked = true; !answers;) await Clock.Delay(0.1);
            return new(HttpOutcome.Success, 200, """{"code":"Ab-_09","login":"ada"}"""u8.ToArray(), null, null);
        };
        Network.ContentServer.TryUse("http://127.0.0.1:9#token");
        Enter("../../editions/group");
        Users.TourSharing.DeepLinkManager.Instance!.OnDeepLinkActivated("lumavo://join?Ab-_09");
        Assert.True(Host.RunUntil(() => Global.genericPopup.currentlyActive, 40));
        isBusy = false;
        // Nobody touches anything here, so this request can only be the program's own new attempt.
        // It is held open until the guest has a guide.
        Assert.True(Host.RunUntil(() => isAsked, 20));
        Meet().Ask(3, 3, App, Text("417-k3f9x2"));
        WaitFor(() => Transport.IsLed, "No group is found");
        answers = true;
        // The shared tour is answered only now that the guest is led; it may neither end that nor
        // open a popup.
        Host.Run(3);
        Assert.True(Transport.IsLed);
        Assert.False(Global.genericPopup.currentlyActive);
    }

    [Fact]
    public void With_several_guides_on_the_way_a_guest_says_who_theirs_is()
    {
        var guides = SetOut();
        Enter("../../editions/group");
        Touch("Skip the introduction");
        WaitFor(() => Sees("518"), "Nobody asks");
        // With two groups to choose from none is joined unasked, unlike with a single one.
        Assert.Equal("", Transport.PeerId);
        Touch("518");
        WaitFor(() => Transport.PeerId != "", "The choice doesn't count");
        Assert.Equal(518, Transport.Group!.Number);

        // It was the wrong one.
        WaitFor(() => Sees("Your guide is on the way"), "The question stays");
        Touch("417");
        WaitFor(() => Transport.Group!.Number == 417, "The choice can't be taken back");

        // The next guest who gets this phone may have another guide.
        Array.ForEach(guides, guide => guide.Dispose());
        WaitFor(() => Transport.PeerId == "", "The end of the group isn't heard");
        // 31 steps of 10 seconds are 310 seconds, a little over five minutes, after which the
        // earlier choice no longer counts. The same two names set out again, so a remembered 417
        // would be joined without a question.
        for (int i = 0; i < 31; i++) Host.Step(10);
        SetOut();
        WaitFor(() => Sees("With which guide are you?"), "Nobody asks any more");
        Assert.Equal("", Transport.PeerId);

        RawClient[] SetOut() => [.. ((string[])["417-k3f9x2", "518-aaaaaa"]).Select(name =>
        {
            var guide = Meet();
            guide.Ask(3, 3, App, Text(name));
            return guide;
        })];
    }

    [Fact]
    public void A_guest_without_a_camera_is_ready_and_rests()
    {
        var guide = Meet();
        guide.Ask(3, 3, App, Text("417-k3f9x2"));
        Enter("../../editions/group");
        Touch("Skip the introduction");
        WaitFor(() => Transport.PeerId != "", "No group is found");
        Permissions.Set(DevicePermission.Camera, PermissionState.DeniedForGood);
        OpenPlace();
        WaitFor(() => Global.cameraOnboardingViewController.isVisible, "Nobody says what the camera is for");
        Touch("Open the camera");
        WaitFor(() => Sees("Walking along without a camera"), "The guest doesn't rest");
        // The comma belongs to the pattern: without it command 1 would also match 10 or 13.
        Await("\"command\":1,");
        // The guest has to send command 26 back with the same text and number although it has no
        // camera.
        Command(guide, guide.Id, $$"""{"command":26,"param":{"stringParam":"film","numParam":7},"fromPeer":"{{guide.Id}}"}""");
        Await("\"command\":26,\"param\":{\"stringParam\":\"film\",\"floatParam\":0.0,\"numParam\":7");

        // Nobody is asked again at the next place. Who allows the camera after all wants to know where the others are.
        OpenPlace();
        // Lets 300 ms of real time pass while the program keeps stepping, so that a repeated
        // question would have time to appear. ContinueWith only turns the delay into a task with a
        // result, which WaitFor needs.
        WaitFor(Task.Delay(300).ContinueWith(_ => true));
        Assert.True(Global.idleScreen.IsVisible());
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        Await("\"command\":3,");
        OpenPlace();
        WaitFor(() => !Global.idleScreen.IsVisible(), "The guest stays behind");

        void OpenPlace() => Command(guide, guide.Id, $$"""{"command":13,"fromPeer":"{{guide.Id}}"}""");

        // Takes one message a round and drops those that don't match, so calls have to stand in
        // the order in which the messages are expected.
        void Await(string text) =>
            WaitFor(() => !guide.HasNothing(2) && Encoding.UTF8.GetString(guide.Take(2)).Contains(text, StringComparison.Ordinal), $"No {text} came");
    }

    [Fact]
    public void A_guest_whose_scene_cant_be_loaded_stays_with_the_guide()
    {
        var guide = Meet();
        guide.Ask(3, 3, App, Text("417-k3f9x2"));
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        // Marks the camera introduction as seen, so the order to open the place goes straight to
        // loading the scene.
        Preferences.Set(AppStatus.camOnboardingShownKey, 1);
        Enter("../../editions/group");
        Touch("Skip the introduction");
        WaitFor(() => Transport.PeerId != "", "No group is found");
        var scene = Global.contentManager.currentScene!;
        // Empties the scene and leaves one object whose picture doesn't exist, so loading has to
        // fail.
        scene.audioFiles.assets.Clear();
        scene.objects.Clear();
        scene.objects.Add(new() { objectID = "nobody", imagePath = "pictures/nobody" });
        Command(guide, guide.Id, $$"""{"command":13,"fromPeer":"{{guide.Id}}"}""");
        WaitFor(() => Global.genericPopup.currentlyActive, "Nobody says what is missing");
        Touch("Okay");
        WaitFor(Task.Delay(300).ContinueWith(_ => true));
        // Closing the message mustn't take the guest out of the camera view, where the guide's
        // next orders are followed.
        Assert.True(Global.arCalibrationManager.IsAREnabled);
        TakeErrors();
    }

    [Fact]
    public void A_lever_moves_on_every_device_and_nothing_else_of_a_lobby_does()
    {
        var (guide, other) = (Meet(), Meet());
        guide.Ask(3, 3, App, Text("417-k3f9x2"));
        other.Ask(3, 1, App, Text("417-k3f9x2.1"));
        Enter("../../editions/group");
        WaitFor(() => Transport.PeerId != "", "No group is found");
        var lever = new Node("Lever").Add(new ContentSwitch { Identifier = "lever" });
        int switchedOn = 0;
        lever.onSwitchOn += _ => switchedOn++;

        // 16 names a scene, which a lobby's follower obeys from its host. Here it has to be
        // ignored even from the guide, while 18 for a lever counts from any member; its last byte
        // is 0 for on and 1 for off.
        Thing(guide, [16, .. Text("101"), .. Text("002"), 0]);
        Thing(other, [18, .. Text("lever"), 0]);
        WaitFor(() => switchedOn == 1, "The lever stays");
        Assert.Equal("001", Scene);
        lever.SwitchOff();
        WaitFor(() => !other.HasNothing(2) && other.Take(2).AsSpan().EndsWith((byte[])[2, 18, .. Text("lever"), 1]), "The others don't hear of it");

        // Uses the layout of Command, with eight zero bytes for the time and 2 where the flag for
        // packed text stands.
        static void Thing(RawClient sender, byte[] message) => sender.Send(2, [.. Text(sender.Id), 0, .. new byte[8], 2, .. message]);
    }

    [Fact]
    public void Many_who_come_at_once_all_learn_where_the_tour_stands_though_one_asks_without_end()
    {
        Enter("../../editions/group");
        UserManager.CurrentPersona = new Guide();
        Global.guideIndicatorController.SetExpectedGuests(30);
        WaitFor(() => Transport.PeerId != "", "No group opens");
        // ToList matters: a lazy sequence would open 40 new connections each time it is gone
        // through.
        var guests = Enumerable.Range(0, 40).Select(_ => Meet()).ToList();
        foreach (var guest in guests) guest.Ask(3, 1, App, Text($"{Transport.Group}.1"));
        // One guest floods the guide with 300 requests before all 40 ask where the tour stands, so
        // the answers mustn't be used up on one of them.
        for (int i = 0; i < 300; i++) Command(guests[0], guests[0].Id, $$"""{"command":3,"fromPeer":"{{guests[0].Id}}"}""");
        foreach (var guest in guests) Command(guest, guest.Id, $$"""{"command":0,"fromPeer":"{{guest.Id}}"}""");
        WaitFor(() => guests.TrueForAll(KnowsScene), "Somebody is left out", seconds: 20);
        Assert.NotEqual("", Transport.PeerId);

        static bool KnowsScene(RawClient guest)
        {
            // A guest leaves once it has heard command 10, so being disconnected serves as the
            // mark that it knows the scene.
            while (!guest.HasNothing(2))
                if (Encoding.UTF8.GetString(guest.Take(2)).Contains("\"command\":10", StringComparison.Ordinal)) guest.Dispose();
            return !guest.IsConnected;
        }
    }

    [Fact]
    public void Two_guides_never_have_the_same_number()
    {
        Enter("../../editions/group");
        var own = GroupName.OfThisDevice();
        // Takes this device's number under another mark before the program leads. It then has to
        // pick a new number but keep its mark, by which the device is still known.
        Meet().Ask(3, 3, App, Text($"{own.Number}-zzzzzz"));
        UserManager.CurrentPersona = new Guide();
        Global.guideIndicatorController.SetExpectedGuests(2);
        WaitFor(() => Transport.PeerId != "", "No group opens");
        Assert.NotEqual(own.Number, Transport.Group!.Number);
        Assert.Equal(own.Mark, Transport.Group.Mark);
    }

    [Theory]
    [InlineData(true, 2, true)]
    [InlineData(true, 0, false)]
    [InlineData(false, 0, false)]
    public void Only_who_led_a_group_is_asked_whether_to_go_on_with_it(bool leads, int guests, bool isAsked)
    {
        Enter("../../editions/group");
        AppStatus.Instance!.appUIState = AppStatus.AppUIState.map;
        UserManager.CurrentPersona = leads ? new Guide() : new Creator();
        Global.guideIndicatorController.SetExpectedGuests(guests);
        // With 0 guests no group opens, so there is nothing to wait for.
        WaitFor(() => guests == 0 || Transport.PeerId != "", "No group opens");
        var tour = Global.guideModeController;
        tour.SyncedStartTour();
        WaitFor(() => tour.isTourStarted, "The tour doesn't start");

        // The program dies on the way, and begins again.
        tour.isTourStarted = false;
        UserManager.CurrentPersona = new Guide();
        Host.Run(1);
        Assert.Equal(isAsked, Sees("Go on with your group?"));
    }

    private static bool Sees(string text) => Scenes.FindAll<TextGraphic>().Any(label => label.Text == text && label.Node.ActiveInTree);

    /// <summary>A small text that would fill the memory.</summary>
    private static byte[] Bomb()
    {
        using var packed = new MemoryStream();
        // 40 blocks of 1 MiB of zeros pack into very little. The inner using has to end before
        // ToArray, because closing the stream writes the last packed bytes.
        using (var packing = new GZipStream(packed, CompressionLevel.Fastest))
            for (int i = 0; i < 40; i++) packing.Write(new byte[1 << 20]);
        return packed.ToArray();
    }
}
