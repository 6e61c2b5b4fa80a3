namespace Lumavo.Network;

/// <summary>Brings files of the content server onto the device and makes assets of them.</summary>
internal sealed class CmsDownloads(CmsClient client)
{
    public const int LargestSide = 2048;

    private readonly CmsInfo infos = new(client);
    private readonly SharedLoads loads = new();
    private readonly BundleShelf bundles = new();

    public BundleShelf Bundles => bundles;

    public Task<Outcome<AssetDownloadResult>> Load<T>(string id, Action<float>? onProgress)
    {
        if (typeof(T) == typeof(Texture) || typeof(T) == typeof(Sprite) || typeof(T) == typeof(SmallPicture)) return Share("image", LoadImage);
        if (typeof(T) == typeof(AudioClip)) return Share("audio", LoadAudio);
        if (typeof(T) == typeof(VideoClip)) return Share("video", LoadVideo);
        if (typeof(T) == typeof(Template)) return Share("bundle", LoadBundle);
        if (typeof(T) == typeof(GltfModelType)) return Share("model", LoadModel);
        return Task.FromResult(Failed(UploadDownloadHandlerStatus.ParameterError, "Parameter is not a valid type"));

        Task<Outcome<AssetDownloadResult>> Share(string kind, Func<string, Action<float>, Task<Outcome<AssetDownloadResult>>> load) =>
            loads.Join($"{kind}/{id}", onProgress, progress => load(id, progress));
    }

    /// <summary>A small picture that the server makes. Its pixels are kept, so that it needs no decoding next time.</summary>
    public Task<Outcome<AssetDownloadResult>> LoadThumbnail(string id, Action<float>? onProgress) =>
        loads.Join($"thumbnail/{id}", onProgress, async progress =>
        {
            string path = CmsCache.Thumbnail(id);
            if (await PixelFile.Read(path) is { } known) return Picture(id, known);

            var answer = await client.Download(id, toPath: null, "&width=512&height=512&fit=inside&format=png&quality=90", progress);
            if (!answer.IsSuccess)
                return Failed(answer.Outcome == HttpOutcome.DataError ? UploadDownloadHandlerStatus.DataProcessingError : UploadDownloadHandlerStatus.NotFound,
                    $"{answer.Error}, {answer.Text}");
            if (await Decode(() => Texture.Decode(answer.Body)) is not { } texture)
                return Failed(UploadDownloadHandlerStatus.DataProcessingError, "The thumbnail is no picture");
            await PixelFile.Write(path, texture);
            return Picture(id, texture);
        });

    /// <summary>Whether the medium itself is here, not only its description.</summary>
    public async Task<bool> IsOnDevice(string id)
    {
        if (File.Exists(CmsCache.Metadata(CmsCache.Image(id))) && File.Exists(CmsCache.Image(id))) return true;
        if (File.Exists(CmsCache.Audio(id))) return true;
        if (!File.Exists(CmsCache.Info(id))) return false;
        string info = await Work.Run(() => File.ReadAllText(CmsCache.Info(id)));
        if (JsonAnswer.ReadData<CmsAssetBundleObject>(info) is { platform_ios: not "" } bundle) return File.Exists(CmsCache.Bundle(bundle.platform_ios));
        return JsonAnswer.ReadData<CMSFileObject>(info) is { } file && CmsCache.Media(file) is { } path && File.Exists(path);
    }

    private async Task<Outcome<AssetDownloadResult>> LoadImage(string id, Action<float> onProgress)
    {
        string path = CmsCache.Image(id), complete = CmsCache.Metadata(path);
        if (File.Exists(path) && File.Exists(complete))
        {
            if (await Decode(() => Texture.Load(path)) is { } known) return Picture(id, known);
            File.Delete(path);
            return Failed(UploadDownloadHandlerStatus.DataProcessingError, "Could not load image asset (too large or invalid format)");
        }

        var info = await infos.Get<CMSFileObject>(id, AssetInfoType.Asset);
        if (info.Result is not { } file)
            return Failed(UploadDownloadHandlerStatus.GenericError, info.Status == UploadDownloadHandlerStatus.DataProcessingError
                ? "Could not get info for image asset, not downloading image"
                : "Could not get info for vista, not downloading.");
        var answer = await client.Download(id, path, ScaleDown(file), onProgress);
        if (!answer.IsSuccess) return Failed(answer);

        if (Texture.Inspect(path) is { } size && Math.Max(size.Width, size.Height) > LargestSide)
        {
            File.Delete(path);
            return Failed(UploadDownloadHandlerStatus.DataProcessingError, "Image processing error (e.g. too large)");
        }
        if (await Decode(() => Texture.Load(path)) is not { } picture) return Failed(UploadDownloadHandlerStatus.GenericError, "Could not download image asset");
        await Work.Run(() => Files.Write(complete, PixelFile.Describe(id, picture)));
        return Picture(id, picture);
    }

    /// <summary>The server scales large pictures; of a size that it doesn't know, it serves the whole.</summary>
    private static string ScaleDown(CMSFileObject file)
    {
        if (file.width <= 0 || file.height <= 0) return "";
        int width = file.width, height = file.height;
        if (Math.Max(width, height) > LargestSide)
        {
            float factor = Math.Min((float)LargestSide / width, (float)LargestSide / height);
            (width, height) = ((int)(width * factor), (int)(height * factor));
        }
        return FormattableString.Invariant($"&fit=cover&width={Math.Max(1, width)}&height={Math.Max(1, height)}&quality=100");
    }

    private async Task<Outcome<AssetDownloadResult>> LoadAudio(string id, Action<float> onProgress)
    {
        string path = CmsCache.Audio(id);
        if (!File.Exists(path))
        {
            var info = await infos.Get<CMSFileObject>(id, AssetInfoType.Asset);
            if (!info.IsSuccess) return Failed(info.Status, "Could not get asset info");
            var answer = await client.Download(id, path, "", onProgress);
            if (!answer.IsSuccess) return Failed(answer);
        }
        try
        {
            var clip = await AudioClip.Load(path);
            clip.Name = id;
            return Result(id, result => result.audioClip = clip).GivenBackBy(clip.Destroy);
        }
        catch (Exception error) when (error is InvalidDataException or IOException)
        {
            File.Delete(path);
            return Failed(UploadDownloadHandlerStatus.GenericError, "Could not download audio clip");
        }
    }

    /// <summary>The player opens the file itself.</summary>
    private async Task<Outcome<AssetDownloadResult>> LoadVideo(string id, Action<float> onProgress)
    {
        var info = await infos.Get<CMSFileObject>(id, AssetInfoType.Asset);
        if (info.Result is not { } file)
            return Failed(UploadDownloadHandlerStatus.GenericError, "Could not get info for video asset, not downloading video");
        if (CmsCache.Media(file) is not { } path) return NoPlainName();

        string address = path;
        if (!File.Exists(path))
        {
            var answer = await client.Download(id, path, "", onProgress);
            if (!answer.IsSuccess) return Failed(answer);
            address = new Uri(path).AbsoluteUri;
        }
        return Result(id, result =>
        {
            result.videoPath = address;
            result.isTransparentVideo = file.transparent;
        });
    }

    private async Task<Outcome<AssetDownloadResult>> LoadModel(string id, Action<float> onProgress)
    {
        var info = await infos.Get<CMSFileObject>(id, AssetInfoType.Asset);
        if (info.Result is not { } file)
            return Failed(UploadDownloadHandlerStatus.GenericError, "Could not get info for gltf model, not downloading.");
        if (CmsCache.Media(file) is not { } path) return NoPlainName();

        if (!File.Exists(path))
        {
            var answer = await client.Download(id, path, "", onProgress);
            if (!answer.IsSuccess) return Failed(answer);
        }
        try
        {
            var model = await Gltf.Import(await Work.Run(() => File.ReadAllBytes(path)), Path.GetFileNameWithoutExtension(file.filename_download));
            return Result(id, result =>
            {
                result.sceneNode = model;
                result.isGltfModel = true;
            });
        }
        catch (Exception error) when (error is InvalidDataException or IOException)
        {
            Logger.LogToConsole($"The model can't be read: {error.Message}");
            return Failed(UploadDownloadHandlerStatus.GenericError, "Could not load gltf model");
        }
    }

    private async Task<Outcome<AssetDownloadResult>> LoadBundle(string id, Action<float> onProgress)
    {
        var item = await infos.Get<CmsAssetBundleObject>(id, AssetInfoType.AssetBundleItem);
        if (item.Result is not { } bundle)
            return item.Status == UploadDownloadHandlerStatus.DataProcessingError
                ? Failed(UploadDownloadHandlerStatus.GenericError, "Could not parse asset bundle")
                : Failed(item.Status, "Could not download asset bundle");
        string fileId = bundle.platform_ios;
        if (fileId == "") return Failed(UploadDownloadHandlerStatus.GenericError, "Could not get asset bundle uuid");
        if (!Files.IsPlainName(fileId)) return NoPlainName();

        var info = await infos.Get<CMSFileObject>(fileId, AssetInfoType.Asset);
        if (!info.IsSuccess && info.Status != UploadDownloadHandlerStatus.DataProcessingError)
            return Failed(UploadDownloadHandlerStatus.GenericError, "Could not get info for asset bundle, not downloading.");
        if (!bundles.Holds(fileId))
        {
            var answer = await Refresh(fileId, info.Result, onProgress);
            if (!answer.IsSuccess) return Failed(answer);
            if (!await bundles.Open(fileId, CmsCache.Bundle(fileId))) return Failed(UploadDownloadHandlerStatus.GenericError, "Could not load asset bundle");
        }
        if (bundles.Take(fileId) is not { } template)
            return Failed(UploadDownloadHandlerStatus.GenericError, "Could not load game objects from asset bundle");
        return Result(fileId, result => result.sceneNode = template).GivenBackBy(() => bundles.GiveBack(fileId));
    }

    /// <summary>Downloads the bundle's file unless the one on the device is as new as the server's.</summary>
    private async Task<Outcome> Refresh(string fileId, CMSFileObject? info, Action<float> onProgress)
    {
        string path = CmsCache.Bundle(fileId), stamp = CmsCache.Metadata(path);
        if (info != null && File.Exists(path) && File.Exists(stamp) && MomentOf(File.ReadAllText(stamp)) == MomentOf(info.modified_on)) return Outcome.Success;
        var answer = await client.Download(fileId, path, "", onProgress);
        if (!answer.IsSuccess) return File.Exists(path) ? Outcome.Success : Failed(answer);
        if (info != null) await Work.Run(() => Files.Write(stamp, info.modified_on));
        return Outcome.Success;

        static DateTime MomentOf(string text) =>
            DateTime.TryParse(text, System.Globalization.CultureInfo.InvariantCulture, System.Globalization.DateTimeStyles.AssumeUniversal, out var moment) ? moment : default;
    }

    /// <summary>None when there is no picture in it.</summary>
    private static async Task<Texture?> Decode(Func<Task<Texture>> read)
    {
        try { return await read(); }
        catch (Exception error) when (error is InvalidDataException or IOException)
        {
            Logger.LogToConsole($"A picture can't be read: {error.Message}");
            return null;
        }
    }

    private static AssetDownloadResult Picture(string id, Texture texture)
    {
        texture.Name = id;
        return Result(id, result => result.texture = texture).GivenBackBy(texture.Destroy);
    }

    private static AssetDownloadResult Result(string id, Action<AssetDownloadResult> fill)
    {
        var result = new AssetDownloadResult { isFromWebCMS = true, address = id };
        fill(result);
        return result;
    }

    private static Outcome<AssetDownloadResult> Failed(UploadDownloadHandlerStatus status, string message) =>
        Outcome<AssetDownloadResult>.Failure(status, message);

    private static Outcome<AssetDownloadResult> Failed(Outcome outcome) => Outcome<AssetDownloadResult>.Failure(outcome);

    private static Outcome<AssetDownloadResult> Failed(HttpAnswer answer) =>
        Failed(UploadDownloadHandlerStatus.GenericError, answer.Error ?? "Could not download file");

    private static Outcome<AssetDownloadResult> NoPlainName() =>
        Failed(UploadDownloadHandlerStatus.ParameterError, "The server gives the file a name that can't be used");
}
