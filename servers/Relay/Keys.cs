using System.Security.Cryptography;
using System.Text;
using Lumavo.Engine;

namespace Lumavo.Relay;

/// <summary>The text that every device must bring. Made at the first start; that of other clients can take its place in the file.</summary>
internal sealed record Keys(string Key)
{
    private const int Length = 17;
    private const string Letters = "abcdefghijkmnpqrstuvwxyzABCDEFGHJKLMNPQRSTUVWXYZ23456789";

    public static Keys Load(string path)
    {
        if (!File.Exists(path))
        {
            var made = new Keys(RandomNumberGenerator.GetString(Letters, Length));
            Files.Write(path, Json.Write(made, indented: true));
            return made;
        }
        try
        {
            if (Json.Read<Keys>(File.ReadAllText(path)) is { Key.Length: Length } kept) return kept;
        }
        catch (Newtonsoft.Json.JsonException) { }
        throw new RelayException($"{path} should hold {{ \"Key\": \"…\" }} with a key of {Length} characters. Without the file a new one is made.");
    }

    /// <summary>In a time that tells nothing about the right one.</summary>
    public bool Fits(string? given) =>
        CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(given ?? ""), Encoding.UTF8.GetBytes(Key));
}
