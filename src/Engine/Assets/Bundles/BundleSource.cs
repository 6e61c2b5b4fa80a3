namespace Lumavo.Engine;

/// <summary>Where a bundle's files lie. All that is made of them counts towards one limit, the files themselves towards another.</summary>
internal abstract class BundleSource(long most, long mostInFiles = long.MaxValue) : IDisposable
{
    protected const long MostBytes = 1L << 30;
    private long used, read;

    /// <summary>Paths from the bundle's root, parted by "/".</summary>
    public abstract IEnumerable<string> Names { get; }

    /// <summary>A packed file, or the folder that an author works in.</summary>
    public static BundleSource Open(string path) =>
        Directory.Exists(path) ? new BundleFolder(path) : new BundleArchive(new MemoryStream(File.ReadAllBytes(path), writable: false));

    public byte[] Read(string name)
    {
        using var file = Find(name) ?? throw new InvalidDataException($"there is no file \"{name}\"");
        using var plain = new MemoryStream();
        var block = new byte[1 << 16];
        while (file.Read(block) is > 0 and var count)
        {
            Use(count);
            RefuseBeyondMost(read += count);
            plain.Write(block, 0, count);
        }
        return plain.ToArray();
    }

    /// <summary>Counts what a file takes once it is decoded; a small one can hold a giant.</summary>
    public void Use(long bytes)
    {
        if (bytes > most - used) throw new InvalidDataException($"the bundle unpacks to more than {most >> 20:N0} MB");
        used += bytes;
    }

    /// <summary>An archive may say that it holds less than it does, so this is asked again while it is read.</summary>
    private protected void RefuseBeyondMost(long inFiles)
    {
        if (inFiles > mostInFiles) throw new InvalidDataException($"it unpacks to more than {mostInFiles >> 20:N0} MB, many times its size");
    }

    public virtual void Dispose() { }

    private protected abstract Stream? Find(string name);
}
