using Newtonsoft.Json.Linq;

namespace Lumavo.Vedir;

// The way to one's own phone: onto the server, and back as a code.
public sealed partial class VedirViewController
{
    private const string UploadFolder = "_Mixies";
    private const int MostListings = 5;
    private const double BetweenListings = 1;

    private static bool HasServer => UserManager.CurrentLogin is not null && UploadDownloadManager.GetCMSHandler() is not null;

    /// <summary>Without it no phone could open what a code leads to.</summary>
    private static bool LetsPhonesIn => ContentServer.ReadOnlyToken != "";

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
        string? link = await UploadVedir(capture.File!);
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

    /// <summary>Answers the address under which everybody who has it can fetch the file; none when it didn't get there.</summary>
    private static async Task<string?> UploadVedir(string file)
    {
        if (UploadDownloadManager.GetCMSHandler() is not { } server || !LetsPhonesIn || !Global.TestNetworkConnectivity()) return null;
        // All films in the album have the same name, and those of others may have it too.
        using var own = await Work.Run(() => new NamedCopy(file));
        var sent = await server.UploadAsset(own.File, UploadFolder, onProgress: null);
        if (!sent.IsSuccess)
        {
            Logger.LogToConsole($"Vedir upload failed: {sent.Status} {sent.Message}");
            return null;
        }
        string name = Path.GetFileNameWithoutExtension(own.File);
        for (int listing = 1; listing <= MostListings; listing++)
        {
            if (listing > 1) await Clock.Delay(BetweenListings);
            await UploadDownloadManager.ReloadFileList();
            var all = await UploadDownloadManager.LoadAllAssets();
            if (all.Result is not { } list)
            {
                Logger.LogToConsole($"Vedir upload failed: {all.Status} {all.Message}");
                return null;
            }
            var found = list.assets.FindLast(entry => entry.name == name && entry.remoteFilePath != "");
            if (found.remoteFilePath is { Length: > 0 } address) return $"{address}?access_token={Uri.EscapeDataString(ContentServer.ReadOnlyToken)}";
        }
        return null;
    }

    /// <summary>Tells those who wait elsewhere, such as the team's chat.</summary>
    private static async Task PostToSlackWebHook(string link)
    {
        if (!Settings.postToSlackOnVedirCapture || SettingAddress.Resolve(Settings.slackWebhookUrl) is not { } address) return;
        string text = Settings.leadingSlackMessage is { Length: > 0 } words ? $"{words} \n {link}" : link;
        var answer = await Http.Send(new("POST", address) { Json = new JObject { ["text"] = text }.ToString(Newtonsoft.Json.Formatting.None) });
        if (!answer.IsSuccess) Logger.LogToUI(Logger.LogType.Logic, $"Vedir posting to Slack failed with error: {answer.Error}");
    }

    /// <summary>The same file for a while under a name that no other has.</summary>
    private sealed class NamedCopy : IDisposable
    {
        private readonly string folder = Directory.CreateTempSubdirectory("lumavo-share-").FullName;

        public NamedCopy(string file) => System.IO.File.Copy(file, File = Path.Combine(folder, $"Vedir_{Guid.NewGuid():N}{Path.GetExtension(file)}"));

        public string File { get; }

        public void Dispose() => Directory.Delete(folder, recursive: true);
    }
}
