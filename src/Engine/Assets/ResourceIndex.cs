using System.IO.Enumeration;

namespace Lumavo.Engine;

/// <summary>All files below some folders by their path without extension. Letters' case counts on every system.</summary>
internal sealed class ResourceIndex
{
    private readonly string[] folders;
    private readonly Dictionary<string, List<string>> files = new(StringComparer.Ordinal);

    public ResourceIndex(IEnumerable<string> folders)
    {
        this.folders = [.. folders];
        foreach (var folder in this.folders) Add(folder);
    }

    public IEnumerable<string> Paths => files.Keys;

    public bool IsOf(List<string> others) => folders.AsSpan().SequenceEqual(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(others));

    /// <summary>The first file under a path that is of some kind; what only lies beside others, such as a model's raw data, stands back.</summary>
    public string? Find(string path) =>
        files.TryGetValue(path, out var same) ? same.Find(file => ResourceKind.OfFile(file) != null) ?? same[0] : null;

    /// <summary>The first file under a path that has one of the extensions.</summary>
    public string? Find(string path, string[] extensions) =>
        files.GetValueOrDefault(path)?.Find(file => Fits(file, extensions));

    public IEnumerable<string> Below(string folder, string[] extensions) =>
        files.Where(entry => entry.Key.StartsWith(folder, StringComparison.Ordinal) && entry.Value.Exists(file => Fits(file, extensions))).Select(entry => entry.Key);

    private static bool Fits(string file, string[] extensions) => extensions.Contains(Path.GetExtension(file), StringComparer.OrdinalIgnoreCase);

    private void Add(string folder)
    {
        if (!Directory.Exists(folder)) return;
        foreach (var file in Files(folder).Order(StringComparer.Ordinal))
        {
            var path = Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/');
            if (!files.TryGetValue(path, out var same)) files[path] = same = [];
            same.Add(file);
        }
    }

    /// <summary>A bundle counts as one file, also while it is still a folder.</summary>
    private static FileSystemEnumerable<string> Files(string folder) =>
        new(folder, (ref entry) => entry.ToFullPath(), new EnumerationOptions { RecurseSubdirectories = true, AttributesToSkip = 0 })
        {
            ShouldIncludePredicate = (ref entry) => !entry.IsDirectory || IsBundle(entry.FileName),
            ShouldRecursePredicate = (ref entry) => !IsBundle(entry.FileName),
        };

    private static bool IsBundle(ReadOnlySpan<char> name) => name.EndsWith(".bundle", StringComparison.OrdinalIgnoreCase);
}
