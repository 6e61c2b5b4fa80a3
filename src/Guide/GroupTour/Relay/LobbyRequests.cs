/*
 * Turns questions to the relay about lobbies into answers that can be awaited, over one channel of
 * the shared connection. The public requests all go through Ask, which writes the kind, a fresh id
 * and the arguments, sends them and waits in pending under that id. Receive takes what comes back:
 * notices become events, anything else is matched to its request by the id and parsed by Read. A
 * reply, the time limit or a lost line ends the wait, whichever comes first. One writer and one
 * reader serve all requests, so a message must be written or read without an await in between.
 */
namespace Lumavo.Network;

/// <summary>What a device knows of a lobby; lists tell its id alone.</summary>
public sealed record LobbyData(string lobbyId, string lobbyName = "", string[]? users = null, bool isPublic = false, string host = "");

/// <summary>How a request to the relay ended, and what it brought.</summary>
public readonly record struct LobbyAnswer(ResultsData Result, LobbyData? Lobby = null, IReadOnlyList<LobbyData>? Lobbies = null, string HostId = "")
{
    public bool IsSuccess => Result.IsSuccess;

    public static LobbyAnswer Failure(string reason) => new(new(false, reason));
}

/// <summary>Asks the relay about lobbies, and hears from it who comes to host and who leaves. Every request ends, exactly once.</summary>
public sealed class LobbyRequests
{
    /// <summary>
    /// Seconds of real time that a request waits for its reply.
    /// </summary>
    private const double Patience = 10;

    private readonly RelayConnection connection;
    private readonly RelayChannel channel;
    /// <summary>
    /// Open requests by the id that the relay repeats in its reply. Only Ask adds and removes
    /// entries; Receive and GiveUp merely complete them.
    /// </summary>
    private readonly Dictionary<string, TaskCompletionSource<LobbyAnswer>> pending = [];
    private readonly NetSerializer writer = new(), reader = new();

    public LobbyRequests(RelayConnection connection, RelayChannel channel)
    {
        (this.connection, this.channel) = (connection, channel);
        connection.Received += Receive;
        connection.Lost += GiveUp;
    }

    public event Action<string>? HostChanged, UserLeft;

    public event Action? Closed;

    public Task<LobbyAnswer> Join(string appId, string lobbyId) => Ask(NetTypes.JoinLobby, "Failed to join lobby", appId, lobbyId);

    public Task<LobbyAnswer> Leave() => Ask(NetTypes.LeaveLobby, "Failed to leave lobby");

    public Task<LobbyAnswer> Create(string appId, string lobbyName) => Ask(NetTypes.CreateLobby, "Failed to create lobby", appId, lobbyName);

    public Task<LobbyAnswer> GetHost() => Ask(NetTypes.GetHost, "Failed to get host");

    public Task<LobbyAnswer> SetVisibility(bool isVisible) => Ask(NetTypes.SetLobbyVisibility, "Failed to set lobby visibility", flag: isVisible);

    public Task<LobbyAnswer> GetData() => Ask(NetTypes.GetLobbyData, "Failed to get lobby data");

    public Task<LobbyAnswer> GetList(string appId, int maxResults) => Ask(NetTypes.GetLobbyList, "Failed to get lobby list", appId, number: maxResults);

    public Task<LobbyAnswer> Find(string appId, string lobbyName) => Ask(NetTypes.FindLobbyByName, "Failed to find lobbies", appId, lobbyName);

    public Task<LobbyAnswer> SetHostMigrationEnabled(bool enabled) => Ask(NetTypes.HostMigrationEnabled, "Failed to set host migration", flag: enabled);

    /// <summary>
    /// Arguments left null take no room in the message, and the others keep this order:
    /// GetList("app", 20) sends kind, id, "app", 20, while Leave sends only kind and id.
    /// </summary>
    private async Task<LobbyAnswer> Ask(NetTypes what, string failure, string? appId = null, string? lobby = null, int? number = null, bool? flag = null)
    {
        // The connection drops what is sent without a line, so waiting would only use up the whole
        // time limit.
        if (!connection.IsConnected) return LobbyAnswer.Failure(failure);
        string id = Guid.NewGuid().ToString();
        writer.Reset();
        writer.Add(what);
        writer.Add(id);
        if (appId is not null) writer.Add(appId);
        if (lobby is not null) writer.Add(lobby);
        if (number is { } most) writer.Add(most);
        if (flag is { } isOn) writer.Add(isOn);
        connection.Send(channel, writer.GetBuffer(), PacketReliability.ReliableOrdered);

        var answer = pending[id] = new();
        // Reply, timer and lost line all use TrySetResult, so the first one counts and the later
        // ones do nothing.
        var limit = Timers.After(Patience, () => answer.TrySetResult(LobbyAnswer.Failure(failure)), real: true);
        var result = await answer.Task;
        limit.Abort();
        // A reply that comes after the time limit finds no entry any more, and Receive passes over
        // it.
        pending.Remove(id);
        // Failures arrive here with an empty reason from Receive and GiveUp; the caller gets the
        // text of its own request instead.
        return result.IsSuccess ? result : LobbyAnswer.Failure(failure);
    }

    private void GiveUp()
    {
        // Completing an answer can resume Ask at once, which removes its entry, so the loop runs
        // over a copy.
        foreach (var answer in pending.Values.ToArray()) answer.TrySetResult(LobbyAnswer.Failure(""));
    }

    private void Receive(RelayChannel from, ArraySegment<byte> message)
    {
        // Several of these may share the connection, each on its own channel, and all hear every
        // message.
        if (from != channel) return;
        reader.Read(message);
        var what = (NetTypes)reader.GetByte();
        // A closed lobby comes without text. Otherwise the text is a user's id in the two notices
        // and the request's id in a reply.
        string text = what == NetTypes.LobbyClosed ? "" : reader.GetString();
        switch (what)
        {
            case NetTypes.HostChanged:
                HostChanged.Raise(text);
                break;
            case NetTypes.UserLeft:
                UserLeft.Raise(text);
                break;
            case NetTypes.LobbyClosed:
                Closed.Raise();
                break;
            default:
                // After the id comes a flag for success, and only then the content that Read
                // expects.
                if (pending.TryGetValue(text, out var answer)) answer.TrySetResult(reader.GetBool() ? Read(what) : LobbyAnswer.Failure(""));
                break;
        }
        if (reader.IsCut) Log.Warning($"What the relay says about {what} ends too early.");
    }

    /// <summary>
    /// Continues where Receive stopped, behind the flag. Arguments are evaluated in the order
    /// written, named ones too, so their order here is the order of the bytes and must not be
    /// changed for looks.
    /// </summary>
    private LobbyAnswer Read(NetTypes what)
    {
        switch (what)
        {
            case NetTypes.JoinLobby:
                var lobby = new LobbyData(reader.GetString(), reader.GetString(), ReadTexts(), host: ReadHost());
                return Success("Joined lobby " + lobby.lobbyName, lobby);
            case NetTypes.CreateLobby:
                // The reply brings only id and name; whoever has just created the lobby is taken
                // as its one user.
                lobby = new(reader.GetString(), reader.GetString(), [connection.UserId]);
                return Success("Created and joined lobby " + lobby.lobbyName, lobby);
            case NetTypes.SetLobbyVisibility:
                // The flag stands before the users in the message, though the record declares them
                // the other way round.
                lobby = new(reader.GetString(), reader.GetString(), isPublic: reader.GetBool(), users: ReadTexts());
                return Success($"Set lobby visibility to {lobby.isPublic}", lobby);
            case NetTypes.GetLobbyData:
                lobby = new(reader.GetString(), reader.GetString(), isPublic: reader.GetBool(), users: ReadTexts(), host: ReadHost());
                return Success("Got lobby data for " + lobby.lobbyName, lobby);
            case NetTypes.GetHost:
                string host = reader.GetString();
                return Success("Got host with id " + host) with { HostId = host };
            case NetTypes.GetLobbyList or NetTypes.FindLobbyByName:
                // The list holds bare ids, so name, users and host of these lobbies keep their
                // defaults.
                return Success(what == NetTypes.GetLobbyList ? "Got lobby list" : "Found lobbies") with { Lobbies = [.. ReadTexts().Select(id => new LobbyData(id))] };
            default:
                return Success(what == NetTypes.LeaveLobby ? "Left lobby" : "Set host migration");
        }
    }

    private static LobbyAnswer Success(string message, LobbyData? lobby = null) => new(new(true, message), lobby);

    /// <summary>
    /// The host comes as a number here, and is written just as RelayConnection writes this device's
    /// own id, so that the two can be compared.
    /// </summary>
    private string ReadHost() => reader.GetInt().ToString(System.Globalization.CultureInfo.InvariantCulture);

    private string[] ReadTexts()
    {
        var texts = new List<string>();
        // The count comes from the message. Zero or less gives an empty array, and a count larger
        // than the content stops once the reader runs out.
        for (int left = reader.GetInt(); left > 0 && !reader.IsCut; left--) texts.Add(reader.GetString());
        return [.. texts];
    }
}
