using System.Net;
using PuppeteerSharp;

namespace Lumavo.Engine;

/// <summary>
/// Pages that lie in the folders of <see cref="Resources"/>, below "pages". The browser sees them under an invented address,
/// so that they can fetch each other, and nothing beside them can be read.
/// </summary>
internal sealed class OwnPages(IEnumerable<string> folders, string? map)
{
    public const string Site = "https://pages.lumavo.invalid";

    private const string Folder = "pages";

    /// <summary>What the device knows of its surroundings, for pages that draw a map.</summary>
    private const string MapName = "map.geojson";

    /// <summary>The guide's own fonts, so that a page can look like the rest.</summary>
    private const string FontFolder = "fonts/";

    private static readonly string Fonts = Path.Combine(AppContext.BaseDirectory, "Fonts");

    private readonly string[] places = [.. folders.Select(folder => Path.Combine(folder, Folder))];

    public ResponseData Answer(Uri address)
    {
        string name = Uri.UnescapeDataString(address.AbsolutePath).TrimStart('/');
        string? file = name == MapName ? map
            : name.StartsWith(FontFolder, StringComparison.Ordinal) ? Files.Inside(Fonts, name[FontFolder.Length..])
            : places.Select(place => Files.Inside(place, name)).FirstOrDefault(Lies);
        if (file is null || !File.Exists(file)) return new() { Status = HttpStatusCode.NotFound, ContentType = "text/plain", Body = "" };
        string kind = Mime.OfExtension(file);
        return new()
        {
            Status = HttpStatusCode.OK,
            ContentType = kind.StartsWith("text/", StringComparison.Ordinal) ? kind + "; charset=utf-8" : kind,
            BodyData = File.ReadAllBytes(file),
        };
    }

    /// <summary>Links on the disk aren't followed: they could lead out.</summary>
    private static bool Lies(string? file)
    {
        if (!File.Exists(file)) return false;
        for (var at = file; Path.GetFileName(at) != Folder; at = Path.GetDirectoryName(at)!)
            if (new FileInfo(at).LinkTarget is not null) return false;
        return true;
    }
}
