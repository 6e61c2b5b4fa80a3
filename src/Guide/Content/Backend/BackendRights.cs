namespace Lumavo.Network;

/// <summary>Who may read and write which file of the backend. Names are relative and use "/"; visitors have a blank login.</summary>
public static class BackendRights
{
    public const string LoginFolders = "guides";
    public const string Preferences = "preferences.json";
    public const string UserCodes = "usercodes.json";
    public const string Logins = "logins.json";
    public const string Database = "zozezizovudDatabase.json";

    /// <summary>Tours are there to be followed by all. What is said about people is not.</summary>
    public static bool MayRead(string login, string name) => FileOf(name) switch
    {
        UserCodes => false,
        Preferences => IsOwn(login, name),
        _ => true,
    };

    /// <summary>
    /// An author writes into the folder of the login and stores world maps beside those folders. Nobody gives rights to
    /// themselves, and the tour of all is changed only where that is switched on.
    /// </summary>
    public static bool MayWrite(string login, string name, bool mayChangeTourOfAll)
    {
        if (FileOf(name) is Preferences or UserCodes or Logins) return false;
        if (name.Contains('/')) return IsOwn(login, name);
        return mayChangeTourOfAll || (login != "" && !name.StartsWith(Database, StringComparison.OrdinalIgnoreCase));
    }

    private static string FileOf(string name) => name[(name.LastIndexOf('/') + 1)..].ToLowerInvariant();

    private static bool IsOwn(string login, string name) =>
        login != "" && name.StartsWith($"{LoginFolders}/{login}/", StringComparison.Ordinal);
}
