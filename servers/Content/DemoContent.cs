using System.Security.Cryptography;
using System.Text;
using Lumavo.Engine;
using Newtonsoft.Json.Linq;

namespace Lumavo.ContentServer;

/// <summary>
/// Fills an empty server with the tour that ships with the guide: its media as files of an author, and the tour itself,
/// which then finds them here.
/// </summary>
internal sealed class DemoContent(MediaLibrary library, BackendApi backend, string edition)
{
    public const string Author = "author@lumavo.example";

    private const string Project = "demo", Database = "zozezizovudDatabase.json";

    private static readonly Dictionary<string, string> Folders = new()
    {
        ["pictures"] = "_Vista Images",
        ["videos"] = "_Videos",
        ["sounds"] = "_Audio",
        ["models"] = "_Object Prefabs",
    };

    /// <summary>Answers with the author's password.</summary>
    public string Add()
    {
        string own = library.GetOrAddFolder(Author, library.GetOrAddFolder(Project, null).id).id;
        var ids = new Dictionary<string, string>();
        foreach (var (source, name) in Folders)
            foreach (string file in Directory.EnumerateFiles(Path.Combine(edition, source)).Where(file => MediaLibrary.Accepts(Path.GetFileName(file))).Order(StringComparer.Ordinal))
            {
                string path = $"{source}/{Path.GetFileNameWithoutExtension(file)}", copy = library.NewPath();
                File.Copy(file, copy);
                ids[path] = library.Add(copy, Path.GetFileName(file), library.GetOrAddFolder(name, own).id, IdOf(path)).id;
            }

        var tour = JObject.Parse(File.ReadAllText(Path.Combine(edition, Database)));
        foreach (var text in tour.Descendants().OfType<JValue>().Where(value => value.Type == JTokenType.String))
            if (ids.TryGetValue((string)text!, out var id)) text.Value = id;
        foreach (var item in tour.Descendants().OfType<JObject>().Where(item => (string?)item["prefabPath"] is { Length: > 0 }))
        {
            // From here, plain models come as such; ready-made objects are bundles.
            item["gltfPath"] = item["prefabPath"];
            item["prefabPath"] = "";
        }
        tour["login"] = Author;
        backend.Write(Database, tour.ToString());
        backend.Write($"guides/{Author}/{Database}", tour.ToString());

        string password = Tokens.Make()[..8];
        backend.AddAccount(Author, password);
        return password;
    }

    /// <summary>The same on every machine, so that devices keep what they have fetched.</summary>
    private static string IdOf(string path) => new Guid(SHA256.HashData(Encoding.UTF8.GetBytes(path)).AsSpan(0, 16)).ToString();
}
