/*
 * Answers what devices ask about lobbies: Answer reads a request, repeats its kind and id, adds
 * what its case finds or changes, and sends all that back on the requests channel. Create and
 * Enter work on the same places and lobbies that Carry and Leave use. The writers and the counter
 * are shared by all calls, so these must not overlap; Server makes them under its lock.
 */
using System.Globalization;
using LiteNetLib;
using Lumavo.Network;

namespace Lumavo.Relay;

// What devices ask about lobbies is answered in their order. An answer says whether it worked, and only then more.
internal sealed partial class Hall
{
    private const int LongestList = 200;

    /// <summary>
    /// Two writers, because joining or creating can take the device out of another lobby. Its old
    /// group is then notified while the answer in the first writer is only half written.
    /// </summary>
    private readonly NetSerializer writer = new(), notice = new();
    private int created;

    public void Answer(Device device, ArraySegment<byte> message)
    {
        if (Request.Read(message) is not { } request)
        {
            device.Blame("it asks what nobody understands");
            return;
        }
        var own = places.GetValueOrDefault(device);
        writer.Add(request.Kind);
        writer.Add(request.Id);
        switch (request.Kind)
        {
            case NetTypes.JoinLobby when lobbies.Find(lobby => lobby.Id == request.Lobby && lobby.AppId == request.AppId) is { } found:
                Enter(found, device);
                Confirm(found);
                AddUsers(found);
                writer.Add(found.Host.Peer.Id);
                break;
            case NetTypes.LeaveLobby when own is not null:
                writer.Add(true);
                break;
            case NetTypes.CreateLobby:
                Confirm(Create(request, device));
                break;
            case NetTypes.GetHost when own is not null:
                writer.Add(true);
                writer.Add(own.Host.UserId);
                break;
            case NetTypes.SetLobbyVisibility when own is not null && !isGuided:
                own.IsVisible = request.Flag;
                Confirm(own);
                writer.Add(own.IsVisible);
                AddUsers(own);
                break;
            case NetTypes.GetLobbyData when own is not null:
                Confirm(own);
                writer.Add(own.IsVisible);
                AddUsers(own);
                writer.Add(own.Host.Peer.Id);
                break;
            case NetTypes.GetLobbyList:
                AddList(lobby => lobby.AppId == request.AppId, request.Most);
                break;
            case NetTypes.FindLobbyByName:
                AddList(lobby => lobby.AppId == request.AppId && lobby.Name == request.Lobby, request.Most);
                break;
            case NetTypes.HostMigrationEnabled when own is not null && !isGuided:
                own.PassesHostOn = request.Flag;
                writer.Add(true);
                break;
            // Request.Read lets only the kinds above through, so what comes here has failed its
            // condition: no such lobby, none of its own, or a change that a guided hall refuses.
            default:
                writer.Add(false);
                break;
        }
        device.Peer.Send(writer.GetBuffer(), requests, DeliveryMethod.ReliableOrdered);
        if (request.Kind == NetTypes.LeaveLobby) Leave(device);
    }

    private Lobby Create(Request request, Device device)
    {
        // The number goes on counting through the hall's life, so lobbies of one name differ: the
        // first two, both called Tour, become Tour.1 and Tour.2.
        var lobby = new Lobby(string.Create(CultureInfo.InvariantCulture, $"{request.Lobby}.{++created}"), request.Lobby, request.AppId) { PassesHostOn = !isGuided };
        lobbies.Add(lobby);
        Enter(lobby, device);
        return lobby;
    }

    /// <summary>Nobody is in two lobbies of one kind.</summary>
    private void Enter(Lobby lobby, Device device)
    {
        // Without this, the only member joining its own lobby again would first leave and so close
        // it, and then sit in a lobby that is no longer listed.
        if (places.GetValueOrDefault(device) == lobby) return;
        Leave(device);
        lobby.Members.Add(device);
        places[device] = lobby;
    }

    private void Notify(Lobby lobby, NetTypes what, string? user = null)
    {
        notice.Add(what);
        if (user is not null) notice.Add(user);
        var written = notice.GetBuffer();
        foreach (var member in lobby.Members) member.Peer.Send(written, requests, DeliveryMethod.ReliableOrdered);
    }

    private void Confirm(Lobby lobby)
    {
        writer.Add(true);
        writer.Add(lobby.Id);
        writer.Add(lobby.Name);
    }

    private void AddUsers(Lobby lobby)
    {
        writer.Add(lobby.Members.Count);
        foreach (var member in lobby.Members) writer.Add(member.UserId);
    }

    /// <summary>The newest first, without those that hide.</summary>
    private void AddList(Predicate<Lobby> isWanted, int most)
    {
        // Create appends, so the reversed order begins with the newest. Who asks for 500 gets 200
        // at most; 0 or less gives an empty list, which still counts as a success.
        var found = Enumerable.Reverse(lobbies).Where(lobby => lobby.IsVisible && isWanted(lobby)).Take(Math.Min(most, LongestList)).ToList();
        writer.Add(true);
        writer.Add(found.Count);
        foreach (var lobby in found) writer.Add(lobby.Id);
    }
}
