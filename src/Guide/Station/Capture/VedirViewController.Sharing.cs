namespace Lumavo.Vedir;

// The way to one's own phone: onto the server, and back as a code.
public sealed partial class VedirViewController
{
    /// <summary>The visitor wants a code for what is shown.</summary>
    public void Share()
    {
        Global.firebaseHandler.VedirShareButtonAnalytics();
        if (shown is { IsSending: false, File: not null } capture) UploadVedirAndShowQRCode(capture).Forget();
    }

    /// <summary>Whatever goes wrong on the way, the capture is in the album then, and its code can follow.</summary>
    private async Task UploadVedirAndShowQRCode(Capture capture)
    {
        capture.IsSending = true;
        ShowSharing();
        string? link = await CaptureUpload.Send(capture.File!);
        capture.IsSending = false;
        capture.WasHeldUp = link is null;
        if (link is not null && !capture.IsInAlbum) PostToSlackWebHook(link).Forget();
        if (link is not null && shown == capture)
        {
            capture.WasCodeShown = true;
            ShowCode(CodePicture.Of(link));
        }
        else if (!capture.IsInAlbum) await AskAndKeep(capture);
        ShowSharing();
    }

    /// <inheritdoc cref="CaptureUpload.Announce"/>
    public static Task PostToSlackWebHook(string link) => CaptureUpload.Announce(link);
}
