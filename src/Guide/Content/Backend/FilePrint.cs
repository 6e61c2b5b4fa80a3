using System.Security.Cryptography;

namespace Lumavo.Network;

/// <summary>By what server and guide know whether they speak of the same file, written as it stands in the headers of a request.</summary>
public static class FilePrint
{
    public static string Of(string path)
    {
        using var file = File.OpenRead(path);
        return $"\"{Convert.ToHexStringLower(SHA256.HashData(file))}\"";
    }
}
