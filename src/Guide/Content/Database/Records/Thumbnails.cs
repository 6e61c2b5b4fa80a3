using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json;

namespace Lumavo.General.Database.Records;

/// <summary>The picture that stands for an object in lists and on cards.</summary>
public sealed partial class SceneObjectRecord : IDisposable
{
    private const int Size = 512, AddressDigits = 8;
    private const string RefusedInKeys = "/\\:*?\"<>|";

    /// <summary>Whoever shows the picture keeps it. A tour may have thousands, and the disk has them all.</summary>
    private WeakReference<Texture>? thumbnail;

    private string? thumbnailKey;
    private Task<Texture?>? request;

    /// <summary>Set to use another one than the object's kind asks for.</summary>
    [JsonIgnore]
    public IGenerateThumbnail? ThumbnailGenerator { get; set; }

    /// <summary>
    /// An id may be a mere file name that others have too, an object's address may change, and the file there be replaced:
    /// all must fit before a stored picture is taken for this object's.
    /// </summary>
    private string CacheKey => string.Concat(objectID.Select(letter => RefusedInKeys.Contains(letter) ? '_' : letter)) + EndOfKeys(GetPathFromAssetType());

    /// <summary>The stored pictures of this medium go, whatever the objects were called that showed it.</summary>
    internal static Task ForgetThumbnails(string address) => Cache.RemoveFromCache(EndOfKeys(address));

    private static string EndOfKeys(string address)
    {
        byte[] source = Encoding.UTF8.GetBytes(address + string.Concat(LocalDownloadHandler.TimesOf(address)));
        return $"_{Convert.ToHexStringLower(SHA256.HashData(source))[..AddressDigits]}_thumbnail";
    }

    /// <summary>None when there is no picture of the object. Requests that come meanwhile share the answer.</summary>
    public Task<Texture?> GetThumbnail()
    {
        if (string.IsNullOrEmpty(GetPathFromAssetType())) return Task.FromResult<Texture?>(null);
        string key = CacheKey;
        if (thumbnailKey == key)
        {
            if (thumbnail != null && thumbnail.TryGetTarget(out var known) && known.Exists()) return Task.FromResult<Texture?>(known);
            if (request is { } running) return running;
        }
        thumbnailKey = key;
        var found = Find(key);
        request = found.IsCompleted ? null : found;
        return found;
    }

    public void ReleaseThumbnailFromMemory() => thumbnail = null;

    public void Dispose() => ReleaseThumbnailFromMemory();

    private async Task<Texture?> Find(string key)
    {
        Texture? found = null;
        try
        {
            return found = await Cache.GetFromCache(key) ?? await Make(key);
        }
        finally
        {
            if (key == thumbnailKey) (thumbnail, request) = (found == null ? null : new(found), null);
        }
    }

    /// <summary>From the file beside the asset, or else from the asset itself.</summary>
    private async Task<Texture?> Make(string key)
    {
        string address = GetPathFromAssetType();
        var picture = (await Global.Instance.imageManager.GetThumbnailFromFile(address, square: true)).texture;
        if (picture == null)
        {
            var generator = ThumbnailGenerator ?? ObjectKind.Of(this).Generator(this);
            picture = await generator.GenerateThumbnail(address, Size, Size);
        }
        return picture == null ? null : await Cache.AddToCache(key, picture);
    }
}

public sealed partial class SceneRecord
{
    /// <summary>That of its first object; none without objects.</summary>
    public Task<Texture?> GetThumbnail() => objects.Count == 0 ? Task.FromResult<Texture?>(null) : objects[0].GetThumbnail();

    /// <summary>By this lists know whether the picture is still the same.</summary>
    internal object PictureKey => objects.FirstOrDefault() ?? (object)this;
}

public sealed partial class StationRecord
{
    /// <summary>The chosen picture, or else that of its first scene.</summary>
    public async Task<Texture?> GetThumbnail()
    {
        if (await thumbnailObject.GetThumbnail() is { } chosen) return chosen;
        UploadDownloadManager.TellIfMissing(thumbnailObject.GetPathFromAssetType()).Forget();
        return scenes.Count == 0 ? null : await scenes[0].GetThumbnail();
    }

    /// <summary>By this lists know whether the picture is still the same.</summary>
    internal object PictureKey => thumbnailObject.GetPathFromAssetType() != "" ? thumbnailObject : scenes.FirstOrDefault()?.PictureKey ?? this;

    public void FreeCachedThumbnails()
    {
        foreach (var item in scenes.SelectMany(scene => scene.objects)) item.ReleaseThumbnailFromMemory();
    }
}
