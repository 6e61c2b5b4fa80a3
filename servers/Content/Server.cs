using System.Net;
using System.Net.Sockets;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Server.Kestrel.Core;
using BadHttpRequestException = Microsoft.AspNetCore.Http.BadHttpRequestException;

namespace Lumavo.ContentServer;

/// <summary>The running server. It answers only to this machine; its neighbours may at most open single media.</summary>
internal sealed class Server : IAsyncDisposable
{
    private const long LongestRequest = 1 << 20;

    private readonly FileStream running;
    private readonly WebApplication app;
    private readonly Store store;

    private Server(FileStream running, WebApplication app, Store store)
    {
        this.running = running;
        this.app = app;
        this.store = store;
    }

    public required Tokens Tokens { get; init; }
    public required MediaLibrary Library { get; init; }
    public required BackendApi Backend { get; init; }
    public required Accounts Accounts { get; init; }

    /// <summary>Known only at the first start, when their accounts were made.</summary>
    public IReadOnlyList<(string Login, string Password)> NewAuthors { get; private init; } = [];

    /// <summary>The texts of all tours. Those of the edition were copied there at the first start, with its tour and media; it isn't looked at again.</summary>
    public required string TextsFile { get; init; }

    public bool IsFirstStart { get; private init; }

    /// <summary>Where that edition lies; nowhere for a program that came without any.</summary>
    public string? EditionFolder { get; private init; }

    /// <summary>As the neighbours know it, where they may call.</summary>
    public string Address => app.Urls.First().Replace("[::1]", "localhost", StringComparison.Ordinal)
        .Replace("0.0.0.0", $"{LocalNetwork.OwnAddress ?? IPAddress.Loopback}", StringComparison.Ordinal);

    /// <summary>Throws a <see cref="ServerException"/> when it can't.</summary>
    public static async Task<Server> Start(ServerOptions options)
    {
        var edition = Edition.Find(options.Edition);
        if (edition == null && options.Edition != "") throw new ServerException($"There is no edition {options.Edition}: its folder would hold a configuration.json.");

        string data = Path.GetFullPath(options.Data);
        var store = Store.In(data);
        var running = TakeAlone(data);
        Files.RemoveUnfinished(data);
        var tokens = Tokens.Load(Path.Combine(data, "tokens.json"));
        var library = new MediaLibrary(store, Path.Combine(data, "assets"));
        var accounts = new Accounts(store);
        var backend = new BackendApi(store, accounts, Path.Combine(data, "files"), options.MayChangeTourOfAll);

        string texts = Path.Combine(data, "terms.csv");
        (string, string)[] authors = [];
        bool isFirstStart = library.GetFolders().Count == 0, hadTexts = File.Exists(texts);

        var app = Build(options.IsForNetwork ? IPAddress.Any : IPAddress.Loopback, options.Port);
        InboxApi.Map(app);
        PortalPage.Map(app, edition?.LinkScheme ?? "lumavo");
        new SupportApi(store, tokens).Map(app);
        new CmsApi(library, tokens).Map(app);
        backend.Map(app);
        new TermApi(texts, accounts, backend.LoginOf).Map(app);
        if (edition != null) new PackageApi(edition).Map(app);
        app.MapFallback("{**path}", (HttpRequest request) =>
            edition?.FindNamed(request.Path) is { } file ? Results.File(file, Mime.OfExtension(file)) : Results.NotFound());
        try
        {
            // New authors' passwords are told once. A server that can't answer tells nobody, so its next start is the first one again.
            await store.AllOrNothing(() =>
            {
                if (isFirstStart && !options.IsEmpty && edition != null) authors = Fill(edition);
                return Listen(app, options.Port);
            });
        }
        catch
        {
            if (!hadTexts) File.Delete(texts);
            await app.DisposeAsync();
            store.Dispose();
            await running.DisposeAsync();
            throw;
        }
        return new Server(running, app, store)
        {
            Tokens = tokens, Library = library, Accounts = accounts, Backend = backend, TextsFile = texts, IsFirstStart = isFirstStart, NewAuthors = authors,
            EditionFolder = edition?.Folder,
        };

        (string, string)[] Fill(Edition edition)
        {
            if (edition.Texts is { } own) TermApi.Begin(texts, own);
            var made = new DemoContent(library, backend, accounts, edition).Add();
            if (edition.VisitorsLogin is { } visitors) edition.TellPassword(accounts.Invent(visitors));
            return made;
        }
    }

    private static async Task Listen(WebApplication app, int port)
    {
        try
        {
            await app.StartAsync();
        }
        catch (IOException error) when (error.InnerException is AddressInUseException)
        {
            throw new ServerException($"Another program answers at port {port}; --port N takes another one.");
        }
        catch (SocketException error)
        {
            throw new ServerException($"Port {port} can't be had ({error.Message}); --port N takes another one.");
        }
    }

    public Task Wait() => app.WaitForShutdownAsync();

    public async ValueTask DisposeAsync()
    {
        await app.DisposeAsync();
        store.Dispose();
        await running.DisposeAsync();
    }

    /// <summary>Two servers would clear away each other's uploads.</summary>
    private static FileStream TakeAlone(string folder)
    {
        try
        {
            return new(Path.Combine(folder, "running"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException)
        {
            throw new ServerException($"A server is running with {folder} already; --data DIR takes another folder.");
        }
    }

    private static WebApplication Build(IPAddress address, int port)
    {
        var builder = WebApplication.CreateSlimBuilder();
        // Why it can't start is said in one sentence.
        builder.Logging.SetMinimumLevel(LogLevel.Warning).AddFilter("Microsoft.Extensions.Hosting.Internal.Host", LogLevel.None);
        builder.WebHost.ConfigureKestrel(kestrel =>
        {
            kestrel.Listen(address, port);
            kestrel.Limits.MaxRequestBodySize = LongestRequest;
            kestrel.Limits.MinRequestBodyDataRate = new MinDataRate(bytesPerSecond: 100, gracePeriod: TimeSpan.FromSeconds(30));
        });
        var app = builder.Build();
        app.Use((context, next) =>
        {
            context.Response.Headers.XContentTypeOptions = "nosniff";
            return next(context);
        });
        LocalNetwork.Guard(app);
        app.Use(RefuseQuietly);
        return app;
    }

    /// <summary>A request that makes no sense is its sender's fault, and no fault of the server's that its terminal should tell.</summary>
    private static async Task RefuseQuietly(HttpContext context, RequestDelegate next)
    {
        try
        {
            await next(context);
        }
        catch (BadHttpRequestException error) when (!context.Response.HasStarted)
        {
            context.Response.StatusCode = error.StatusCode;
        }
    }
}
