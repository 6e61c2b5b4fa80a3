/*
 * Opens a zip from a stream and hands out its files by exact name, case included. The constructor
 * checks the number of entries and their names before anything is unpacked. Read then unpacks one
 * file at a time and counts the bytes of all calls against one limit.
 */
using System.IO.Compression;

namespace Lumavo.Engine;

/// <summary>The files of a content bundle. It trusts neither names nor sizes.</summary>
internal sealed class BundleArchive : IDisposable
{
    private const int MostEntries = 10_000;
    private const long MostBytes = 1L << 30;

    private readonly ZipArchive archive;
    private readonly long most;
    private readonly Dictionary<string, ZipArchiveEntry> entries = new(StringComparer.Ordinal);
    /// <summary>
    /// Bytes unpacked by all calls so far; reading the same file twice counts twice.
    /// </summary>
    private long read;

    public BundleArchive(Stream file, long most = MostBytes)
    {
        this.most = most;
        archive = new ZipArchive(file, ZipArchiveMode.Read);
        if (archive.Entries.Count > MostEntries) throw new InvalidDataException($"it holds more than {MostEntries:N0} files");
        foreach (var entry in archive.Entries)
        {
            if (entry.FullName.EndsWith('/')) continue;
            if (!IsInside(entry.FullName)) throw new InvalidDataException($"it names a file outside itself: \"{entry.FullName}\"");
            // A later entry of the same name replaces an earlier one.
            entries[entry.FullName] = entry;
        }
    }

    public byte[] Read(string name)
    {
        if (!entries.TryGetValue(name, out var entry)) throw new InvalidDataException($"it has no file \"{name}\"");
        using var packed = entry.Open();
        using var plain = new MemoryStream();
        var block = new byte[1 << 16];
        while (packed.Read(block) is > 0 and var count)
        {
            // Counts what really comes out, not the size that the zip states, and does so before
            // the block is stored.
            read += count;
            if (read > most) throw new InvalidDataException($"it unpacks to more than {most >> 20:N0} MB");
            plain.Write(block, 0, count);
        }
        return plain.ToArray();
    }

    public void Dispose() => archive.Dispose();

    /// <summary>
    /// Comparing whole parts refuses "a/../b" but accepts "a..b".
    /// </summary>
    private static bool IsInside(string name) =>
        !name.StartsWith('/') && !name.Contains('\\') && !name.Contains(':') && !name.Split('/').Contains("..");
}
