/*
 * Reads a bundle from an archive or folder into memory, without making textures or materials yet.
 * Read parses the description, checks its format, lets ReadAll decode assets and models, and then
 * looks for nodes whose parent is missing. Everything is taken from the source before Read
 * returns, because the source is closed there; videos alone go to disk, and Assets holds their
 * paths. Damaged single files pass through Try and become faults, while other errors refuse the
 * whole bundle. The owner calls Dispose once nothing plays the videos any more.
 */
using System.Text;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>A model of a bundle with its decoded pictures.</summary>
internal sealed record BundleModel(GltfModel Model, DecodedImage[] Pictures);

/// <summary>What a bundle holds, unpacked and decoded on a worker, before anything is made of it.</summary>
internal sealed class BundleFiles : IDisposable
{
    /// <summary>
    /// The slash belongs to the value: ReadAll cuts off exactly this length, so "media/wood.png"
    /// gets the id "wood.png".
    /// </summary>
    public const string DescriptionFile = "bundle.json", MediaFolder = "media/";

    private const int Format = 1;
    /// <summary>
    /// In pixels for each side.
    /// </summary>
    private const int LargestPicture = 4096;
    private const string ModelFolder = "models/";

    /// <summary>
    /// Used to guess the kind of files in media/ and to offer names for a wrong kind. Entries under
    /// assets in the description state their kind themselves.
    /// </summary>
    private static readonly (string Kind, string[] Extensions)[] Kinds =
    [
        ("texture", [".png", ".jpg", ".jpeg", ".webp"]),
        ("audio", [".ogg", ".wav", ".mp3", ".aiff", ".aif", ".m4a", ".aac"]),
        ("video", ResourceKind.Video),
        ("text", [".txt", ".csv", ".json", ".md"]),
    ];

    /// <summary>Holds this run's videos; what an earlier run left there goes first.</summary>
    private static readonly Lazy<string> Unpacked = new(() =>
    {
        // Runs once per process, when the first video is unpacked. Clearing at each bundle would
        // delete the videos of others still open.
        var folder = Path.Combine(Host.Options.DataFolder, "unpacked");
        if (Directory.Exists(folder)) Directory.Delete(folder, recursive: true);
        return folder;
    });

    /// <summary>
    /// By file and kind together, so several ids for one file share one decoded object. The same
    /// picture as "texture" and as "sprite" is decoded twice.
    /// </summary>
    private readonly Dictionary<string, object> decoded = [];
    /// <summary>
    /// This bundle's own folder; null until it has a video.
    /// </summary>
    private string? unpacked;

    private BundleFiles(BundleDescription description, BundleFaults faults) => (Description, Faults) = (description, faults);

    public BundleDescription Description { get; }

    public BundleFaults Faults { get; }

    /// <summary>By id, and those in media/ by their names there: pictures, sounds, texts, and the paths of videos.</summary>
    public Dictionary<string, object> Assets { get; } = [];

    /// <summary>By file name, such as "door.glb".</summary>
    public Dictionary<string, BundleModel> Models { get; } = [];

    /// <param name="open">Opens the archive or folder.</param>
    /// <param name="name">What authors call the bundle.</param>
    public static BundleFiles Read(Func<BundleSource> open, string name, CancellationToken stop)
    {
        try
        {
            // Closed on leaving, also after an error, so nothing in the result may read from it
            // later.
            using var source = open();
            var faults = new BundleFaults(name);
            var files = new BundleFiles(BundleDescription.Read(Encoding.UTF8.GetString(source.Read(DescriptionFile)), faults), faults);
            // A description that names no format has 0 and is refused as well.
            if (files.Description.Format != Format) throw new InvalidDataException($"its format is {files.Description.Format}, not {Format}");
            files.ReadAll(source, stop);
            // Only after ReadAll, since parts of models count as parents and are known only once
            // the models are read.
            files.LookForLostNodes();
            return files;
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            // Callers get one type of exception for whatever makes the bundle unreadable, with the
            // cause inside; cancellation passes through as it is.
            throw new InvalidDataException("The bundle can't be opened: " + error.Message, error);
        }
    }

    /// <summary>Removes what was unpacked for players that need files.</summary>
    public void Dispose()
    {
        // Setting the field to null makes a second call harmless. Decoded pictures, sounds and
        // texts aren't touched.
        if (unpacked != null) Directory.Delete(unpacked, recursive: true);
        unpacked = null;
    }

    private void ReadAll(BundleSource source, CancellationToken stop)
    {
        // Files in media/ come first, so an entry of the description with the same id replaces
        // them. If that entry can't be read, the one from media/ stays.
        var media = source.Names.Where(name => name.StartsWith(MediaFolder, StringComparison.Ordinal) && KindOf(name) != null);
        foreach (var name in media) AddAsset(name[MediaFolder.Length..], name, KindOf(name)!, 0);
        foreach (var (id, asset) in Description.Assets) AddAsset(id, asset.File, asset.Kind, asset.Line);
        // Models that nodes want stand before those merely present, because DistinctBy keeps the
        // first of each name: a fault then points to the node's line instead of 0. Models that no
        // node wants are read too, since addresses such as "door.glb#Open" can refer to them.
        var wanted = Description.Nodes.Where(node => node.Model != null).Select(node => (Name: node.Model!, node.Line));
        var present = source.Names.Where(name => name.StartsWith(ModelFolder, StringComparison.Ordinal)).Select(name => (Name: name[ModelFolder.Length..], Line: 0));
        foreach (var (name, line) in wanted.Concat(present).DistinctBy(model => model.Name))
            Try(line, $"The model \"{name}\"", () => Models[name] = ReadModel(source, name, stop));

        void AddAsset(string id, string file, string kind, int line)
        {
            stop.ThrowIfCancellationRequested();
            // Assigned only after reading succeeds, so a failed file leaves no entry.
            Try(line, $"\"{file}\"", () => Assets[id] = decoded.GetValueOrDefault(file + kind) ?? (decoded[file + kind] = ReadAsset(source, file, kind, stop)));
        }
    }

    /// <summary>
    /// Letter case doesn't matter: "Door.PNG" is a texture. Without a match Array.Find returns the
    /// empty tuple, whose Kind is null, and ReadAll passes over the file.
    /// </summary>
    private static string? KindOf(string file) =>
        Array.Find(Kinds, kind => kind.Extensions.Contains(Path.GetExtension(file), StringComparer.OrdinalIgnoreCase)).Kind;

    /// <summary>
    /// An unknown kind costs only this asset, as Try catches the exception. For "textur" the fault
    /// ends with: Is it "texture"?
    /// </summary>
    private object ReadAsset(BundleSource source, string file, string kind, CancellationToken stop) => kind switch
    {
        "texture" or "sprite" => Decode(source, source.Read(file)),
        "audio" => DecodeSound(source, file, stop),
        "text" => Encoding.UTF8.GetString(source.Read(file)),
        "video" => Unpack(source.Read(file), Path.GetExtension(file)),
        _ => throw new InvalidDataException($"there is no kind \"{kind}\".{BundleFaults.Offer(kind, Kinds.Select(known => known.Kind))}"),
    };

    private static BundleModel ReadModel(BundleSource source, string name, CancellationToken stop)
    {
        var model = GltfReader.Read(source.Read(ModelFolder + name), name, _ => { }, stop);
        // Pictures[i] belongs to Images[i]. The array is finished before the model is stored, so a
        // picture that throws keeps the whole model out.
        return new BundleModel(model, [.. model.Images.Select(image => Decode(source, image))]);
    }

    private static DecodedImage Decode(BundleSource source, byte[] file)
    {
        // Counts the unpacked size with the source before decoding, at 4 bytes a pixel and with
        // each side capped: 8192 × 2048 counts as 4096 × 2048, which is 33,554,432 bytes.
        if (ImageFiles.Inspect(new MemoryStream(file, writable: false)) is { } size)
            source.Use(4L * Math.Min(size.Width, LargestPicture) * Math.Min(size.Height, LargestPicture));
        return ImageFiles.Decode(file, LargestPicture);
    }

    private static AudioClip DecodeSound(BundleSource source, string file, CancellationToken stop)
    {
        var clip = AudioClip.DecodeNow(source.Read(file), Path.GetFileNameWithoutExtension(file), stop);
        // The cast comes first so that the product is reckoned as long: 300,000,000 samples in 2
        // channels take 2,400,000,000 bytes, more than an int holds.
        source.Use((long)clip.Samples * clip.Channels * sizeof(float));
        return clip;
    }

    private string Unpack(byte[] data, string extension)
    {
        // Asking for Unpacked.Value clears the leftovers before the first folder is made. Each
        // bundle gets a random folder, so Dispose can delete it without touching others.
        unpacked ??= Directory.CreateDirectory(Path.Combine(Unpacked.Value, Guid.NewGuid().ToString("N"))).FullName;
        // Only the extension comes from the bundle; the random name keeps files of the same name
        // apart.
        var path = Path.Combine(unpacked, Guid.NewGuid().ToString("N") + extension);
        File.WriteAllBytes(path, data);
        return path;
    }

    /// <summary>What hangs on nothing is never built, and nobody would know why.</summary>
    private void LookForLostNodes()
    {
        // A node "front" with the model "door.glb" offers "front", and for its part "Leaf" both
        // "door.glb#Leaf" and "front#Leaf". If the model couldn't be read, only "front" remains,
        // and nodes hanging on its parts are told as well.
        var known = Description.Nodes.SelectMany(PlacesOn).ToHashSet();
        // An empty parent marks a root. A node that names itself needs its own test, because its
        // id is among the known ones. This only warns and leaves the nodes as they are.
        foreach (var node in Description.Nodes)
            if (node.Parent.Length > 0 && (node.Parent == node.Id || !known.Contains(node.Parent)))
                Faults.Tell(node.Line, $"\"{node.Id}\" has no parent \"{node.Parent}\".{BundleFaults.Offer(node.Parent, known.Where(id => id != node.Id))}");
    }

    /// <summary>Whatever can be the parent of others: the node, and the parts of its model.</summary>
    private IEnumerable<string> PlacesOn(NodeEntry node) => node.Model != null && Models.TryGetValue(node.Model, out var model)
        ? model.Model.Nodes.SelectMany(part => new[] { $"{node.Model}#{part.Name}", $"{node.Id}#{part.Name}" }).Prepend(node.Id)
        : [node.Id];

    /// <summary>One damaged file doesn't spoil the rest.</summary>
    private void Try(int line, string what, Action read)
    {
        // Other exceptions, cancellation among them, go on to Read and end the whole reading.
        try
        {
            read();
        }
        catch (InvalidDataException error)
        {
            Faults.Tell(line, $"{what} is left out: {error.Message}");
        }
    }
}
