namespace Lumavo.General.Database;

/// <summary>
/// Asks an author who puts the tools away or closes the editor whether others shall have what changed, and sends it.
/// Whatever stays is asked about again the next time. Without a server there is nobody to send it to but the guests of a group.
/// </summary>
public sealed class SendingOffer(DatabaseManager database) : Component
{
    private const float ToastSeconds = 6;
    private const double Patience = 3;

    /// <summary>Whose question or sending isn't over yet. The next author needn't wait for it.</summary>
    private string? busyAuthor;

    /// <summary>What the guests have, where nothing tells that it was sent.</summary>
    private UnsentWork? handedOver;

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

    /// <summary>Ends when all is sent, and guests of a group have it, too, or when it stays here.</summary>
    public async Task Ask()
    {
        string? author = UserManager.CurrentLogin;
        bool maySend = author != null && author != busyAuthor && UserManager.CurrentPersona.Can(Access.Timebase);
        if (!maySend || !(database.dataChanged || database.termDataChanged)) return;
        busyAuthor = author;
        bool isForGuests;
        try { isForGuests = !Global.firebaseHandler.HasServer || await Send(); }
        finally { if (busyAuthor == author) busyAuthor = null; }
        if (isForGuests && Global.settings.useMultipeerGuideSync) await HandOver();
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

    /// <summary>With the saved maps of its places, where the edition has such.</summary>
    private static async Task<bool> Send()
    {
        if (!await ContentPopups.Ask("Popup.UploadDatabase.Title", "Popup.UploadDatabase.Message")) return false;
        var notice = Timers.After(Patience, () => Global.infoOverlay.ShowTerm("Toast.TourOnItsWay", timeout: ToastSeconds), real: true);
        bool isSent = await Global.arWorldMapController.UploadAll();
        notice.Abort();
        if (!isSent) return false;
        Global.infoOverlay.ShowTerm("Toast.TourSent", Icon.Checkmark, timeout: ToastSeconds);
        return true;
    }

    private async Task HandOver()
    {
        if (ReferenceEquals(handedOver, database.Unsent)) return;
        // At once, for tools and editor may be put away together.
        handedOver = database.Unsent;
        // By its moment guests know that it is a new one.
        if (!Global.firebaseHandler.HasServer) await database.SaveFile(updateTimestamp: true);
        await database.HandOver();
    }
}
