/*
 * Answers the calls of FirebaseHandler with plain files when no accounts server is configured.
 * SignIn sets the login field and SignOut blanks it; the rights to transfer files and the owner of
 * codes and terms follow from that field, so an author has to be signed in first. Remote names are
 * resolved below the subfolder "files", while accounts, codes and the term sheet lie beside it,
 * apart from what transfers can name. Contents are read and written through Work.Run, so callers
 * await the disk.
 */
namespace Lumavo.Network;

/// <summary>
/// Stands in for the server: keeps remote files, accounts and codes in a folder of this machine, beside the data folder,
/// which users may empty. The first sign-in with a new name makes its account.
/// </summary>
internal sealed class DeviceBackend : IBackend
{
    private readonly string folder = ContentServer.StandInFor(Files.DataFolder);
    /// <summary>
    /// Blank before a sign-in, for visitors and after SignOut. BackendRights takes a blank login
    /// for a visitor's.
    /// </summary>
    private string login = "";

    public DeviceBackend() => Files.RemoveUnfinished(folder);

    /// <summary>
    /// A Uri made from a path alone needs an absolute one, hence the full path in SheetFile. The
    /// result is a file address.
    /// </summary>
    public string TermSheetAddress => new Uri(SheetFile).AbsoluteUri;

    private string SheetFile => Path.GetFullPath(Path.Combine(folder, "terms.csv"));

    private string AccountsFile => Path.Combine(folder, "accounts.json");

    private string CodesFile => Path.Combine(folder, BackendRights.UserCodes);

    public Task<Outcome> Download(string name, string toPath, CancellationToken token) => InStore(name, BackendRights.MayRead(login, name), path =>
    {
        if (!File.Exists(path)) return Outcome.Failure(UploadDownloadHandlerStatus.NotFound, $"There is no file \"{name}\"");
        Copy(path, toPath);
        return Outcome.Success;
    });

    /// <summary>
    /// Asks for no rights and tells only whether the file exists. A name that leads outside the
    /// folder counts as not found.
    /// </summary>
    public Task<Results> LookFor(string name) =>
        Task.FromResult(Files.Inside(Path.Combine(folder, "files"), name) is { } path && File.Exists(path) ? Results.Success : Results.NotFound);

    /// <summary>
    /// With the switch on, a name without a slash passes for visitors too, unless it is one of the
    /// protected files. "guides/anna/tour.json" passes only while "anna" is signed in.
    /// </summary>
    public Task<Outcome> Upload(string fromPath, string name, CancellationToken token) =>
        InStore(name, BackendRights.MayWrite(login, name, mayChangeTourOfAll: true), path =>
        {
            Copy(fromPath, path);
            return Outcome.Success;
        });

    /// <summary>Nobody else writes here.</summary>
    public Task<Outcome> Replace(string fromPath, string name, string? copyPath, CancellationToken token) => Upload(fromPath, name, token);

    /// <summary>
    /// No login at all means a visitor and succeeds without a password. FirebaseHandler gives up a
    /// saved password on PermissionDenied, so a refusal bears that status, while a disk error is
    /// passed on as what it was.
    /// </summary>
    public Task<Outcome<BackendUser>> SignIn(string? login, string? password)
    {
        if (login == null) return Task.FromResult<Outcome<BackendUser>>(Welcome(""));
        if (!Files.IsPlainName(login) || string.IsNullOrEmpty(password)) return Task.FromResult(Refused());
        return Check();

        async Task<Outcome<BackendUser>> Check()
        {
            // Set inside the worker and valid only when no error came back: if a new account can't
            // be written, nobody is signed in.
            bool isRight = false;
            var error = await Work.Run(() => DiskWrite.Try(() => isRight = IsRight(login, password)));
            if (error != null) return Outcome<BackendUser>.Failure(Outcome.Of(error));
            return isRight ? Welcome(login) : Refused();
        }

        static Outcome<BackendUser> Refused() =>
            Outcome<BackendUser>.Failure(UploadDownloadHandlerStatus.PermissionDenied, "The user name or the password is wrong");
    }

    public async Task<Outcome> SendTerms(string sheet, bool replace)
    {
        if (login == "") return Outcome.Failure(UploadDownloadHandlerStatus.PermissionDenied, "Nobody is signed in");
        return await Work.Run(() => DiskWrite.Try(() =>
        {
            var shared = new TermSheet(File.Exists(SheetFile) ? File.ReadAllText(SheetFile) : "");
            // The hyphen ends the login: for "anna" this drops "anna-7" but keeps "annabel-7". It
            // has to run before the merge, or the texts just sent would go as well.
            if (replace) shared.Remove(term => term.StartsWith(login + "-", StringComparison.Ordinal));
            shared.Merge(new TermSheet(sheet));
            Files.Write(SheetFile, shared.ToString());
        })) is { } error ? Outcome.Of(error) : Outcome.Success;
    }

    public Task SignOut()
    {
        login = "";
        return Task.CompletedTask;
    }

    public async Task<UserCode> LookupUserCode(string login) =>
        (await ReadTable(CodesFile)).TryGetValue(login, out var code) ? new(Results.Success, code) : new(Results.NotFound);

    /// <summary>
    /// The table leads from login to code, so this searches it backwards. Without a match the
    /// default entry has a null key, which gives NotFound.
    /// </summary>
    public async Task<(Results Results, string? Login)> ResolveUserCode(string code) =>
        (await ReadTable(CodesFile)).FirstOrDefault(entry => entry.Value == code).Key is { } owner
            ? (Results.Success, owner)
            : (Results.NotFound, null);

    public async Task<Results> StoreUserCode(string code)
    {
        var codes = await ReadTable(CodesFile);
        // A code may belong to one login only, or ResolveUserCode couldn't tell whose it is.
        // Storing one's own code again is no clash.
        if (codes.Any(entry => entry.Value == code && entry.Key != login)) return Results.Failure;
        codes[login] = code;
        var error = await Work.Run(() => DiskWrite.Try(() => Files.Write(CodesFile, Json.Write(codes, indented: true))));
        return error == null ? Results.Success : Results.Failure;
    }

    /// <summary>Events are for those who run a server.</summary>
    public void SendEvent(string name, object? value) { }

    private BackendUser Welcome(string login) => new(this.login = login);

    private bool IsRight(string login, string password)
    {
        var accounts = ReadTable();
        // A known name is judged by its stored hash and the table stays as it is. Only an unknown
        // one goes on to be written as a new account.
        if (accounts.TryGetValue(login, out var known)) return PasswordHash.Fits(password, known);
        accounts[login] = PasswordHash.Of(password);
        Files.Write(AccountsFile, Json.Write(accounts, indented: true));
        return true;

        Dictionary<string, string> ReadTable() =>
            File.Exists(AccountsFile) ? Json.Read<Dictionary<string, string>>(File.ReadAllText(AccountsFile)) ?? [] : [];
    }

    private static Task<Dictionary<string, string>> ReadTable(string file) => Work.Run(() =>
        File.Exists(file) ? Json.Read<Dictionary<string, string>>(File.ReadAllText(file)) ?? [] : []);

    /// <summary>
    /// Checks the name and the rights before any work starts, so a refused call never touches the
    /// disk. Of the exceptions, only those of disk access become an Outcome; others reach whoever
    /// awaits.
    /// </summary>
    private Task<Outcome> InStore(string name, bool isAllowed, Func<string, Outcome> action)
    {
        if (Files.Inside(Path.Combine(folder, "files"), name) is not { } path || !isAllowed)
            return Task.FromResult(Outcome.Failure(UploadDownloadHandlerStatus.PermissionDenied, $"\"{name}\" may not be used"));
        return Work.Run(() =>
        {
            try { return action(path); }
            catch (Exception error) when (error is IOException or UnauthorizedAccessException) { return Outcome.Of(error); }
        });
    }

    private static void Copy(string from, string to)
    {
        // Opened before the target is written: a source that can't be read leaves the target as it
        // was.
        using var original = File.OpenRead(from);
        Files.Write(to, original.CopyTo);
    }
}
