/*
 * Compares the processor time, memory and delays of the relay with those of BareForwarder under
 * equal load. For each run, Relay starts a child process and reads its address and key from the
 * first line it prints; Talkers then connects, fills the lobbies and talks, while Watch reads the
 * child's processor time around the listening. Two loads run in alternating rounds, and a third
 * goes through lossy, slow links. The results are printed for a reader to judge; no limit ends the
 * run.
 */
using System.Diagnostics;
using System.Globalization;
using System.Net;
using LiteNetLib;
using Lumavo.Group;

namespace Lumavo.Bench;

/// <summary>The relay beside a bare forwarder without checks, each in a process of its own and under the same clients.</summary>
public static class RelayBench
{
    public const string Forwarder = "--bare-forwarder";

    /// <summary>
    /// 2 / 0.75 is about 2.67, so 500 lobbies of six send 8,000 heartbeats a second together.
    /// </summary>
    private const double Seconds = 6, HeartbeatsPerSecond = 2 / 0.75;
    private const int Loss = 5, Delay = 50, Rounds = 2;

    private readonly record struct Load(double MicrosecondsEach, double Cores, double Megabytes, double Half, double Most);

    public static void Run()
    {
        Compare("100 lobbies of six, 12,000 messages a second", lobbies: 100, perSecond: 20);
        Compare("500 lobbies of six with a tour's heartbeats", lobbies: 500, HeartbeatsPerSecond);
        Console.WriteLine($"guide to guest, {Loss} % loss and {Delay} ms each way: "
            + $"relay {Tell(MeasureRough(isOurs: true))}; bare forwarder {Tell(MeasureRough(isOurs: false))}");
    }

    private static void Compare(string what, int lobbies, double perSecond)
    {
        // Turn and turn about, for what else the machine does disturbs both; the calmer time counts.
        Load[] runs = [.. Enumerable.Range(0, 2 * Rounds).Select(run => Measure(isOurs: run % 2 == 1, lobbies, perSecond))];
        // Even runs were the forwarder's and odd ones the relay's, as Measure was told above; the
        // two must change together.
        Load theirs = runs.Where((_, run) => run % 2 == 0).MinBy(load => load.MicrosecondsEach);
        Load ours = runs.Where((_, run) => run % 2 == 1).MinBy(load => load.MicrosecondsEach);
        Console.WriteLine($"{what}: relay {Tell(ours)}; bare forwarder {Tell(theirs)}; {ours.MicrosecondsEach / theirs.MicrosecondsEach:0.00} times (at most 1.25)");
    }

    private static string Tell(Load load) => string.Create(CultureInfo.InvariantCulture,
        $"{load.MicrosecondsEach:0.0} µs for each message passed on, {load.Cores:0.00} of a core, {load.Megabytes:0} MB, "
            + $"half within {load.Half:0.0} ms, 99 of 100 within {load.Most:0} ms");

    private static Load Measure(bool isOurs, int lobbies, double perSecond)
    {
        using var relay = new Relay(isOurs);
        // Disposed in reverse order: the talkers stop before their relay is killed.
        using var talkers = new Talkers(lobbies, perSecond, DeliveryMethod.ReliableOrdered, () => relay.EndPoint, relay.Key);
        return relay.Watch(talkers);
    }

    private static Load MeasureRough(bool isOurs)
    {
        using var relay = new Relay(isOurs);
        var links = new List<RoughLink>();
        // Talkers calls MakeLink once for each talker, so each of the 60 has a link of its own.
        using var talkers = new Talkers(lobbies: 10, messagesPerSecond: 3, DeliveryMethod.ReliableOrdered, MakeLink, relay.Key);
        var load = relay.Watch(talkers, onlyHostsTalk: true);
        links.ForEach(link => link.Dispose());
        return load;

        IPEndPoint MakeLink()
        {
            links.Add(new RoughLink(relay.EndPoint.Port, Loss, Delay));
            return new(IPAddress.Loopback, links[^1].Port);
        }
    }

    /// <summary>Ours or the yardstick, on any free port of this machine.</summary>
    private sealed class Relay : IDisposable
    {
        private readonly string folder = Directory.CreateTempSubdirectory("lumavo-bench-").FullName;
        private readonly Process process;

        public Relay(bool isOurs)
        {
            string ours = Path.Combine(AppContext.BaseDirectory, "../../../bin/Relay/release/Lumavo.Relay");
            // The forwarder is this same program, sent to BareForwarder by its argument. It runs
            // until its input yields a line or ends, so the redirected input, held open here,
            // keeps it alive.
            process = Process.Start(new ProcessStartInfo(isOurs ? ours : Environment.ProcessPath!, isOurs ? ["--port", "0", "--data", folder] : [Forwarder])
            {
                RedirectStandardOutput = true, RedirectStandardInput = true,
            })!;
            // Blocks until the child has printed "address:port#key", which it can do only once its
            // port is known.
            string[] line = process.StandardOutput.ReadLine()!.Split('#');
            (EndPoint, Key) = (IPEndPoint.Parse(line[0]), line[1]);
        }

        public IPEndPoint EndPoint { get; }

        public string Key { get; }

        public Load Watch(Talkers talkers, bool onlyHostsTalk = false)
        {
            // A first second of listening, thrown away, warms up the child.
            talkers.Listen(1, onlyHostsTalk);
            // Process keeps the figures it has read; without Refresh the later reading could
            // repeat the earlier one.
            process.Refresh();
            var (start, before) = (Stopwatch.GetTimestamp(), process.TotalProcessorTime);
            double[] heard = talkers.Listen(Seconds, onlyHostsTalk);
            process.Refresh();
            double seconds = Stopwatch.GetElapsedTime(start).TotalSeconds, worked = (process.TotalProcessorTime - before).TotalSeconds;
            // Listen lasts longer than the Seconds in which words are counted, so the work is
            // scaled to these. 3.775 s of work in 7.55 s is half a core, or 3 s of the counted 6;
            // with 300,000 words heard that makes 10 µs each.
            return new(worked / seconds * Seconds / heard.Length * 1e6, worked / seconds, process.WorkingSet64 / 1e6,
                Cost.Percentile(heard, 0.5), Cost.Percentile(heard, 0.99));
        }

        public void Dispose()
        {
            process.Kill();
            // The folder can be deleted only when the child no longer holds files in it.
            process.WaitForExit();
            process.Dispose();
            Directory.Delete(folder, recursive: true);
        }
    }
}
