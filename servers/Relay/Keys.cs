using System.Security.Cryptography;
using System.Text;
using Lumavo.Engine;

namespace Lumavo.Relay;

/// <summary>The text that every device must bring. Made at the first start; that of other clients can take its place in the file.</summary>
internal sealed class Keys
{
    private const int Length = 17;
    private const string Letters = "abcdefghijkmnpqrstuvwxyzABCDEFGHJKLMNPQRSTUVWXYZ23456789";

    private readonly byte[] right;

    private Keys(string key) => (Key, right) = (key, Encoding.UTF8.GetBytes(key));

    public string Key { get; }

    public static Keys Load(string path)
    {
        if (!File.Exists(path)) Files.Write(path, RandomNumberGenerator.GetString(Letters, Length));
        string key = File.ReadAllText(path).Trim();
        return key.Length == Length ? new(key) : throw new RelayException($"{path} should hold a key of {Length} characters and nothing else. Without the file a new one is made.");
    }

    /// <summary>In a time that tells nothing about the right one.</summary>
    public bool Fits(string? given) => CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(given ?? ""), right);
}
