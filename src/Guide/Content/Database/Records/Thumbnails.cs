using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json;

namespace Lumavo.General.Database.Records;

/// <summary>The picture that stands for an object in lists and on cards.</summary>
public sealed partial class SceneObjectRecord : IDisposable
{
    private const int Size = 512, AddressDigits = 8;
    private const string RefusedInKeys = "/\\:*?\"<>|";

    private Texture? thumbnail;
    private string? thumbnailKey;
    private Task<Texture?>? request;

    /// <summary>Set to use another one than the object's kind asks for.</summary>
    [JsonIgnore]
    public IGenerateThumbnail? ThumbnailGenerator { get; set; }

    /// <summary>
    /// An id may be a mere file name that others have too, and an object's address may change: both must fit before a
    /// stored picture is taken for this object's.
    /// </summary>
    private string CacheKey
    {
        get
        {
            string id = string.Concat(objectID.Select(letter => RefusedInKeys.Contains(letter) ? '_' : letter));
            string address = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(GetPathFromAssetType())))[..AddressDigits];
            return $"{id}_{address}_thumbnail";
        }
    }

    /// <summary>None when there is no picture of the object. Requests that come meanwhile share the answer.</summary>
    public Task<Texture?> GetThumbnail()
    {
        if (string.IsNullOrEmpty(GetPathFromAssetType())) return Task.FromResult<Texture?>(null);
        string key = CacheKey;
        if (thumbnailKey == key)
        {
            if (thumbnail.Exists()) return Task.FromResult<Texture?>(thumbnail);
            if (request is { IsCompleted: false } running) return running;
        }
        thumbnailKey = key;
        return request = Find(key);
    }

    /// <summary>Whoever shows the picture keeps it; it ends when nobody does.</summary>
    public void ReleaseThumbnailFromMemory() => thumbnail = null;

    public void Dispose() => ReleaseThumbnailFromMemory();

    private async Task<Texture?> Find(string key)
    {
        string address = GetPathFromAssetType();
        if (await Cache.GetFromCache(key) is { } known) return Keep(known);

        var picture = Global.Instance?.imageManager is { } images ? (await images.GetThumbnailFromFile(address, square: true)).texture : null;
        if (picture == null)
        {
            var generator = ThumbnailGenerator ?? ThumbnailGenerators.For(this);
            picture = await generator.GenerateThumbnail(address, Size, Size);
        }
        return picture == null ? null : Keep(await Cache.AddToCache(key, picture));

        Texture Keep(Texture found)
        {
            if (key == thumbnailKey) thumbnail = found;
            return found;
        }
    }
}

public sealed partial class SceneRecord
{
    /// <summary>That of its first object; none without objects.</summary>
    public Task<Texture?> GetThumbnail() => objects.Count == 0 ? Task.FromResult<Texture?>(null) : objects[0].GetThumbnail();
}

public sealed partial class StationRecord
{
    /// <summary>The chosen picture, or else that of its first scene.</summary>
    public async Task<Texture?> GetThumbnail() =>
        await thumbnailObject.GetThumbnail() ?? (scenes.Count == 0 ? null : await scenes[0].GetThumbnail());

    public void FreeCachedThumbnails()
    {
        foreach (var item in scenes.SelectMany(scene => scene.objects)) item.ReleaseThumbnailFromMemory();
    }
}
