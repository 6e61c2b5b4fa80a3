namespace Lumavo.Users;

/// <summary>What the backend grants to a login. The names are the keys of its JSON file.</summary>
public sealed class UserPreferences
{
    public int version = 1;
    public string userEmail = "";

    /// <summary>May see every content folder and copy every login's tours.</summary>
    public bool isMasterLogin;

    public bool canCopyDBFromOtherLogins;
    public List<string> allowedContentPaths = [];
}
