/*
 * Plays the clients of a relay: six talkers to a lobby, each with its own LiteNetLib connection,
 * stepped by two threads. The constructor returns only when all are connected and in their
 * lobbies; then Listen can be called repeatedly, and Dispose comes last. Each word carries the
 * time it was sent in its last eight bytes, and the hearer, in this same process, subtracts that
 * from the same clock. The calling thread steers the polling threads through isOver, isMeasuring
 * and MayTalk.
 */
using System.Diagnostics;
using System.Net;
using System.Text;
using LiteNetLib;

namespace Lumavo.Bench;

/// <summary>Many devices in lobbies of six that talk without end and note how long each word was under way.</summary>
internal sealed class Talkers : IDisposable
{
    private const int InLobby = 6, Threads = 2;

    /// <summary>
    /// 36 bytes, the length that the offsets in Hear and in BareForwarder count on.
    /// </summary>
    private static readonly byte[] RequestId = Encoding.ASCII.GetBytes("0f8fad5b-d9cb-469f-a165-70867728950e");

    private readonly List<Talker> talkers = [];
    private readonly List<Thread> threads = [];
    /// <summary>
    /// Written by the calling thread and read by the polling threads, hence volatile.
    /// </summary>
    private volatile bool isOver, isMeasuring;

    /// <param name="endPoint">The relay, or a way to it, for each talker.</param>
    public Talkers(int lobbies, double messagesPerSecond, DeliveryMethod delivery, Func<IPEndPoint> endPoint, string key)
    {
        // The list must be complete before the threads start, for they walk it without a lock.
        for (int i = 0; i < lobbies * InLobby; i++) talkers.Add(new(endPoint(), key, messagesPerSecond, delivery));
        for (int i = 0; i < Threads; i++)
        {
            // A copy for each thread: the lambda would otherwise share i, which the loop goes on
            // changing.
            int first = i;
            threads.Add(new(() => Poll(first)));
            threads[^1].Start();
        }
        Wait(() => talkers.TrueForAll(talker => talker.IsConnected));
        // The first of each six asks for a lobby under its own number, so the names differ: "0",
        // "6", "12".
        for (int i = 0; i < talkers.Count; i += InLobby) talkers[i].Ask(3, Text($"{i}"));
        // The others can't ask before their host knows the lobby's id, which they send along.
        Wait(() => talkers.Where((_, i) => i % InLobby == 0).All(talker => talker.Lobby is not null));
        // Talker 8 takes the lobby of talker 8 - 2 = 6.
        for (int i = 0; i < talkers.Count; i++)
            if (i % InLobby > 0) talkers[i].Ask(1, talkers[i - i % InLobby].Lobby!);
        Wait(() => talkers.TrueForAll(talker => talker.Lobby is not null));
    }

    /// <summary>Milliseconds of each word heard during that time.</summary>
    public double[] Listen(double seconds, bool onlyHostsTalk = false)
    {
        for (int i = 0; i < talkers.Count; i++) talkers[i].MayTalk = !onlyHostsTalk || i % InLobby == 0;
        // Time for the talkers to reach an even pace and for earlier words to arrive. Nothing is
        // being noted meanwhile, so the lists can be cleared from this thread.
        Thread.Sleep(1500);
        talkers.ForEach(talker => talker.Heard.Clear());
        isMeasuring = true;
        Thread.Sleep(TimeSpan.FromSeconds(seconds));
        isMeasuring = false;
        // Lets the polling threads take a step with the new value, so that they no longer add to
        // the lists read next.
        Thread.Sleep(50);
        return [.. talkers.SelectMany(talker => talker.Heard)];
    }

    public void Dispose()
    {
        isOver = true;
        // No thread may still step a talker when its network stops.
        threads.ForEach(thread => thread.Join());
        talkers.ForEach(talker => talker.Dispose());
    }

    /// <summary>
    /// Four bytes of length, then the text in UTF-8: "bench" takes nine bytes.
    /// </summary>
    private static byte[] Text(string text) => [.. BitConverter.GetBytes(Encoding.UTF8.GetByteCount(text)), .. Encoding.UTF8.GetBytes(text)];

    private static void Wait(Func<bool> condition)
    {
        for (var waiting = Stopwatch.StartNew(); !condition(); Thread.Sleep(10))
            if (waiting.Elapsed.TotalSeconds > 60) throw new TimeoutException("The relay doesn't take all of them.");
    }

    private void Poll(int first)
    {
        long last = Stopwatch.GetTimestamp();
        while (!isOver)
        {
            long now = Stopwatch.GetTimestamp();
            float milliseconds = (float)Stopwatch.GetElapsedTime(last, now).TotalMilliseconds;
            last = now;
            // One thread takes the even talkers and the other the odd ones, so a talker's steps
            // and what it hears stay on one thread.
            for (int i = first; i < talkers.Count; i += Threads) talkers[i].Step(milliseconds, isMeasuring);
            Thread.Sleep(1);
        }
    }

    private sealed class Talker : IDisposable
    {
        private readonly NetManager network;
        private readonly NetPeer relay;
        private readonly DeliveryMethod delivery;
        private readonly double interval;
        private byte[] word = [];
        private double untilNext;
        private bool isMeasuring;

        public Talker(IPEndPoint endPoint, string key, double messagesPerSecond, DeliveryMethod delivery)
        {
            (this.delivery, interval) = (delivery, 1000 / messagesPerSecond);
            // A random start spreads the words over the interval; otherwise all would talk at the
            // same moment.
            untilNext = Random.Shared.NextDouble() * interval;
            var listener = new EventBasedNetListener();
            listener.NetworkReceiveEvent += (_, reader, channel, _) => Hear(channel, reader.GetRemainingBytesSpan());
            network = new(listener) { ChannelsCount = 24, AutoRecycle = true, DisconnectTimeout = 30000 };
            // Manual mode starts no threads of its own: nothing is sent or received unless Step is
            // called.
            network.StartInManualMode(0);
            relay = network.Connect(endPoint, key);
        }

        public List<double> Heard { get; } = [];

        public bool IsConnected => relay.ConnectionState == ConnectionState.Connected;

        /// <summary>Its id, as a text with its length in front.</summary>
        public byte[]? Lobby { get; private set; }

        public bool MayTalk { get; set; }

        /// <summary>
        /// The kind, the request's id, the app's name and the lobby, on channel 1, in the order in
        /// which BareForwarder.Enter reads them.
        /// </summary>
        public void Ask(byte kind, byte[] lobby) =>
            relay.Send((byte[])[kind, .. BitConverter.GetBytes(RequestId.Length), .. RequestId, .. Text("bench"), .. lobby], 1, DeliveryMethod.ReliableOrdered);

        public void Step(float milliseconds, bool isMeasuring)
        {
            this.isMeasuring = isMeasuring;
            network.PollEvents();
            untilNext -= milliseconds;
            if (MayTalk && untilNext <= 0)
            {
                // Adding the interval, not starting it afresh, keeps the average rate. A talker
                // 400 ms late at 50 ms a word catches up with one word in each step.
                untilNext += interval;
                // Built at the first word, since RemoteId is known only after connecting. Later
                // words reuse the array and change only the time at its end.
                if (word.Length == 0) word = [.. Text($"{relay.RemoteId}"), 0, 20, .. new byte[sizeof(long)]];
                BitConverter.TryWriteBytes(word.AsSpan(word.Length - sizeof(long)), Stopwatch.GetTimestamp());
                relay.Send(word, 0, delivery);
            }
            network.ManualUpdate(milliseconds);
        }

        public void Dispose() => network.Stop();

        private void Hear(byte channel, ReadOnlySpan<byte> message)
        {
            const int lobbyAt = 1 + 4 + 36 + 1;
            // The answer repeats the request's first 41 bytes and adds one more, so the id begins
            // at 42. Its four bytes of length are kept, ready for Ask; the copy is needed because
            // the reader's buffer is recycled.
            if (channel == 1) Lobby = message.Slice(lobbyAt, 4 + BitConverter.ToInt32(message[lobbyAt..])).ToArray();
            else if (isMeasuring) Heard.Add(Stopwatch.GetElapsedTime(BitConverter.ToInt64(message[^sizeof(long)..])).TotalMilliseconds);
        }
    }
}
