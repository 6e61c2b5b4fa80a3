/*
 * Sends each request for an asset to the loader of its kind and joins requests for the same kind
 * and id while one is running. Load chooses by its type argument and LoadThumbnail goes straight
 * to the pictures, but both pass through the shared loads first, so later callers wait for the
 * answer already on its way. The loaders share one client and one source of descriptions.
 * IsOnDevice and Forget work on the device's files alone.
 */
namespace Lumavo.Network;

/// <summary>Brings files of the content server onto the device, each once however many ask for it, and makes assets of them.</summary>
internal sealed class CmsDownloads
{
    private readonly SharedLoads loads = new();
    private readonly CmsPictures pictures;
    private readonly CmsRecordings recordings;
    private readonly CmsModels objects;

    public CmsDownloads(CmsClient client)
    {
        var infos = new CmsInfo(client);
        pictures = new(client, infos);
        recordings = new(client, infos);
        objects = new(client, infos, Bundles);
    }

    public BundleShelf Bundles { get; } = new();

    public Task<Outcome<AssetDownloadResult>> Load<T>(string id, Action<float>? onProgress)
    {
        var kind = typeof(T);
        // These types share the key "picture/id", so a Sprite request that comes while a Texture
        // request runs joins it, and both get the same texture.
        if (kind == typeof(Texture) || kind == typeof(Sprite) || kind == typeof(SmallPicture)) return Share("picture", pictures.LoadImage);
        if (kind == typeof(AudioClip)) return Share("sound", recordings.LoadAudio);
        if (kind == typeof(VideoClip)) return Share("video", recordings.LoadVideo);
        if (kind == typeof(Template)) return Share("object", objects.LoadBundle);
        if (kind == typeof(GltfModelType)) return Share("model", objects.LoadModel);
        return Task.FromResult(CmsAnswer.Failed(UploadDownloadHandlerStatus.ParameterError, "Parameter is not a valid type"));

        Task<Outcome<AssetDownloadResult>> Share(string name, Func<string, Action<float>, Task<Outcome<AssetDownloadResult>>> load) =>
            loads.Join($"{name}/{id}", onProgress, progress => load(id, progress));
    }

    public Task<Outcome<AssetDownloadResult>> LoadThumbnail(string id, Action<float>? onProgress) =>
        loads.Join($"thumbnail/{id}", onProgress, progress => pictures.LoadThumbnail(id, progress));

    /// <summary>The server doesn't have it any more, and nothing may show it.</summary>
    public static Task Forget(CMSFileObject file) => Work.Run(() =>
    {
        foreach (string path in CmsCache.AllOf(file)) File.Delete(path);
    });

    /// <summary>Whether the medium itself is here, not only its description.</summary>
    public async Task<bool> IsOnDevice(string id)
    {
        if (CmsPictures.IsHere(id)) return true;
        if (File.Exists(CmsCache.Audio(id))) return true;
        if (!File.Exists(CmsCache.Info(id))) return false;
        string info = await Work.Run(() => File.ReadAllText(CmsCache.Info(id)));
        // Descriptions of both kinds lie under the same name. That of a plain file has no
        // platform_ios, which then stays "", so it falls through to the check for videos and
        // models.
        if (JsonAnswer.ReadData<CmsAssetBundleObject>(info) is { platform_ios: not "" } bundle) return File.Exists(CmsCache.Bundle(bundle.platform_ios));
        return JsonAnswer.ReadData<CMSFileObject>(info) is { } file && CmsCache.Media(file) is { } path && File.Exists(path);
    }
}
