namespace Lumavo.General;

// In a group tour the host chooses the station; those who stand at the same one come along.
public sealed partial class StationVisit
{
    /// <summary>Enters from the map. A guide's command takes the group along and enters here as well; a guest waits for it.</summary>
    public Task<bool> EnterTogether(StationRecord station)
    {
        if (UserManager.CurrentPersona is Traveller) return Enter(station);
        var hasEntered = HasEntered;
        if (UserManager.CurrentPersona is Guide or Creator) Global.guideModeController.SyncedSetCurrentStation(station.stationID);
        return hasEntered;
    }

    /// <summary>Changes the station for the whole group. Who follows a host or a guide can't.</summary>
    public void ChangeStationTogether(string stationId)
    {
        if (!GroupRole.MaySteer) return;
        if (GroupRole.IsHost)
        {
            Serializer.Reset();
            Serializer.Add(NetTypes.StationSync);
            Serializer.Add(Content.currentStation?.stationID);
            Serializer.Add(stationId);
            Send(Serializer.GetBuffer());
        }
        // A story is told on the map; guests rest meanwhile.
        if (GroupRole.Leads && Find(stationId) is { isARStation: true }) Global.guideModeController.SyncedSetCurrentStation(stationId);
        else ChangeStation(stationId);
    }

    protected override void OnDataReceived(ReceivedData networkEvent)
    {
        switch ((NetTypes)Serializer.GetByte())
        {
            case NetTypes.StationSync when GroupRole.Follows(networkEvent):
                string from = Serializer.GetString(), to = Serializer.GetString();
                // Another message of the same kind has more to say, and isn't about stations.
                if (Serializer.GetRemaining().Count > 0) return;
                Global.sceneReveal.Cancel();
                if (from == Content.currentStation?.stationID) ChangeStation(to);
                break;
            case NetTypes.CloseAR when GroupRole.FollowsOrDid(networkEvent) && Calibration.IsAREnabled:
                Leave();
                break;
        }
    }

    /// <summary>When the host of a lobby leaves the camera, all do.</summary>
    private void TakeGroupAlong()
    {
        if (!GroupRole.IsHost || !Calibration.IsAREnabled) return;
        Serializer.Reset();
        Serializer.Add(NetTypes.CloseAR);
        Send(Serializer.GetBuffer());
    }
}
