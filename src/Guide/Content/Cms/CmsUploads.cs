namespace Lumavo.Network;

/// <summary>Sends files to the folder that the server keeps for the user, and makes that folder if need be.</summary>
internal sealed class CmsUploads(CmsClient client)
{
    private const int MostAttempts = 4;
    private const double Pause = 1;

    public async Task<Outcome> Upload(string path, string? toFolder, Action<float>? onProgress)
    {
        onProgress?.Invoke(0);
        if (!File.Exists(path)) return Failed("File path is invalid");
        if (UserManager.CurrentLogin is not { } login) return Failed("No User is logged in");
        if ((toFolder ?? FolderFor(path)) is not { } folderName)
        {
            return Outcome.Failure(
                UploadDownloadHandlerStatus.UnsupportedFileType,
                "Could not determine target folder. Either none was specified or the file type is not supported.");
        }

        for (int attempt = 1; ; attempt++)
        {
            // Asked each time: a network's own page passes for an upload that has arrived, but never for a list of folders.
            if (await GetFolder(login, folderName) is { } folder && await Send(path, folder.id, onProgress)) return Outcome.Success;
            if (attempt == MostAttempts || client.IsBusy) return Failed("Could not upload file");
            await Clock.Delay(Pause);
        }
    }

    /// <summary>None for files that have no place.</summary>
    public static string? FolderFor(string path)
    {
        string extension = AssetExtensions.Of(path);
        if (AssetExtensions.Images.Contains(extension)) return "_Vista Images";
        if (AssetExtensions.Videos.Contains(extension)) return "_Videos";
        return AssetExtensions.Audio.Contains(extension) ? "_Audio" : null;
    }

    private async Task<bool> Send(string path, string folderId, Action<float>? onProgress)
    {
        float length = Math.Max(1, new FileInfo(path).Length);
        var answer = await client.Upload(path, folderId, sent => onProgress?.Invoke(Math.Min(1, sent / length)));
        if (!answer.IsSuccess) Logger.LogToConsole($"Upload failed: {answer.Error}");
        return answer.IsSuccess;
    }

    /// <summary>The project's folder holds one for each user, and that the named one. What is missing is made.</summary>
    private async Task<CmsFolderObject?> GetFolder(string login, string name)
    {
        if (await client.GetFoldersForUpload() is not { } folders) return null;
        var place = await FindOrCreate(Global.Instance.settings.projectName, "");
        if (place != null) place = await FindOrCreate(login, place.id);
        return place == null || name == login ? place : await FindOrCreate(name, place.id);

        async Task<CmsFolderObject?> FindOrCreate(string folder, string parent) =>
            folders.Find(known => known.name == folder && known.parent == parent) ?? await client.CreateFolder(folder, parent);
    }

    private static Outcome Failed(string message) => Outcome.Failure(UploadDownloadHandlerStatus.GenericError, message);
}
