namespace Lumavo.Tests;

/// <summary>A group whose other devices are played by hand; this one is "me".</summary>
public sealed class PlayedGroup : NetworkManagerBase
{
    private readonly Queue<ArraySegment<byte>> coming = [];

    public List<byte[]> Sent { get; } = [];

    /// <summary>Whoever answers when this device says that it is there.</summary>
    public List<string> Present { get; } = [];

    public void Answer() => Present.ForEach(user => Tell(user, NetTypes.Ping));

    public override string GetLocalUserId() => "me";

    public void Tell(string user, NetTypes what, Action<NetSerializer>? more = null)
    {
        var message = new NetSerializer();
        message.Add(user);
        message.Add(false);
        message.Add(what);
        more?.Invoke(message);
        coming.Enqueue(message.GetBuffer());
    }

    public void ChooseHost(string user) => SetHost(user);

    /// <summary>The messages of that kind without their envelope.</summary>
    public byte[][] SentOf(NetTypes what) => [.. Sent.Select(message => message[(4 + "me".Length + 1)..]).Where(message => message[0] == (byte)what)];

    protected override Task<ResultsData> Connect(CancellationToken token) => Task.FromResult(new ResultsData(true, ""));

    protected override Task Disconnect() => Task.CompletedTask;

    protected override bool TryReceive(out ArraySegment<byte> message) => coming.TryDequeue(out message);

    protected override void SendToAll(ArraySegment<byte> message, PacketReliability reliability)
    {
        Sent.Add([.. message]);
        if (reliability == PacketReliability.ReliableUnordered) Answer();
    }
}
