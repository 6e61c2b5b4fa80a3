namespace Lumavo.General;

// Some stations are made to be visited together: the way there leads through a lobby.
public sealed partial class FlutterManager
{
    private static bool IsShared(StationRecord station) =>
        station is { useMultiUser: true, calibrationMode: not CalibrationMode.FreePlacement } && Global.multiUserViewController is not null;

    /// <summary>Without a line to others the visitor goes alone.</summary>
    private async Task EnterWithOthers(StationRecord station)
    {
        int own = way;
        var lobby = Global.multiUserViewController!;
        lobby.ShowConnecting(true);
        var line = await Global.networkManager.StartService();
        if (!GoesOn()) return;
        lobby.ShowConnecting(false);
        if (line.IsSuccess) lobby.HoldEntry();
        else Log.Warning(line.Message);
        bool hasEntered = await Visit.Enter(station);
        if (!GoesOn() || !line.IsSuccess) return;
        if (hasEntered) lobby.ShowView(Global.IsHost);
        else lobby.Close();

        // The line may also be given up because the program ends.
        bool GoesOn() => own == way && this.Exists();
    }

    private static void LeaveOthers() => Global.multiUserViewController?.Leave();
}
