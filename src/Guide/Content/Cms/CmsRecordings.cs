/*
 * Loads sounds as decoded clips and videos as the place of a file. A sound is kept under its id,
 * so a kept one plays without its description. A video is kept under a name from its description,
 * so that is read first, from the device if the server is silent and the file is here.
 */
using static Lumavo.Network.CmsAnswer;

namespace Lumavo.Network;

/// <summary>Sounds and videos of the content server.</summary>
internal sealed class CmsRecordings(CmsClient client, CmsInfo infos)
{
    public async Task<Outcome<AssetDownloadResult>> LoadAudio(string id, Action<float> onProgress)
    {
        string path = CmsCache.Audio(id);
        if (!File.Exists(path))
        {
            var info = await infos.Get<CMSFileObject>(id, AssetInfoType.Asset);
            // Only the success of the description matters here; nothing is downloaded for an asset
            // that can't be described.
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
            // Deleted so that the next request downloads it again instead of failing on the same
            // file. The description is then read only for a name to report, with the id in its
            // place if there is none.
            File.Delete(path);
            string? name = (await infos.Get<CMSFileObject>(id, AssetInfoType.Asset)).Result?.filename_download;
            return Damaged(name ?? id, UploadDownloadHandlerStatus.GenericError, "Could not download audio clip");
        }
    }

    /// <summary>The player opens the file itself.</summary>
    public async Task<Outcome<AssetDownloadResult>> LoadVideo(string id, Action<float> onProgress)
    {
        var info = await infos.Get<CMSFileObject>(id, AssetInfoType.Asset, CmsCache.Media);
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
        // Nothing is decoded here, so a damaged video isn't noticed at this point.
        return Result(id, result =>
        {
            result.videoPath = address;
            result.isTransparentVideo = file.transparent;
        });
    }
}
