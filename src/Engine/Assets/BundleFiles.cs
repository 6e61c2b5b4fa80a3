/*
 * Unpacks and decodes a bundle from its bytes. Read is the only way to get an instance: it reads
 * the description, checks the format, and then loads assets and models. Trouble with the archive,
 * the description or the format fails the whole bundle, whereas an InvalidDataException from a
 * single asset or model only leaves that one out. Videos go to a folder on disk that belongs to
 * the instance, so their paths in Assets hold only until Dispose.
 */
using System.Text;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>A model of a bundle with its decoded pictures.</summary>
internal sealed record BundleModel(GltfModel Model, DecodedImage[] Pictures);

/// <summary>What a bundle holds, unpacked and decoded on a worker, before anything is made of it.</summary>
internal sealed class BundleFiles : IDisposable
{
    private const int Format = 1;
    private const int LargestPicture = 4096;
    private const string DescriptionFile = "bundle.json", ModelFolder = "models/";

    /// <summary>Holds this run's videos; what an earlier run left there goes first.</summary>
    private static readonly Lazy<string> Unpacked = new(() =>
    {
        // Runs once, when the first video is unpacked and before this run has a folder of its own
        // there, so it can only remove what is older.
        var folder = Path.Combine(Host.Options.DataFolder, "unpacked");
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
        return folder;
    });

    /// <summary>
    /// This bundle's own folder; null until it unpacks a video, and again after Dispose.
    /// </summary>
    private string? unpacked;

    private BundleFiles(BundleDescription description) => Description = description;

    public BundleDescription Description { get; }

    /// <summary>By id: pictures, sounds, texts, and the paths of videos.</summary>
    public Dictionary<string, object> Assets { get; } = [];

    /// <summary>By file name, such as "door.glb".</summary>
    public Dictionary<string, BundleModel> Models { get; } = [];

    public static BundleFiles Read(byte[] file, CancellationToken stop)
    {
        try
        {
            using var archive = new BundleArchive(new MemoryStream(file, writable: false));
            var files = new BundleFiles(BundleDescription.Read(Encoding.UTF8.GetString(archive.Read(DescriptionFile))));
            if (files.Description.Format != Format) throw new InvalidDataException($"its format is {files.Description.Format}, not {Format}");
            files.ReadAll(archive, stop);
            return files;
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            // Callers need to expect just two outcomes of a failure: InvalidDataException with the
            // cause inside, or the cancellation, which passes unchanged.
            throw new InvalidDataException("The bundle can't be opened: " + error.Message, error);
        }
    }

    /// <summary>Removes what was unpacked for players that need files.</summary>
    public void Dispose()
    {
        if (unpacked != null) Directory.Delete(unpacked, recursive: true);
        unpacked = null;
    }

    private void ReadAll(BundleArchive archive, CancellationToken stop)
    {
        foreach (var (id, asset) in Description.Assets)
        {
            stop.ThrowIfCancellationRequested();
            Try($"asset \"{id}\"", () => Assets[id] = ReadAsset(archive.Read(asset.File), asset, stop));
        }
        // Only models that a node names are read, each once however many nodes use it. A
        // controller's "door.glb#Open" therefore finds its animation only if some node has
        // door.glb as its model.
        foreach (var name in Description.Nodes.Select(node => node.Model).OfType<string>().Distinct())
            Try($"model \"{name}\"", () => Models[name] = ReadModel(archive.Read(ModelFolder + name), name, stop));
    }

    private object ReadAsset(byte[] data, AssetEntry asset, CancellationToken stop) => asset.Kind switch
    {
        "texture" or "sprite" => ImageFiles.Decode(data, LargestPicture),
        "audio" => AudioClip.DecodeNow(data, Path.GetFileNameWithoutExtension(asset.File), stop),
        "text" => Encoding.UTF8.GetString(data),
        "video" => Unpack(data, Path.GetExtension(asset.File)),
        _ => throw new InvalidDataException($"there is no kind \"{asset.Kind}\""),
    };

    private static BundleModel ReadModel(byte[] data, string name, CancellationToken stop)
    {
        var model = GltfReader.Read(data, name, _ => { }, stop);
        return new BundleModel(model, [.. model.Images.Select(image => ImageFiles.Decode(image, LargestPicture))]);
    }

    /// <summary>
    /// Only the extension comes from the bundle; the name is made up, so two videos with the same
    /// file name don't collide.
    /// </summary>
    private string Unpack(byte[] data, string extension)
    {
        unpacked ??= Directory.CreateDirectory(Path.Combine(Unpacked.Value, Guid.NewGuid().ToString("N"))).FullName;
        var path = Path.Combine(unpacked, Guid.NewGuid().ToString("N") + extension);
        File.WriteAllBytes(path, data);
        return path;
    }

    /// <summary>One damaged file doesn't spoil the rest.</summary>
    private static void Try(string what, Action read)
    {
        // Catches InvalidDataException alone. A cancellation or any other error leaves ReadAll and
        // ends the reading of the bundle.
        try
        {
            read();
        }
        catch (InvalidDataException error)
        {
            Log.Warning($"A bundle's {what} is left out: {error.Message}");
        }
    }
}
