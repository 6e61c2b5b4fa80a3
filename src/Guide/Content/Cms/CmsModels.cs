/*
 * Loads glTF models and asset bundles, keeping their files on the device. A model takes its
 * description, then its file, then an import. A bundle takes one more step: the item's description
 * names the file for the platform, which has a description of its own, and Refresh compares that
 * with a stamp beside the kept file. Opened bundles live on the shelf that CmsDownloads passes in,
 * where each successful Take is matched by a GiveBack.
 */
using static Lumavo.Network.CmsAnswer;

namespace Lumavo.Network;

/// <summary>What the content server has to be placed in a room: models and ready-made objects.</summary>
internal sealed class CmsModels(CmsClient client, CmsInfo infos, BundleShelf bundles)
{
    public async Task<Outcome<AssetDownloadResult>> LoadModel(string id, Action<float> onProgress)
    {
        var info = await infos.Get<CMSFileObject>(id, AssetInfoType.Asset, CmsCache.Media);
        if (info.Result is not { } file)
            return Failed(UploadDownloadHandlerStatus.GenericError, "Could not get info for gltf model, not downloading.");
        if (CmsCache.Media(file) is not { } path) return NoPlainName();

        // A model already here is used as it is; unlike a bundle's, its date isn't compared with
        // the server's.
        if (!File.Exists(path))
        {
            var answer = await client.Download(id, path, "", onProgress);
            if (!answer.IsSuccess) return Failed(answer);
        }
        // Only unreadable data and file errors are handled here, by deleting the file so that the
        // next request downloads it again. Other exceptions reach SharedLoads, which turns them
        // into a failed outcome.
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
            // The server may have a better one by the next request.
            File.Delete(path);
            Logger.LogToConsole($"The model can't be read: {error.Message}");
            return Damaged(file.filename_download, UploadDownloadHandlerStatus.GenericError, "Could not load gltf model");
        }
    }

    public async Task<Outcome<AssetDownloadResult>> LoadBundle(string id, Action<float> onProgress)
    {
        var item = await infos.Get<CmsAssetBundleObject>(id, AssetInfoType.AssetBundleItem, CmsCache.Bundle);
        if (item.Result is not { } bundle)
            return item.Status == UploadDownloadHandlerStatus.DataProcessingError
                ? Failed(UploadDownloadHandlerStatus.GenericError, "Could not parse asset bundle")
                : Failed(item.Status, "Could not download asset bundle");
        string fileId = bundle.platform_ios;
        if (fileId == "") return Failed(UploadDownloadHandlerStatus.GenericError, "Could not get asset bundle uuid");
        if (!Files.IsPlainName(fileId)) return NoPlainName();

        // An unreadable description doesn't stop the load: info.Result is then null, Refresh
        // downloads without comparing dates, and messages name the file by its id.
        var info = await infos.Get<CMSFileObject>(fileId, AssetInfoType.Asset, _ => CmsCache.Bundle(fileId));
        if (!info.IsSuccess && info.Status != UploadDownloadHandlerStatus.DataProcessingError)
            return Failed(UploadDownloadHandlerStatus.GenericError, "Could not get info for asset bundle, not downloading.");
        // A bundle that is open on the shelf is handed out without a look at the server's date; a
        // newer file is fetched only once the shelf no longer holds it.
        if (!bundles.Holds(fileId))
        {
            var answer = await Refresh(fileId, info.Result, onProgress);
            if (!answer.IsSuccess) return Failed(answer);
            if (!await bundles.Open(fileId, CmsCache.Bundle(fileId)))
            {
                File.Delete(CmsCache.Bundle(fileId));
                return Damaged(info.Result?.filename_download ?? fileId, UploadDownloadHandlerStatus.GenericError, "Could not load asset bundle");
            }
        }
        if (bundles.Take(fileId) is not { } template)
            return Failed(UploadDownloadHandlerStatus.GenericError, "Could not load game objects from asset bundle");
        // The result carries the file's id, not the item's, because the shelf knows the bundle by
        // that.
        return Result(fileId, result => result.sceneNode = template).GivenBackBy(() => bundles.GiveBack(fileId));
    }

    /// <summary>Downloads the bundle's file unless the one on the device is as new as the server's.</summary>
    private async Task<Outcome> Refresh(string fileId, CMSFileObject? info, Action<float> onProgress)
    {
        string path = CmsCache.Bundle(fileId), stamp = CmsCache.Metadata(path);
        // Moments are compared, not texts: 12:00+02:00 and 10:00Z on the same day count as equal.
        // Two texts without a readable date both give the default moment, so the kept file then
        // counts as current.
        if (info != null && File.Exists(path) && File.Exists(stamp) && CMSFileObject.MomentOf(File.ReadAllText(stamp)) == info.Modified) return Outcome.Success;
        var answer = await client.Download(fileId, path, "", onProgress);
        // An older file is better than none, so a failed download counts as success while one is
        // here.
        if (!answer.IsSuccess) return File.Exists(path) ? Outcome.Success : Failed(answer);
        // Written only after the download has succeeded. If it came first and the download failed,
        // the old file would pass for the new one.
        if (info != null) await Work.Run(() => DiskWrite.Spare(stamp, info.modified_on));
        return Outcome.Success;
    }
}
