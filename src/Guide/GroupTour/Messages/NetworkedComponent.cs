using System.Collections;

namespace Lumavo.Network;

/// <summary>Hears of users of the group who come and go.</summary>
public interface IUserStatusEvents
{
    void OnUserConnected(string userId);

    void OnUserDisconnected(string userId);
}

/// <summary>Keeps a state that the host tells to the others.</summary>
public interface IState
{
    void OnStateRequested(string userId);

    void OnStateReceived(ReceivedData networkEvent);
}

public interface IHostChangedEvents
{
    void OnHostChanged(string userId);
}

/// <summary>Ten times a second, with a group or without.</summary>
public interface INetUpdate
{
    void OnNetworkUpdate();
}

/// <summary>Takes part in a group tour while it is enabled; without a group it sends and hears nothing.</summary>
public abstract class NetworkedComponent : Component
{
    private const float UpdateInterval = 0.1f;

    private static readonly List<NetworkedComponent> Listening = [];

    static NetworkedComponent() => Host.OnReset(Listening.Clear);

    /// <summary>The same on all devices for one and the same thing.</summary>
    public string identifier = "";

    private Routine? _run;

    /// <summary>All that are enabled now; they may come and go while one goes through them.</summary>
    internal static NetworkedComponent[] All => [.. Listening];

    protected NetSerializer Serializer { get; } = new();

    protected static NetworkManagerBase? NetManager => Global.Instance.networkManager.OrNull();

    protected static bool IsInLobby => GroupRole.IsInLobby;

    protected override void OnEnabled()
    {
        Listening.Add(this);
        if (this is INetUpdate updating) _run = StartRoutine(Update(updating));
    }

    protected override void OnDisabled()
    {
        Listening.Remove(this);
        _run?.Stop();
    }

    /// <summary>Every message but pings and states; whoever reads it looks at its first byte.</summary>
    protected abstract void OnDataReceived(ReceivedData networkEvent);

    protected static string GetLocalUserId() => NetManager?.GetLocalUserId() ?? "";

    protected static bool TryGetHost(out string hostId)
    {
        hostId = NetManager?.GetHostImmediate() ?? "";
        return hostId != "";
    }

    protected void Send(ArraySegment<byte> data, PacketReliability reliability = PacketReliability.ReliableOrdered) => SendToUser("", data, reliability);

    protected void SendToUser(string userId, ArraySegment<byte> data, PacketReliability reliability = PacketReliability.ReliableOrdered)
    {
        NetManager?.Send(data, userId, reliability);
        if (this is IGuidedThing) Global.Instance.relayTransport?.Share(data, userId);
    }

    internal void Receive(ReceivedData networkEvent)
    {
        Serializer.Read(networkEvent.data);
        OnDataReceived(networkEvent);
        WarnIfCut(networkEvent);
    }

    internal void ReceiveState(ReceivedData networkEvent)
    {
        Serializer.Read(networkEvent.data);
        (this as IState)?.OnStateReceived(networkEvent);
        WarnIfCut(networkEvent);
    }

    private void WarnIfCut(ReceivedData message)
    {
        if (Serializer.IsCut) Log.Warning($"A message of {message.fromUserId} ends too early for {GetType().Name}.");
    }

    private static IEnumerator Update(INetUpdate updating)
    {
        while (true)
        {
            updating.OnNetworkUpdate();
            yield return Wait.Seconds(UpdateInterval);
        }
    }
}
