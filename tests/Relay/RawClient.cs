/*
 * Talks to a relay over a bare LiteNetLib connection, so tests see the exact bytes that travel.
 * The constructor only begins to connect; the library's events then settle `answer` and sort what
 * arrives into one queue per channel. The test's thread waits on both: Send waits for the answer,
 * Take for the next message on its channel, and Ask does one after the other.
 */
using System.Collections.Concurrent;
using System.Globalization;
using System.Net;
using System.Text;
using LiteNetLib;

namespace Lumavo.Relay.Tests;

/// <summary>Another maker's client: knows the library and the order of the bytes, and none of our code.</summary>
internal sealed class RawClient : IDisposable
{
    private const int Patience = 5000;

    /// <summary>36 characters, as every request carries them.</summary>
    public const string RequestId = "0f8fad5b-d9cb-469f-a165-70867728950e";

    private readonly ConcurrentDictionary<byte, BlockingCollection<(byte[] Bytes, DeliveryMethod Delivery)>> received = [];
    private readonly NetManager network;
    /// <summary>
    /// Whichever event comes first settles it, so a disconnect after a successful start leaves it
    /// true. IsConnected tells the state of the moment.
    /// </summary>
    private readonly TaskCompletionSource<bool> answer = new();
    private readonly NetPeer relay;

    /// <param name="address">HOST:PORT</param>
    public RawClient(string address, string key)
    {
        var listener = new EventBasedNetListener();
        listener.PeerConnectedEvent += _ => answer.TrySetResult(true);
        listener.PeerDisconnectedEvent += (_, _) => answer.TrySetResult(false);
        // The bytes are taken out inside the handler because AutoRecycle gives the reader back to
        // the library once it returns.
        listener.NetworkReceiveEvent += (_, reader, channel, delivery) => In(channel).Add((reader.GetRemainingBytes(), delivery));
        // With UnsyncedEvents the handlers run on the library's own threads and nobody has to
        // poll, hence the concurrent collections.
        network = new(listener) { ChannelsCount = 24, UnsyncedEvents = true, AutoRecycle = true, MaxConnectAttempts = 4, ReconnectDelay = 100 };
        network.Start();
        relay = network.Connect(IPEndPoint.Parse(address), key);
    }

    public bool WasLetIn => answer.Task.Wait(Patience) && answer.Task.Result;

    public bool IsConnected => relay.ConnectionState == ConnectionState.Connected;

    public string Id => WasLetIn ? relay.RemoteId.ToString(CultureInfo.InvariantCulture) : "";

    /// <summary>
    /// The length counts UTF-8 bytes, not characters: "ä" becomes 2, 0, 0, 0, 195, 164.
    /// </summary>
    public static byte[] Text(string text) => [.. Number(Encoding.UTF8.GetByteCount(text)), .. Encoding.UTF8.GetBytes(text)];

    /// <summary>
    /// Lowest byte first: 300 becomes 44, 1, 0, 0.
    /// </summary>
    public static byte[] Number(int number) => [(byte)number, (byte)(number >> 8), (byte)(number >> 16), (byte)(number >> 24)];

    public void Send(byte channel, byte[] bytes, DeliveryMethod delivery = DeliveryMethod.ReliableOrdered)
    {
        if (!WasLetIn) throw new InvalidOperationException("The relay refused.");
        relay.Send(bytes, channel, delivery);
    }

    /// <summary>Sends a request and answers what comes back.</summary>
    public byte[] Ask(byte channel, byte kind, params byte[][] fields)
    {
        Send(channel, [kind, .. Text(RequestId), .. fields.SelectMany(field => field)]);
        return Take(channel);
    }

    public byte[] Take(byte channel) => TakeWithDelivery(channel).Bytes;

    public (byte[] Bytes, DeliveryMethod Delivery) TakeWithDelivery(byte channel) =>
        In(channel).TryTake(out var message, Patience) ? message : throw new TimeoutException($"Nothing came on channel {channel}.");

    /// <summary>
    /// Looks at this moment only and does not wait, so a message still under way is not seen.
    /// </summary>
    public bool HasNothing(byte channel) => In(channel).Count == 0;

    public void Dispose() => network.Stop();

    private BlockingCollection<(byte[] Bytes, DeliveryMethod Delivery)> In(byte channel) => received.GetOrAdd(channel, _ => []);
}
