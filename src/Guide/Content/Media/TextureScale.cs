namespace Lumavo.UI;

/// <summary>Pictures in other sizes. Each operation answers with a new, readable texture and leaves the old one as it is.</summary>
public static class TextureScale
{
    public static Task<Texture> TextureGPUResize(Texture texture, int targetX, int targetY, bool mipmap = false) =>
        texture.Scale(targetX, targetY, mipmap);

    public static Task<Texture> DuplicateTexture(Texture source) => source.Scale(source.Width, source.Height, source.HasMipmaps);

    /// <summary>The rectangle is counted from the bottom left.</summary>
    public static async Task<Texture> CropGPU(Texture source, int x, int y, int width, int height)
    {
        // Other formats come as four bytes a pixel from the copy.
        if (!source.IsReadable || source.Format != TextureFormat.Rgba32) source = await DuplicateTexture(source);
        var (pixels, stride) = (source.Bytes, source.Width * 4);
        byte[] part = await Work.Run(() =>
        {
            var rows = new byte[width * height * 4];
            for (int row = 0; row < height; row++)
                pixels.AsSpan((y + row) * stride + x * 4, width * 4).CopyTo(rows.AsSpan(row * width * 4));
            return rows;
        });
        var cut = new Texture(width, height) { Name = source.Name };
        cut.SetBytes(part);
        cut.Apply();
        return cut;
    }
}
