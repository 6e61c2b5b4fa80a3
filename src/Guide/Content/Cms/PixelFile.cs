/*
 * Stores a texture as raw bytes and rebuilds it without decoding. Write puts the pixels in one
 * file and a JSON description in its metadata file; Read needs both and checks them against each
 * other before it fills a texture.
 */
namespace Lumavo.Network;

/// <summary>A texture's bare pixels in a file, with their size and format beside it.</summary>
internal static class PixelFile
{
    public static string Describe(string id, Texture texture) =>
        Json.Write(new Description(texture.Width, texture.Height, (int)texture.Format, id));

    /// <summary>None when the file or its description is missing or damaged.</summary>
    public static async Task<Texture?> Read(string path)
    {
        if (!File.Exists(path) || !File.Exists(CmsCache.Metadata(path))) return null;
        var (pixels, description) = await Work.Run(() => (File.ReadAllBytes(path), JsonAnswer.Read<Description>(File.ReadAllText(CmsCache.Metadata(path)))));
        // A value missing from the JSON arrives as 0, so a description without width or height is
        // turned down here.
        if (description is not { width: > 0, height: > 0 } known || !Enum.IsDefined((TextureFormat)known.format)) return null;
        var texture = new Texture(known.width, known.height, (TextureFormat)known.format);
        // The size and format decide how many bytes the texture holds; a file cut short or of
        // another size is refused before its bytes are set.
        if (texture.Bytes.Length != pixels.Length) return null;
        texture.SetBytes(pixels);
        texture.Apply();
        return texture;
    }

    public static Task Write(string path, Texture texture)
    {
        byte[] pixels = texture.Bytes;
        string description = Describe(texture.Name, texture);
        return Work.Run(() =>
        {
            DiskWrite.Spare(path, pixels);
            DiskWrite.Spare(CmsCache.Metadata(path), description);
        });
    }

    private sealed record Description(int width, int height, int format, string originalFilename);
}
