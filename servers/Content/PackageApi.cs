/*
 * Offers a catalogue of an edition's media and the files it lists. Both routes read one
 * dictionary, which is keyed by file name and filled on the first request.
 */
using System.Security.Cryptography;

namespace Lumavo.ContentServer;

/// <summary>Publishes the media of an edition as content packages, open to everybody, by their paths without extension.</summary>
internal sealed class PackageApi(Edition edition)
{
    private const string Label = "objects";

    /// <summary>
    /// Opens and hashes all media once, so sizes and hashes are those of that moment. Names must be
    /// unique here, which Edition.Media sees to.
    /// </summary>
    private readonly Lazy<Dictionary<string, (EditionMedium Medium, Package Package)>> packages = new(() => edition.Media.ToDictionary(medium => medium.Name, Describe));

    public void Map(WebApplication app)
    {
        app.MapGet("/packages/catalogue.json", () => Results.Json(new
        {
            version = Convert.ToHexStringLower(SHA256.HashData(packages.Value.Values.SelectMany(entry => Convert.FromHexString(entry.Package.hash)).ToArray())),
            assets = packages.Value.Values.Select(entry => entry.Package),
        }));
        // The path is only looked up among the listed names, never joined to a folder.
        app.MapGet("/packages/{**file}", (string file) => packages.Value.TryGetValue(file, out var entry)
            ? Results.Stream(entry.Medium.Open(), Mime.OfExtension(file), enableRangeProcessing: true)
            : Results.NotFound());
    }

    private static (EditionMedium, Package) Describe(EditionMedium medium)
    {
        using var content = medium.Open();
        // "pictures/harbour.jpg" gets the key "pictures/harbour" and keeps its full name as the
        // file.
        return (medium, new(medium.Path, medium.Name, content.Length, Convert.ToHexStringLower(SHA256.HashData(content)), [Label]));
    }

    private sealed record Package(string key, string file, long size, string hash, string[] labels);
}
