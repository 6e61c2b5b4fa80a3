namespace Lumavo.UI;

/// <summary>Small pictures that outlive the program, as PNG files in the data folder.</summary>
public static class Cache
{
    public const int MaxTextureSize = 512;

    public static string CachePath => Path.Combine(Files.DataFolder, "DataCache");

    /// <summary>Stores a picture, reduced if it is large, and answers with the one that was stored.</summary>
    public static async Task<Texture> AddToCache(string key, Texture texture)
    {
        if (!texture.IsReadable || Math.Max(texture.Width, texture.Height) > MaxTextureSize) texture = await Reduce(texture);
        await Work.Run(() => SaveToDisk(Path.Combine(CachePath, key), texture.EncodePng()));
        return texture;
    }

    /// <summary>None when nothing readable is stored under the key.</summary>
    public static async Task<Texture?> GetFromCache(string key)
    {
        string path = Path.Combine(CachePath, key);
        if (!File.Exists(path)) return null;
        try
        {
            var texture = await Texture.Load(path);
            texture.Compress();
            return texture;
        }
        catch (Exception error) when (error is InvalidDataException or IOException) { return null; }
    }

    /// <summary>Removes all pictures whose keys end so.</summary>
    public static Task RemoveFromCache(string endOfKeys) => Work.Run(() =>
    {
        if (!Directory.Exists(CachePath)) return;
        foreach (string path in Directory.GetFiles(CachePath, "*" + endOfKeys)) File.Delete(path);
    });

    /// <summary>Brings both sides to powers of two, cutting off what stands over, and then to the largest size.</summary>
    private static async Task<Texture> Reduce(Texture texture)
    {
        int width = NearestPowerOfTwo(texture.Width), height = NearestPowerOfTwo(texture.Height);
        if (width > texture.Width || height > texture.Height)
        {
            float up = Math.Max((float)width / texture.Width, (float)height / texture.Height);
            texture = await TextureScale.TextureGPUResize(texture, Round(up * texture.Width), Round(up * texture.Height));
        }
        if (width < texture.Width || height < texture.Height)
            texture = await TextureScale.CropGPU(texture, Round((texture.Width - width) / 2f), Round((texture.Height - height) / 2f), width, height);

        float down = (float)MaxTextureSize / Math.Max(width, height);
        if (down < 1) return await TextureScale.TextureGPUResize(texture, Math.Max(1, (int)(down * width)), Math.Max(1, (int)(down * height)));
        return texture.IsReadable ? texture : await TextureScale.DuplicateTexture(texture);
    }

    private static int Round(float value) => (int)MathF.Round(value, MidpointRounding.ToEven);

    private static int NearestPowerOfTwo(int value)
    {
        int above = (int)System.Numerics.BitOperations.RoundUpToPowerOf2((uint)value);
        return above - value <= value - above / 2 ? above : above / 2;
    }

    private static void SaveToDisk(string path, byte[] file)
    {
        if (File.Exists(path) && new FileInfo(path).Length == file.Length && File.ReadAllBytes(path).AsSpan().SequenceEqual(file)) return;
        DiskWrite.Spare(path, file);
    }
}
