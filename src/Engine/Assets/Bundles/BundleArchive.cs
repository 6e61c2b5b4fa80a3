using System.IO.Compression;

namespace Lumavo.Engine;

/// <summary>A packed bundle. It trusts neither names nor sizes.</summary>
internal sealed class BundleArchive : BundleSource
{
    private const int MostEntries = 10_000;

    /// <summary>What content may unpack to in any case, and how many times its size. Beyond both, nobody has packed it in good faith.</summary>
    private const long MostUnpacked = 100L << 20, MostTimes = 50;

    private readonly ZipArchive archive;
    private readonly Dictionary<string, ZipArchiveEntry> entries = new(StringComparer.Ordinal);

    public BundleArchive(Stream file, long most = MostBytes) : base(most, Math.Max(MostUnpacked, MostTimes * file.Length))
    {
        archive = new ZipArchive(file, ZipArchiveMode.Read);
        if (archive.Entries.Count > MostEntries) throw new InvalidDataException($"it holds more than {MostEntries:N0} files");
        RefuseBeyondMost(archive.Entries.Sum(entry => entry.Length));
        foreach (var entry in archive.Entries)
        {
            if (entry.FullName.EndsWith('/')) continue;
            if (!IsInside(entry.FullName)) throw new InvalidDataException($"it names a file outside itself: \"{entry.FullName}\"");
            entries[entry.FullName] = entry;
        }
    }

    public override IEnumerable<string> Names => entries.Keys;

    /// <summary>Makes the packed file of a folder.</summary>
    public static void Pack(string folder, Stream into)
    {
        using var source = new BundleFolder(folder);
        using var archive = new ZipArchive(into, ZipArchiveMode.Create, leaveOpen: true);
        foreach (var name in source.Names.Order(StringComparer.Ordinal))
        {
            using var entry = archive.CreateEntry(name).Open();
            entry.Write(source.Read(name));
        }
    }

    public override void Dispose() => archive.Dispose();

    private protected override Stream? Find(string name) => entries.TryGetValue(name, out var entry) ? entry.Open() : null;

    private static bool IsInside(string name) =>
        !name.StartsWith('/') && !name.Contains('\\') && !name.Contains(':') && !name.Split('/').Contains("..");
}
