namespace Lumavo.Engine;

/// <summary>A bundle as its author has it: a folder. Links are not followed, so nothing outside it is read.</summary>
internal sealed class BundleFolder : BundleSource
{
    private static readonly EnumerationOptions NoLinks = new() { RecurseSubdirectories = true, AttributesToSkip = FileAttributes.ReparsePoint | FileAttributes.Hidden };

    private readonly Dictionary<string, string> files;

    public BundleFolder(string folder, long most = MostBytes) : base(most) =>
        files = Directory.EnumerateFiles(folder, "*", NoLinks).ToDictionary(file => Path.GetRelativePath(folder, file).Replace('\\', '/'), StringComparer.Ordinal);

    public override IEnumerable<string> Names => files.Keys;

    private protected override Stream? Find(string name) => files.TryGetValue(name, out var file) ? File.OpenRead(file) : null;
}
