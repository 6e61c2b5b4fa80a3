using System.Security.Cryptography;
using System.Text;

namespace Lumavo.Engine;

/// <summary>The list of assets on a host, as the host publishes it.</summary>
internal sealed record PackageCatalogue
{
    /// <summary>Any text; another one means that something has changed.</summary>
    public string Version { get; init; } = "";

    public List<PackageEntry> Assets { get; init; } = [];
}

internal sealed record PackageEntry
{
    public string Key { get; init; } = "";

    /// <summary>Relative to the catalogue, or a whole web address.</summary>
    public string File { get; init; } = "";

    public long Size { get; init; }

    /// <summary>SHA-256 in hexadecimal digits; a new one makes devices load the file again.</summary>
    public string Hash { get; init; } = "";

    public List<string> Labels { get; init; } = [];

    /// <summary>Where the device keeps the file: never under a name that the host has chosen.</summary>
    public string StoredIn(string folder, string address)
    {
        var name = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(address + "\n" + Hash)))[..32];
        var extension = Path.GetExtension(File);
        return Path.Combine(folder, name + (Files.IsPlainName("x" + extension) ? extension : ""));
    }

    /// <summary>Whether a file is the one that was published; without a hash nobody can tell.</summary>
    public bool IsGenuine(string path)
    {
        if (Hash.Length == 0) return true;
        using var file = System.IO.File.OpenRead(path);
        return Convert.ToHexString(SHA256.HashData(file)).Equals(Hash, StringComparison.OrdinalIgnoreCase);
    }
}
