namespace Lumavo.Network;

// Who walks along, and how far they are.
public sealed partial class MultipeerManager
{
    public readonly Dictionary<string, PeerInfo> connectedPeers = [];

    /// <summary>Other devices heard from within the last seconds; forgets the rest.</summary>
    public int GetConnectedPeerCount()
    {
        foreach (string id in connectedPeers.Keys.ToArray())
            if (id == connectionPeerId || !connectedPeers[id].IsConnected) Forget(id);
        return connectedPeers.Count;
    }

    /// <summary>Other devices whose content stands where it belongs.</summary>
    public int GetCalibratedPeerCount() => connectedPeers.Count(peer => peer.Key != connectionPeerId && peer.Value.IsCalibrated);

    public bool GetAllPeersHaveDownloadedContent(int connectedPeerCount) =>
        Content.currentStation is { } station &&
        connectedPeers.Values.Count(peer => peer.DownloadedContentPerStation.Contains(station.stationID)) == connectedPeerCount;

    /// <summary>It has left, and its id may soon be another's.</summary>
    public void Forget(string peer)
    {
        questions.Forget(peer);
        if (connectedPeers.Remove(peer)) Tell($"Peer {peer} changed state to not connected");
    }

    public void ForgetAll()
    {
        foreach (string peer in connectedPeers.Keys.ToArray()) Forget(peer);
    }

    /// <summary>A new device learns at once where the tour stands.</summary>
    private void Greet(string peer)
    {
        if (connectionPeerId == "" || peer == "" || peer == connectionPeerId) return;
        bool isNew = !connectedPeers.ContainsKey(peer);
        HearFrom(peer);
        if (isNew) Hear(GuideQuestion.Everything, peer);
    }

    private PeerInfo HearFrom(string peer)
    {
        if (!connectedPeers.TryGetValue(peer, out var info))
        {
            connectedPeers[peer] = info = new PeerInfo();
            Tell($"Peer {peer} changed state to connected");
        }
        info.lastUpdated = new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds();
        return info;
    }
}
