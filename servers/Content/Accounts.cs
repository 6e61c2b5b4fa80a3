using Lumavo.Network;

namespace Lumavo.ContentServer;

/// <summary>Who may log in. A running server knows a new account at once.</summary>
internal sealed class Accounts(Store store)
{
    /// <summary>A login that is known already gets the new password.</summary>
    public void Add(string login, string password) =>
        store.Execute("insert or replace into accounts values ($login, $password)", ("$login", login.ToLowerInvariant()), ("$password", PasswordHash.Of(password)));

    /// <summary>Answers the password that it made.</summary>
    public string Invent(string login)
    {
        string password = Tokens.Make();
        Add(login, password);
        return password;
    }

    public bool IsRight(string login, string password) =>
        store.Query("select password from accounts where login = $login", row => row.GetString(0), ("$login", login)) is [var known]
        && PasswordHash.Fits(password, known);

    public List<string> All() => store.Query("select login from accounts order by login", row => row.GetString(0));
}
