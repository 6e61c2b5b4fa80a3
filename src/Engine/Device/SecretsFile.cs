/*
 * Keeps the secrets in a dictionary that the constructor fills from the file, so Read doesn't
 * touch the disk. Write and Delete change the dictionary first and then save the whole file before
 * they return, unless nothing changed. Seal and Unseal must stay each other's opposite, or stored
 * files can't be read back.
 */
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
            // A file that can't be opened doesn't count as damaged: the IOException goes on to the
            // caller and the file stays in place.
            var text = Encoding.UTF8.GetString(Unseal(File.ReadAllBytes(path)));
            secrets = JsonConvert.DeserializeObject<Dictionary<string, string>>(text) ?? [];
        }
        catch (Exception damage) when (damage is JsonException or CryptographicException)
        {
            // The error's own message could quote a secret.
            Log.Warning($"The protected store could not be read; kept as {Files.KeepAside(path)}.");
        }
    }

    public string? Read(string name) => secrets.GetValueOrDefault(name);

    public void Write(string name, string secret)
    {
        if (Read(name) == secret) return;
        secrets[name] = secret;
        Save();
    }

    public void Delete(string name)
    {
        if (secrets.Remove(name)) Save();
    }

    private void Save()
    {
        try
        {
            var bytes = Encoding.UTF8.GetBytes(JsonConvert.SerializeObject(secrets));
            Files.WriteSecret(path, Seal(bytes));
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // The change stays in memory, and as the whole dictionary is written each time, the
            // next save that succeeds stores it too.
            Log.Error($"The protected store could not be saved: {failure.Message}");
        }
    }

    private static byte[] Seal(byte[] plain) =>
        OperatingSystem.IsWindows() ? ProtectedData.Protect(plain, null, DataProtectionScope.CurrentUser) : plain;

    /// <summary>
    /// Windows refuses data sealed for another account with a CryptographicException, which the
    /// constructor treats as damage.
    /// </summary>
    private static byte[] Unseal(byte[] stored) =>
        OperatingSystem.IsWindows() ? ProtectedData.Unprotect(stored, null, DataProtectionScope.CurrentUser) : stored;
}
