/*
 * Loads large pictures and thumbnails as textures and keeps both on the device. A large picture is
 * stored as the server sent it, with a metadata file that marks it as checked and decoded;
 * LoadImage writes that mark last and IsHere asks for both files. A thumbnail is stored as bare
 * pixels through PixelFile. Both ways end in Picture, which names the texture and ties its
 * destruction to the giving back of the result.
 */
using static Lumavo.Network.CmsAnswer;

namespace Lumavo.Network;

/// <summary>Pictures of the content server: no larger than devices can show, and small ones for lists.</summary>
internal sealed class CmsPictures(CmsClient client, CmsInfo infos)
{
    private const int LargestSide = 2048;

    /// <summary>The large picture, whole and usable.</summary>
    public static bool IsHere(string id) => File.Exists(CmsCache.Image(id)) && File.Exists(CmsCache.Metadata(CmsCache.Image(id)));

    public async Task<Outcome<AssetDownloadResult>> LoadImage(string id, Action<float> onProgress)
    {
        string path = CmsCache.Image(id), complete = CmsCache.Metadata(path);
        if (IsHere(id))
        {
            // A kept picture that no longer decodes fails this request, but without its file
            // IsHere turns false and the next request downloads it anew.
            if (await Decode(() => Texture.Load(path)) is { } known) return Picture(id, known);
            File.Delete(path);
            return Failed(UploadDownloadHandlerStatus.DataProcessingError, "Could not load image asset (too large or invalid format)");
        }

        // No fileOf is given, so the description never counts as having its file here: the server
        // is asked with its usual patience, and the kept copy serves only if that brings nothing
        // readable.
        var info = await infos.Get<CMSFileObject>(id, AssetInfoType.Asset);
        if (info.Result is not { } file)
            return Failed(UploadDownloadHandlerStatus.GenericError, info.Status == UploadDownloadHandlerStatus.DataProcessingError
                ? "Could not get info for image asset, not downloading image"
                : "Could not get info for vista, not downloading.");
        var answer = await client.Download(id, path, ScaleDown(file), onProgress);
        if (!answer.IsSuccess) return Failed(answer);

        // The request for a smaller size is left out when the description has no dimensions, so
        // what arrived is measured before it is decoded. Exactly 2048 is still allowed; a file
        // that can't be measured goes on to Decode.
        if (Texture.Inspect(path) is { } size && Math.Max(size.Width, size.Height) > LargestSide)
        {
            File.Delete(path);
            return Failed(UploadDownloadHandlerStatus.DataProcessingError, "Image processing error (e.g. too large)");
        }
        if (await Decode(() => Texture.Load(path)) is not { } picture)
            return Damaged(file.filename_download, UploadDownloadHandlerStatus.GenericError, "Could not download image asset");
        // The mark comes after decoding. If the load ends before this, the picture file alone
        // doesn't count as here and is downloaded again.
        await Work.Run(() => DiskWrite.Spare(complete, PixelFile.Describe(id, picture)));
        return Picture(id, picture);
    }

    /// <summary>
    /// A small picture that the server makes. Its pixels are kept, so that it needs no decoding next time. Where the large one is
    /// here, no silent server holds up whoever wants to see it.
    /// </summary>
    public async Task<Outcome<AssetDownloadResult>> LoadThumbnail(string id, Action<float> onProgress)
    {
        string path = CmsCache.Thumbnail(id);
        if (await PixelFile.Read(path) is { } known) return Picture(id, known);

        bool isHere = IsHere(id);
        // Fails at once instead of waiting, since the large picture is here. Without it, the
        // request goes out even to a silent server, with its usual patience.
        if (isHere && client.IsSilent) return Failed(UploadDownloadHandlerStatus.NotFound, "The server doesn't answer");
        var answer = await client.GetThumbnail(id, onProgress, isHere ? CmsClient.ShortPatience : null);
        if (!answer.IsSuccess)
            return Failed(answer.Outcome == HttpOutcome.DataError ? UploadDownloadHandlerStatus.DataProcessingError : UploadDownloadHandlerStatus.NotFound,
                $"{answer.Error}, {answer.Text}");
        if (await Decode(() => Texture.Decode(answer.Body)) is not { } texture)
            return Failed(UploadDownloadHandlerStatus.DataProcessingError, "The thumbnail is no picture");
        await PixelFile.Write(path, texture);
        return Picture(id, texture);
    }

    /// <summary>The server scales large pictures; of a size that it doesn't know, it serves the whole.</summary>
    private static string ScaleDown(CMSFileObject file)
    {
        if (file.width <= 0 || file.height <= 0) return "";
        int width = file.width, height = file.height;
        if (Math.Max(width, height) > LargestSide)
        {
            // The smaller factor keeps both sides within the limit and the proportions intact:
            // 4096 by 3000 gives 0.5 and 0.68, so 0.5 is used and the result is 2048 by 1500.
            float factor = Math.Min((float)LargestSide / width, (float)LargestSide / height);
            (width, height) = ((int)(width * factor), (int)(height * factor));
        }
        // Rounding down can leave a side of a very narrow picture at 0: 8192 by 2 becomes 2048 by
        // 0, and is asked for as 2048 by 1.
        return FormattableString.Invariant($"&fit=cover&width={Math.Max(1, width)}&height={Math.Max(1, height)}&quality=100");
    }

    /// <summary>None when there is no picture in it.</summary>
    private static async Task<Texture?> Decode(Func<Task<Texture>> read)
    {
        // The await has to stay inside the try; returning the task itself would let its exceptions
        // pass the catch.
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
}
