namespace Lumavo.General.Database;

/// <summary>
/// Asks an author who puts the tools away or closes the editor whether others shall have what changed, and sends it.
/// Whatever stays is asked about again the next time.
/// </summary>
public sealed class SendingOffer(DatabaseManager database) : Component
{
    private const float ToastSeconds = 6;
    private const double LookForGuests = 1;

    private bool isBusy;

    private static Global Global => Global.Instance;

    protected override void OnEnabled()
    {
        EditToolbar.onHideToolbar += AskAfterTools;
        TimebaseManager.OnClosed += AskAfterEditor;
    }

    protected override void OnDisabled()
    {
        EditToolbar.onHideToolbar -= AskAfterTools;
        TimebaseManager.OnClosed -= AskAfterEditor;
    }

    /// <summary>Ends when all is sent, or when it stays here.</summary>
    public async Task Ask()
    {
        bool maySend = UserManager.CurrentLogin != null && UserManager.CurrentPersona.Can(Access.Timebase);
        if (isBusy || !maySend || !(database.dataChanged || database.termDataChanged)) return;
        isBusy = true;
        try
        {
            if (await ContentPopups.Ask("Popup.UploadDatabase.Title", "Popup.UploadDatabase.Message")) await Send();
        }
        finally
        {
            isBusy = false;
        }
    }

    /// <summary>Whoever goes on in the editor isn't done yet, nor who goes on in the camera view.</summary>
    private void AskAfterTools()
    {
        if (!TimebaseManager.IsShown()) Ask().Forget();
    }

    private void AskAfterEditor()
    {
        if (!EditToolbar.IsShown()) Ask().Forget();
    }

    private async Task Send()
    {
        if (!await Global.arWorldMapController.UploadAll()) return;
        Global.infoOverlay.ShowTerm("Toast.TourSent", Icon.Checkmark, timeout: ToastSeconds);
        if (!Global.settings.useMultipeerGuideSync) return;
        // A new tour takes the scene from guests who stand before it.
        while (Global.arCalibrationManager.IsAREnabled) await Clock.Delay(LookForGuests, token: Alive);
        await database.HandOver();
    }
}
