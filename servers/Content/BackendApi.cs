/*
 * Answers the requests under /backend: signing in and out, files in a folder, and codes and events
 * in the store. Map ties the paths to the methods and must run before any of them can be reached.
 * Apart from signing in and out, a request is first turned into a login by LoginOf, from the token
 * of its session; without one it is refused. File names must then pass both Files.Inside and
 * BackendRights. Uploads arrive beside their target and replace it under a lock.
 */
using System.Globalization;
using Lumavo.Network;

namespace Lumavo.ContentServer;

/// <summary>Accounts with their files, the codes by which they share tours, and what is counted.</summary>
internal sealed class BackendApi(Store store, Accounts accounts, string folder, bool mayChangeTourOfAll)
{
    private const int DaysOfASession = 90;

    /// <summary>
    /// Held while WriteFile compares and moves, so that no other upload can slip in between the
    /// two.
    /// </summary>
    private readonly Lock replacing = new();

    public void Map(WebApplication app)
    {
        store.Execute("delete from sessions where began < $limit", ("$limit", At(DateTime.UtcNow.AddDays(-DaysOfASession))));
        var backend = app.MapGroup("/backend");
        backend.MapPost("/sign-in", SignIn);
        backend.MapPost("/sign-out", SignOut);
        backend.MapMethods("/files/{**name}", [HttpMethods.Get, HttpMethods.Head], ReadFile);
        backend.MapPost("/files/{**name}", WriteFile).WithMetadata(Upload.MayBeLarge);
        // Both ways of asking share one method; the column is fixed here and doesn't come from the
        // request.
        backend.MapGet("/codes", (HttpRequest request, string login) => GetCode(request, "login", login));
        backend.MapGet("/codes/{code}", (HttpRequest request, string code) => GetCode(request, "code", code));
        backend.MapPost("/codes", StoreCode);
        backend.MapPost("/events", Count);
    }

    /// <summary>For the server's own content: nobody's rights are asked.</summary>
    public void Write(string name, string text) => Files.Write(Path.Combine(folder, name), text);

    private IResult SignIn(Credentials given)
    {
        string login = given.login?.ToLowerInvariant() ?? "";
        // A blank or absent login skips the password and gets a visitor's session; any other must
        // match its account.
        if (login != "" && !accounts.IsRight(login, given.password ?? "")) return Results.Unauthorized();
        string token = Tokens.Make();
        store.Execute("insert into sessions values ($token, $login, $began)", ("$token", token), ("$login", login), ("$began", Now()));
        return Results.Json(new { token, login });
    }

    private void SignOut(HttpRequest request) => store.Execute("delete from sessions where token = $token", ("$token", Tokens.Of(request)));

    private IResult ReadFile(HttpRequest request, string name)
    {
        // Refuses null alone, so a visitor's blank login goes on to the question of rights.
        if (LoginOf(request) is not { } login) return Results.Unauthorized();
        if (Files.Inside(folder, name) is not { } path || !BackendRights.MayRead(login, name)) return Results.StatusCode(StatusCodes.Status403Forbidden);
        // A list that the server's owner has put there is meant for all.
        if (name == BackendRights.Logins && !File.Exists(path)) return GetLogins(login);
        return File.Exists(path) ? Results.File(path, Mime.OfExtension(name)) : Results.NotFound();
    }

    private async Task<IResult> WriteFile(HttpRequest request, string name)
    {
        if (LoginOf(request) is not { } login) return Results.Unauthorized();
        if (Files.Inside(folder, name) is not { } path || !BackendRights.MayWrite(login, name, mayChangeTourOfAll))
            return Results.StatusCode(StatusCodes.Status403Forbidden);
        // Asked before the folders are made, because CreateDirectory throws where a file stands in
        // the way.
        if (!CanBeFile(path)) return Results.Conflict();
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        // Lies in the target's own folder, so the move is a mere renaming, and the new Guid keeps
        // two uploads of one name apart.
        string arriving = $"{path}.{Guid.NewGuid():N}.part";
        // Received before the lock is taken, so a slow sender doesn't hold up the others.
        if (await Upload.Receive(request, arriving, (_, _) => true) == null) return Results.BadRequest();
        lock (replacing)
        {
            // If two devices send changes to the same known state, the first moves its file in.
            // The second then finds another print, gets 412, and its part is deleted.
            if (IsExpected(request, path))
            {
                File.Move(arriving, path, overwrite: true);
                return Results.NoContent();
            }
        }
        File.Delete(arriving);
        return Results.StatusCode(StatusCodes.Status412PreconditionFailed);
    }

    /// <summary>Not so a folder, nor what would lie below another file.</summary>
    private static bool CanBeFile(string path)
    {
        // Climbs to the nearest thing that exists. For a/b/c.txt with a file named a it stops at
        // a, which is no folder, so the answer is no.
        string above = Path.GetDirectoryName(path)!;
        while (!Path.Exists(above)) above = Path.GetDirectoryName(above)!;
        return Directory.Exists(above) && !Directory.Exists(path);
    }

    /// <summary>Whoever writes may say what lies there, so that no device takes away what another has sent meanwhile.</summary>
    private static bool IsExpected(HttpRequest request, string path)
    {
        var headers = request.Headers;
        // If-Match asks for a file with just this print and outranks the other header.
        // If-None-Match, whatever its value, asks that no file be there. With neither, anything
        // may be replaced.
        if (headers.IfMatch.Count > 0) return File.Exists(path) && FilePrint.Of(path) == headers.IfMatch;
        return headers.IfNoneMatch.Count == 0 || !File.Exists(path);
    }

    /// <summary>Only for those who may copy the tours of others.</summary>
    private IResult GetLogins(string login)
    {
        string preferences = Path.Combine(folder, BackendRights.LoginFolders, login, BackendRights.Preferences);
        // A visitor, a missing file or preferences without either right all end in 403.
        bool maySee = login != "" && File.Exists(preferences)
            && Json.Read<Rights>(File.ReadAllText(preferences)) is { isMasterLogin: true } or { canCopyDBFromOtherLogins: true };
        return maySee ? Results.Json(new { logins = accounts.All() }) : Results.StatusCode(StatusCodes.Status403Forbidden);
    }

    private IResult GetCode(HttpRequest request, string column, string value)
    {
        if (LoginOf(request) == null) return Results.Unauthorized();
        // The column becomes part of the query's text, so it must be a fixed word as in Map; the
        // value travels as a parameter.
        var found = store.Query($"select login, code from codes where {column} = $value",
            row => new { login = row.GetString(0), code = row.GetString(1) }, ("$value", value));
        return found.Count == 0 ? Results.NotFound() : Results.Json(found[0]);
    }

    private IResult StoreCode(HttpRequest request, Code given)
    {
        // Shuts out visitors too, since a code needs an owner.
        if (LoginOf(request) is not { Length: > 0 } login) return Results.Unauthorized();
        // A code held by another login is a conflict; sending one's own again is not.
        bool isOthers = store.Query("select login from codes where code = $code", row => row.GetString(0), ("$code", given.code)).Exists(owner => owner != login);
        if (isOthers || string.IsNullOrWhiteSpace(given.code)) return Results.Conflict();
        store.Execute("insert or replace into codes values ($login, $code)", ("$login", login), ("$code", given.code));
        return Results.NoContent();
    }

    private IResult Count(HttpRequest request, Event counted)
    {
        if (LoginOf(request) is not { } login) return Results.Unauthorized();
        // The value is kept as text whatever its kind, so 5 becomes "5", and a missing one stays
        // null.
        store.Execute("insert into events values ($moment, $login, $name, $value)",
            ("$moment", Now()), ("$login", login), ("$name", counted.name), ("$value", counted.value?.ToString()));
        return Results.NoContent();
    }

    /// <summary>Blank for a visitor; none for whoever isn't signed in.</summary>
    public string? LoginOf(HttpRequest request) =>
        store.Query("select login from sessions where token = $token", row => row.GetString(0), ("$token", Tokens.Of(request))).FirstOrDefault();

    private static string Now() => At(DateTime.UtcNow);

    /// <summary>
    /// Year first and of fixed length, so comparing the texts in the store compares the times, as
    /// Map does for old sessions.
    /// </summary>
    private static string At(DateTime moment) => moment.ToString("s", CultureInfo.InvariantCulture);

    private sealed record Credentials(string? login, string? password);

    private sealed record Code(string code);

    private sealed record Event(string name, object? value);

    private sealed record Rights(bool isMasterLogin, bool canCopyDBFromOtherLogins);
}
