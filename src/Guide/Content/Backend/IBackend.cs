namespace Lumavo.Network;

/// <summary>Whoever is signed in; the login is blank for a visitor without an account.</summary>
public sealed record BackendUser(string login);

/// <summary>Files, accounts, user codes and events: kept by a server, or by this device when there is none.</summary>
internal interface IBackend
{
    Task<Outcome> Download(string name, string toPath, CancellationToken token);

    /// <summary>Whether there is such a file.</summary>
    Task<Results> LookFor(string name);

    Task<Outcome> Upload(string fromPath, string name, CancellationToken token);

    /// <summary>Only in the place of what was copied to a path of this device, or, without such a copy, of nothing.</summary>
    Task<Outcome> Replace(string fromPath, string name, string? copyPath, CancellationToken token);

    /// <summary>The sheet with the texts that authors send.</summary>
    string TermSheetAddress { get; }

    /// <summary>Adds texts of whoever is signed in to that sheet, or puts them in the place of all that they have there.</summary>
    Task<Outcome> SendTerms(string sheet, bool replace);

    /// <summary>Without a login, as a visitor.</summary>
    Task<Outcome<BackendUser>> SignIn(string? login, string? password);

    Task SignOut();

    Task<UserCode> LookupUserCode(string login);

    /// <summary>The login that holds a code.</summary>
    Task<(Results Results, string? Login)> ResolveUserCode(string code);

    Task<Results> StoreUserCode(string code);

    void SendEvent(string name, object? value);
}
