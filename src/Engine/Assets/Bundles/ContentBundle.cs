namespace Lumavo.Engine;

/// <summary>An archive of node trees and media; data only.</summary>
public sealed class ContentBundle : EngineObject
{
    private readonly BundleFiles files;
    private readonly BundleAssets assets;
    private readonly List<Node> copies = [];

    static ContentBundle() => Host.OnReset(Services.Clear);

    private ContentBundle(BundleFiles files, string name)
    {
        this.files = files;
        assets = new BundleAssets(files);
        Name = name;
        Templates = [.. files.Description.Templates.Select(Make)];
    }

    public string Name { get; }

    /// <summary>In the bundle's order; the first is the one delivered.</summary>
    public IReadOnlyList<Template> Templates { get; private set; }

    /// <summary>What wirings may call besides the bundle's own nodes: marked operations of the app, by name.</summary>
    public static Dictionary<string, object> Services { get; } = [];

    /// <summary>A packed file, or the folder that an author works in.</summary>
    public static Task<ContentBundle> Open(string path, CancellationToken token = default) => Open(() => BundleSource.Open(path), Path.GetFileName(path), token);

    public static Task<ContentBundle> Open(byte[] file, string name = "", CancellationToken token = default) =>
        Open(() => new BundleArchive(new MemoryStream(file, writable: false)), name, token);

    /// <summary>The same at once.</summary>
    internal static ContentBundle OpenNow(string path) =>
        new(BundleFiles.Read(() => BundleSource.Open(path), Path.GetFileName(path), default), Path.GetFileNameWithoutExtension(path));

    internal static ContentBundle OpenNow(byte[] file, string name) =>
        new(BundleFiles.Read(() => new BundleArchive(new MemoryStream(file, writable: false)), name, default), name);

    /// <summary>Writes an author's folder as the one file that others get.</summary>
    public static void Pack(string folder, Stream into) => BundleArchive.Pack(folder, into);

    private static async Task<ContentBundle> Open(Func<BundleSource> open, string name, CancellationToken token)
    {
        var bundle = new ContentBundle(await Work.Run(() => BundleFiles.Read(open, name, token), token), Path.GetFileNameWithoutExtension(name));
        await bundle.assets.Upload();
        return bundle;
    }

    /// <summary>Closes it; with its live objects if asked.</summary>
    public void Unload(bool withObjects)
    {
        if (withObjects)
        {
            foreach (var copy in copies)
                if (copy.Exists()) copy.Destroy();
            assets.Destroy();
        }
        Destroy();
    }

    private protected override void OnDestroyNow()
    {
        base.OnDestroyNow();
        Templates = [];
        if (!copies.Exists(copy => copy.Exists())) files.Dispose();
    }

    private Template Make(string id) => Template.Of(id, root =>
    {
        copies.RemoveAll(copy => !copy.Exists());
        copies.Add(root);
        BundleTree.Build(root, id, files.Description, assets);
    });
}
