namespace Lumavo.Network;

/// <summary>Where media and accounts are kept, and the token that opens the media. All are settings; the token is never logged.</summary>
public static class ContentServer
{
    private static (string Origin, string Token, string ReadOnlyToken)? given;

    /// <summary>None before the main scene: the command line may name a server first.</summary>
    private static ProjectConfiguration? Settings => Global.isInstantiated ? Global.Instance.settings : null;

    static ContentServer() => Host.OnReset(() => given = null);

    /// <summary>Who hands out media; without a slash at its end. None when the edition has no such server.</summary>
    public static string? Origin => Clean(given?.Origin ?? Settings?.cmsOrigin);

    /// <summary>Who knows the accounts and keeps their tours; none when this device does.</summary>
    public static string? AccountsOrigin => Clean(given?.Origin ?? Settings?.accountsOrigin);

    /// <summary>The one that was named at the start, if there was any.</summary>
    internal static string? Given => Clean(given?.Origin);

    /// <summary>Lets whoever has it see single media, and nothing else: it stands in links.</summary>
    internal static string ReadOnlyToken => given is { ReadOnlyToken: { Length: > 0 } token } ? token : Settings?.vedirShareReadOnlyToken ?? "";

    internal static string Token => given?.Token ?? Settings?.defaultCMSAccessToken ?? "";

    /// <summary>What this device keeps in place of a server. It lies beside the data folder, which users may empty.</summary>
    public static string StandInFor(string dataFolder) => Path.TrimEndingDirectorySeparator(dataFolder) + "-backend";

    /// <summary>
    /// Uses another server than the edition's, for media and accounts alike. Its token stands behind a "#", and behind another
    /// one that for links, as the server prints them. False when nothing secret may be sent to such an address.
    /// </summary>
    public static bool TryUse(string address)
    {
        string[] parts = address.Split('#', 3);
        if (!IsAllowed(parts[0])) return false;
        given = (parts[0], parts.ElementAtOrDefault(1) ?? Settings?.defaultCMSAccessToken ?? "", parts.ElementAtOrDefault(2) ?? "");
        return true;
    }

    /// <summary>Passwords and tokens travel to it, so they must be sealed or stay on this machine.</summary>
    private static bool IsAllowed(string origin) =>
        Uri.TryCreate(origin, UriKind.Absolute, out var address) &&
        (address.Scheme == Uri.UriSchemeHttps || (address.Scheme == Uri.UriSchemeHttp && Engine.Network.IsThisMachine(address)));

    private static string? Clean(string? origin)
    {
        if (string.IsNullOrWhiteSpace(origin)) return null;
        if (IsAllowed(origin)) return origin.TrimEnd('/');
        Log.Warning("The content server isn't used: its address needs https, or http on this machine.");
        return null;
    }
}
