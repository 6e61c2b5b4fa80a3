using System.Security.Cryptography;
using System.Text;
using Newtonsoft.Json;

namespace Lumavo.Engine;

/// <summary>Named secrets in a file that only its owner may read; on Windows also sealed for the user's account.</summary>
internal sealed class SecretsFile
{
    private readonly string path;
    private readonly Dictionary<string, string> secrets = [];

    public SecretsFile(string path)
    {
        this.path = path;
        if (!File.Exists(path)) return;
        try
        {
            secrets = JsonConvert.DeserializeObject<Dictionary<string, string>>(Encoding.UTF8.GetString(Open(File.ReadAllBytes(path)))) ?? [];
        }
        // The message of a JSON error can quote what it read, so it stays out of the log.
        catch (Exception damage) when (damage is JsonException or CryptographicException)
        {
            Log.Warning($"Stored secrets could not be read; kept as {SafeFile.KeepAside(path)}");
        }
    }

    public string? Read(string name) => secrets.GetValueOrDefault(name);

    public void Write(string name, string secret)
    {
        secrets[name] = secret;
        Save();
    }

    public void Delete(string name)
    {
        if (secrets.Remove(name)) Save();
    }

    private void Save()
    {
        var plain = Encoding.UTF8.GetBytes(JsonConvert.SerializeObject(secrets));
        SafeFile.Write(path, Seal(plain), UnixFileMode.UserRead | UnixFileMode.UserWrite);
    }

    private static byte[] Seal(byte[] plain) =>
        OperatingSystem.IsWindows() ? ProtectedData.Protect(plain, null, DataProtectionScope.CurrentUser) : plain;

    private static byte[] Open(byte[] stored) =>
        OperatingSystem.IsWindows() ? ProtectedData.Unprotect(stored, null, DataProtectionScope.CurrentUser) : stored;
}
