/*
 * Keeps count of who has arrived, in Location.calibratedUsers, and tells the group about it.
 * ReportArrival enters this visitor and sends a message; OnDataReceived enters the others. Nothing
 * here shows the scene: OnUpdate asks HaveAllArrived and calls Reveal.
 */
namespace Lumavo.General;

// In a group tour the scene shows itself on all devices together, when the last of them has arrived.
public sealed partial class SceneReveal : IUserStatusEvents
{
    /// <summary>
    /// Two arrivals among three connected users are not enough; a third arrival, or one waiting
    /// user's departure, completes the group.
    /// </summary>
    private static bool HaveAllArrived => Location.calibratedUsers.Count >= NetManager!.GetConnectedUsersCount();

    private static bool IsOnTheWay => AppStatus.Instance!.arState == AppStatus.ARState.directingToScene;

    private static PoiBehaviour? Panel => Global.poiPanel as PoiBehaviour;

    public void OnUserConnected(string userId) => Tell();

    public void OnUserDisconnected(string userId)
    {
        // Whoever has left must not count as arrived, or the rest would be complete too early.
        Location.calibratedUsers.Remove(userId);
        Tell();
    }

    protected override void OnDataReceived(ReceivedData networkEvent)
    {
        if (Serializer.GetByte() != (byte)NetTypes.UserCalibrated) return;
        // Entered by sender, so a repeated message counts once.
        Location.calibratedUsers[networkEvent.fromUserId] = true;
        Tell();
    }

    private void ReportArrival()
    {
        Serializer.Reset();
        Serializer.Add(NetTypes.UserCalibrated);
        Send(Serializer.GetBuffer());
        // Entered before the check below, so that the last to arrive isn't asked to wait.
        Location.calibratedUsers[GetLocalUserId()] = true;
        waitsForOthers = true;
        if (!HaveAllArrived) AskForPatience();
    }

    private static void AskForPatience()
    {
        Panel?.SetGroupModeUserIndicatorActive(true);
        // Comes after the indicator is switched on, since Tell fills in its text and may switch it
        // off again.
        Tell();
        Lumavo.AR.DirectionIndicator.HideDirectionIndicator();
    }

    private void FollowARState(AppStatus.ARState old, AppStatus.ARState now)
    {
        // Also for whom all others have left meanwhile.
        if (now == AppStatus.ARState.init) Panel?.SetGroupModeUserIndicatorActive(false);
        else if (!IsInLobby) return;
        else if (now != AppStatus.ARState.directingToScene) Tell();
        else if (!HaveAllArrived) AskForPatience();
    }

    /// <summary>The host reads how many have arrived; the others, that they must wait.</summary>
    private static void Tell()
    {
        if (!IsInLobby) return;
        if (Global.IsHost) Panel?.SetGroupModeUserIndicatorText($"<b>{Location.calibratedUsers.Count}</b>/{NetManager!.GetConnectedUsersCount()}", leftAligned: false);
        else if (IsOnTheWay) Panel?.SetGroupModeUserIndicatorText("Vardu.WaitingOnHost", leftAligned: true);
        else Panel?.SetGroupModeUserIndicatorActive(false);
    }
}
