/*
 * Runs the network side of the relay. A device that brings the key is accepted and gets a Device
 * as its peer's Tag; what it sends goes by channel to one of two halls, which carry or answer it.
 * The library calls the listener's methods on its own threads and a timer calls Watch, so the
 * halls, the refused addresses and the message counts are touched only under gate. Expel merely
 * disconnects; the device leaves its lobbies in OnPeerDisconnected.
 */
using System.Diagnostics;
using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using LiteNetLib;

namespace Lumavo.Relay;

/// <summary>The running relay: lets devices in that bring the key, and hands what they send to the hall that it is for.</summary>
internal sealed class Server : INetEventListener, IDisposable
{
    /// <summary>Messages in channels 0 and 2, requests in 1 and 3. What other clients open beyond them carries nothing.</summary>
    private const byte Channels = 24, UsedChannels = 4;

    /// <summary>
    /// In milliseconds: a peer unheard for 10 seconds counts as gone, and the library does its
    /// sending every 5.
    /// </summary>
    private const int Silence = 10000, BetweenSends = 5;

    /// <summary>A message holds about 4 MB; nobody needs more than a long tour, packed.</summary>
    private const ushort MostFragments = 4000;

    private const int MostMessagesPerSecond = 500, MostBytes = 16 << 20, MostBytesPerSecond = 256 << 10, LongestQueue = 8000;

    private const int MostRefused = 1000;

    private readonly Lock gate = new();
    private readonly Hall[] halls = [new(messages: 0, requests: 1, isGuided: false), new(messages: 2, requests: 3, isGuided: true)];
    private readonly List<NetPeer> peers = [];

    /// <summary>Addresses of those who came with another key.</summary>
    private readonly HashSet<IPAddress> refused = [];

    private readonly NetManager network;
    private readonly Keys keys;
    private readonly System.Threading.Timer watch;

    private Server(RelayOptions options)
    {
        NetDebug.Logger = new Mute();
        // Must come before the network starts, as a connection request may arrive at once on
        // another thread and needs the keys.
        keys = Keys.Load(Path.Combine(options.Data, "key.txt"));
        // With UnsyncedEvents the library calls the listener from its threads, without polling.
        // AutoRecycle takes each reader back after the call, so nothing may keep its bytes. The
        // statistics are what KeepsWithin counts by.
        network = new(this)
        {
            ChannelsCount = Channels, UnsyncedEvents = true, AutoRecycle = true, UseNativeSockets = true, EnableStatistics = true,
            DisconnectTimeout = Silence, UpdateTime = BetweenSends, MaxFragmentsCount = MostFragments, AllowPeerAddressChange = true,
        };
        var (v4, v6) = options.AnswersNetwork ? (IPAddress.Any, IPAddress.IPv6Any) : (IPAddress.Loopback, IPAddress.IPv6Loopback);
        if (!network.Start(v4, v6, options.Port)) throw new RelayException($"Port {options.Port} can't be had; perhaps a relay runs already. --port takes another.");
        // Asks the network for the port, since with port 0 the system has chosen it.
        Address = $"{(options.AnswersNetwork ? FindOwnAddress() : IPAddress.Loopback)}:{network.LocalPort}";
        watch = new(_ => Watch(), null, 1000, 1000);
    }

    public string Address { get; }

    public string Key => keys.Key;

    public static Server Start(RelayOptions options) => new(options);

    public void Dispose()
    {
        watch.Dispose();
        network.Stop();
    }

    public void OnConnectionRequest(ConnectionRequest request)
    {
        // The key must be all that the request holds; anything after it is refused like a wrong
        // key.
        if (request.Data.TryGetString(out string given) && keys.Fits(given) && request.Data.EndOfData)
        {
            request.Accept();
            return;
        }
        request.Reject();
        lock (gate)
        {
            // It tries again several times a second.
            if (refused.Count == MostRefused) refused.Clear();
            // Add is false for an address already known, so the log names each one once until the
            // set is full and begins anew.
            if (!refused.Add(request.RemoteEndPoint.Address)) return;
        }
        Journal.Write($"Devices at {request.RemoteEndPoint.Address} are refused: they have another key.");
    }

    public void OnPeerConnected(NetPeer peer) => peer.Tag = new Device(peer);

    /// <summary>
    /// A device can be in one lobby of each hall, so both are told; a hall where it has no place
    /// does nothing.
    /// </summary>
    public void OnPeerDisconnected(NetPeer peer, DisconnectInfo disconnectInfo)
    {
        if (peer.Tag is not Device device) return;
        lock (gate)
            foreach (var hall in halls) hall.Leave(device);
    }

    public void OnNetworkReceive(NetPeer peer, NetPacketReader reader, byte channelNumber, DeliveryMethod deliveryMethod)
    {
        if (peer.Tag is not Device device || channelNumber >= UsedChannels) return;
        lock (gate)
        {
            if (device.IsExpelled) return;
            // Watch sets the count back every second, so the 501st message between two looks
            // expels the device.
            if (++device.Messages > MostMessagesPerSecond)
            {
                device.Expel("it sends without end");
                return;
            }
            try
            {
                // Each hall has two neighbouring channels, the even one for messages and the odd
                // one for requests: channel 3 gives hall 1, the guided one, and a request.
                var hall = halls[channelNumber / 2];
                if (channelNumber % 2 == 0) hall.Carry(device, reader.GetRemainingBytesSpan(), deliveryMethod);
                else hall.Answer(device, reader.GetRemainingBytesSegment());
            }
            catch (Exception error)
            {
                // Whatever one device has brought about, the others talk on.
                Journal.Write(error.ToString());
                device.Expel("its message can't be handled");
            }
        }
    }

    public void OnNetworkError(IPEndPoint endPoint, SocketError socketError) => Journal.Write($"The network reports {socketError}.");

    public void OnNetworkReceiveUnconnected(IPEndPoint remoteEndPoint, NetPacketReader reader, UnconnectedMessageType messageType) { }

    public void OnNetworkLatencyUpdate(NetPeer peer, int latency) { }

    public void OnMessageDelivered(NetPeer peer, object userData) { }

    public void OnNtpResponse(LiteNetLib.Utils.NtpPacket packet) { }

    /// <summary>
    /// Nothing to do, because a device belongs to its peer and not to an address.
    /// </summary>
    public void OnPeerAddressChanged(NetPeer peer, IPEndPoint previousAddress) { }

    /// <summary>Once a second: who sends too much, or never takes what waits for it, must go.</summary>
    private void Watch()
    {
        lock (gate)
        {
            network.GetConnectedPeers(peers);
            foreach (var peer in peers)
            {
                if (peer.Tag is not Device device) continue;
                device.Messages = 0;
                // Up to 256 KB a second are free, and what goes beyond adds up to 16 MB. A device
                // sending 1 MB a second gains 768 KB of debt each time and is expelled at the 22nd
                // look.
                if (!device.KeepsWithin(MostBytes, MostBytesPerSecond)) device.Expel("it sends without end");
                // Each channel is measured by itself, ordered and unordered packets together: 5000
                // and 3001 in one are too many, 8000 in each of two are not.
                for (byte channel = 0; channel < UsedChannels; channel++)
                    if (peer.GetPacketsCountInReliableQueue(channel, ordered: true) + peer.GetPacketsCountInReliableQueue(channel, ordered: false) > LongestQueue)
                        device.Expel("it doesn't take what is sent to it");
            }
        }
    }

    /// <summary>The one by which others in the house reach this machine.</summary>
    private static IPAddress FindOwnAddress() =>
        NetworkInterface.GetAllNetworkInterfaces()
            .Where(card => card is { OperationalStatus: OperationalStatus.Up, NetworkInterfaceType: not NetworkInterfaceType.Loopback })
            .OrderByDescending(card => card.GetIPProperties().GatewayAddresses.Count)
            .SelectMany(card => card.GetIPProperties().UnicastAddresses)
            .Select(entry => entry.Address)
            .FirstOrDefault(address => address.AddressFamily == AddressFamily.InterNetwork) ?? IPAddress.Loopback;

    /// <summary>What the library has to say comes to the listener, too.</summary>
    private sealed class Mute : INetLogger
    {
        public void WriteNet(NetLogLevel level, string str, params object[] args) { }
    }
}
