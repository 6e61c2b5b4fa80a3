namespace Lumavo.Engine;

/// <summary>An object of settings that ships with the program.</summary>
public abstract class ConfigurationObject
{
    /// <summary>After it was read.</summary>
    protected internal virtual void OnLoaded() { }
}

/// <summary>What ships with the program or the edition, found by path without extension.</summary>
public static class Resources
{
    private static readonly Dictionary<(Type Kind, string File), WeakReference<object>> Loaded = [];

    /// <summary>Several views may ask for one picture in the same frame.</summary>
    private static readonly Dictionary<(Type Kind, string File), Task<object>> OnTheWay = [];

    private static ResourceIndex index = new([]);

    static Resources() => Host.OnReset(Reset);

    /// <summary>Folders that are searched in order.</summary>
    public static List<string> Folders { get; } = [];

    private static ResourceIndex Index => index.IsOf(Folders) ? index : index = new ResourceIndex(Folders);

    /// <summary>At once; none when missing. Kinds: Template, AudioClip, VideoClip, Texture, Sprite, string, ConfigurationObject.</summary>
    public static T? Load<T>(string path) where T : class
    {
        if (Known<T>(path, out var file) is { } known) return known;
        if (file == null) return null;
        try
        {
            return Keep(file, (T)ResourceKind.Of(typeof(T)).Read(file, typeof(T)));
        }
        catch (Exception error)
        {
            Log.Error($"The resource \"{path}\" can't be used: {error.Message}");
            return null;
        }
    }

    /// <summary>Like <see cref="Load"/>, but reads and decodes away from the main thread.</summary>
    public static async Task<T?> LoadLater<T>(string path, Action<float>? progress = null, CancellationToken token = default) where T : class
    {
        var known = Known<T>(path, out var file);
        if (known != null || file == null)
        {
            progress?.Invoke(1);
            return known;
        }
        try
        {
            progress?.Invoke(0);
            var loaded = (T)await ReadOnce(file, typeof(T), Tell).WaitAsync(token);
            progress?.Invoke(1);
            return Known<T>(path, out _) ?? Keep(file, loaded);
        }
        catch (Exception error) when (error is not OperationCanceledException)
        {
            Log.Error($"The resource \"{path}\" can't be used: {error.Message}");
            return null;
        }

        // The reading goes on for others when this caller has given up.
        void Tell(float done)
        {
            if (!token.IsCancellationRequested) progress?.Invoke(done);
        }
    }

    /// <summary>Everything of that kind below a folder.</summary>
    public static IReadOnlyList<T> LoadAll<T>(string folder) where T : class
    {
        var below = folder.Length == 0 ? "" : folder.TrimEnd('/') + "/";
        return [.. Index.Below(below, ResourceKind.Of(typeof(T)).Extensions).Order(StringComparer.Ordinal).Select(Load<T>).OfType<T>()];
    }

    /// <summary>What the resource at a path is, without loading it; none when there is none.</summary>
    public static Type? KindOf(string path) => Index.Find(path) is { } file ? ResourceKind.OfFile(file) : null;

    /// <summary>Paths and kinds of everything below a folder, without loading it.</summary>
    public static IReadOnlyList<(string Path, Type Kind)> List(string folder)
    {
        string below = folder.TrimEnd('/') + "/";
        return [.. Index.Paths.Where(path => path.StartsWith(below, StringComparison.Ordinal)).Order(StringComparer.Ordinal)
            .Select(path => (path, KindOf(path))).Where(entry => entry.Item2 != null).Select(entry => (entry.path, entry.Item2!))];
    }

    /// <summary>The file behind a path, for players that read it themselves (video); none when missing.</summary>
    public static string? FindFile(string path) => Index.Find(path, ResourceKind.Video) ?? Index.Find(path);

    /// <summary>Gives back what nobody refers to; takes at least one frame and never blocks.</summary>
    public static async Task FreeUnused()
    {
        GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
        await Task.Yield();
        foreach (var (key, reference) in Loaded.ToArray())
            if (!reference.TryGetTarget(out _)) Loaded.Remove(key);
    }

    /// <summary>What is there already, and else the file to read.</summary>
    private static T? Known<T>(string path, out string? file) where T : class
    {
        file = Index.Find(path, ResourceKind.Of(typeof(T)).Extensions);
        if (file == null || !Loaded.TryGetValue((typeof(T), file), out var reference) || !reference.TryGetTarget(out var asset)) return null;
        return asset is EngineObject { IsDestroyed: true } ? null : (T)asset;
    }

    /// <summary>Whoever gives up only stops waiting: others may want it, too.</summary>
    private static Task<object> ReadOnce(string file, Type kind, Action<float>? progress)
    {
        if (OnTheWay.TryGetValue((kind, file), out var reading)) return reading;
        reading = Read();
        if (!reading.IsCompleted) OnTheWay[(kind, file)] = reading;
        return reading;

        async Task<object> Read()
        {
            try
            {
                return await ResourceKind.Of(kind).ReadLater(file, kind, progress, CancellationToken.None);
            }
            finally
            {
                OnTheWay.Remove((kind, file));
            }
        }
    }

    private static T Keep<T>(string file, T asset) where T : class
    {
        Loaded[(typeof(T), file)] = new WeakReference<object>(asset);
        return asset;
    }

    private static void Reset()
    {
        Loaded.Clear();
        OnTheWay.Clear();
        Folders.Clear();
    }
}
