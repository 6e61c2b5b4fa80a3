extern alias relay;

using Lumavo.Relay.Tests;
using Server = relay::Lumavo.Relay.Server;

namespace Lumavo.Tests.GroupTour;

/// <summary>The guide with a real relay on this machine. Its other devices are clients that know nothing but bytes.</summary>
public abstract class RelayedTest : GuideTest
{
    private readonly string folder = Directory.CreateTempSubdirectory("lumavo-relay-").FullName;
    private readonly List<RawClient> others = [];
    private readonly Server relay;

    protected RelayedTest()
    {
        relay = Server.Start(new() { Port = 0, Data = folder });
        RelayServer.TryUse($"{relay.Address}#{relay.Key}");
    }

    protected static Global Global => Global.Instance;

    public override void Dispose()
    {
        others.ForEach(other => other.Dispose());
        base.Dispose();
        relay.Dispose();
        Directory.Delete(folder, recursive: true);
        GC.SuppressFinalize(this);
    }

    private protected RawClient Meet()
    {
        others.Add(new(relay.Address, relay.Key));
        return others[^1];
    }

    /// <summary>In step with the real clock, by which the relay and the others live.</summary>
    protected static void WaitFor(Func<bool> condition, string what, double seconds = 10)
    {
        for (double end = Clock.RealTime + seconds; !condition(); Thread.Sleep(5))
        {
            Assert.True(Clock.RealTime < end, $"{what} within {seconds} s of the program's time.");
            Host.Step(0.006);
        }
    }

    protected static T WaitFor<T>(Task<T> task)
    {
        WaitFor(() => task.IsCompleted, "No answer", 15);
        return task.Result;
    }
}
