using Lumavo.Network;

namespace Lumavo.General;

// In a group tour the host chooses the station; those who stand at the same one come along.
public sealed partial class StationVisit
{
    /// <summary>Changes the station for the whole group. Who follows a host can't.</summary>
    public void ChangeStationTogether(string stationId)
    {
        if (GroupRole.IsFollower) return;
        if (GroupRole.IsHost)
        {
            Serializer.Reset();
            Serializer.Add(NetTypes.StationSync);
            Serializer.Add(Global.Instance?.contentManager?.currentStation?.stationID);
            Serializer.Add(stationId);
            Send(Serializer.GetBuffer());
        }
        ChangeStation(stationId);
    }

    protected override void OnDataReceived(ReceivedData networkEvent)
    {
        if (!GroupRole.Follows(networkEvent) || Serializer.GetByte() != (byte)NetTypes.StationSync) return;
        string from = Serializer.GetString(), to = Serializer.GetString();
        // Another message of the same kind has more to say, and isn't about stations.
        if (Serializer.GetRemaining().Count > 0) return;
        Global.Instance!.currentLocationManager?.CancelReveal();
        if (from == Global.Instance.contentManager?.currentStation?.stationID) ChangeStation(to);
    }
}
