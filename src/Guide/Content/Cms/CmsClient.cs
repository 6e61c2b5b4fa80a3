namespace Lumavo.Network;

/// <summary>What an asset's description is asked of.</summary>
public enum AssetInfoType
{
    Asset = 0,
    Folder = 1,
    AssetBundleItem = 2,
}

/// <summary>The requests that the content server understands, to the letter.</summary>
internal sealed class CmsClient
{
    /// <summary>Seconds for which a server that didn't answer isn't waited for again, where one can do without it.</summary>
    private const double Silence = 30;

    /// <summary>Seconds for a server that one could do without, since what it is asked about is here already.</summary>
    public const double ShortPatience = 5;

    /// <summary>Seconds that a list may take to come.</summary>
    private const double LongestListing = 20;

    /// <summary>Seconds that a server may take to make of a film what devices can play.</summary>
    private const double LongestConversion = 15 * 60;

    private readonly HashSet<string> gone = [];
    private double silentSince = double.NegativeInfinity;

    /// <summary>Somebody has asked for an asset that its author has deleted; raised once for each.</summary>
    public event Action<string>? OnAssetGone;

    /// <summary>The server has listed media of this edition. One that has none has lost them, or is another one: then nothing counts as deleted.</summary>
    public bool HasMedia { get; set; }

    /// <summary>It hasn't answered the last question, and that is not long ago.</summary>
    public bool IsSilent => Clock.RealTime - silentSince < Silence;

    /// <summary>It had no time for the last question, however often that was asked.</summary>
    public bool IsBusy { get; private set; }

    public bool IsGone(string id) => gone.Contains(id);

    private static string Root => $"{ContentServer.Origin}/cms/";

    private static string TokenQuery => $"access_token={Uri.EscapeDataString(ContentServer.Token)}";

    public static string AddressOf(string id) => $"{Root}assets/{Uri.EscapeDataString(id)}";

    /// <summary>None when the server doesn't answer; an answer that says nothing means no folders.</summary>
    public async Task<List<CmsFolderObject>?> GetFolders()
    {
        var answer = await Send(new("GET", $"{Root}folders/?{TokenQuery}&limit=-1") { Timeout = LongestListing });
        return answer.IsSuccess ? await Read<List<CmsFolderObject>>(answer) ?? [] : null;
    }

    /// <summary>The same list as an author sees it before an upload.</summary>
    public Task<List<CmsFolderObject>?> GetFoldersForUpload() => GetList<CmsFolderObject>(Signed("GET", "folders/?limit=-1"));

    public async Task<Outcome<List<CMSFileObject>>> GetFiles()
    {
        var answer = await Send(new("GET", $"{Root}files/?{TokenQuery}&limit=-1") { Timeout = LongestListing });
        if (!answer.IsSuccess) return Outcome<List<CMSFileObject>>.Failure(UploadDownloadHandlerStatus.NotFound, answer.Error ?? "");
        return await Read<List<CMSFileObject>>(answer) is { } files
            ? files
            : Outcome<List<CMSFileObject>>.Failure(UploadDownloadHandlerStatus.DataProcessingError, "The list of files can't be read");
    }

    public Task<List<CmsAssetBundleObject>?> GetBundles() => GetList<CmsAssetBundleObject>(Signed("GET", "items/assetbundles?limit=-1"));

    /// <param name="patience">Seconds to wait; none as long as it takes.</param>
    public async Task<HttpAnswer> GetInfo(string id, AssetInfoType type, double? patience = null)
    {
        const int notFound = 404;
        string kind = type switch
        {
            AssetInfoType.Asset => "files",
            AssetInfoType.Folder => "folders",
            AssetInfoType.AssetBundleItem => "items/assetbundles",
            _ => "assets",
        };
        var answer = await Send(new("GET", $"{Root}{kind}/{Uri.EscapeDataString(id)}?{TokenQuery}") { Timeout = patience });
        if (answer.IsSuccess) gone.Remove(id);
        else if (answer.Status == notFound && HasMedia && gone.Add(id)) OnAssetGone.Raise(id);
        return answer;
    }

    /// <summary>A small picture. Some servers scale only pictures, and would hand out a film whole.</summary>
    /// <param name="patience">Seconds to wait; none as long as it takes.</param>
    public Task<HttpAnswer> GetThumbnail(string id, Action<float>? onProgress, double? patience = null) =>
        Send(new("GET", $"{AddressOf(id)}?{TokenQuery}&width=512&height=512&fit=inside&format=png&quality=90")
        {
            LongestAnswer = 4 << 20, Progress = onProgress, Timeout = patience,
        });

    /// <summary>Into a file. The transformation is the end of the query, as the server reads it.</summary>
    public Task<HttpAnswer> Download(string id, string toPath, string transformation, Action<float>? onProgress) =>
        Send(new("GET", $"{AddressOf(id)}?{TokenQuery}{transformation}") { SaveTo = toPath, Progress = onProgress });

    public async Task<CmsFolderObject?> CreateFolder(string name, string parent)
    {
        string? place = parent == "" ? null : parent;
        var answer = await Send(Signed("POST", "folders") with { Json = Json.Write(new { name, parent = place }) });
        if (!answer.IsSuccess) Logger.LogToConsole($"Error creating folder: {answer.Error}");
        return answer.IsSuccess ? await Read<CmsFolderObject>(answer) : null;
    }

    public Task<HttpAnswer> Upload(string path, string folder, Action<long> onUploaded)
    {
        string name = Path.GetFileName(path), type = Mime.OfExtension(name);
        var file = new FormPart("file", FilePath: path, FileName: name, ContentType: type);
        return Send(type.Contains("video", StringComparison.Ordinal)
            ? new HttpCall("POST", $"{ContentServer.Origin}/vcon/uploader")
            {
                Form = [new("token", ContentServer.Token), new("folder", folder), file],
                LongestWork = LongestConversion,
                Uploaded = onUploaded,
            }
            : Signed("POST", "files") with
            {
                Form = [new("title", Path.GetFileNameWithoutExtension(name)), new("type", type), new("folder", folder), file],
                Uploaded = onUploaded,
            });
    }

    public Task<HttpAnswer> Delete(string id) => Send(Signed("DELETE", $"files/{Uri.EscapeDataString(id)}"));

    private static HttpCall Signed(string method, string path) =>
        new(method, Root + path) { Headers = { ["Authorization"] = $"Bearer {ContentServer.Token}" } };

    private async Task<List<T>?> GetList<T>(HttpCall call)
    {
        var answer = await Send(call);
        return answer.IsSuccess ? await Read<List<T>>(answer) : null;
    }

    private async Task<HttpAnswer> Send(HttpCall call)
    {
        if (ContentServer.Origin == null) return new(HttpOutcome.ConnectionError, 0, [], "No content server is configured", null);
        // Whoever takes an upload may say so in any way.
        var answer = await Http.SendPatiently(call with { RefusesPages = call.Form == null });
        bool isSilent = answer.Outcome == HttpOutcome.ConnectionError && Engine.Network.Connection != Connection.None;
        silentSince = isSilent ? Clock.RealTime : double.NegativeInfinity;
        IsBusy = answer.IsBusy;
        return answer;
    }

    /// <summary>Catalogues are long, so a worker reads them.</summary>
    private static Task<T?> Read<T>(HttpAnswer answer) where T : class => Work.Run(() => JsonAnswer.ReadData<T>(answer.Text));
}
