using System.Globalization;

namespace Lumavo.Network;

/// <summary>Where the relay answers, and the key that it asks for. Both are settings; the key is never logged.</summary>
/// <param name="Host">A name or an address.</param>
public sealed record RelayServer(string Host, int Port, string Key)
{
    private static RelayServer? given;

    static RelayServer() => Lumavo.Engine.Host.OnReset(() => given = null);

    /// <summary>None when neither the edition nor whoever started the program names one.</summary>
    public static RelayServer? Current =>
        given ?? Read($"{Global.Instance.settings.relayAddress}#{Global.Instance.settings.relayKey}");

    /// <summary>Uses another relay than the edition's, written as the relay prints it: HOST:PORT#KEY. False when it is none.</summary>
    public static bool TryUse(string line) => (given = Read(line)) is not null;

    private static RelayServer? Read(string line)
    {
        string[] parts = line.Split('#', 2);
        int colon = parts[0].LastIndexOf(':');
        return colon > 0 && ushort.TryParse(parts[0][(colon + 1)..], NumberStyles.None, CultureInfo.InvariantCulture, out ushort port) && parts.Length == 2
            ? new(parts[0][..colon].Trim('[', ']'), port, parts[1]) : null;
    }
}
