using System.Security.Cryptography;
using System.Text;
using Lumavo.Network;
using Newtonsoft.Json.Linq;

namespace Lumavo.ContentServer;

/// <summary>
/// Fills an empty server with what ships with an edition: its media as files of an author, and the tour, if there is one,
/// which then finds them here.
/// </summary>
internal sealed class DemoContent(MediaLibrary library, BackendApi backend, Accounts accounts, Edition edition)
{
    public const string Author = "author@lumavo.example";

    private const string Database = BackendRights.Database;

    /// <summary>Where authors look for each kind.</summary>
    private static readonly (string Name, string[] Extensions)[] Folders =
    [
        ("_Vista Images", AssetExtensions.Images),
        ("_Videos", AssetExtensions.Videos),
        ("_Audio", [.. AssetExtensions.Audio, "wav", "aiff"]),
        ("_Object Prefabs", [.. AssetExtensions.Bundles, .. AssetExtensions.Models]),
    ];

    /// <summary>All that lies here is there to be placed, also what the tour doesn't use yet.</summary>
    private static readonly string[] MediaFolders = ["pictures", "videos", "sounds", "models"];

    private readonly Dictionary<string, string> ids = [];
    private readonly HashSet<string> bundles = [], transparentVideos = [];

    /// <summary>Answers with the author's password.</summary>
    public string Add()
    {
        var tour = edition.ReadTour() ?? [];
        var named = tour.Descendants().OfType<JValue>().Where(value => value.Type == JTokenType.String).ToList();
        transparentVideos.UnionWith(tour.Descendants().OfType<JObject>().Where(item => (bool?)item["isAlphaPackedVideo"] == true).Select(item => (string?)item["videoPath"] ?? ""));

        AddMedia([.. named.Select(text => (string)text!)]);
        foreach (var text in named)
            if (ids.TryGetValue((string)text!, out var id)) text.Value = id;
        foreach (var item in tour.Descendants().OfType<JObject>().Where(item => (string?)item["prefabPath"] is { Length: > 0 } path && !bundles.Contains(path)))
        {
            // From here, plain models come as such.
            item["gltfPath"] = item["prefabPath"];
            item["prefabPath"] = "";
        }
        if (tour.HasValues)
        {
            tour["login"] = Author;
            backend.Write(Database, tour.ToString());
            backend.Write($"{BackendRights.LoginFolders}/{Author}/{Database}", tour.ToString());
        }

        string password = Tokens.Make()[..8];
        accounts.Add(Author, password);
        return password;
    }

    private void AddMedia(HashSet<string> named)
    {
        // Guides look only into the folder that bears the name of their edition.
        string own = library.GetOrAddFolder(Author, library.GetOrAddFolder(edition.Project, null).id).id;
        var media = Directory.EnumerateFiles(edition.Folder, "*", SearchOption.AllDirectories)
            .Select(file => (File: file, Path: Path.ChangeExtension(Path.GetRelativePath(edition.Folder, file), null).Replace('\\', '/')))
            .Where(medium => MediaLibrary.Accepts(Path.GetFileName(medium.File)) && (named.Contains(medium.Path) || MediaFolders.Contains(medium.Path.Split('/')[0])));
        foreach (var (file, path) in media.OrderBy(medium => medium.File, StringComparer.Ordinal))
            if (Folders.FirstOrDefault(kind => kind.Extensions.Contains(AssetExtensions.Of(file))).Name is { } folder)
                AddMedium(file, path, folder, library.GetOrAddFolder(folder, own).id);
    }

    private void AddMedium(string file, string path, string folder, string folderId)
    {
        string copy = library.NewPath();
        File.Copy(file, copy);
        var medium = library.Add(copy, Path.GetFileName(file), folderId, IdOf(path), isTransparent: transparentVideos.Contains(path));
        ids[path] = medium.id;
        if (!AssetExtensions.Bundles.Contains(AssetExtensions.Of(file))) return;
        string title = Path.GetFileNameWithoutExtension(file);
        ids[path] = library.AddBundle(medium, $"{edition.Project}/{folder}/{title}", Author, IdOf(path + "/object")).id;
        bundles.Add(ids[path]);
    }

    /// <summary>The same on every machine, so that devices keep what they have fetched.</summary>
    private static string IdOf(string path) => new Guid(SHA256.HashData(Encoding.UTF8.GetBytes(path)).AsSpan(0, 16)).ToString();
}
