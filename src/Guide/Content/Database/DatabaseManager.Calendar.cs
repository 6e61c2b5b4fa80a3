namespace Lumavo.General.Database;

/// <summary>Places open and close on their days while the program runs, without anybody changing the tour.</summary>
public sealed partial class DatabaseManager
{
    /// <summary>What was open then is what everybody shows.</summary>
    private DateTime lastLook = Clock.Now;

    /// <summary>
    /// Shows the tour as it is by now. Whoever is in a place, led by somebody else or editing isn't disturbed: they get to know
    /// at the first look after that.
    /// </summary>
    internal void FollowCalendar()
    {
        if (MapController.IsVisitorBusy || !GroupRole.MaySteer || TimebaseManager.IsShown()) return;
        var (before, now) = (lastLook, Clock.Now);
        lastLook = now;
        if (!stations.Exists(station => station.IsOpen(now) != station.IsOpen(before))) return;
        // The map then leads to one that is open.
        var content = Global.Instance.contentManager;
        if (content.currentStation?.IsOpen(now) == false) content.currentStation = null;
        OnTourEdited.Raise();
    }
}
