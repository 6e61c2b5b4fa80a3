/*
 * Keeps each medium twice: as a row in the store and as a file in one folder, tied together by
 * filename_disk. A new file is first written to the place that NewPath gives, then handed to Add,
 * which moves it to its final name and records it. Folders and bundles are rows only. The To...
 * methods read columns by number, so the tables, the inserts and these methods must agree on the
 * order.
 */
using System.Globalization;
using Lumavo.Network;
using Microsoft.Data.Sqlite;

namespace Lumavo.ContentServer;

/// <summary>A file as the guide knows it; the names are those of its JSON.</summary>
internal sealed record MediaFile(
    string id, string filename_disk, string filename_download, string type, string? folder, string modified_on, int width, int height, bool transparent);

internal sealed record Folder(string id, string name, string? parent);

/// <summary>A ready-made object; the same file serves every platform.</summary>
internal sealed record Bundle(string id, string title, string local_path, string platform_ios, string platform_android, string user_email);

/// <summary>Media in folders: described in the store, kept as files.</summary>
internal sealed class MediaLibrary(Store store, string folder)
{
    private static readonly string[] Accepted = [.. AssetExtensions.All, "wav", "aiff", "webp"];

    /// <summary>
    /// Judges the name only, not the content. Editions look for their media with it, too, so
    /// another extension here also widens what they offer.
    /// </summary>
    public static bool Accepts(string fileName) => Files.IsPlainName(fileName) && Accepted.Contains(AssetExtensions.Of(fileName));

    public string PathOf(MediaFile file) => Path.Combine(folder, file.filename_disk);

    /// <summary>Where an upload goes until it is complete.</summary>
    public string NewPath()
    {
        Directory.CreateDirectory(folder);
        // In the same folder as the finished files, so that Add only has to rename it.
        return Path.Combine(folder, $"{Guid.NewGuid()}.part");
    }

    public List<MediaFile> GetFiles() => store.Query("select * from files order by rowid", ToFile);

    public MediaFile? GetFile(string id) => store.Query("select * from files where id = $id", ToFile, ("$id", id)).FirstOrDefault();

    public List<Folder> GetFolders() => store.Query("select * from folders order by rowid", ToFolder);

    public List<Bundle> GetBundles() => store.Query("select * from bundles order by rowid", ToBundle);

    /// <summary>Takes over a complete file. Side-by-side videos are known by the end of their names, unless the caller knows.</summary>
    public MediaFile Add(string path, string fileName, string? folderId, string? id = null, DateTime? modified = null, bool isTransparent = false)
    {
        id ??= Guid.NewGuid().ToString();
        // Must come before the move, while the file still lies at this path. What isn't recognised
        // as a picture is kept with the size 0 x 0.
        var picture = Texture.Inspect(path);
        // The name can only add transparency: "Fog_ALPHA.mp4" counts as transparent even if the
        // caller passes false.
        isTransparent |= Path.GetFileNameWithoutExtension(fileName).EndsWith("_alpha", StringComparison.OrdinalIgnoreCase);
        // "Harbour.JPG" with the id "a1" lies on the disk as "a1.jpg" and keeps its own name for
        // downloads.
        var file = new MediaFile(id, id + Path.GetExtension(fileName).ToLowerInvariant(), fileName, Mime.OfExtension(fileName), folderId,
            (modified ?? DateTime.UtcNow).ToString("s", CultureInfo.InvariantCulture), picture?.Width ?? 0, picture?.Height ?? 0, isTransparent);
        // Moved before it is recorded, so that a failed move leaves no row without a file.
        File.Move(path, PathOf(file), overwrite: true);
        store.Execute("insert or replace into files values ($id, $disk, $download, $type, $folder, $modified, $width, $height, $transparent)",
            ("$id", file.id), ("$disk", file.filename_disk), ("$download", file.filename_download), ("$type", file.type), ("$folder", file.folder),
            ("$modified", file.modified_on), ("$width", file.width), ("$height", file.height), ("$transparent", file.transparent));
        return file;
    }

    public Bundle AddBundle(MediaFile file, string localPath, string author, string id)
    {
        var bundle = new Bundle(id, Path.GetFileNameWithoutExtension(file.filename_download), localPath, file.id, file.id, author);
        // $file stands twice because both platforms' columns get the same file id.
        store.Execute("insert or replace into bundles values ($id, $title, $path, $file, $file, $author)",
            ("$id", id), ("$title", bundle.title), ("$path", localPath), ("$file", file.id), ("$author", author));
        return bundle;
    }

    public void Delete(MediaFile file)
    {
        // The row goes first: if deleting the file then fails, a file is left that nobody lists,
        // not an entry that leads nowhere.
        store.Execute("delete from files where id = $id", ("$id", file.id));
        File.Delete(PathOf(file));
    }

    /// <summary>The folder of that name; made if there is none yet.</summary>
    public Folder GetOrAddFolder(string name, string? parent)
    {
        if (string.IsNullOrEmpty(parent)) parent = null;
        // The fresh id is lost when the insert is ignored, so the folder is read back and not
        // built from these values.
        store.Execute("insert or ignore into folders values ($id, $name, $parent)", ("$id", Guid.NewGuid().ToString()), ("$name", name), ("$parent", parent));
        // "is" also matches null, which "=" never does; with "=", no folder at the top would be
        // found and [0] would throw.
        return store.Query("select * from folders where name = $name and parent is $parent", ToFolder, ("$name", name), ("$parent", parent))[0];
    }

    private static MediaFile ToFile(SqliteDataReader row) => new(
        row.GetString(0), row.GetString(1), row.GetString(2), row.GetString(3), TextOrNull(row, 4), row.GetString(5),
        row.GetInt32(6), row.GetInt32(7), row.GetBoolean(8));

    private static Folder ToFolder(SqliteDataReader row) => new(row.GetString(0), row.GetString(1), TextOrNull(row, 2));

    private static Bundle ToBundle(SqliteDataReader row) =>
        new(row.GetString(0), row.GetString(1), row.GetString(2), row.GetString(3), row.GetString(4), row.GetString(5));

    private static string? TextOrNull(SqliteDataReader row, int column) => row.IsDBNull(column) ? null : row.GetString(column);
}
