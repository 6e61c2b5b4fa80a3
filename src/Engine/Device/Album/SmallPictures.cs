using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>Small pictures of picture files and films, made a few at a time: a page can ask for fifty at once.</summary>
internal static class SmallPictures
{
    private static readonly SemaphoreSlim Places = new(3);

    public static async Task<Texture> Of(string path, int largestSide, CancellationToken token)
    {
        var image = await Work.Run(() => Make(path, largestSide, token), token);
        var texture = new Texture(image, mipmaps: false) { Name = Path.GetFileName(path) };
        await Uploads.Finish(texture);
        return texture;
    }

    private static async Task<DecodedImage> Make(string path, int largestSide, CancellationToken token)
    {
        await Places.WaitAsync(token).ConfigureAwait(false);
        try
        {
            bool isFilm = Mime.Fits(Mime.OfExtension(path), ["video/*"]);
            return ImageFiles.Decode(isFilm ? VideoPicture.ReadFirst(path, token) : File.ReadAllBytes(path), largestSide);
        }
        finally
        {
            Places.Release();
        }
    }
}
