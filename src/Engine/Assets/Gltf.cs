using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>A 3D model read from a glTF or GLB file.</summary>
public static class Gltf
{
    private const int LargestPicture = 4096;

    /// <summary>Left-handed, largest side 1 m; every copy made from the template has nodes of its own.</summary>
    public static async Task<Template> Import(byte[] file, string name = "", Action<float>? progress = null, CancellationToken token = default)
    {
        void Tell(float share) => MainThread.Run(() => progress?.Invoke(share));

        var model = await Work.Run(() => GltfReader.Read(file, name, share => Tell(share * 0.5f), token), token);
        var pictures = new Texture[model.Images.Count];
        for (var i = 0; i < pictures.Length; i++)
        {
            var image = model.Images[i];
            pictures[i] = new Texture(await Work.Run(() => ImageFiles.Decode(image, LargestPicture), token), mipmaps: true);
            Tell(0.5f + 0.5f * (i + 1) / pictures.Length);
        }
        var template = new GltfTemplate(model, pictures);
        await template.Upload();
        return template.ToTemplate();
    }

    /// <summary>The same at once.</summary>
    internal static Template ImportNow(byte[] file, string name)
    {
        var model = GltfReader.Read(file, name, _ => { }, default);
        return new GltfTemplate(model, [.. model.Images.Select(image => new Texture(ImageFiles.Decode(image, LargestPicture), mipmaps: true))]).ToTemplate();
    }
}
