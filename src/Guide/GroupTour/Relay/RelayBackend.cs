/*
 * Runs a multi-user service over the relay for the devices of one lobby. Lobby requests go to
 * LobbyRequests, while the base class's messages travel on a channel of their own. Connect takes
 * hold of the shared line and waits for it; Disconnect leaves the lobby and lets go again.
 * _isInLobby decides whether messages pass in either direction, so it has to change together with
 * the lobby. Incoming ones are queued by Receive until TryReceive hands them out.
 */
namespace Lumavo.Network;

/// <summary>Lobbies on the relay: devices of the same lobby hear each other.</summary>
public interface ILobby
{
    event Action? OnLobbyClosed;

    Task<LobbyAnswer> JoinLobby(string lobbyId);

    Task<LobbyAnswer> CreateLobby(string lobbyName);

    Task<LobbyAnswer> SetLobbyVisibility(bool isVisible);

    Task<LobbyAnswer> GetLobbyData();

    Task<LobbyAnswer> FindLobbyByName(string lobbyName);

    Task<LobbyAnswer> SetHostMigrationEnabled(bool enabled);
}

public interface IHostProvider
{
    void OnHostChanged(string hostId);
}

/// <summary>Joins the devices of a lobby through the relay. Its service ends with the line to it.</summary>
public sealed class RelayBackend : NetworkManagerBase, ILobby, IHostProvider
{
    private readonly RelayConnection connection;
    private readonly LobbyRequests requests;
    /// <summary>
    /// Messages that have arrived but were not yet fetched through TryReceive, oldest first.
    /// </summary>
    private readonly Queue<ArraySegment<byte>> received = [];
    /// <summary>
    /// Up from a successful join or creation until leaving, closing or disconnecting; while it is
    /// down, messages are dropped both ways.
    /// </summary>
    private bool _isInLobby;

    /// <summary>Whether the service starts with the program.</summary>
    public bool startOnCreate;

    public RelayBackend(RelayConnection connection)
    {
        this.connection = connection;
        requests = new(connection, RelayChannel.LobbyRequests);
        requests.HostChanged += OnHostChanged;
        requests.UserLeft += Forget;
        requests.Closed += Close;
    }

    public event Action? OnLobbyClosed;

    public event Action<string>? OnHostChangedEvent;

    /// <summary>Lobbies of other apps are out of sight.</summary>
    private static string AppId => Global.Instance.settings.appIdentifier;

    /// <summary>
    /// Empty while there is no line, and possibly another one after each new connection.
    /// </summary>
    public override string GetLocalUserId() => connection.UserId;

    public async Task<LobbyAnswer> JoinLobby(string lobbyId)
    {
        var answer = await requests.Join(AppId, lobbyId);
        // A failed join brings no lobby, so the host becomes the empty id.
        Enter(answer, answer.Lobby?.host ?? "");
        RequestStateSync();
        return answer;
    }

    /// <summary>Who couldn't create one is its own host all the same, and may use its voice's buttons.</summary>
    public async Task<LobbyAnswer> CreateLobby(string lobbyName)
    {
        var answer = await requests.Create(AppId, lobbyName);
        Enter(answer, GetLocalUserId());
        return answer;
    }

    public async Task<LobbyAnswer> LeaveLobby()
    {
        var answer = await requests.Leave();
        // The lobby counts as left whatever the relay answered, even when the request ran out of
        // time.
        _isInLobby = false;
        ForgetUsers();
        return answer;
    }

    public Task<LobbyAnswer> GetHost() => requests.GetHost();

    public Task<LobbyAnswer> SetLobbyVisibility(bool isVisible) => requests.SetVisibility(isVisible);

    public Task<LobbyAnswer> GetLobbyData() => requests.GetData();

    public Task<LobbyAnswer> GetLobbyList(int maxResults) => requests.GetList(AppId, maxResults);

    public Task<LobbyAnswer> FindLobbyByName(string lobbyName) => requests.Find(AppId, lobbyName);

    public Task<LobbyAnswer> SetHostMigrationEnabled(bool enabled) => requests.SetHostMigrationEnabled(enabled);

    /// <summary>
    /// The host is set before the event, so that listeners already find the new one.
    /// </summary>
    public void OnHostChanged(string hostId)
    {
        SetHost(hostId);
        OnHostChangedEvent.Raise(hostId);
    }

    protected override void OnCreated()
    {
        connection.Received += Receive;
        connection.Lost += FollowLine;
        Messages.Get<StartMultiUserMsg>().AddListener(BeginService);
        Messages.Get<StopMultiUserMsg>().AddListener(EndService);
        if (startOnCreate) BeginService();
    }

    protected override void OnDestroyed()
    {
        Messages.Get<StartMultiUserMsg>().RemoveListener(BeginService);
        Messages.Get<StopMultiUserMsg>().RemoveListener(EndService);
    }

    protected override async Task<ResultsData> Connect(CancellationToken token)
    {
        // Holding is what makes the connection open a line in its next update, and lay it again
        // after a loss.
        connection.Hold(this);
        var connected = new TaskCompletionSource();
        // Cancelling ends the wait without an exception; the result then tells by IsConnected how
        // it went.
        using var giveUp = token.Register(() => connected.TrySetResult());
        connection.Connected += Go;
        // With a line already up, Connected wouldn't come and the wait would not end.
        if (!connection.IsConnected) await connected.Task;
        connection.Connected -= Go;
        return new(connection.IsConnected, "The relay backend is connected");

        void Go() => connected.TrySetResult();
    }

    /// <summary>A request goes on another channel and may overtake messages, so these go first.</summary>
    protected override async Task Disconnect()
    {
        received.Clear();
        if (_isInLobby)
        {
            // Down before the first await, so that nothing new is sent or queued while the last
            // messages drain.
            _isInLobby = false;
            // Takes a second at most, and returns at once without a line; the request to leave
            // then fails at once, too.
            await connection.Flush(RelayChannel.Messages);
            await requests.Leave();
        }
        // Asked only after the waiting: if the service is wanted again by then, the line must stay
        // held.
        if (!IsWanted) connection.Release(this);
    }

    protected override bool TryReceive(out ArraySegment<byte> message) => received.TryDequeue(out message);

    protected override void SendToAll(ArraySegment<byte> message, PacketReliability reliability)
    {
        if (_isInLobby) connection.Send(RelayChannel.Messages, message, reliability);
    }

    private void BeginService() => StartService().Forget();

    private void EndService()
    {
        if (IsWanted) StopService().Forget();
    }

    private void FollowLine()
    {
        // The connection lays a lost line again for its holders, but this service ends instead of
        // going on over the new one.
        if (isInitialized) EndService();
    }

    /// <summary>
    /// Shared end of joining and creating. The host is set after failures as well: the empty id
    /// after a failed join, this device's own after a failed creation.
    /// </summary>
    private void Enter(LobbyAnswer answer, string host)
    {
        if (answer.IsSuccess)
        {
            ForgetUsers();
            // Must be up before the greeting, since SendToAll drops everything while it is down.
            _isInLobby = true;
            SayHello();
        }
        SetHost(host);
    }

    private void Receive(RelayChannel channel, ArraySegment<byte> message)
    {
        // The connection's bytes hold only during this call, so the queue keeps a copy.
        if (channel == RelayChannel.Messages && _isInLobby) received.Enqueue(message.ToArray());
    }

    /// <summary>
    /// The relay has ended the lobby itself, so no request to leave is sent. Flag and users are
    /// cleared first, and listeners of OnLobbyClosed find the device outside.
    /// </summary>
    private void Close()
    {
        Logger.LogToUI(Logger.LogType.Logic, "Lobby closed");
        _isInLobby = false;
        ForgetUsers();
        OnLobbyClosed.Raise();
    }
}
