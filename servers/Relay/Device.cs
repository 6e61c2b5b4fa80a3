using System.Globalization;
using LiteNetLib;
using Lumavo.Network;

namespace Lumavo.Relay;

/// <summary>A connected device. The relay alone says who it is.</summary>
internal sealed class Device
{
    private bool isBlamed;
    private long bytes, debt;

    public Device(NetPeer peer)
    {
        Peer = peer;
        UserId = peer.Id.ToString(CultureInfo.InvariantCulture);
        var writer = new NetSerializer();
        writer.Add(UserId);
        Signature = [.. writer.GetBuffer()];
    }

    public NetPeer Peer { get; }

    public string UserId { get; }

    /// <summary>The user id as messages carry it.</summary>
    public byte[] Signature { get; }

    /// <summary>It may go on sending for a moment; nobody hears it.</summary>
    public bool IsExpelled { get; private set; }

    /// <summary>Since the relay last looked.</summary>
    public int Messages { get; set; }

    /// <summary>Once a second. False for who sends more than a long tour to a large group; it may do that now and then.</summary>
    public bool KeepsWithin(long burst, long perSecond)
    {
        long received = Peer.Statistics.BytesReceived;
        debt = Math.Max(0, debt + received - bytes - perSecond);
        bytes = received;
        return debt <= burst;
    }

    /// <summary>What it sent is dropped. The log hears of it once.</summary>
    public void Blame(string reason)
    {
        if (isBlamed) return;
        isBlamed = true;
        Journal.Write($"Device {UserId}: {reason}.");
    }

    public void Expel(string reason)
    {
        if (IsExpelled) return;
        IsExpelled = true;
        Journal.Write($"Device {UserId} was disconnected: {reason}.");
        Peer.Disconnect();
    }
}
