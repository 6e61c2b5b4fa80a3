using Newtonsoft.Json.Linq;

namespace Lumavo.Vedir;

/// <summary>Brings what was taken onto the server, from where a code leads to it.</summary>
internal static class CaptureUpload
{
    private const string UploadFolder = "_Mixies";
    private const int MostListings = 5;
    private const double BetweenListings = 1;

    public static bool HasServer => UserManager.CurrentLogin is not null && UploadDownloadManager.GetCMSHandler() is not null;

    /// <summary>Without it no phone could open what a code leads to.</summary>
    public static bool LetsPhonesIn => ContentServer.ReadOnlyToken != "";

    /// <summary>Answers the address under which everybody who has it can fetch the file; none when it didn't get there.</summary>
    public static async Task<string?> Send(string file)
    {
        if (UploadDownloadManager.GetCMSHandler() is not { } server || !LetsPhonesIn || !Global.TestNetworkConnectivity()) return null;
        // All films in the album have the same name, and those of others may have it too.
        using var own = await Work.Run(() => NamedCopy.Of(file));
        if (own is null) return null;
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
    public static async Task Announce(string link)
    {
        var settings = Global.Instance.settings;
        if (!settings.postToSlackOnVedirCapture || SettingAddress.Resolve(settings.slackWebhookUrl) is not { } address) return;
        string text = settings.leadingSlackMessage is { Length: > 0 } words ? $"{words} \n {link}" : link;
        var answer = await Http.Send(new("POST", address) { Json = new JObject { ["text"] = text }.ToString(Newtonsoft.Json.Formatting.None) });
        if (!answer.IsSuccess) Logger.LogToUI(Logger.LogType.Logic, $"Vedir posting to Slack failed with error: {answer.Error}");
    }

    /// <summary>The same file for a while under a name that no other has.</summary>
    private sealed class NamedCopy : IDisposable
    {
        private readonly string folder = Directory.CreateTempSubdirectory("lumavo-share-").FullName;

        private NamedCopy(string extension) => File = Path.Combine(folder, $"Vedir_{Guid.NewGuid():N}{extension}");

        public string File { get; }

        /// <summary>None where there is no room, or somebody has thrown the file out of the album meanwhile.</summary>
        public static NamedCopy? Of(string file)
        {
            NamedCopy? copy = null;
            try
            {
                copy = new(Path.GetExtension(file));
                System.IO.File.Copy(file, copy.File);
                return copy;
            }
            catch (Exception refusal) when (refusal is IOException or UnauthorizedAccessException)
            {
                Logger.LogToConsole($"Vedir upload failed: {refusal.Message}");
                copy?.Dispose();
                return null;
            }
        }

        public void Dispose() => Directory.Delete(folder, recursive: true);
    }
}
