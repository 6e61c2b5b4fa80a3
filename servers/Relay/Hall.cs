using LiteNetLib;
using Lumavo.Network;

namespace Lumavo.Relay;

/// <summary>
/// All lobbies of one kind: carries their members' messages on one channel, and answers requests on another. A guided
/// group is a lobby that ends with its host.
/// </summary>
internal sealed partial class Hall(byte messages, byte requests, bool isGuided)
{
    private readonly Dictionary<Device, Lobby> places = [];
    private readonly List<Lobby> lobbies = [];

    /// <summary>Members alone are heard, under their own name; the envelope stays as it is.</summary>
    public void Carry(Device from, ReadOnlySpan<byte> envelope, DeliveryMethod delivery)
    {
        if (!places.TryGetValue(from, out var lobby)) return;
        if (!envelope.StartsWith(from.Signature) || envelope.Length == from.Signature.Length)
        {
            from.Blame("it speaks in another's name");
            return;
        }
        var rest = envelope[from.Signature.Length..];
        bool isForAll = rest[0] == 0;
        foreach (var member in lobby.Members)
        {
            if (member == from || !isForAll && !rest[1..].StartsWith(member.Signature)) continue;
            Pass(member, envelope, delivery);
            if (!isForAll) return;
        }
    }

    /// <summary>The others learn of it at once.</summary>
    public void Leave(Device device)
    {
        if (!places.Remove(device, out var lobby)) return;
        bool wasHost = lobby.Host == device;
        lobby.Members.Remove(device);
        if (lobby.Members.Count == 0 || wasHost && !lobby.PassesHostOn)
        {
            Close(lobby);
            return;
        }
        Notify(lobby, NetTypes.UserLeft, device.UserId);
        if (wasHost) Notify(lobby, NetTypes.HostChanged, lobby.Host.UserId);
    }

    private void Close(Lobby lobby)
    {
        lobbies.Remove(lobby);
        Notify(lobby, NetTypes.LobbyClosed);
        foreach (var member in lobby.Members) places.Remove(member);
    }

    /// <summary>Deliveries that can't be split over packets may be longer than this line takes.</summary>
    private void Pass(Device to, ReadOnlySpan<byte> envelope, DeliveryMethod delivery)
    {
        if (delivery is DeliveryMethod.ReliableOrdered or DeliveryMethod.ReliableUnordered || envelope.Length <= to.Peer.GetMaxSinglePacketSize(delivery))
            to.Peer.Send(envelope, messages, delivery);
    }
}
