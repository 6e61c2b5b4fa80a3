namespace Lumavo.Network;

/// <summary>
/// A guest whose device can't open the camera, or who doesn't want to: it walks along, rests while the others look, and
/// nobody waits for it.
/// </summary>
public sealed class GuestWithoutCamera : Component
{
    public bool IsResting { get; private set; }

    private static Global Global => Global.Instance;

    private static bool IsRefusedForGood => Permissions.StateOf(DevicePermission.Camera) == PermissionState.DeniedForGood;

    protected override void OnStarted()
    {
        UserManager.OnPersonaChanged += Forget;
        Permissions.Changed += Follow;
    }

    protected override void OnDestroyed()
    {
        UserManager.OnPersonaChanged -= Forget;
        Permissions.Changed -= Follow;
    }

    /// <summary>The guest or the device has said no. Others than guests find their own way.</summary>
    public void Rest()
    {
        if (UserManager.CurrentPersona is not Guest) return;
        IsResting = true;
        Global.idleScreen.OfferCamera(true);
        Global.arSceneManager.TellStationIsComplete();
    }

    /// <summary>The guide opens a place. True for who rests meanwhile.</summary>
    public bool StaysBehind()
    {
        if (IsResting) Global.arSceneManager.TellStationIsComplete();
        return IsResting;
    }

    /// <summary>The guest wants to look after all, and comes to where the others are.</summary>
    public void ComeAlong()
    {
        if (IsRefusedForGood)
        {
            Permissions.OpenSettings();
            return;
        }
        Forget(UserManager.CurrentPersona);
        MultipeerManager.Instance!.SendSyncedCommand(TourCommandType.askForGuideSceneState, default, delay: 0, dontRunOnSelf: true);
    }

    private void Forget(Persona persona)
    {
        IsResting = false;
        Global.idleScreen.OfferCamera(false);
    }

    private void Follow(DevicePermission changed)
    {
        if (IsResting && changed == DevicePermission.Camera && Permissions.StateOf(changed) == PermissionState.Granted) ComeAlong();
    }
}
