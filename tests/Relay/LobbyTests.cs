/*
 * Pins down the relay's protocol byte by byte, with real clients that send requests and compare
 * the whole reply. Answer builds the expected reply to a request; what members send each other
 * must arrive as it was sent. The steps within a test build on each other, since each request
 * changes the lobby that the next one asks about. Channel 1 carries the lobby's requests and
 * channel 3 those of the guided group, with the same kinds but different rules.
 */
using LiteNetLib;
using static Lumavo.Relay.Tests.RawClient;

namespace Lumavo.Relay.Tests;

/// <summary>Every byte as clients of other makers expect it.</summary>
public sealed class LobbyTests : RelayTest
{
    private static readonly byte[] App = Text("com.lumavo.demo"), Yes = [1], No = [0];

    /// <summary>
    /// Kind, the length 36 (0x24) in four bytes, the id of the request, 1 or 0 for the result, then
    /// the fields without anything between them.
    /// </summary>
    private static byte[] Answer(byte kind, bool ok, params byte[][] fields) =>
        [kind, 0x24, 0, 0, 0, .. "0f8fad5b-d9cb-469f-a165-70867728950e"u8, ok ? (byte)1 : (byte)0, .. fields.SelectMany(field => field)];

    [Fact]
    public void Requests_are_answered_byte_for_byte()
    {
        var first = Connect();
        var second = Connect();
        // A lobby opened as "012" gets the id "012.1". Members are listed as texts, but the host
        // is a plain number.
        byte[] id = [5, 0, 0, 0, .. "012.1"u8], name = [3, 0, 0, 0, .. "012"u8], one = Text(first.Id), two = Text(second.Id), host = Number(int.Parse(first.Id));
        byte[] users = [2, 0, 0, 0, .. one, .. two];

        Assert.Equal(Answer(3, true, id, name), first.Ask(1, 3, App, Text("012")));
        Assert.Equal(Answer(1, true, id, name, users, host), second.Ask(1, 1, App, id));
        Assert.Equal(Answer(4, true, one), second.Ask(1, 4));
        Assert.Equal(Answer(6, true, id, name, Yes, users, host), second.Ask(1, 6));
        Assert.Equal(Answer(8, true, Number(1), id), second.Ask(1, 8, App, Number(10)));
        Assert.Equal(Answer(9, true, Number(1), id), second.Ask(1, 9, App, Text("012")));
        // A search needs the whole name: "01" doesn't find "012".
        Assert.Equal(Answer(9, true, Number(0)), second.Ask(1, 9, App, Text("01")));
        // After this the lobby is no longer listed, though the same question found it before.
        Assert.Equal(Answer(5, true, id, name, No, users), first.Ask(1, 5, No));
        Assert.Equal(Answer(8, true, Number(0)), second.Ask(1, 8, App, Number(10)));
        Assert.Equal(Answer(12, true), first.Ask(1, 12, Yes));
        Assert.Equal(Answer(2, true), second.Ask(1, 2));
        // Whoever has left is refused whatever needs a membership, leaving a second time included.
        foreach (byte kind in (byte[])[2, 4, 6]) Assert.Equal(Answer(kind, false), second.Ask(1, kind));
        foreach (byte kind in (byte[])[5, 12]) Assert.Equal(Answer(kind, false), second.Ask(1, kind, Yes));
        Assert.Equal(Answer(1, false), second.Ask(1, 1, App, Text("012.9")));
        // The id exists, but only for the app that opened the lobby.
        Assert.Equal(Answer(1, false), second.Ask(1, 1, Text("another app"), id));
    }

    [Fact]
    public void Messages_reach_the_others_unchanged_and_only_from_members_in_their_own_name()
    {
        RawClient sender = Connect(), near = Connect(), far = Connect(), stranger = Connect();
        sender.Ask(1, 3, App, Text("a"));
        foreach (var client in (RawClient[])[near, far]) client.Ask(1, 1, App, Text("a.1"));
        // A 0 after the sender's id addresses all others; a 1 is followed by the id of the only
        // receiver.
        byte[] toAll = [.. Text(sender.Id), 0, 15, 1], toFar = [.. Text(sender.Id), 1, .. Text(far.Id), 15, 0];

        // Two messages that must be dropped: one from a client outside the lobby, one that a
        // member sends under another's id.
        stranger.Send(0, [.. Text(stranger.Id), 0, 15, 9]);
        near.Send(0, [.. Text(sender.Id), 0, 15, 9]);
        // The same line keeps its order, so what was dropped would have come first.
        near.Send(0, [.. Text(near.Id), 0, 21]);
        Assert.Equal([.. Text(near.Id), 0, 21], far.Take(0));
        sender.Send(0, toFar);
        sender.Send(0, toAll, DeliveryMethod.ReliableUnordered);
        var (bytes, delivery) = near.TakeWithDelivery(0);
        Assert.Equal(toAll, bytes);
        // The relay passes a message on in the way it was sent, not only with the same bytes.
        Assert.Equal(DeliveryMethod.ReliableUnordered, delivery);
        // One of the two was sent unordered and may overtake the other, so they are sorted by
        // length; the one with a receiver's id is longer.
        Assert.Equal([toFar, toAll], ((byte[][])[far.Take(0), far.Take(0)]).OrderByDescending(message => message.Length));
        Assert.Equal([.. Text(near.Id), 0, 21], sender.Take(0));
        // The sender gets no copy of its own, and the message meant for one member didn't reach
        // the other.
        Assert.True(sender.HasNothing(0) && near.HasNothing(0) && stranger.HasNothing(0));
    }

    [Fact]
    public void A_lobby_passes_to_its_oldest_member_but_a_guided_group_ends_with_its_guide()
    {
        RawClient host = Connect(), heir = Connect(), other = Connect();
        // The same three open the same name on both channels, so one departure shows both rules
        // side by side.
        foreach (byte channel in (byte[])[1, 3])
        {
            host.Ask(channel, 3, App, Text("417"));
            heir.Ask(channel, 1, App, Text("417.1"));
            other.Ask(channel, 1, App, Text("417.1"));
        }
        // In a guided group even the guide is refused these two requests.
        Assert.Equal(Answer(5, false), host.Ask(3, 5, No));
        Assert.Equal(Answer(12, false), host.Ask(3, 12, Yes));
        host.Dispose();
        foreach (var client in (RawClient[])[heir, other])
        {
            // The group just ends. The lobby first names who left and then the new host, which is
            // the member who joined first.
            Assert.Equal([13], client.Take(3));
            Assert.Equal([24, .. Text(host.Id)], client.Take(1));
            Assert.Equal([7, .. Text(heir.Id)], client.Take(1));
        }
        // After this request the lobby ends with its host as well: the other one gets 13 instead
        // of the name of a new host.
        heir.Ask(1, 12, No);
        heir.Send(1, [2, .. Text(RequestId)]);
        Assert.Equal([13], other.Take(1));
    }

    [Fact]
    public void Lobbies_and_groups_never_mix()
    {
        RawClient guide = Connect(), guest = Connect();
        guide.Ask(3, 3, App, Text("417"));
        guest.Ask(3, 1, App, Text("417.1"));
        // A group isn't found among the lobbies, even by a client that belongs to it.
        Assert.Equal(Answer(8, true, Number(0)), guest.Ask(1, 8, App, Number(10)));
        // Membership in a group gives no right to talk on the lobby's channel 0; the same guide is
        // heard on channel 2.
        guide.Send(0, [.. Text(guide.Id), 0, 15, 1]);
        guide.Send(2, [.. Text(guide.Id), 0, 7], DeliveryMethod.Sequenced);
        Assert.Equal([.. Text(guide.Id), 0, 7], guest.Take(2));
        Assert.True(guest.HasNothing(0));
    }
}
