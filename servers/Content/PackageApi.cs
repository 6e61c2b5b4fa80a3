using System.Security.Cryptography;
using Lumavo.Engine;

namespace Lumavo.ContentServer;

/// <summary>Publishes the media of an edition's folder as content packages, open to everybody, by their paths without extension.</summary>
internal sealed class PackageApi(string folder)
{
    private const string Label = "objects";

    private readonly Lazy<List<Package>> packages = new(() => Find(folder));

    public void Map(WebApplication app)
    {
        app.MapGet("/packages/catalogue.json", () => Results.Json(new
        {
            version = Convert.ToHexStringLower(SHA256.HashData(packages.Value.SelectMany(package => Convert.FromHexString(package.hash)).ToArray())),
            assets = packages.Value,
        }));
        app.MapGet("/packages/{**file}", (string file) => packages.Value.Exists(package => package.file == file)
            ? Results.File(Path.Combine(folder, file), Mime.OfExtension(file), enableRangeProcessing: true)
            : Results.NotFound());
    }

    private static List<Package> Find(string folder)
    {
        var media = Directory.EnumerateFiles(folder, "*", SearchOption.AllDirectories).Where(file => MediaLibrary.Accepts(Path.GetFileName(file)));
        return [.. media.Order(StringComparer.Ordinal).Select(file =>
        {
            string name = Path.GetRelativePath(folder, file).Replace('\\', '/');
            using var content = File.OpenRead(file);
            return new Package(Path.ChangeExtension(name, null), name, content.Length, Convert.ToHexStringLower(SHA256.HashData(content)), [Label]);
        })];
    }

    private sealed record Package(string key, string file, long size, string hash, string[] labels);
}
