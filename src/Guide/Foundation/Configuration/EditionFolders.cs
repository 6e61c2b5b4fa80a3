namespace Lumavo.General;

/// <summary>Where editions lie, and of which folders one consists. The guide and its server go by the same rules.</summary>
public static class EditionFolders
{
    public const string ConfigurationFile = "configuration.json";

    /// <summary>Beside the program, or above it while it runs from its sources.</summary>
    public static string Root => field ??= FindRoot();

    /// <summary>An edition of the program's, by name, or the path of any other from where the person is. None where no edition lies.</summary>
    public static string? Find(string nameOrFolder) => Find(nameOrFolder, Environment.CurrentDirectory);

    /// <summary>The one that settings in <paramref name="folder"/> name. A path begins there, and a neighbour's name is enough.</summary>
    public static string? FindBelow(string folder, string nameOrFolder) => Find(nameOrFolder, folder, Path.Combine(folder, ".."));

    /// <summary>An edition's own folder, and those of all on which it is built, down to the last. A circle ends where it closes.</summary>
    /// <param name="findBelow">The one on which a folder's edition is built; none for the last.</param>
    public static string[] FollowDown(string folder, Func<string, string?> findBelow)
    {
        var folders = new List<string>();
        var passed = new HashSet<string>();
        for (string? next = folder; next != null && passed.Add(Files.TruePath(next)); next = findBelow(next)) folders.Add(next);
        return [.. folders];
    }

    private static string? Find(string nameOrFolder, params ReadOnlySpan<string> starts)
    {
        foreach (string start in (ReadOnlySpan<string>)[Root, .. starts])
            if (Path.TrimEndingDirectorySeparator(Path.GetFullPath(nameOrFolder, start)) is var folder && File.Exists(Path.Combine(folder, ConfigurationFile))) return folder;
        return null;
    }

    private static string FindRoot()
    {
        for (var folder = new DirectoryInfo(AppContext.BaseDirectory); folder is not null; folder = folder.Parent)
        {
            string root = Path.Combine(folder.FullName, "editions");
            if (Directory.Exists(root)) return root;
        }
        return Path.Combine(AppContext.BaseDirectory, "editions");
    }
}
