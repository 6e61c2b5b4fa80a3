using System.Collections;
using System.Globalization;

namespace Lumavo.Network;

/// <summary>Whether starting or stopping the group's connection worked, and what went wrong.</summary>
public readonly record struct ResultsData(bool IsSuccess, string Message);

/// <summary>Knows who is in the group and carries their messages; what joins the devices derives from it.</summary>
public abstract class NetworkManagerBase : Component
{
    private const float PingInterval = 5, StartLimit = 10;
    private const double LongestSilence = 10, LongestOvertaking = 2;

    /// <summary>By user id, this device included. The value is when the user was last heard from.</summary>
    private readonly Dictionary<string, double> _connectedUsers = [];

    private readonly NetSerializer reader = new(), envelope = new(), greeting = new();
    private string _host = "", formerHost = "";
    private double hostSince;
    private DateTime _connectedAt;
    private bool wasHost;
    private CancellationTokenSource? start;
    private Task<ResultsData>? starting;

    /// <summary>Somebody wants the service, so the line must stay.</summary>
    protected bool IsWanted => isInitialized || start is not null;

    /// <summary>Connected and known to the others.</summary>
    public bool isInitialized { get; private set; }

    public abstract string GetLocalUserId();

    public string GetHostImmediate() => _host;

    public List<string> GetConnectedUsers() => [.. _connectedUsers.Keys];

    /// <summary>This device included.</summary>
    public int GetConnectedUsersCount() => _connectedUsers.Count;

    /// <summary>False where this device or persona can't join a group.</summary>
    protected virtual bool IsSupported() => true;

    /// <summary>Gives up when the token says so.</summary>
    protected abstract Task<ResultsData> Connect(CancellationToken token);

    /// <summary>What was sent before still reaches the others.</summary>
    protected abstract Task Disconnect();

    /// <summary>The next message that has come in, as the other side sent it; false when there is none.</summary>
    protected abstract bool TryReceive(out ArraySegment<byte> message);

    protected abstract void SendToAll(ArraySegment<byte> message, PacketReliability reliability);

    /// <summary>Whoever asks while it starts gets the same answer.</summary>
    public Task<ResultsData> StartService()
    {
        if (!IsSupported())
        {
            Log.Warning("This multiuser backend is not supported by the current platform or Persona");
            return Task.FromResult(new ResultsData(false, "Current platform or Persona does not support this multiuser backend"));
        }
        if (isInitialized) return Task.FromResult(new ResultsData(true, "The multiuser backend was already initialized"));
        return start is null ? starting = Start() : starting!;
    }

    public async Task StopService()
    {
        start?.Cancel();
        isInitialized = false;
        StopAllRoutines();
        ForgetUsers();
        await Disconnect();
    }

    private async Task<ResultsData> Start()
    {
        using var giveUp = start = CancellationTokenSource.CreateLinkedTokenSource(Alive);
        var limit = Timers.After(StartLimit, giveUp.Cancel);
        var result = await Connect(giveUp.Token);
        limit.Abort();
        start = null;
        if (giveUp.IsCancellationRequested || !result.IsSuccess)
        {
            await Disconnect();
            return giveUp.IsCancellationRequested ? new(false, "Failed to initialize the multiuser backend") : result;
        }
        isInitialized = true;
        _connectedAt = Clock.UtcNow;
        _connectedUsers[GetLocalUserId()] = Clock.RealTime;
        StartRoutine(Ping());
        return new(true, "The multiuser backend was successfully initialized");
    }

    /// <summary>An empty user means all. Without a connection the message is dropped.</summary>
    public void Send(ArraySegment<byte> data, string toUserId, PacketReliability reliability)
    {
        if (!isInitialized) return;
        envelope.Reset();
        envelope.Add(GetLocalUserId());
        envelope.Add(toUserId != "");
        if (toUserId != "") envelope.Add(toUserId);
        envelope.Add(data.AsSpan());
        SendToAll(envelope.GetBuffer(), reliability);
    }

    /// <summary>Asks the host how things stand.</summary>
    public void RequestStateSync()
    {
        if (_host != "" && _host != GetLocalUserId()) Send(new([(byte)NetTypes.AskForState]), _host, PacketReliability.ReliableOrdered);
    }

    internal bool WasHostLately(string user) => user == formerHost && Clock.RealTime - hostSince < LongestOvertaking;

    protected void SetHost(string host)
    {
        if (host != _host) (formerHost, hostSince) = (_host, Clock.RealTime);
        _host = host;
        foreach (var component in NetworkedComponent.All) (component as IHostChangedEvents)?.OnHostChanged(host);
        bool isHost = isInitialized && host != "" && host == GetLocalUserId();
        if (isHost == wasHost) return;
        wasHost = isHost;
        if (isHost) Messages.Get<OnMultiUserStartedMsg>().Send();
        else Messages.Get<OnMultiUserStoppedMsg>().Send();
    }

    /// <summary>Its id may soon be another's.</summary>
    protected void Forget(string user)
    {
        if (!_connectedUsers.Remove(user)) return;
        foreach (var component in NetworkedComponent.All) (component as IUserStatusEvents)?.OnUserDisconnected(user);
    }

    /// <summary>This device is alone again, and follows nobody.</summary>
    protected void ForgetUsers()
    {
        foreach (string user in _connectedUsers.Keys.ToArray())
            if (!isInitialized || user != GetLocalUserId()) Forget(user);
        if (_host != "") SetHost("");
    }

    /// <summary>Whoever hears it for the first time answers.</summary>
    protected void SayHello() => Send(Greeting(), "", PacketReliability.ReliableUnordered);

    protected override void OnUpdate()
    {
        while (isInitialized && TryReceive(out var message)) Read(message);
    }

    private void Read(ArraySegment<byte> message)
    {
        reader.Read(message);
        string sender = reader.GetString(), target = reader.GetBool() ? reader.GetString() : "";
        if (sender == "" || sender == GetLocalUserId() || target != "" && target != GetLocalUserId()) return;
        var data = reader.GetRemaining();
        if (data.Count > 0) Deliver(new(sender, data));
    }

    private void Deliver(ReceivedData message)
    {
        switch ((NetTypes)message.data[0])
        {
            case NetTypes.Ping:
                HearFrom(message.fromUserId);
                break;
            case NetTypes.AskForState:
                if (_host == GetLocalUserId())
                    foreach (var component in NetworkedComponent.All) (component as IState)?.OnStateRequested(message.fromUserId);
                break;
            case NetTypes.State:
                if (_host != "" && _host != GetLocalUserId())
                    foreach (var component in NetworkedComponent.All) component.ReceiveState(message);
                break;
            default:
                foreach (var component in NetworkedComponent.All) component.Receive(message);
                break;
        }
    }

    /// <summary>A newcomer gets an answer at once, so that it knows of this device too.</summary>
    private void HearFrom(string user)
    {
        bool isNew = !_connectedUsers.ContainsKey(user);
        _connectedUsers[user] = Clock.RealTime;
        if (!isNew) return;
        foreach (var component in NetworkedComponent.All) (component as IUserStatusEvents)?.OnUserConnected(user);
        Send(Greeting(), user, PacketReliability.ReliableUnordered);
    }

    private IEnumerator Ping()
    {
        while (true)
        {
            SayHello();
            foreach (var (user, heardAt) in _connectedUsers.ToArray())
                if (user != GetLocalUserId() && Clock.RealTime - heardAt > LongestSilence) Forget(user);
            yield return Wait.RealSeconds(PingInterval);
        }
    }

    private ArraySegment<byte> Greeting()
    {
        greeting.Reset();
        greeting.Add(NetTypes.Ping);
        greeting.Add(_connectedAt.ToString("MM/dd/yyyy HH:mm:ss", CultureInfo.InvariantCulture));
        return greeting.GetBuffer();
    }
}
