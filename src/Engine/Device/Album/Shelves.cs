namespace Lumavo.Engine;

/// <summary>Something on the picker's page: a file, or a folder that opens.</summary>
internal sealed record ShelfEntry(string Path, bool IsFolder = false)
{
    public string Name => System.IO.Path.GetFileName(Path);
    public string Type => Mime.OfExtension(Path);

    /// <summary>Local time; read with the entry.</summary>
    public DateTime Taken { get; init; }
}

/// <summary>What the picker's page shows.</summary>
internal interface IShelf
{
    string Title { get; }

    /// <summary>Whether people know the entries by their names, not by how they look.</summary>
    bool ShowsNames { get; }

    /// <summary>Reads the disk: for workers.</summary>
    IReadOnlyList<ShelfEntry> Read();

    void Open(string folder);

    /// <summary>One step back; false when there is none.</summary>
    bool GoUp();
}

/// <summary>All pictures and films of the album.</summary>
internal sealed class AlbumShelf(string[] types) : IShelf
{
    public string Title => DeviceLayer.Say("Album.Title");
    public bool ShowsNames => false;

    public IReadOnlyList<ShelfEntry> Read() =>
        [.. Album.Entries.Select(static path => new ShelfEntry(path) { Taken = File.GetLastWriteTime(path) }).Where(entry => Mime.Fits(entry.Type, types))];

    public void Open(string folder) { }

    public bool GoUp() => false;
}

/// <summary>A person's files, folder by folder, beginning at home.</summary>
internal sealed class FolderShelf(string[] types) : IShelf
{
    private static readonly EnumerationOptions Seen = new() { AttributesToSkip = FileAttributes.Hidden | FileAttributes.System };

    private readonly Stack<string> way = new([Environment.GetFolderPath(Environment.SpecialFolder.UserProfile, Environment.SpecialFolderOption.DoNotVerify)]);

    public string Title => way.Count == 1 ? DeviceLayer.Say("Files.Title") : Path.GetFileName(way.Peek());
    public bool ShowsNames => true;

    /// <summary>Folders first; both as a person would sort them.</summary>
    public IReadOnlyList<ShelfEntry> Read()
    {
        var folder = new DirectoryInfo(way.Peek());
        return
        [
            .. folder.EnumerateDirectories("*", Seen).Select(inner => new ShelfEntry(inner.FullName, IsFolder: true))
                .OrderBy(entry => entry.Name, StringComparer.CurrentCultureIgnoreCase),
            .. folder.EnumerateFiles("*", Seen).Select(file => new ShelfEntry(file.FullName)).Where(entry => Mime.Fits(entry.Type, types))
                .OrderBy(entry => entry.Name, StringComparer.CurrentCultureIgnoreCase),
        ];
    }

    public void Open(string folder) => way.Push(folder);

    public bool GoUp()
    {
        if (way.Count == 1) return false;
        way.Pop();
        return true;
    }
}
