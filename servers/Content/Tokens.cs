using System.Security.Cryptography;
using System.Text;

namespace Lumavo.ContentServer;

/// <summary>Open the server to its editions: one for authors, one that only lets media be seen. Made at the first start.</summary>
internal sealed record Tokens(string Author, string ReadOnly)
{
    public static Tokens Load(string path)
    {
        if (File.Exists(path) && Json.Read<Tokens>(File.ReadAllText(path)) is { Author.Length: > 0, ReadOnly.Length: > 0 } known) return known;
        var made = new Tokens(Make(), Make());
        Files.WriteSecret(path, Json.Write(made, indented: true));
        return made;
    }

    public static string Make() => Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16));

    /// <summary>What a request carries in its header; blank when it carries none.</summary>
    public static string Of(HttpRequest request) => request.Headers.Authorization.ToString().Replace("Bearer ", "", StringComparison.Ordinal);

    public bool IsAuthor(string? token) => AreEqual(token, Author);

    public bool MaySeeMedia(string? token) => IsAuthor(token) | AreEqual(token, ReadOnly);

    /// <summary>In a time that tells nothing about the right one.</summary>
    private static bool AreEqual(string? given, string right) =>
        CryptographicOperations.FixedTimeEquals(SHA256.HashData(Encoding.UTF8.GetBytes(given ?? "")), SHA256.HashData(Encoding.UTF8.GetBytes(right)));
}
