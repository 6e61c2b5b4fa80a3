/*
 * Builds two closed pages beside the window of AR aids and adds to that window a button for each.
 * Opening one page closes the other, and Together closes both when the window goes. A Refresher on
 * each page redraws it from current data while it is open: the station list from the database, the
 * lobby state from the relay backend. Lobby requests run asynchronously and leave their answer in
 * a shared string, which the next refresh shows.
 */
namespace Lumavo.Helpers;

/// <summary>Pages that open beside the aids for the camera view: stations to jump to, and lobbies to meet other devices in.</summary>
internal static class DeveloperPages
{
    /// <summary>
    /// Beside is counted from the right edge: the window of aids is 420 wide and stands 24 in, and
    /// a gap of 24 more makes 468. A change to that window's width has to be followed here.
    /// </summary>
    private const float Width = 760, Beside = -468;
    private const int Inset = 36;

    /// <summary>
    /// Looked up at each use, and the cast throws if the network manager is of another type.
    /// </summary>
    private static RelayBackend Backend => (RelayBackend)Global.Instance.networkManager;

    /// <summary>One at a time, for they share a place.</summary>
    public static void AddTo(Node window, Node canvas)
    {
        Node[] pages = [Stations(canvas), Lobby(canvas)];
        foreach (var page in pages) DeveloperTools.AddButton(window, page.Name, () =>
        {
            // The pressed page flips and the other closes. With Stations open, pressing Lobby
            // swaps them; pressing Lobby again closes both. Active is read for the pressed page
            // just before it is set, so the order of pages doesn't matter.
            foreach (var other in pages) other.Active = other == page && !page.Active;
        });
        // Sits on the window rather than on a page, for it has to notice the window being
        // disabled.
        window.Add(new Together(pages));
    }

    private static Node Stations(Node canvas)
    {
        var page = Page(canvas, "Stations");
        var jump = page.Add(new DebugStationChange());
        page.Add(new Refresher(() =>
        {
            var stations = Global.Instance.databaseManager.stations.FindAll(station => station.scenes.Count > 0);
            // The station buttons are the page's only children, so their count is compared with
            // that of the stations to avoid rebuilding twice a second. Anything else added as a
            // child of this page would upset the comparison.
            if (page.Children.Count == stations.Count) return;
            // Walks a copy, since destroying a child changes the list itself.
            foreach (var old in page.Children.ToArray()) old.DestroyNow();
            foreach (var station in stations)
                DeveloperTools.AddButton(page, $"{station.stationID}  {station.GetTitle()}", () => jump.ChangeStation(station.stationID));
        }));
        return page;
    }

    private static Node Lobby(Node canvas)
    {
        var page = Page(canvas, "Lobby");
        var state = page.Child("State").Add(new Label { Size = 33, Colour = Colour.White, TakesTouches = false });
        var name = page.Field("Name of a lobby", InputKind.Plain);
        name.Node.Add(new LayoutElement { MinimumHeight = 126 });
        var found = page.Column("Found", 18);

        Row(("Connect", Messages.Get<StartMultiUserMsg>().Send), ("Disconnect", Messages.Get<StopMultiUserMsg>().Send));
        Row(("Create", () => Ask(Backend.CreateLobby(name.Text))), ("Leave", () => Ask(Backend.LeaveLobby())));
        Row(("List", () => Show(Backend.GetLobbyList(10))), ("Find", () => Show(Backend.FindLobbyByName(name.Text))));
        Row(("Hide", () => Ask(Backend.SetLobbyVisibility(false))), ("Show", () => Ask(Backend.SetLobbyVisibility(true))));
        Row(("Pass host on", () => Ask(Backend.SetHostMigrationEnabled(true))), ("End with host", () => Ask(Backend.SetHostMigrationEnabled(false))));
        Row(("Scene back", () => StationAndSceneSync.ChangeScene(false)), ("Scene ahead", () => StationAndSceneSync.ChangeScene(true)));
        Row(("Load station", () => StationAndSceneSync.LoadStation(name.Text)), ("Follow test", () => Global.Instance.stationAndSceneSync.Test()));
        // Written by Ask and Show when an answer arrives and read by the refresher, so a message
        // appears up to half a second later. With several requests under way, the last to finish
        // wins.
        string said = "";
        page.Add(new Refresher(() =>
        {
            string users = string.Join(", ", Backend.GetConnectedUsers());
            state.Text = Backend.isInitialized ? $"User {Backend.GetLocalUserId()}; host {Backend.GetHostImmediate()}; users {users}\n{said}" : "Not connected\n" + said;
        }));
        return page;

        void Row(params (string Text, Action Action)[] buttons)
        {
            var row = page.Row("Row", 18);
            // Equal flexible widths share out what room the row has left after the buttons'
            // preferred widths.
            foreach (var (text, action) in buttons)
                DeveloperTools.AddButton(row, text, action).Node.Get<LayoutElement>()!.FlexibleWidth = 1;
        }

        async void Ask(Task<LobbyAnswer> request) => said = (await request).Result.Message;

        async void Show(Task<LobbyAnswer> request)
        {
            var answer = await request;
            said = answer.Result.Message;
            // The old results stay until the new answer is there. An answer without a list of
            // lobbies counts as an empty one.
            foreach (var old in found.Children.ToArray()) old.DestroyNow();
            foreach (var lobby in answer.Lobbies ?? []) DeveloperTools.AddButton(found, "Join " + lobby.lobbyId, () => Ask(Backend.JoinLobby(lobby.lobbyId)));
        }
    }

    private static Node Page(Node canvas, string name)
    {
        var page = canvas.Child(name);
        page.Active = false;
        // The height of 0 is only a start: the size fitter below takes it from the page's content.
        page.Rect.Pin(1, 1, Width, 0, Beside, -24);
        page.Add(new RoundedImage { Colour = Colour.Hex("#16232E").WithAlpha(0.94f), Radii = new(42) });
        page.Add(new VerticalLayout { Padding = new(Inset), Spacing = 18, ExpandsWidth = true });
        page.Add(new SizeFitter { Vertical = Fit.Preferred });
        return page;
    }

    /// <summary>Pages close with the window that opens them.</summary>
    private sealed class Together(Node[] pages) : Component
    {
        protected override void OnDisabled()
        {
            foreach (var page in pages) page.Active = false;
        }
    }

    /// <summary>Keeps a page up to date while it is open.</summary>
    private sealed class Refresher(Action refresh) : Component
    {
        private const double Interval = 0.5;

        private Timer? timer;

        /// <summary>
        /// The first delay of 0 fills a page as soon as it opens, with no wait for the interval.
        /// </summary>
        protected override void OnEnabled() => timer = Timers.Every(0, Interval, refresh, real: true);

        protected override void OnDisabled() => timer?.Abort();
    }
}
