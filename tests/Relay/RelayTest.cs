/*
 * Starts a relay over a fresh temporary folder for each test and hands out clients that Dispose
 * closes again.
 */
namespace Lumavo.Relay.Tests;

/// <summary>A relay of its own for each test, on this machine only.</summary>
public abstract class RelayTest : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("lumavo-relay-").FullName;
    private readonly List<RawClient> clients = [];

    private protected RelayTest() => Relay = Server.Start(new() { Port = 0, Data = folder });

    private protected Server Relay { get; }

    public void Dispose()
    {
        // Clients go before the relay they talk to, and the folder goes last because the relay
        // keeps its data there.
        clients.ForEach(client => client.Dispose());
        Relay.Dispose();
        Directory.Delete(folder, recursive: true);
        GC.SuppressFinalize(this);
    }

    private protected RawClient Connect(string? key = null)
    {
        var client = new RawClient(Relay.Address, key ?? Relay.Key);
        clients.Add(client);
        return client;
    }
}
