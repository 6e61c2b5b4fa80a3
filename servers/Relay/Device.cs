using System.Globalization;
using LiteNetLib;
using Lumavo.Engine;
using Lumavo.Network;

namespace Lumavo.Relay;

/// <summary>A connected device. The relay alone says who it is.</summary>
internal sealed class Device
{
    private bool isBlamed;
    private long bytes;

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

    /// <summary>Since the relay last looked.</summary>
    public int Messages { get; set; }

    /// <summary>All that came from it, wanted or not, since the last time.</summary>
    public long CountNewBytes()
    {
        long now = Peer.Statistics.BytesReceived, before = bytes;
        bytes = now;
        return now - before;
    }

    /// <summary>What it sent is dropped. The log hears of it once.</summary>
    public void Blame(string reason)
    {
        if (isBlamed) return;
        isBlamed = true;
        Log.Warning($"Device {UserId}: {reason}.");
    }

    public void Expel(string reason)
    {
        if (Peer.ConnectionState != ConnectionState.Connected) return;
        Log.Warning($"Device {UserId} was disconnected: {reason}.");
        Peer.Disconnect();
    }
}
