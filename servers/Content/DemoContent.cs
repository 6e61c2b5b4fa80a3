using Lumavo.Network;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.ContentServer;

/// <summary>
/// Fills an empty server with what ships with an edition: its media as files of two authors and of all, and the tour, if
/// there is one, which then finds them here.
/// </summary>
internal sealed class DemoContent(MediaLibrary library, BackendApi backend, Accounts accounts, Edition edition)
{
    /// <summary>The tour's author, who may see and copy what others make, and one who only has the rights that everybody has.</summary>
    public const string Author = "author@lumavo.example", CoAuthor = "co-" + Author;

    private const string Common = "Common", AllRights = """{"isMasterLogin": true, "canCopyDBFromOtherLogins": true}""";

    private const string Database = BackendRights.Database, Objects = "_Object Prefabs", Videos = "_Videos", LoopingVideos = "_VideosLooping";

    /// <summary>Where authors look for each kind.</summary>
    private static readonly (string Name, string[] Extensions)[] Folders =
    [
        ("_Vista Images", AssetExtensions.Images),
        (Videos, AssetExtensions.Videos),
        ("_Audio", [.. AssetExtensions.Audio, "wav", "aiff"]),
        (Objects, [.. AssetExtensions.Bundles, .. AssetExtensions.Models]),
    ];

    /// <summary>All that lies here is there to be placed, also what the tour doesn't use yet.</summary>
    private static readonly string[] MediaFolders = ["pictures", "videos", "sounds", "models", .. Folders.Select(kind => kind.Name)];

    private readonly Dictionary<string, string> ids = [];
    private readonly HashSet<string> bundles = [], transparentVideos = [], loopingVideos = [];

    /// <summary>Answers with the new accounts.</summary>
    public (string Login, string Password)[] Add()
    {
        var tour = edition.ReadTour() ?? [];
        var named = tour.Descendants().OfType<JValue>().Where(value => value.Type == JTokenType.String).ToList();
        transparentVideos.UnionWith(VideosWith("isAlphaPackedVideo"));
        loopingVideos.UnionWith(VideosWith("isLooping"));

        AddMedia([.. named.Select(text => (string)text!)]);
        // Read for every edition, so that mistyped ones are told.
        var objects = tour.Descendants().OfType<JObject>().Where(item => TextOf(item, "prefabPath") is { Length: > 0 }).ToList();
        if (edition.AsksForMedia) NameByIds(named, objects);
        if (tour.HasValues)
        {
            tour["login"] = Author;
            backend.Write(Database, tour.ToString());
            backend.Write($"{BackendRights.LoginFolders}/{Author}/{Database}", tour.ToString());
        }

        backend.Write($"{BackendRights.LoginFolders}/{Author}/{BackendRights.Preferences}", AllRights);
        (string Login, string Password)[] authors = [(Author, Tokens.Make()[..8]), (CoAuthor, Tokens.Make()[..8])];
        foreach (var (login, password) in authors) accounts.Add(login, password);
        return authors;

        IEnumerable<string> VideosWith(string setting) =>
            tour.Descendants().OfType<JObject>().Where(item => Is(item, setting)).Select(item => TextOf(item, "videoPath") ?? "");
    }

    private static bool Is(JObject item, string setting) => ValueOf<bool?>(item, setting, "true or false") == true;

    private static string? TextOf(JObject item, string setting) => ValueOf<string>(item, setting, "a text in quotes");

    private static T? ValueOf<T>(JObject item, string setting, string kind)
    {
        try
        {
            return item.Value<T>(setting);
        }
        catch (Exception error) when (error is FormatException or InvalidCastException)
        {
            var value = item[setting]!;
            throw new ServerException($"The tour's {value.Path} should be {kind}, not {value.ToString(Formatting.None)}.");
        }
    }

    private void NameByIds(List<JValue> named, List<JObject> objects)
    {
        foreach (var text in named)
            if (ids.TryGetValue((string)text!, out var id)) text.Value = id;
        foreach (var item in objects.Where(item => !bundles.Contains(TextOf(item, "prefabPath")!)))
        {
            // From here, plain models come as such.
            item["gltfPath"] = item["prefabPath"];
            item["prefabPath"] = "";
        }
    }

    private void AddMedia(HashSet<string> named)
    {
        // Guides look only into the folder that bears the name of their edition.
        string project = library.GetOrAddFolder(edition.Project, null).id;
        foreach (var medium in edition.Media.Where(medium => named.Contains(medium.Path) || MediaFolders.Contains(medium.Name.Split('/')[0])))
        {
            if (Folders.FirstOrDefault(kind => kind.Extensions.Contains(AssetExtensions.Of(medium.Name))).Name is not { } folder) continue;
            if (folder == Videos && loopingVideos.Contains(medium.Path)) folder = LoopingVideos;
            // Without a tour, all authors begin alike.
            string owner = folder == Objects || named.Count == 0 ? Common : named.Contains(medium.Path) ? Author : CoAuthor;
            AddMedium(medium, $"{owner}/{folder}", library.GetOrAddFolder(folder, library.GetOrAddFolder(owner, project).id).id);
        }
    }

    private void AddMedium(EditionMedium medium, string folder, string folderId)
    {
        string copy = library.NewPath(), path = medium.Path;
        using (var from = medium.Open())
        using (var to = File.Create(copy)) from.CopyTo(to);
        var file = library.Add(copy, Path.GetFileName(medium.Name), folderId, ShippedMedia.IdOf(path), isTransparent: transparentVideos.Contains(path));
        ids[path] = file.id;
        if (!AssetExtensions.Bundles.Contains(AssetExtensions.Of(medium.Name))) return;
        ids[path] = library.AddBundle(file, $"{edition.Project}/{folder}/{Path.GetFileName(path)}", Author, ShippedMedia.IdOf(path + "/object")).id;
        bundles.Add(ids[path]);
    }
}
