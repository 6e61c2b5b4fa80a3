using System.Security.Cryptography;
using System.Text;
using Lumavo.Engine;
using Lumavo.Network;
using Newtonsoft.Json.Linq;

namespace Lumavo.ContentServer;

/// <summary>
/// Fills an empty server with the tour that ships with the guide: its media as files of an author, and the tour itself,
/// which then finds them here.
/// </summary>
internal sealed class DemoContent(MediaLibrary library, BackendApi backend, string edition)
{
    public const string Author = "author@lumavo.example";

    private const string Database = BackendRights.Database;

    private static readonly Dictionary<string, string> Folders = new()
    {
        ["pictures"] = "_Vista Images",
        ["videos"] = "_Videos",
        ["sounds"] = "_Audio",
        ["models"] = "_Object Prefabs",
    };

    /// <summary>Guides look only into the folder that bears the name of their edition.</summary>
    private readonly string project = (string?)JObject.Parse(File.ReadAllText(Path.Combine(edition, "configuration.json")))["projectName"] ?? "";

    private readonly Dictionary<string, string> ids = [];
    private readonly HashSet<string> bundles = [], transparentVideos = [];

    /// <summary>Answers with the author's password.</summary>
    public string Add()
    {
        var tour = JObject.Parse(File.ReadAllText(Path.Combine(edition, Database)));
        transparentVideos.UnionWith(tour.Descendants().OfType<JObject>().Where(item => (bool?)item["isAlphaPackedVideo"] == true).Select(item => (string?)item["videoPath"] ?? ""));

        string own = library.GetOrAddFolder(Author, library.GetOrAddFolder(project, null).id).id;
        foreach (var (source, name) in Folders.Where(entry => Directory.Exists(Path.Combine(edition, entry.Key))))
        {
            string folder = library.GetOrAddFolder(name, own).id;
            var files = Directory.EnumerateFileSystemEntries(Path.Combine(edition, source)).Where(file => MediaLibrary.Accepts(Path.GetFileName(file)));
            foreach (string file in files.Order(StringComparer.Ordinal)) AddMedium(file, $"{source}/{Path.GetFileNameWithoutExtension(file)}", folder);
        }

        foreach (var text in tour.Descendants().OfType<JValue>().Where(value => value.Type == JTokenType.String))
            if (ids.TryGetValue((string)text!, out var id)) text.Value = id;
        foreach (var item in tour.Descendants().OfType<JObject>().Where(item => (string?)item["prefabPath"] is { Length: > 0 } path && !bundles.Contains(path)))
        {
            // From here, plain models come as such.
            item["gltfPath"] = item["prefabPath"];
            item["prefabPath"] = "";
        }
        tour["login"] = Author;
        backend.Write(Database, tour.ToString());
        backend.Write($"{BackendRights.LoginFolders}/{Author}/{Database}", tour.ToString());

        string password = Tokens.Make()[..8];
        backend.AddAccount(Author, password);
        return password;
    }

    private void AddMedium(string file, string path, string folder)
    {
        string copy = library.NewPath();
        if (Directory.Exists(file)) Pack(file, copy);
        else File.Copy(file, copy);
        var medium = library.Add(copy, Path.GetFileName(file), folder, IdOf(path), isTransparent: transparentVideos.Contains(path));
        ids[path] = medium.id;
        if (!AssetExtensions.Bundles.Contains(AssetExtensions.Of(file))) return;
        string title = Path.GetFileNameWithoutExtension(file);
        ids[path] = library.AddBundle(medium, $"{project}/{Folders["models"]}/{title}", Author, IdOf(path + "/object")).id;
        bundles.Add(ids[path]);
    }

    /// <summary>Authors work in a bundle's folder; others get it as one file.</summary>
    private static void Pack(string folder, string file)
    {
        using var packed = File.Create(file);
        ContentBundle.Pack(folder, packed);
    }

    /// <summary>The same on every machine, so that devices keep what they have fetched.</summary>
    private static string IdOf(string path) => new Guid(SHA256.HashData(Encoding.UTF8.GetBytes(path)).AsSpan(0, 16)).ToString();
}
