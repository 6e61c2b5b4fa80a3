/*
 * Lets one client break the rules of the relay in different ways and checks three things: what it
 * costs that client, that the other two still hear each other, and how often the log mentions it.
 * Most tests call Meet for three clients in one lobby, let the bad one misbehave and then call
 * ExpectTalk. Where the line itself must end, IsExpelled waits for that. The log is gathered from
 * the constructor on.
 */
using System.Collections.Concurrent;
using System.Diagnostics;
using System.Net;
using LiteNetLib;
using static Lumavo.Relay.Tests.RawClient;

namespace Lumavo.Relay.Tests;

/// <summary>What a device does wrong costs it the message or the line, one line in the log, and nobody else anything.</summary>
public sealed class HostileTests : RelayTest
{
    private static readonly byte[] App = Text("com.lumavo.demo");

    private readonly ConcurrentQueue<string> log = [];

    public HostileTests() => Journal.Written += log.Enqueue;

    /// <summary>Two devices that go on talking while the third misbehaves.</summary>
    private (RawClient First, RawClient Second, RawClient Bad) Meet()
    {
        // The first opens "a" and the others join it as "a.1", so the bad one is a full member and
        // not turned away as a stranger.
        var (first, second, bad) = (Connect(), Connect(), Connect());
        first.Ask(1, 3, App, Text("a"));
        second.Ask(1, 1, App, Text("a.1"));
        bad.Ask(1, 1, App, Text("a.1"));
        return (first, second, bad);
    }

    /// <summary>
    /// The random last byte helps to tell this word from earlier ones, and other messages on the
    /// channel are skipped until it comes.
    /// </summary>
    private static void ExpectTalk(RawClient first, RawClient second)
    {
        byte[] word = [.. Text(first.Id), 0, 20, (byte)Random.Shared.Next(256)];
        first.Send(0, word);
        while (!second.Take(0).SequenceEqual(word)) { }
    }

    /// <summary>
    /// Waits up to ten seconds, because the end of a line reaches the client with delay.
    /// </summary>
    private static bool IsExpelled(RawClient client)
    {
        for (var waiting = Stopwatch.StartNew(); waiting.Elapsed.TotalSeconds < 10 && client.IsConnected;) Thread.Sleep(20);
        return !client.IsConnected;
    }

    [Theory]
    [InlineData("")]
    [InlineData("wrong!")]
    public void Who_brings_another_key_stays_outside(string key)
    {
        Assert.False(Connect(key).WasLetIn);
        // A key that merely begins with the right one is refused as well, and the refusals don't
        // keep out whoever then brings the right one.
        Assert.False(Connect(Relay.Key + "x").WasLetIn);
        Assert.True(Connect().WasLetIn);
        // However often they knock.
        Assert.InRange(log.Count(line => line.Contains("another key", StringComparison.Ordinal)), 0, 1);
        // Neither the true key nor the one that was tried may stand in the log. The empty one is
        // left out, as each line contains it.
        Assert.DoesNotContain(log, line => line.Contains(Relay.Key, StringComparison.Ordinal) || key != "" && line.Contains(key, StringComparison.Ordinal));
    }

    /// <summary>
    /// A text is a length of four bytes, lowest first, and then its characters. The first case
    /// announces 36 and brings 2; the third announces 2147483647 and brings 1; the fourth announces
    /// -1. The last one is well formed but 5000 characters long.
    /// </summary>
    public static TheoryData<string, byte[]> BadRequests => new()
    {
        { "cut", [3, 0x24, 0, 0, 0, 1, 2] },
        { "unknown", [99, .. Text(RequestId)] },
        { "endless text", [3, .. Text(RequestId), .. App, 0xFF, 0xFF, 0xFF, 0x7F, 65] },
        { "negative length", [1, .. Text(RequestId), .. App, 0xFF, 0xFF, 0xFF, 0xFF] },
        { "long name", [3, .. Text(RequestId), .. App, .. Text(new string('a', 5000))] },
    };

    [Theory, MemberData(nameof(BadRequests))]
    public void A_request_that_makes_no_sense_is_dropped(string what, byte[] request)
    {
        var (first, second, bad) = Meet();
        // Sent three times, yet the log may name the device only once.
        for (int i = 0; i < 3; i++) bad.Send(1, request);
        ExpectTalk(first, second);
        // A refusal is 42 bytes long: kind, length, 36 characters of id and the result. A longer
        // answer means that the device is still a member and was served.
        Assert.True(bad.Ask(1, 4).Length > 42, what);
        Assert.Single(log, line => line.Contains($"Device {bad.Id}", StringComparison.Ordinal));
    }

    [Fact]
    public void A_flood_ends_the_line_of_its_sender()
    {
        var (first, second, bad) = Meet();
        // Stops early once the line is cut, as further messages would go nowhere.
        for (int i = 0; i < 5000 && bad.IsConnected; i++) bad.Send(0, [.. Text(bad.Id), 0, 20]);
        Assert.True(IsExpelled(bad));
        ExpectTalk(first, second);
        Assert.Single(log, line => line.Contains($"Device {bad.Id}", StringComparison.Ordinal));
    }

    [Fact]
    public void Where_nobody_can_read_the_log_the_others_talk_on_all_the_same()
    {
        var before = Console.Error;
        // Each write to this device fails for want of space, and AutoFlush makes it fail at once
        // instead of in the buffer.
        Console.SetError(new StreamWriter("/dev/full") { AutoFlush = true });
        try
        {
            A_flood_ends_the_line_of_its_sender();
        }
        finally
        {
            // The error output belongs to the whole process, so other tests would inherit the
            // broken one.
            Console.SetError(before);
        }
    }

    [Fact]
    public void A_hundred_megabytes_never_arrive()
    {
        var (first, second, bad) = Meet();
        // Two pieces of 52428800 bytes. Each begins with the sender's own id, so it isn't the name
        // that makes them wrong.
        var piece = new byte[50 << 20];
        Text(bad.Id).CopyTo(piece, 0);
        for (int i = 0; i < 2; i++) bad.Send(0, piece);
        Assert.True(IsExpelled(bad));
        ExpectTalk(first, second);
        Assert.Single(log, line => line.Contains($"Device {bad.Id}", StringComparison.Ordinal));
    }

    [Fact]
    public void Nobody_waits_for_a_member_that_never_reads()
    {
        var (first, second, _) = Meet();
        // In manual mode this client handles the network only inside Live. Once Live has returned,
        // it neither reads nor confirms anything, though it never says goodbye.
        var still = new NetManager(new EventBasedNetListener()) { ChannelsCount = 24 };
        still.StartInManualMode(0);
        var line = still.Connect(IPEndPoint.Parse(Relay.Address), Relay.Key);
        Live(() => line.ConnectionState == ConnectionState.Connected);
        line.Send((byte[])[1, .. Text(RequestId), .. App, .. Text("a.1")], 1, DeliveryMethod.ReliableOrdered);
        // The request to join has to leave the queue before the client falls silent.
        Live(() => line.GetPacketsCountInReliableQueue(1, ordered: true) == 0);

        byte[] word = [.. Text(first.Id), 0, 20, .. new byte[900]];
        // Talks until the second hears on channel 1 that somebody left, for at most 20 seconds.
        // Each word must arrive meanwhile, so the silent member holds up nobody.
        for (var talking = Stopwatch.StartNew(); second.HasNothing(1) && talking.Elapsed.TotalSeconds < 20; Thread.Sleep(4))
        {
            first.Send(0, word);
            Assert.Equal(word, second.Take(0));
        }
        // The relay has given up the silent member and names it by the id under which it knows
        // that line.
        Assert.Equal([24, .. Text($"{line.RemoteId}")], second.Take(1));
        still.Stop();

        void Live(Func<bool> isOver)
        {
            // Up to 500 turns of 10 milliseconds, so about five seconds.
            for (int i = 0; i < 500 && !isOver(); i++, Thread.Sleep(10))
            {
                still.PollEvents();
                still.ManualUpdate(10);
            }
            Assert.True(isOver());
        }
    }
}
