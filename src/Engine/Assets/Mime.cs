/*
 * Finds MIME types by file ending and endings by type, all from one table. OfExtension takes what
 * follows the last dot, or the whole text if there is none, so "photo.PNG", ".png" and "png" give
 * the same type. Fits compares a type with a list of wanted ones, and EndingsOf runs it over the
 * table to get the endings.
 */
namespace Lumavo.Engine;

/// <summary>MIME types by file extension.</summary>
public static class Mime
{
    private const string Unknown = "application/octet-stream";

    private static readonly Dictionary<string, string> Types = new(StringComparer.OrdinalIgnoreCase)
    {
        ["aac"] = "audio/aac",
        ["aif"] = "audio/aiff",
        ["aiff"] = "audio/aiff",
        ["avi"] = "video/x-msvideo",
        ["avif"] = "image/avif",
        ["bmp"] = "image/bmp",
        ["css"] = "text/css",
        ["csv"] = "text/csv",
        ["flac"] = "audio/flac",
        ["geojson"] = "application/geo+json",
        ["gif"] = "image/gif",
        ["glb"] = "model/gltf-binary",
        ["gltf"] = "model/gltf+json",
        ["heic"] = "image/heic",
        ["heif"] = "image/heif",
        ["htm"] = "text/html",
        ["html"] = "text/html",
        ["ico"] = "image/x-icon",
        ["jpeg"] = "image/jpeg",
        ["jpg"] = "image/jpeg",
        ["js"] = "text/javascript",
        ["json"] = "application/json",
        ["m4a"] = "audio/mp4",
        ["m4v"] = "video/x-m4v",
        ["md"] = "text/markdown",
        ["mkv"] = "video/x-matroska",
        ["mov"] = "video/quicktime",
        ["mp3"] = "audio/mpeg",
        ["mp4"] = "video/mp4",
        ["mpeg"] = "video/mpeg",
        ["mpg"] = "video/mpeg",
        ["oga"] = "audio/ogg",
        ["ogg"] = "audio/ogg",
        ["ogv"] = "video/ogg",
        ["opus"] = "audio/opus",
        ["pdf"] = "application/pdf",
        ["png"] = "image/png",
        ["svg"] = "image/svg+xml",
        ["tif"] = "image/tiff",
        ["tiff"] = "image/tiff",
        ["txt"] = "text/plain",
        ["wav"] = "audio/wav",
        ["webm"] = "video/webm",
        ["webp"] = "image/webp",
        ["xml"] = "application/xml",
        ["zip"] = "application/zip",
    };

    /// <summary>Takes a file name, ".png" or "png"; "application/octet-stream" for unknown ones.</summary>
    public static string OfExtension(string fileName) =>
        Types.GetValueOrDefault(fileName[(fileName.LastIndexOf('.') + 1)..], Unknown);

    /// <summary>Whether the type is one of these, which may be whole families such as "image/*"; none means any.</summary>
    public static bool Fits(string type, IReadOnlyCollection<string> wanted) =>
        wanted.Count == 0 || wanted.Any(one => one.EndsWith("/*", StringComparison.Ordinal) ? type.StartsWith(one[..^1], StringComparison.Ordinal) : type == one);

    /// <summary>The endings of all files that fit.</summary>
    internal static IEnumerable<string> EndingsOf(IReadOnlyCollection<string> wanted) => Types.Where(entry => Fits(entry.Value, wanted)).Select(entry => entry.Key);
}
