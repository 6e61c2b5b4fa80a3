using System.Security.Cryptography;
using System.Text;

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
        string key;
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            if (!File.Exists(path)) Write(path, RandomNumberGenerator.GetString(Letters, Length));
            key = File.ReadAllText(path).Trim();
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            throw new RelayException($"The key can't be kept in {path}: {error.Message} --data takes another folder.");
        }
        return key.Length == Length
            ? new(key)
            : throw new RelayException($"{path} should hold a key of {Length} characters and nothing else. Without the file a new one is made.");
    }

    /// <summary>Only for the person who runs the relay.</summary>
    private static void Write(string path, string key)
    {
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = UnixFileMode.UserRead | UnixFileMode.UserWrite;
        using var file = new StreamWriter(path, options);
        file.Write(key);
    }

    /// <summary>In a time that tells nothing about the right one.</summary>
    public bool Fits(string? given) => CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(given ?? ""), right);
}
