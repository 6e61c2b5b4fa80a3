using System.IO.Compression;
using System.Text;

namespace Lumavo.Network;

/// <summary>
/// Carries tour commands through the relay, among the devices of one guided group. A guide's device opens its group, a
/// guest's looks for one and stays with it.
/// </summary>
public sealed partial class RelayTransport : Component, ITourTransport
{
    /// <summary>What a message of the group holds.</summary>
    private enum Kind : byte { Command = 0, PackedCommand = 1, Thing = 2 }

    /// <summary>Texts above that size are packed; none is longer than that when unpacked.</summary>
    private const int WorthPacking = 1024, LongestText = 32 << 20;

    private readonly RelayConnection connection;
    private readonly MultipeerManager bus;
    private readonly LobbyRequests requests;
    private readonly NetSerializer writer = new(), reader = new();
    private readonly Dictionary<string, ClockDifference> clocks = [];
    private readonly Dictionary<string, long> ahead = [];
    private readonly Outflow outflow = new();
    private CancellationTokenSource? run;
    private long sceneCame;

    public RelayTransport(RelayConnection connection, MultipeerManager bus)
    {
        (this.connection, this.bus) = (connection, bus);
        requests = new(connection, RelayChannel.GroupRequests);
        requests.Closed += Forget;
        requests.UserLeft += bus.Forget;
        connection.Lost += Forget;
        connection.Connected += () => wake.TrySetResult();
        connection.Received += Receive;
    }

    /// <summary>The guide's device; empty until this one has joined.</summary>
    public string GuideId { get; private set; } = "";

    /// <summary>The group that this device is in, or was in last.</summary>
    public GroupName? Group { get; private set; }

    public string PeerId => GuideId == "" ? "" : connection.UserId;

    public bool IsRunning => run is not null;

    public bool IsFull => outflow.IsFull;

    /// <summary>The group is this device's own; it stays so when its guide turns to editing.</summary>
    public bool IsLeading { get; private set; }

    /// <summary>When the current scene came, in milliseconds of the guide's clock.</summary>
    public long SceneCame => sceneCame + ahead.GetValueOrDefault(GuideId);

    private static string AppId => Global.Instance.settings.GetMultipeerName();

    private static long Now => new DateTimeOffset(Clock.UtcNow).ToUnixTimeMilliseconds();

    public void Start()
    {
        if (run is not null) return;
        run = CancellationTokenSource.CreateLinkedTokenSource(Alive);
        connection.Hold(this);
        IsLeading = UserManager.CurrentPersona is not Guest;
        (IsLeading ? Lead(run.Token) : Follow(run.Token)).Forget();
    }

    public void Stop()
    {
        if (run is null) return;
        run.Cancel();
        run = null;
        IsLeading = false;
        Leave(wasInGroup: GuideId != "").Forget();
    }

    public void Send(string command, string toPeer, bool reliably)
    {
        byte[] text = Encoding.UTF8.GetBytes(command);
        bool isPacked = text.Length > WorthPacking;
        Send(isPacked ? Kind.PackedCommand : Kind.Command, isPacked ? Pack(text) : text, toPeer, reliably);
    }

    /// <summary>What a thing of the scene tells its twins. An empty peer means all of them.</summary>
    public void Share(ReadOnlySpan<byte> message, string toPeer) => Send(Kind.Thing, message, toPeer, reliably: true);

    /// <summary>Who comes late sees the things of the scene as the others see them.</summary>
    public void AskForThings()
    {
        if (!IsLeading && GuideId != "") Share([(byte)NetTypes.AskForState], GuideId);
    }

    private void Send(Kind kind, ReadOnlySpan<byte> content, string toPeer, bool reliably)
    {
        if (PeerId is not { Length: > 0 } self) return;
        writer.Add(self);
        writer.Add(toPeer != "");
        if (toPeer != "") writer.Add(toPeer);
        writer.Add((ulong)Now);
        writer.Add((byte)kind);
        writer.Add(content);
        var message = writer.GetBuffer();
        outflow.Note(message.Count);
        connection.Send(RelayChannel.Commands, message, reliably ? PacketReliability.ReliableOrdered : PacketReliability.UnreliableUnordered);
    }

    private async Task Leave(bool wasInGroup)
    {
        Forget();
        if (wasInGroup) await requests.Leave();
        if (run is null) connection.Release(this);
    }

    private void Enter(LobbyData lobby, string host)
    {
        Forget();
        (Group, GuideId) = (GroupName.OfLobby(lobby.lobbyId), host);
        Logger.LogToUI(Logger.LogType.Logic, $"In group {Group} as {PeerId}");
        // The guide answers the first word with all that has happened.
        bus.SendSyncedCommand(TourCommandType.hello, default, delay: 0);
    }

    /// <summary>The relay gives the same ids to others soon.</summary>
    private void Forget()
    {
        if (GuideId == "") return;
        GuideId = "";
        clocks.Clear();
        ahead.Clear();
        bus.ForgetAll();
    }

    private void Receive(RelayChannel channel, ArraySegment<byte> message)
    {
        if (channel != RelayChannel.Commands || GuideId == "") return;
        reader.Read(message);
        string sender = reader.GetString();
        if (reader.GetBool()) reader.GetString();
        long clock = (long)reader.GetULong();
        var kind = (Kind)reader.GetByte();
        var text = reader.GetRemaining();
        if (kind == Kind.Thing && text.Count > 0)
        {
            if (text[0] != (byte)NetTypes.AskForState) GuidedThings.Receive(new(sender, text), isFromGuide: sender == GuideId);
            else if (IsLeading) bus.Hear(GuideQuestion.Things, sender);
            return;
        }
        if (reader.IsCut || kind != Kind.Command && !TryUnpack(text, out text))
        {
            Log.Warning($"A tour command of {sender} can't be read.");
            return;
        }
        if (!clocks.TryGetValue(sender, out var difference)) clocks[sender] = difference = new();
        // How far the other device is from the relay isn't known; mostly as far as this one.
        ahead[sender] = difference.Learn(clock, Now, way: 2 * connection.Way);
        bus.Receive(Encoding.UTF8.GetString(text), new(sender, MaySteer: sender == GuideId, ahead[sender]));
    }

    private static byte[] Pack(byte[] text)
    {
        using var packed = new MemoryStream();
        using (var packing = new GZipStream(packed, CompressionLevel.Fastest)) packing.Write(text);
        return packed.ToArray();
    }

    /// <summary>False for what is damaged, or would fill the memory.</summary>
    private static bool TryUnpack(ArraySegment<byte> packed, out ArraySegment<byte> text)
    {
        text = default;
        using var unpacking = new GZipStream(new MemoryStream(packed.Array!, packed.Offset, packed.Count), CompressionMode.Decompress);
        using var unpacked = new MemoryStream();
        var piece = new byte[1 << 16];
        try
        {
            for (int read; (read = unpacking.Read(piece)) > 0; unpacked.Write(piece, 0, read))
                if (unpacked.Length + read > LongestText) return false;
        }
        catch (InvalidDataException)
        {
            return false;
        }
        return unpacked.TryGetBuffer(out text);
    }
}
