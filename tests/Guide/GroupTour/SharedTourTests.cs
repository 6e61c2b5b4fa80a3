/*
 * Follows a shared tour at station 012 of a hosted edition from the lobby to its end, with raw
 * clients as the other visitors. ComeIntoLobby brings the program to the open lobby; a test then
 * creates a tour as host or joins one that a client has opened. Message 19 sets everybody off and
 * 22 ends the tour, and both are awaited or sent as plain bytes. What the visitor sees is checked
 * by the texts on the screen, View.HoldsEntry and the state of the camera view.
 */
using static Lumavo.Relay.Tests.RawClient;

namespace Lumavo.Tests.GroupTour;

/// <summary>Visitors of a hosted edition who meet at a station.</summary>
public sealed class SharedTourTests : RelayedTest
{
    /// <summary>
    /// The two channels of a raw client that these tests use: what peers send each other, and what
    /// is asked of the relay.
    /// </summary>
    private const byte Messages = 0, Requests = 1;

    private static readonly byte[] App = Text("com.lumavo.memoriva");

    private static VarduMultiUser Lobby => Scenes.Find<VarduMultiUser>()!;

    private static MultiUserViewController View => Global.multiUserViewController!;

    /// <summary>
    /// Permission is given beforehand, so touching the button leads straight to the lobby. The
    /// state must still be map at the end, because the camera view opens only when the tour sets
    /// out or the visitor goes alone.
    /// </summary>
    private static void ComeIntoLobby()
    {
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        Enter("../../editions/memoriva");
        WaitFor(() => Global.databaseManager.stations.Exists(station => station.stationID == "012"), "No tour");
        FlutterManager.Instance!.LoadStation("ar://012");
        WaitFor(() => Global.cameraOnboardingViewController.isVisible, "No way to the camera");
        Touch("Open the camera");
        WaitFor(() => View.isVisible, "No lobby");
        Assert.Equal(AppStatus.AppUIState.map, AppStatus.Instance!.appUIState);
    }

    private static bool IsSaid(string text) => Scenes.FindAll<TextGraphic>().Any(label => label.Text == text && label.Node.ActiveInTree);

    /// <summary>
    /// A client counts as a connected user only after this greeting, so tests send it before they
    /// wait for a higher count.
    /// </summary>
    private static void SayHello(Relay.Tests.RawClient other) => other.Send(Messages, [.. Text(other.Id), 0, 0, .. Text("12/25/2026 08:30:00")]);

    [Fact]
    public void A_guide_opens_a_tour_sets_out_with_all_and_hears_when_the_last_has_gone()
    {
        ComeIntoLobby();
        Global.IsHost = true;
        Lobby.CreateLobby();
        var guest = Meet();
        WaitFor(() => Global.networkManager.GetHostImmediate() != "", "No tour was opened");
        Assert.Equal(1, guest.Ask(Requests, 1, App, Text("012.1"))[41]);
        SayHello(guest);
        WaitFor(() => Global.networkManager.GetConnectedUsersCount() == 2, "The guest isn't seen");

        Lobby.StartTour();
        WaitFor(() => AppStatus.Instance!.appUIState == AppStatus.AppUIState.AR, "The guide waits for ever");
        HearStart(guest);

        // Whoever had found the tour just before comes along, too.
        var late = Meet();
        Assert.Equal(1, late.Ask(Requests, 1, App, Text("012.1"))[41]);
        SayHello(late);
        WaitFor(() => Global.networkManager.GetConnectedUsersCount() == 3, "The last one isn't seen");
        HearStart(late);
        late.Dispose();

        guest.Dispose();
        // The late guest has gone already, so the first one's leaving empties the tour and closes
        // the lobby.
        WaitFor(() => VarduMultiUser.HasClosedLobby, "The guide walks on alone");
        WaitFor(() => Global.genericPopup.currentlyActive, "Nobody says so");
        Touch("OK");
        // Confirming has to clear both the camera view and the closed mark, or the next lobby
        // would begin as a closed one.
        WaitFor(() => !Global.arCalibrationManager.IsAREnabled && !VarduMultiUser.HasClosedLobby, "No way back");
        Assert.False(Global.IsHost);

        static void HearStart(Relay.Tests.RawClient guest)
        {
            // Drops messages until one ends in 19, since greetings may come before the start.
            WaitFor(() => !guest.HasNothing(Messages) && guest.Take(Messages)[^1] == 19, "A guest doesn't hear that all set out");
        }
    }

    [Fact]
    public void Who_stops_leading_before_the_start_closes_the_tour_and_can_open_another()
    {
        ComeIntoLobby();
        Global.IsHost = true;
        Lobby.CreateLobby();
        WaitFor(() => Global.networkManager.GetHostImmediate() != "", "No tour was opened");
        Host.Run(0.5);
        Touch("Start");
        WaitFor(() => !View.HoldsEntry, "Not alone either");
        FlutterManager.Instance!.LoadStation("ar://012");
        // The lobby opened again has to show its first choice and keep nothing of the tour just
        // left.
        WaitFor(() => View.isVisible && IsSaid("Walk here together"), "The lobby begins anew");

        Lobby.CreateLobby();
        WaitFor(() => Global.networkManager.GetHostImmediate() != "", "No second tour was opened");
        // Giving up the lead in the lobby closes the tour with a text on the spot. No popup may
        // cover it, and the way to go alone has to stay open.
        Global.IsHost = false;
        WaitFor(() => IsSaid("You no longer lead, so the tour for the group is closed."), "Nobody says what happened");
        Assert.False(Global.genericPopup.currentlyActive);
        Assert.True(IsSaid("Go alone"));
    }

    [Fact]
    public void A_guest_hears_that_the_guide_has_left_before_the_start()
    {
        ComeIntoLobby();
        var guide = Meet();
        guide.Ask(Requests, 3, App, Text("012"));
        Lobby.JoinTour();
        WaitFor(() => IsSaid("It begins when your guide starts."), "Not joined");
        guide.Dispose();
        // The guide left before the start, so the guest stays in the lobby and gets a new choice
        // there, not the popup that ends a running tour.
        WaitFor(() => IsSaid("Your guide isn't here any more. Join the next tour, or go alone."), "The guest waits for ever");
        Assert.False(Global.genericPopup.currentlyActive);
        Assert.True(IsSaid("Go alone"));
    }

    [Fact]
    public void Another_place_named_on_the_way_to_a_group_leaves_nothing_of_it()
    {
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        Enter("../../editions/memoriva");
        WaitFor(() => Global.databaseManager.stations.Exists(station => station.stationID == "012"), "No tour");
        FlutterManager.Instance!.LoadStation("ar://012");
        // Comes while the camera is still being explained, before the lobby shows. The pending
        // wish for a group has to be dropped, so that opening the camera leads straight to the AR
        // state.
        FlutterManager.Instance.LoadScene("");
        Host.Run(0.5);
        Assert.False(IsSaid("Go alone"));
        Touch("Open the camera");
        WaitFor(() => AppStatus.Instance!.appUIState == AppStatus.AppUIState.AR, "The visitor waits for a group at a place for one");

        FlutterManager.Instance.LoadStation("ar://012");
        WaitFor(() => View.isVisible, "No lobby");
        // The same once the lobby is already open: it has to close by itself and let the visitor
        // in.
        FlutterManager.Instance.LoadScene("");
        WaitFor(() => !View.HoldsEntry && AppStatus.Instance!.appUIState == AppStatus.AppUIState.AR, "The lobby stays");
    }

    [Fact]
    public void Whoever_has_opened_a_tour_closes_it_to_latecomers_also_when_somebody_else_starts_it()
    {
        ComeIntoLobby();
        Global.IsHost = true;
        Lobby.CreateLobby();
        var other = Meet();
        WaitFor(() => FindTours() == 1, "No tour was opened");
        other.Ask(Requests, 1, App, Text("012.1"));
        // The start comes from a member who isn't the host. The program follows it, and as the one
        // who opened the tour it still has to close it, so the number found falls from 1 to 0.
        other.Send(Messages, [.. Text(other.Id), 0, 19]);
        WaitFor(() => !View.HoldsEntry, "Whoever opened it stays behind");
        WaitFor(() => FindTours() == 0, "Latecomers still find it");

        // Byte 42 of the answer to request 9 is read as the number of tours open at this station.
        int FindTours() => other.Ask(Requests, 9, App, Text("012"))[42];
    }

    [Theory, InlineData(false), InlineData(true)]
    public void A_guest_joins_once_a_tour_is_open_and_goes_when_the_guide_goes(bool startsIt)
    {
        ComeIntoLobby();
        // Nobody has opened a tour yet, so this attempt yields only a short notice, and the
        // visitor can try again from the same lobby.
        Lobby.JoinTour();
        WaitFor(() => Global.infoOverlay.Toasts.Count > 0, "Nobody says that there is no tour");

        var guide = Meet();
        guide.Ask(Requests, 3, App, Text("012"));
        Lobby.JoinTour();
        WaitFor(() => Global.networkManager.GetHostImmediate() == guide.Id, "Not joined");
        WaitFor(() => !guide.HasNothing(Messages), "The guide doesn't see the guest", seconds: 1);
        // Either the guest takes the lead and starts the tour, or the guide's 19 does. The guide's
        // 22 has to end it in both cases.
        Global.IsHost = startsIt;
        if (startsIt) Lobby.StartTour();
        else guide.Send(Messages, [.. Text(guide.Id), 0, 19]);
        WaitFor(() => !View.HoldsEntry, "The guest is left in the lobby");

        guide.Send(Messages, [.. Text(guide.Id), 0, 22]);
        WaitFor(() => !Global.arCalibrationManager.IsAREnabled, "The guest stays behind");
    }

    [Fact]
    public void Without_a_line_to_others_the_visitor_goes_alone()
    {
        // Replaces the relay that the base class has set up, and does so before Enter, so the
        // program starts with an address where nobody answers.
        Lumavo.Network.RelayServer.TryUse("127.0.0.1:9#nobody answers");
        Permissions.Set(DevicePermission.Camera, PermissionState.Granted);
        Enter("../../editions/memoriva");
        WaitFor(() => Global.databaseManager.stations.Exists(station => station.stationID == "012"), "No tour");
        FlutterManager.Instance!.LoadStation("012");
        Touch("Go alone");
        Host.Run(0.5);
        Assert.True(Global.cameraOnboardingViewController.isVisible);
        Assert.False(View.HoldsEntry);
    }
}
