/*
 * Carries out file, account, user code and event requests as HTTP calls below one origin. Call
 * builds a request with the current session's token, Ask sends it and renews a session that the
 * server no longer knows, and ToOutcome or ToResults translates the answer. Sign-in, sign-out and
 * events go past Ask, so a 401 there starts no renewal. The session field may change during any
 * await, so methods that wait compare it, or the count of turns, with what they noted before.
 */
namespace Lumavo.Network;

/// <summary>Talks to the content server. Who is signed in is known by a session that the server gave.</summary>
internal sealed class ServerBackend(string origin) : IBackend
{
    private const double Patience = 15;

    /// <summary>A tour is a text, and a place's saved map not much more.</summary>
    private const long LongestFile = 200 << 20;

    /// <summary>By this alone the server tells that it has taken something.</summary>
    private const int Taken = 204;

    private const int NotSignedIn = 401, Forbidden = 403;

    private const string SomethingElse = "Something else than the server answered";

    private readonly string root = $"{origin}/backend/";
    private Session? session;

    /// <summary>Sign-ins and sign-outs so far. Only the last one decides who is signed in.</summary>
    private int turns;

    public string TermSheetAddress => $"{origin}/terms.csv";

    public Task<Outcome> SendTerms(string sheet, bool replace) => Send(Call("POST", $"terms?replace={replace}") with
    {
        Form = [new("file", sheet, FileName: "terms.csv", ContentType: "text/csv")],
    });

    public async Task<Outcome> Download(string name, string toPath, CancellationToken token) =>
        ToOutcome(await Ask(Call("GET", $"files/{Escape(name)}") with { SaveTo = toPath, LongestFile = LongestFile }, token));

    public async Task<Results> LookFor(string name) => ToResults(await Ask(Call("HEAD", $"files/{Escape(name)}") with { Timeout = Patience }));

    public Task<Outcome> Upload(string fromPath, string name, CancellationToken token) => Send(CallToWrite(fromPath, name), token);

    public async Task<Outcome> Replace(string fromPath, string name, string? copyPath, CancellationToken token)
    {
        var call = CallToWrite(fromPath, name);
        // With "*" the server is to write only while no such file exists; with the print of the
        // copy, only while its file still matches that copy. A refusal, 412 by the HTTP standard,
        // has no case of its own in ToOutcome.
        if (copyPath == null) call.Headers["If-None-Match"] = "*";
        else call.Headers["If-Match"] = await Work.Run(() => FilePrint.Of(copyPath));
        return await Send(call, token);
    }

    public async Task<Outcome<BackendUser>> SignIn(string? login, string? password)
    {
        // If a second sign-in starts while the first waits, turns goes from 1 to 2; the first then
        // finds its turn 1 outdated and leaves the session to the second.
        int turn = ++turns;
        // Cleared before waiting, so requests built meanwhile carry no token, and a failed sign-in
        // leaves nobody signed in.
        session = null;
        var entry = await Enter(login, password);
        if (entry.Result is not { } given) return Outcome<BackendUser>.Failure(entry);
        if (turn == turns) session = given;
        return new BackendUser(given.login);
    }

    public async Task SignOut()
    {
        // Counted even without a session, so that a sign-in still waiting for its answer can't set
        // one after the sign-out.
        turns++;
        if (session == null) return;
        // Must be built before the session is cleared, since Call takes the token from it. The
        // device forgets the session whether or not the server answers.
        var call = Call("POST", "sign-out") with { Timeout = Patience };
        session = null;
        await Http.SendPatiently(call);
    }

    public async Task<UserCode> LookupUserCode(string login)
    {
        var answer = await Ask(Call("GET", $"codes?login={Uri.EscapeDataString(login)}") with { Timeout = Patience });
        return Read<Code>(answer) is { } found ? new(Results.Success, found.code) : new(ToResults(answer));
    }

    public async Task<(Results Results, string? Login)> ResolveUserCode(string code)
    {
        var answer = await Ask(Call("GET", $"codes/{Uri.EscapeDataString(code)}") with { Timeout = Patience });
        return Read<Code>(answer) is { } found ? (Results.Success, found.login) : (ToResults(answer), null);
    }

    /// <summary>
    /// The request names no login; only the session's token tells whose code it is.
    /// </summary>
    public async Task<Results> StoreUserCode(string code) =>
        ToResults(await Ask(Call("POST", "codes") with { Json = Json.Write(new { code }), Timeout = Patience }));

    /// <summary>A lost event is no loss.</summary>
    public void SendEvent(string name, object? value) =>
        _ = Http.Send(Call("POST", "events") with { Json = Json.Write(new { name, value }), Timeout = Patience });

    private HttpCall CallToWrite(string fromPath, string name) => Call("POST", $"files/{Escape(name)}") with { Form = [new("file", FilePath: fromPath)] };

    private async Task<Outcome> Send(HttpCall call, CancellationToken token = default)
    {
        var answer = await Ask(call, token);
        // A success with another status, such as 200, didn't come from a server that stored the
        // data, so it is reported as a failure.
        return answer.IsSuccess && answer.Status != Taken ? Outcome.Failure(UploadDownloadHandlerStatus.DataProcessingError, SomethingElse) : ToOutcome(answer);
    }

    /// <summary>
    /// A server whose store was brought back from an older copy knows the logins, but nobody who is signed in. Whoever was lets
    /// themselves in once more, unnoticed.
    /// </summary>
    private async Task<HttpAnswer> Ask(HttpCall call, CancellationToken token = default)
    {
        var before = session;
        var answer = await Http.SendPatiently(call, token);
        // Without an earlier session there is no name and password to enter with, so the 401 goes
        // back to the caller.
        if (answer.Status != NotSignedIn || before == null) return answer;
        // Checked before entering, as another request may have renewed the session already, and
        // again afterwards, so that a sign-in or sign-out during the wait isn't overwritten.
        if (session == before && (await Enter(before.Name, before.Password)).Result is { } renewed && session == before) session = renewed;
        // An unchanged session means that the renewal failed. Another login, or none, means that
        // the user changed, and the request mustn't be repeated in a different name. If another
        // request put a new token there for the same login, that one is used.
        if (session == before || session?.login != before.login) return answer;
        // Replaces the outdated token that Call wrote. The request is repeated only once; a second
        // 401 is returned as it is.
        call.Headers["Authorization"] = $"Bearer {session.token}";
        return await Http.SendPatiently(call, token);
    }

    /// <summary>
    /// Sends directly, because Ask itself calls this method, and leaves the session field alone:
    /// SignIn and Ask decide whether the result still counts.
    /// </summary>
    private async Task<Outcome<Session>> Enter(string? login, string? password)
    {
        var answer = await Http.SendPatiently(new("POST", $"{root}sign-in") { Json = Json.Write(new { login, password }), Timeout = Patience });
        // The server itself refuses a login with 401. What forbids is a network or a filter on the way there.
        if (answer.Status == Forbidden) return Outcome<Session>.Failure(UploadDownloadHandlerStatus.ConnectionError, SomethingElse);
        if (!answer.IsSuccess) return Outcome<Session>.Failure(ToOutcome(answer));
        // An empty token counts as no session. Name and password are kept as they were entered, so
        // that Ask can enter again with them; login is what the server answered.
        return Read<Session>(answer) is { token.Length: > 0 } given
            ? given with { Name = login, Password = password }
            : Outcome<Session>.Failure(UploadDownloadHandlerStatus.DataProcessingError, SomethingElse);
    }

    private HttpCall Call(string method, string path)
    {
        var call = new HttpCall(method, root + path) { RefusesPages = true };
        if (session != null) call.Headers["Authorization"] = $"Bearer {session.token}";
        return call;
    }

    /// <summary>
    /// Escapes each part alone so that slashes go on separating folders: "a b/c" becomes "a%20b/c".
    /// </summary>
    private static string Escape(string name) => string.Join('/', name.Split('/').Select(Uri.EscapeDataString));

    private static T? Read<T>(HttpAnswer answer) where T : class => answer.IsSuccess ? JsonAnswer.Read<T>(answer.Text) : null;

    private static Results ToResults(HttpAnswer answer) => answer switch
    {
        { IsSuccess: true } => Results.Success,
        { Status: 401 } => Results.NotLoggedIn,
        { Status: 404 } => Results.NotFound,
        _ => Results.Failure,
    };

    /// <summary>
    /// The first matching case wins. A DataError counts as a full disk only with Status 0, that is,
    /// without a status from the server; with 200 it ends as GenericError.
    /// </summary>
    private static Outcome ToOutcome(HttpAnswer answer) => answer.IsSuccess ? Outcome.Success : Outcome.Failure(answer switch
    {
        { Status: 404 } => UploadDownloadHandlerStatus.NotFound,
        { Status: 401 or 403 } => UploadDownloadHandlerStatus.PermissionDenied,
        { IsBusy: true } => UploadDownloadHandlerStatus.Timeout,
        { Outcome: HttpOutcome.ConnectionError } => UploadDownloadHandlerStatus.ConnectionError,
        { Outcome: HttpOutcome.DataError, Status: 0 } => UploadDownloadHandlerStatus.OutOfDiskSpace,
        _ => UploadDownloadHandlerStatus.GenericError,
    }, answer.IsBusy ? Localisation.Translate("Server.Busy") : answer.Error ?? "The server refused");

    /// <summary>What the server gave, and for which name and password.</summary>
    private sealed record Session(string token, string login)
    {
        public string? Name { get; init; }

        public string? Password { get; init; }
    }

    private sealed record Code(string code, string login);
}
