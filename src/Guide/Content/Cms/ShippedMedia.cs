using System.Security.Cryptography;
using System.Text;

namespace Lumavo.Network;

/// <summary>What ships with an edition, where a server hands it out as well.</summary>
public static class ShippedMedia
{
    /// <summary>The server's id for what has this path in the edition: the same on every machine, so that devices keep what they have fetched.</summary>
    public static string IdOf(string path) => new Guid(SHA256.HashData(Encoding.UTF8.GetBytes(path)).AsSpan(0, 16)).ToString();
}
