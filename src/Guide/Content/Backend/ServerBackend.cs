namespace Lumavo.Network;

/// <summary>Talks to the content server. Who is signed in is known by a session that the server gave.</summary>
internal sealed class ServerBackend(string origin) : IBackend
{
    private const double Patience = 15;

    /// <summary>A tour is a text, and a place's saved map not much more.</summary>
    private const long LongestFile = 200 << 20;

    /// <summary>By this alone the server tells that it has taken something.</summary>
    private const int Taken = 204;

    private const int Forbidden = 403;

    private const string SomethingElse = "Something else than the server answered";

    private readonly string root = $"{origin}/backend/";
    private string? session;

    public string TermSheetAddress => $"{origin}/terms.csv";

    public Task<Outcome> SendTerms(string sheet, bool replace) => Send(Call("POST", $"terms?replace={replace}") with
    {
        Form = [new("file", sheet, FileName: "terms.csv", ContentType: "text/csv")],
    });

    public async Task<Outcome> Download(string name, string toPath, CancellationToken token) =>
        ToOutcome(await Http.SendPatiently(Call("GET", $"files/{Escape(name)}") with { SaveTo = toPath, LongestFile = LongestFile }, token));

    public async Task<Results> LookFor(string name) => ToResults(await Http.SendPatiently(Call("HEAD", $"files/{Escape(name)}") with { Timeout = Patience }));

    public Task<Outcome> Upload(string fromPath, string name, CancellationToken token) => Send(CallToWrite(fromPath, name), token);

    public async Task<Outcome> Replace(string fromPath, string name, string? copyPath, CancellationToken token)
    {
        var call = CallToWrite(fromPath, name);
        if (copyPath == null) call.Headers["If-None-Match"] = "*";
        else call.Headers["If-Match"] = await Work.Run(() => FilePrint.Of(copyPath));
        return await Send(call, token);
    }

    public async Task<Outcome<BackendUser>> SignIn(string? login, string? password)
    {
        session = null;
        var answer = await Http.SendPatiently(Call("POST", "sign-in") with { Json = Json.Write(new { login, password }), Timeout = Patience, RefusesPages = false });
        // The server itself refuses a login with 401. What forbids is a network or a filter on the way there.
        if (answer.Status == Forbidden) return Outcome<BackendUser>.Failure(UploadDownloadHandlerStatus.ConnectionError, SomethingElse);
        if (!answer.IsSuccess) return Outcome<BackendUser>.Failure(ToOutcome(answer));
        if (Read<Session>(answer) is not { token.Length: > 0 } given)
            return Outcome<BackendUser>.Failure(UploadDownloadHandlerStatus.DataProcessingError, SomethingElse);
        session = given.token;
        return new BackendUser(given.login);
    }

    public async Task SignOut()
    {
        if (session == null) return;
        var call = Call("POST", "sign-out") with { Timeout = Patience };
        session = null;
        await Http.SendPatiently(call);
    }

    public async Task<UserCode> LookupUserCode(string login)
    {
        var answer = await Http.SendPatiently(Call("GET", $"codes?login={Uri.EscapeDataString(login)}") with { Timeout = Patience });
        return Read<Code>(answer) is { } found ? new(Results.Success, found.code) : new(ToResults(answer));
    }

    public async Task<(Results Results, string? Login)> ResolveUserCode(string code)
    {
        var answer = await Http.SendPatiently(Call("GET", $"codes/{Uri.EscapeDataString(code)}") with { Timeout = Patience });
        return Read<Code>(answer) is { } found ? (Results.Success, found.login) : (ToResults(answer), null);
    }

    public async Task<Results> StoreUserCode(string code) =>
        ToResults(await Http.SendPatiently(Call("POST", "codes") with { Json = Json.Write(new { code }), Timeout = Patience }));

    /// <summary>A lost event is no loss.</summary>
    public void SendEvent(string name, object? value) =>
        _ = Http.Send(Call("POST", "events") with { Json = Json.Write(new { name, value }), Timeout = Patience });

    private HttpCall CallToWrite(string fromPath, string name) => Call("POST", $"files/{Escape(name)}") with { Form = [new("file", FilePath: fromPath)] };

    private static async Task<Outcome> Send(HttpCall call, CancellationToken token = default)
    {
        var answer = await Http.SendPatiently(call, token);
        return answer.IsSuccess && answer.Status != Taken ? Outcome.Failure(UploadDownloadHandlerStatus.DataProcessingError, SomethingElse) : ToOutcome(answer);
    }

    private HttpCall Call(string method, string path)
    {
        var call = new HttpCall(method, root + path) { RefusesPages = true };
        if (session != null) call.Headers["Authorization"] = $"Bearer {session}";
        return call;
    }

    private static string Escape(string name) => string.Join('/', name.Split('/').Select(Uri.EscapeDataString));

    private static T? Read<T>(HttpAnswer answer) where T : class => answer.IsSuccess ? JsonAnswer.Read<T>(answer.Text) : null;

    private static Results ToResults(HttpAnswer answer) => answer switch
    {
        { IsSuccess: true } => Results.Success,
        { Status: 401 } => Results.NotLoggedIn,
        { Status: 404 } => Results.NotFound,
        _ => Results.Failure,
    };

    private static Outcome ToOutcome(HttpAnswer answer) => answer.IsSuccess ? Outcome.Success : Outcome.Failure(answer switch
    {
        { Status: 404 } => UploadDownloadHandlerStatus.NotFound,
        { Status: 401 or 403 } => UploadDownloadHandlerStatus.PermissionDenied,
        { IsBusy: true } => UploadDownloadHandlerStatus.Timeout,
        { Outcome: HttpOutcome.ConnectionError } => UploadDownloadHandlerStatus.ConnectionError,
        { Outcome: HttpOutcome.DataError, Status: 0 } => UploadDownloadHandlerStatus.OutOfDiskSpace,
        _ => UploadDownloadHandlerStatus.GenericError,
    }, answer.IsBusy ? Localisation.Translate("Server.Busy") : answer.Error ?? "The server refused");

    private sealed record Session(string token, string login);

    private sealed record Code(string code, string login);
}
