namespace Lumavo.General;

/// <summary>
/// Brings people together who want to visit a station as a group: one opens a tour that is named after the station, the others
/// join it, and all set out at once.
/// </summary>
public sealed partial class VarduMultiUser : NetworkedComponent, IUserStatusEvents, IHostChangedEvents
{
    private const string Failure = "Vardu.SharedTourFailure";
    private const float ToastSeconds = 8;

    /// <summary>Who had the tour open when this device joined it.</summary>
    private string leader = "";

    private Action? whenClosed;

    /// <summary>The tour that this device leads is on its way.</summary>
    private bool hasSetOut;

    static VarduMultiUser() => Host.OnReset(() => HasClosedLobby = false);

    /// <summary>From the end of a shared tour until the visitor has read of it, or has left.</summary>
    public static bool HasClosedLobby { get; private set; }

    private static Global Global => Global.Instance;

    private static MultiUserViewController View => Global.multiUserViewController!;

    private static ILobby? Lobby => NetManager as ILobby;

    private static string StationId => Global.contentManager.currentStation?.stationID ?? "";

    /// <summary>This device included.</summary>
    private static int Guests => NetManager?.GetConnectedUsersCount() ?? 0;

    private static bool IsAREnabled => Global.arCalibrationManager.IsAREnabled;

    private bool ShowsGroup => secondaryView.Active;

    /// <summary>Whoever has left meanwhile doesn't want the answer.</summary>
    private bool IsWaiting => this.Exists() && View.HoldsEntry;

    /// <summary>Opens a tour here; whoever does so leads it.</summary>
    public async void CreateLobby()
    {
        root.Interactable = false;
        bool isOpen = await Reach() is { } lobby && (await lobby.CreateLobby(StationId)).IsSuccess;
        Say("CreateLobby", isOpen);
        root.Interactable = true;
        if (!IsWaiting) return;
        if (isOpen) ShowGroup();
        else Refuse(Failure);
    }

    /// <summary>Looks for a tour that somebody has opened here.</summary>
    public async void JoinTour()
    {
        root.Interactable = false;
        bool hasJoined = false, isOpen = false;
        var lobby = await Reach();
        if (lobby is not null)
        {
            var found = await lobby.FindLobbyByName(StationId);
            isOpen = found is { IsSuccess: true, Lobbies.Count: > 0 };
            Say("FindLobby", isOpen);
            if (isOpen)
            {
                hasJoined = (await lobby.JoinLobby(found.Lobbies![0].lobbyId)).IsSuccess;
                Say("JoinLobby", hasJoined);
            }
        }
        root.Interactable = true;
        if (!IsWaiting) return;
        if (hasJoined)
        {
            Global.infoOverlay.RemoveAllToasts();
            TryGetHost(out leader);
            ShowGroup();
            FollowLobby(ClosedForGuest);
        }
        else if (isOpen || lobby is null) Refuse(Failure);
        else Global.infoOverlay.ShowTerm("Vardu.NoTourYet", timeout: ToastSeconds);
    }

    /// <summary>Goes on alone.</summary>
    public void JoinTourOffline() => View.Leave();

    /// <summary>All set out. From now on nobody else can join, and the tour ends with its guide.</summary>
    public async void StartTour()
    {
        if (!Global.IsHost) return;
        if (!TryGetHost(out _))
        {
            Refuse(Failure);
            return;
        }
        root.Interactable = false;
        hasSetOut = true;
        TellStart();
        await CloseToLatecomers();
        if (IsWaiting) View.Close();
        root.Interactable = true;
    }

    /// <summary>The tour is over for its guide, too.</summary>
    public void OnLobbyClosed()
    {
        LeaveGroup();
        HasClosedLobby = true;
        Global.arSceneManager.DeleteAllScenes();
        Global.poiPanel.Populate(PoiBehaviourBase.Location.All);
        TellEnd("Vardu.TourDisbanded", "Vardu.TourDisbandedDescription");
    }

    /// <summary>Who joined while all set out may not have heard of it.</summary>
    public void OnUserConnected(string userId)
    {
        CountGuests();
        if (hasSetOut) TellStart(userId);
    }

    public void OnUserDisconnected(string userId)
    {
        CountGuests();
        if (!ShowsGroup) return;
        bool hasLostLine = Guests == 0;
        if (View.HoldsEntry)
        {
            // Who leaves before the start only leaves a free seat.
            if (!hasLostLine) return;
            ShowFirst();
            Refuse(Failure);
        }
        // Guests hear of the end from their guide, or from the relay.
        else if (hasLostLine || GroupRole.IsHost && Guests == 1) EndInCamera();
    }

    /// <summary>Before the start the relay passes the lobby on to another guest, who can't lead anybody.</summary>
    void IHostChangedEvents.OnHostChanged(string userId)
    {
        if (!ShowsGroup || !View.HoldsEntry || Global.IsHost || userId == "" || userId == leader) return;
        LeaveGroup();
        Global.infoOverlay.ShowTerm("Vardu.GuideLeft", timeout: ToastSeconds);
    }

    protected override void OnStarted()
    {
        Global.arCalibrationManager.OnARChanged += OnARChanged;
        Global.onHostChanged += OnHostChanged;
        ShowFirst();
    }

    protected override void OnDataReceived(ReceivedData networkEvent)
    {
        if ((NetTypes)Serializer.GetByte() != NetTypes.Countdown) return;
        View.Close();
        CloseToLatecomers().Forget();
    }

    /// <summary>The line to the others may have been lost meanwhile.</summary>
    private static async Task<ILobby?> Reach() => NetManager is { } group && (await group.StartService()).IsSuccess ? Lobby : null;

    private static void Say(string what, bool hasWorked) => Logger.LogToConsole($"{what}Op {(hasWorked ? "success" : "failed")}");

    private static void Refuse(string message) => Global.CreatePopup("Error", message, new PromptButton("OK"));

    /// <summary>Done by the device that has opened the tour, whoever starts it.</summary>
    private async Task CloseToLatecomers()
    {
        if (!GroupRole.IsHost || Lobby is not { } lobby) return;
        FollowLobby(OnLobbyClosed);
        await lobby.SetLobbyVisibility(false);
        await lobby.SetHostMigrationEnabled(false);
    }

    /// <summary>No user means all.</summary>
    private void TellStart(string userId = "")
    {
        Serializer.Reset();
        Serializer.Add(NetTypes.Countdown);
        SendToUser(userId, Serializer.GetBuffer());
    }

    private void OnHostChanged()
    {
        View.ShowHostOption(Global.IsHost);
        CountGuests();
        if (!ShowsGroup || !IsAREnabled) return;
        if (!View.HoldsEntry)
        {
            if (!Global.IsHost) EndInCamera();
        }
        else if (Global.IsHost || !GroupRole.IsHost) ShowGroup();
        else
        {
            LeaveGroup();
            Global.infoOverlay.ShowTerm("Vardu.TourClosed", timeout: ToastSeconds);
        }
    }

    private void OnARChanged()
    {
        HasClosedLobby = false;
        if (IsAREnabled) return;
        FollowLobby(null);
        Global.IsHost = false;
        View.Close();
        ShowFirst();
    }

    /// <summary>By themselves: whoever ends the line on purpose needn't read that it was lost.</summary>
    private void LeaveGroup()
    {
        FollowLobby(null);
        ShowFirst();
        NetManager?.StopService().Forget();
    }

    private void EndInCamera()
    {
        if (ShowsGroup && IsAREnabled && !HasClosedLobby) OnLobbyClosed();
    }

    private void ClosedForGuest()
    {
        FollowLobby(null);
        HasClosedLobby = true;
        TellEnd("Shared Tour Disbanded", "The shared tour has been disbanded. Press OK to return to the map.");
    }

    /// <summary>Calls this, and nothing else, when the lobby is closed.</summary>
    private void FollowLobby(Action? handler)
    {
        if (Lobby is { } lobby)
        {
            lobby.OnLobbyClosed -= whenClosed;
            lobby.OnLobbyClosed += handler;
        }
        whenClosed = handler;
    }

    private static void TellEnd(string title, string message) => Global.CreatePopup(title, message, new PromptButton("OK", Messages.Get<CloseARMsg>().Send));
}
