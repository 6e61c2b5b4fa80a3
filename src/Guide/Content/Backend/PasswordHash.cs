/*
 * Turns a password into a salted PBKDF2 text of the form salt:hash in hex, and checks a password
 * by hashing it again with the salt read from that text.
 */
using System.Security.Cryptography;

namespace Lumavo.Network;

/// <summary>Passwords as they may be stored: salted, slow to guess, compared in constant time.</summary>
public static class PasswordHash
{
    /// <summary>
    /// The stored text doesn't carry these numbers: after a change of Rounds or HashLength,
    /// passwords stored before no longer fit.
    /// </summary>
    private const int Rounds = 210_000, SaltLength = 16, HashLength = 32;

    public static string Of(string password)
    {
        byte[] salt = RandomNumberGenerator.GetBytes(SaltLength);
        return $"{Convert.ToHexString(salt)}:{Convert.ToHexString(Hash(password, salt))}";
    }

    public static bool Fits(string password, string stored)
    {
        string[] parts = stored.Split(':');
        return parts.Length == 2 &&
               CryptographicOperations.FixedTimeEquals(Hash(password, Convert.FromHexString(parts[0])), Convert.FromHexString(parts[1]));
    }

    private static byte[] Hash(string password, byte[] salt) =>
        Rfc2898DeriveBytes.Pbkdf2(password, salt, Rounds, HashAlgorithmName.SHA256, HashLength);
}
