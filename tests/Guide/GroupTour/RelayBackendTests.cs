/*
 * Runs the relay backend against raw clients that write and read the bytes themselves, so a change
 * of the wire format shows up here and not only between two copies of the same code. Connect
 * enters the demo edition and waits for the service, and has to come before lobbies are created or
 * joined. The other tests cover starts that can't succeed and the memory that sending takes.
 */
using static Lumavo.Relay.Tests.RawClient;

namespace Lumavo.Tests.GroupTour;

/// <summary>Our client beside one of another maker.</summary>
public sealed class RelayBackendTests : RelayedTest
{
    private static readonly byte[] App = Text("com.lumavo.demo");

    private static RelayBackend Backend => (RelayBackend)Global.networkManager;

    private static void Connect()
    {
        Enter("../../editions/demo");
        Assert.True(WaitFor(Backend.StartService()).IsSuccess);
    }

    [Fact]
    public void What_a_host_does_reaches_others_byte_for_byte_and_its_last_word_too()
    {
        var other = Meet();
        Connect();
        int started = 0, stopped = 0;
        Messages.Get<OnMultiUserStartedMsg>().AddListener(() => started++);
        Messages.Get<OnMultiUserStoppedMsg>().AddListener(() => stopped++);
        Assert.Equal("012.1", WaitFor(Backend.CreateLobby("012")).Lobby!.lobbyId);
        other.Ask(1, 1, App, Text("012.1"));
        byte[] me = Text(Backend.GetLocalUserId());

        // Whoever is new says so, and gets an answer addressed to it.
        other.Send(0, [.. Text(other.Id), 0, 0, .. Text("12/25/2026 08:30:00")]);
        WaitFor(() => Backend.GetConnectedUsersCount() == 2, "The other isn't heard");
        byte[] answer;
        // Skips greetings to everybody: the byte after the sender's id is 0 for those and 1 when
        // an addressee follows.
        do WaitFor(() => !other.HasNothing(0), "No greeting"); while ((answer = other.Take(0))[me.Length] == 0);
        // The answer ends with a time as text. "12/25/2026 08:30:00" has 19 characters, hence the
        // length 19, 0, 0, 0, and the text itself is cut off because it changes.
        Assert.Equal([.. me, 1, .. Text(other.Id), 0, 19, 0, 0, 0], answer[..^19]);

        Global.contentManager.SetCurrentScene(Global.databaseManager.scenes.Find(scene => scene.sceneID == "002"));
        WaitFor(() => !other.HasNothing(0), "No scene");
        Assert.Equal([.. me, 0, 16, .. Text("101"), .. Text("002"), 0], other.Take(0));

        Backend.Send(new([22]), "", PacketReliability.ReliableOrdered);
        // Stopped right after sending, so the message can arrive only if stopping lets what is
        // queued go out first.
        Await(Backend.StopService());
        Assert.Equal([.. me, 0, 22], other.Take(0));
        Assert.Equal((1, 1), (started, stopped));
    }

    [Fact]
    public void A_follower_obeys_its_host_alone_and_forgets_who_leaves()
    {
        var (host, other) = (Meet(), Meet());
        host.Ask(1, 3, App, Text("a"));
        other.Ask(1, 1, App, Text("a.1"));
        Connect();
        Assert.Equal(host.Id, WaitFor(Backend.JoinLobby("a.1")).Lobby!.host);
        Assert.Equal("001", Global.contentManager.currentScene!.sceneID);

        foreach (var sender in (Relay.Tests.RawClient[])[other, host])
        {
            sender.Send(0, [.. Text(sender.Id), 0, 0, .. Text("12/25/2026 08:30:00")]);
            sender.Send(0, [.. Text(sender.Id), 0, 16, .. Text("101"), .. Text(sender == host ? "002" : "003"), 0]);
        }
        WaitFor(() => Global.contentManager.currentScene!.sceneID == "002", "The host isn't followed");
        WaitFor(() => Backend.GetConnectedUsersCount() == 3, "Not all are known");
        host.Dispose();
        // With the host gone the count falls from 3 to 2, and the remaining raw client becomes
        // host.
        WaitFor(() => Backend.GetHostImmediate() == other.Id && Backend.GetConnectedUsersCount() == 2, "Who left is still there", seconds: 3);
    }

    [Fact]
    public void Every_start_and_request_ends()
    {
        Enter("../../editions/demo");
        Assert.False(WaitFor(Backend.GetLobbyData()).IsSuccess);
        RelayServer.TryUse("127.0.0.1:9#nobody answers");
        var first = Backend.StartService();
        // A second start while the first is under way shares its task. Stopping then has to
        // complete that task as failed, or whoever awaits it would hang.
        Assert.Same(first, Backend.StartService());
        Await(Backend.StopService());
        Assert.False(WaitFor(first).IsSuccess);
        Assert.Equal("Failed to initialize the multiuser backend", Await(Backend.StartService()).Message);
    }

    [Fact]
    public void Sending_leaves_nothing_to_the_garbage_collector()
    {
        Connect();
        WaitFor(Backend.CreateLobby("a"));
        var message = new NetSerializer();
        long allocated = 0;
        for (int i = 0; i < 400; i++)
        {
            long before = GC.GetAllocatedBytesForCurrentThread();
            message.Add(NetTypes.SceneSync);
            message.Add(true);
            Backend.Send(message.GetBuffer(), "", PacketReliability.ReliableOrdered);
            // The first 300 rounds let buffers grow and code get compiled; only the last 100
            // count. The pause below lies outside the measured span, so its own allocations don't
            // matter.
            if (i >= 300) allocated += GC.GetAllocatedBytesForCurrentThread() - before;
            if (i % 5 == 0) WaitFor(Task.Delay(5).ContinueWith(_ => true));
        }
        Assert.Equal(0, allocated);
    }
}
