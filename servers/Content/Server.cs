using Lumavo.Engine;
using Microsoft.AspNetCore.Server.Kestrel.Core;

namespace Lumavo.ContentServer;

/// <summary>The running server. It answers only to this machine.</summary>
internal sealed class Server : IAsyncDisposable
{
    private const long LargestUpload = 1L << 30;

    private readonly WebApplication app;
    private readonly Store store;

    private Server(WebApplication app, Store store)
    {
        this.app = app;
        this.store = store;
    }

    public required Tokens Tokens { get; init; }
    public required MediaLibrary Library { get; init; }
    public required BackendApi Backend { get; init; }

    /// <summary>Known only at the first start, when the demo's account was made.</summary>
    public string? AuthorsPassword { get; private init; }

    public string Address => app.Urls.First().Replace("[::1]", "localhost", StringComparison.Ordinal);

    public static async Task<Server> Start(ServerOptions options)
    {
        Directory.CreateDirectory(options.Data);
        Files.RemoveUnfinished(options.Data);
        var store = new Store(Path.Combine(options.Data, "content.db"));
        var tokens = Tokens.Load(Path.Combine(options.Data, "tokens.json"));
        var library = new MediaLibrary(store, Path.GetFullPath(Path.Combine(options.Data, "assets")));
        var backend = new BackendApi(store, Path.GetFullPath(Path.Combine(options.Data, "files")), options.MayChangeTourOfAll);

        bool isNew = !options.IsEmpty && Directory.Exists(options.Edition) && library.GetFolders().Count == 0;
        string? password = null;
        string texts = Path.GetFullPath(Path.Combine(options.Data, "terms.csv")), ownTexts = Path.Combine(options.Edition, "terms.csv");
        if (isNew && File.Exists(ownTexts)) File.Copy(ownTexts, texts, overwrite: true);
        if (isNew) store.AllOrNothing(() => password = new DemoContent(library, backend, options.Edition).Add());

        var builder = WebApplication.CreateSlimBuilder();
        builder.Logging.SetMinimumLevel(LogLevel.Warning);
        builder.WebHost.ConfigureKestrel(kestrel =>
        {
            kestrel.Listen(System.Net.IPAddress.Loopback, options.Port);
            kestrel.Limits.MaxRequestBodySize = LargestUpload;
            kestrel.Limits.MinRequestBodyDataRate = new MinDataRate(bytesPerSecond: 100, gracePeriod: TimeSpan.FromSeconds(30));
        });
        var app = builder.Build();
        app.Use((context, next) =>
        {
            context.Response.Headers.XContentTypeOptions = "nosniff";
            return next(context);
        });
        new CmsApi(library, tokens).Map(app);
        backend.Map(app);
        new PackageApi(options.Edition).Map(app);
        app.MapGet("/terms.csv", () => File.Exists(texts) ? Results.File(texts, "text/csv; charset=utf-8") : Results.NotFound());
        await app.StartAsync();
        return new Server(app, store) { Tokens = tokens, Library = library, Backend = backend, AuthorsPassword = password };
    }

    public Task Wait() => app.WaitForShutdownAsync();

    public async ValueTask DisposeAsync()
    {
        await app.DisposeAsync();
        store.Dispose();
    }
}
