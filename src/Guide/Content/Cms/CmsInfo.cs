namespace Lumavo.Network;

/// <summary>Descriptions of single assets. The last one stays on the device for when the server can't be reached.</summary>
internal sealed class CmsInfo(CmsClient client)
{
    public async Task<Outcome<T>> Get<T>(string id, AssetInfoType type) where T : class
    {
        var text = await GetText(id, type);
        if (text.Result == null) return Outcome<T>.Failure(text);
        return JsonAnswer.ReadData<T>(text.Result) is { } info
            ? info
            : Outcome<T>.Failure(UploadDownloadHandlerStatus.DataProcessingError, "The description of the asset can't be read");
    }

    private async Task<Outcome<string>> GetText(string id, AssetInfoType type)
    {
        string copy = CmsCache.Info(id);
        var answer = await client.GetInfo(id, type);
        if (answer.IsSuccess)
        {
            if (answer.Body.Length == 0) return Outcome<string>.Failure(UploadDownloadHandlerStatus.GenericError, "The server says nothing about the asset");
            await Work.Run(() => DiskWrite.Spare(copy, answer.Body));
            return answer.Text;
        }
        string? known = await Work.Run(() => File.Exists(copy) ? File.ReadAllText(copy) : null);
        if (known == "")
        {
            Logger.LogToConsole("Error: asset info file is empty. Deleting.");
            File.Delete(copy);
        }
        return string.IsNullOrEmpty(known)
            ? Outcome<string>.Failure(UploadDownloadHandlerStatus.NotFound, answer.Error ?? "The server doesn't know the asset")
            : known;
    }
}
