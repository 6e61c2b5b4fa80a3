namespace Lumavo.Network;

/// <summary>Descriptions of single assets. The last one stays on the device for when the server can't be reached.</summary>
internal sealed class CmsInfo(CmsClient client)
{
    /// <param name="fileOf">Where the device keeps the asset of such a description. No silent server holds up what lies there.</param>
    public async Task<Outcome<T>> Get<T>(string id, AssetInfoType type, Func<T, string?>? fileOf = null) where T : class
    {
        string copy = CmsCache.Info(id);
        string? known = await Work.Run(() => File.Exists(copy) ? File.ReadAllText(copy) : null);
        if (known == "")
        {
            Logger.LogToConsole("Error: asset info file is empty. Deleting.");
            File.Delete(copy);
            known = null;
        }
        bool isHere = known != null && JsonAnswer.ReadData<T>(known) is { } description && File.Exists(fileOf?.Invoke(description));
        if (isHere && client.IsSilent) return Read<T>(known!);

        var answer = await client.GetInfo(id, type, isHere ? CmsClient.ShortPatience : null);
        // Some networks answer with a page of their own. Only what can be read takes the last one's place.
        if (answer.IsSuccess && Read<T>(answer.Text) is { IsSuccess: true } news)
        {
            await Work.Run(() => DiskWrite.Spare(copy, answer.Body));
            return news;
        }
        if (known != null) return Read<T>(known);
        if (!answer.IsSuccess) return Outcome<T>.Failure(UploadDownloadHandlerStatus.NotFound, answer.Error ?? "The server doesn't know the asset");
        return answer.Body.Length > 0 ? Read<T>(answer.Text) : Outcome<T>.Failure(UploadDownloadHandlerStatus.GenericError, "The server says nothing about the asset");
    }

    private static Outcome<T> Read<T>(string text) where T : class => JsonAnswer.ReadData<T>(text) is { } info
        ? info
        : Outcome<T>.Failure(UploadDownloadHandlerStatus.DataProcessingError, "The description of the asset can't be read");
}
