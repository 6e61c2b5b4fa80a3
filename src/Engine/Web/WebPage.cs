using System.Net;
using System.Text.Json;
using PuppeteerSharp;
using SkiaSharp;

namespace Lumavo.Engine;

/// <summary>How large a page is for itself, and how many of the window's pixels each of its own takes.</summary>
internal readonly record struct PageSize(int Width, int Height, double Scale)
{
    // Never more than the page fills: beyond it, single pictures show its other end.
    public int PictureWidth => Math.Max(1, (int)(Width * Scale));
    public int PictureHeight => Math.Max(1, (int)(Height * Scale));
}

/// <summary>A page as it looked at one moment: RGBA with straight alpha, bottom row first.</summary>
internal sealed record PagePicture(int Width, int Height, byte[] Pixels);

internal readonly record struct PageFinger(int Id, float X, float Y);

/// <summary>
/// One page of the browser. Its events come on the main thread; commands may be given from any, and reach the page in their order.
/// </summary>
internal sealed class WebPage
{
    private const string Door = "/.lumavo/";

    // In milliseconds.
    private const int LongestLoad = 30_000, Stillness = 60, LongestMove = 3000, BetweenQuestions = 3000;

    private static readonly string Bridge = ReadBridge();

    private readonly IBrowser browser;
    private readonly IPage page;
    private readonly ICDPSession wire;
    private readonly OwnPages own;

    /// <summary>The site that was asked for: only while the page shows it, it is heard.</summary>
    private volatile string site = "";
    private volatile bool isLoading, isClosed, isResting;
    private Task resizing = Task.CompletedTask;
    private Task? watching;
    private PageSize size;
    private long lastPictureAt;
    private int windowId;
    private PagePicture? newest;
    private byte[]? spare;

    private WebPage(IBrowser browser, IPage page, OwnPages own)
    {
        (this.browser, this.page, this.own) = (browser, page, own);
        wire = page.Client;
    }

    private static readonly TimeSpan UsualPatience = TimeSpan.FromSeconds(15);

    static WebPage() => Host.OnReset(() => Patience = UsualPatience);

    /// <summary>A page that is silent for so long is caught in its own script, and counts as ended.</summary>
    public static TimeSpan Patience { get; set; } = UsualPatience;

    /// <summary>What the page sends through its bridge: a JSON text with name and values.</summary>
    public event Action<string>? Said;

    public event Action<bool>? TypingChanged;

    /// <summary>A link leads to another site.</summary>
    public event Action<string>? LeftFor;

    public event Action<string>? Noted;

    /// <summary>The page or its browser has died.</summary>
    public event Action? Ended;

    /// <summary>None without a browser. Call from workers.</summary>
    public static async Task<WebPage?> Open(OwnPages own, PageSize size)
    {
        if (await Browser.Open().ConfigureAwait(false) is not { } browser) return null;
        var made = new WebPage(browser, await browser.NewPageAsync().ConfigureAwait(false), own);
        await made.Prepare(size).ConfigureAwait(false);
        return made;
    }

    /// <summary>Throws what a person may read in the log when the page doesn't come.</summary>
    public async Task Load(string address)
    {
        site = SiteOf(address);
        isLoading = true;
        try
        {
            var answer = await page.GoToAsync(address, new NavigationOptions { Timeout = LongestLoad }).ConfigureAwait(false);
            if (answer is { Ok: false }) throw new PuppeteerException($"the site answered {(int)answer.Status}");
            // Whoever was led on by the site itself is still where he was sent.
            site = SiteOf(page.Url);
            watching ??= Watch();
        }
        finally
        {
            isLoading = false;
        }
    }

    public Task Resize(PageSize size)
    {
        this.size = size;
        return resizing = Change();

        async Task Change()
        {
            var metrics = new { width = size.Width, height = size.Height, deviceScaleFactor = size.Scale, scale = size.Scale, mobile = true };
            await Tell("Emulation.setDeviceMetricsOverride", metrics).ConfigureAwait(false);
            await Tell("Emulation.setVisibleSize", new { width = size.PictureWidth, height = size.PictureHeight }).ConfigureAwait(false);
        }
    }

    /// <summary>A hidden page rests: it draws nothing and its timers wait.</summary>
    public Task Show(bool isVisible)
    {
        isResting = !isVisible;
        return Tell("Browser.setWindowBounds", new { windowId, bounds = new { windowState = isVisible ? "normal" : "minimized" } });
    }

    /// <param name="kind">"touchStart", "touchMove" or "touchEnd".</param>
    /// <param name="fingers">Those that are down after it, in pixels of the picture.</param>
    public async Task Touch(string kind, IReadOnlyCollection<PageFinger> fingers)
    {
        var points = fingers.Select(finger => new { x = finger.X, y = finger.Y, id = finger.Id }).ToArray();
        // The places are those of the new size.
        await resizing.ConfigureAwait(false);
        await Tell("Input.dispatchTouchEvent", new { type = kind, touchPoints = points }).ConfigureAwait(false);
    }

    public Task Wheel(float x, float y, float amount) =>
        Tell("Input.dispatchMouseEvent", new { type = "mouseWheel", x, y, deltaX = 0, deltaY = -amount });

    public Task Type(string text) => Tell("Input.insertText", new { text });

    /// <param name="code">As browsers number keys.</param>
    public async Task Strike(string key, int code, string? text = null)
    {
        var down = Tell("Input.dispatchKeyEvent", new { type = text is null ? "rawKeyDown" : "keyDown", key, code = key, windowsVirtualKeyCode = code, text });
        var up = Tell("Input.dispatchKeyEvent", new { type = "keyUp", key, code = key, windowsVirtualKeyCode = code });
        await Task.WhenAll(down, up).ConfigureAwait(false);
    }

    public async Task Run(string script)
    {
        if (await Tell("Runtime.evaluate", new { expression = script }).ConfigureAwait(false) is not { } answer) return;
        if (answer.TryGetProperty("exceptionDetails", out var details))
        {
            string? reason = details.TryGetProperty("exception", out var thrown) && thrown.TryGetProperty("description", out var words)
                ? words.GetString()
                : "no reason given";
            Log.Warning("A page can't do what it is asked to: " + reason);
        }
    }

    /// <summary>None takes the right to know it away.</summary>
    public async Task Locate(LocationFix? fix)
    {
        // First the place: a page asks the moment it may.
        if (fix is { } here)
        {
            var spot = new { latitude = here.Latitude, longitude = here.Longitude, accuracy = here.HorizontalAccuracy };
            await Tell("Emulation.setGeolocationOverride", spot).ConfigureAwait(false);
        }
        string[] rights = fix is null ? [] : ["geolocation"];
        await Tell("Browser.grantPermissions", new { origin = site, permissions = rights }).ConfigureAwait(false);
        if (fix is null) await Tell("Emulation.clearGeolocationOverride").ConfigureAwait(false);
    }

    /// <summary>Ends once the page has drawn what it has been told, and what it moves has come to rest; pictures that follow show that.</summary>
    public async Task Settle()
    {
        if (isResting) return;
        var drawn = Tell("Runtime.evaluate", new { expression = "new Promise(done => requestAnimationFrame(() => requestAnimationFrame(done)))", awaitPromise = true });
        // A page that is hidden meanwhile draws no more.
        if (await Task.WhenAny(drawn, Task.Delay(LongestMove)).ConfigureAwait(false) != drawn || isResting) return;
        long began = Environment.TickCount64;
        Interlocked.Exchange(ref lastPictureAt, began);
        while (!isClosed && Environment.TickCount64 - Interlocked.Read(ref lastPictureAt) < Stillness && Environment.TickCount64 - began < LongestMove)
            await Task.Delay(Stillness / 4).ConfigureAwait(false);
        // On a busy machine the last picture may still be on its way.
        if (await Tell("Page.captureScreenshot", new { format = "png" }).ConfigureAwait(false) is { } answer && Decode(answer) is { } last) Keep(last);
    }

    public async Task Close()
    {
        isClosed = true;
        if (!browser.IsConnected || page.IsClosed) return;
        try
        {
            await page.CloseAsync().ConfigureAwait(false);
        }
        catch (PuppeteerException error)
        {
            Log.Info("A page had ended by itself: " + error.Message);
        }
    }

    /// <summary>How the page looks now; none if nothing has changed since the last call. What nobody has fetched in time is forgotten.</summary>
    public PagePicture? Look() => Interlocked.Exchange(ref newest, null);

    /// <summary>The pixels of a picture that isn't shown any more, for the next one.</summary>
    public void GiveBack(byte[] pixels) => Interlocked.Exchange(ref spare, pixels);

    private async Task Prepare(PageSize size)
    {
        page.Request += (_, asked) => _ = Answer(asked.Request);
        page.Dialog += (_, asked) => _ = Dismiss(asked.Dialog);
        page.Console += (_, said) => MainThread.Run(() => Noted?.Invoke(said.Message.Text));
        page.PageError += (_, error) => MainThread.Run(() => Noted?.Invoke(error.Message));
        page.Close += (_, _) => End();
        browser.Disconnected += (_, _) => End();
        page.Popup += (_, opened) => _ = Refuse(opened.PopupPage);
        wire.MessageReceived += (_, message) =>
        {
            if (message.MessageID == "Page.screencastFrame") Work.EndsBeforeProgram(Task.Run(() => Take(message.MessageData)));
            else if (message.MessageID == "Inspector.targetCrashed") End();
        };

        await page.SetRequestInterceptionAsync(true).ConfigureAwait(false);
        await page.EvaluateExpressionOnNewDocumentAsync(Bridge).ConfigureAwait(false);
        await Tell("Emulation.setDefaultBackgroundColorOverride", new { color = new { r = 0, g = 0, b = 0, a = 0 } }).ConfigureAwait(false);
        await Tell("Emulation.setTouchEmulationEnabled", new { enabled = true, maxTouchPoints = 5 }).ConfigureAwait(false);
        await Tell("Browser.setDownloadBehavior", new { behavior = "deny" }).ConfigureAwait(false);
        await Resize(size).ConfigureAwait(false);
        if (await Tell("Browser.getWindowForTarget").ConfigureAwait(false) is { } window) windowId = window.GetProperty("windowId").GetInt32();
        await Tell("Page.startScreencast", new { format = "png" }).ConfigureAwait(false);
    }

    private async Task Watch()
    {
        while (!isClosed)
        {
            await Task.Delay(BetweenQuestions).ConfigureAwait(false);
            if (IsExcused) continue;
            var answer = Tell("Runtime.evaluate", new { expression = "0" });
            if (await Task.WhenAny(answer, Task.Delay(Patience)).ConfigureAwait(false) == answer || IsExcused) continue;
            Log.Warning("A page doesn't answer any more.");
            // Nothing less gets it out of its loop, and the next page of its site would be caught with it.
            await Task.WhenAny(Tell("Page.crash"), Task.Delay(BetweenQuestions)).ConfigureAwait(false);
            End();
        }
    }

    private bool IsExcused => isResting || isLoading || isClosed;

    private async Task<JsonElement?> Tell(string command, object? values = null)
    {
        if (isClosed) return null;
        try
        {
            return await wire.SendAsync(command, values).ConfigureAwait(false);
        }
        catch (PuppeteerException error)
        {
            if (!isClosed) Log.Warning($"The browser doesn't do {command}: {error.Message}");
            return null;
        }
    }

    private void End()
    {
        if (isClosed) return;
        isClosed = true;
        MainThread.Run(() => Ended?.Invoke());
    }

    private async Task Answer(IRequest request)
    {
        try
        {
            if (!Uri.TryCreate(request.Url, UriKind.Absolute, out var address)) await request.AbortAsync().ConfigureAwait(false);
            else if (address.AbsolutePath.StartsWith(Door, StringComparison.Ordinal))
            {
                Hear(request, address);
                await request.RespondAsync(new() { Status = HttpStatusCode.NoContent }).ConfigureAwait(false);
            }
            else if (Leaves(request, address))
            {
                // Without content the page stays as it is.
                await request.RespondAsync(new() { Status = HttpStatusCode.NoContent }).ConfigureAwait(false);
                MainThread.Run(() => LeftFor?.Invoke(request.Url));
            }
            else if (SiteOf(request.Url) == OwnPages.Site) await request.RespondAsync(own.Answer(address)).ConfigureAwait(false);
            else if (Network.IsOffline && address.Scheme is not ("data" or "blob"))
                await request.AbortAsync(RequestAbortErrorCode.InternetDisconnected).ConfigureAwait(false);
            else await request.ContinueAsync().ConfigureAwait(false);
        }
        catch (Exception error) when (error is PuppeteerException or IOException or UnauthorizedAccessException)
        {
            if (!isClosed) Log.Warning("A page's request went unanswered: " + error.Message);
        }
    }

    private bool Leaves(IRequest request, Uri address) =>
        request.IsNavigationRequest && request.Frame == page.MainFrame && !isLoading && (address.Scheme is not ("http" or "https") || SiteOf(request.Url) != site);

    /// <summary>Frames inside the page may show anybody's content, and so may a site to which it has gone on.</summary>
    private void Hear(IRequest request, Uri address)
    {
        if (request.Frame != page.MainFrame || SiteOf(request.Url) != site || request.PostData?.ToString() is not { } said) return;
        switch (address.AbsolutePath[Door.Length..])
        {
            case "message": MainThread.Run(() => Said?.Invoke(said)); break;
            case "typing": MainThread.Run(() => TypingChanged?.Invoke(said.Contains("true", StringComparison.Ordinal))); break;
        }
    }

    private static async Task Dismiss(Dialog dialog)
    {
        Log.Info("A page asks in a window of its own, which isn't shown: " + dialog.Message);
        await dialog.Dismiss().ConfigureAwait(false);
    }

    /// <summary>Windows that a page opens in spite of its bridge are seen by nobody.</summary>
    private async Task Refuse(IPage window)
    {
        try
        {
            await window.CloseAsync().ConfigureAwait(false);
        }
        catch (PuppeteerException error)
        {
            if (!isClosed) Log.Warning("A page has opened a window that can't be closed: " + error.Message);
        }
    }

    private async Task Take(JsonElement frame)
    {
        try
        {
            Interlocked.Exchange(ref lastPictureAt, Environment.TickCount64);
            // One from before the page became smaller would be cut to its corner, and stay for as long as nothing moves.
            if (Decode(frame) is not { } picture || picture.Width > size.PictureWidth + 1 || picture.Height > size.PictureHeight + 1) return;
            DivideByAlpha(picture.Pixels);
            Keep(picture);
        }
        finally
        {
            await Tell("Page.screencastFrameAck", new { sessionId = frame.GetProperty("sessionId").GetInt32() }).ConfigureAwait(false);
        }
    }

    private void Keep(PagePicture picture)
    {
        if (picture.Width > size.PictureWidth || picture.Height > size.PictureHeight) picture = Cut(picture);
        if (Interlocked.Exchange(ref newest, picture) is { } missed) GiveBack(missed.Pixels);
    }

    private unsafe PagePicture? Decode(JsonElement answer)
    {
        using var data = SKData.CreateCopy(answer.GetProperty("data").GetBytesFromBase64());
        using var codec = SKCodec.Create(data);
        if (codec is null) return null;
        var info = new SKImageInfo(codec.Info.Width, codec.Info.Height, SKColorType.Rgba8888, SKAlphaType.Unpremul);
        int stride = info.RowBytes;
        var pixels = Interlocked.Exchange(ref spare, null) is { } used && used.Length == stride * info.Height
            ? used
            : GC.AllocateUninitializedArray<byte>(stride * info.Height);
        fixed (byte* first = pixels)
            if (codec.GetPixels(info, (nint)first) is not SKCodecResult.Success) return null;
        Span<byte> row = stackalloc byte[Math.Min(stride, 1 << 15)];
        for (int top = 0, bottom = info.Height - 1; top < bottom; top++, bottom--)
            Swap(pixels.AsSpan(top * stride, stride), pixels.AsSpan(bottom * stride, stride), row);
        return new(info.Width, info.Height, pixels);
    }

    /// <summary>The upper left of a picture.</summary>
    private PagePicture Cut(PagePicture picture)
    {
        int width = Math.Min(picture.Width, size.PictureWidth), height = Math.Min(picture.Height, size.PictureHeight), below = picture.Height - height;
        var cut = new byte[width * height * 4];
        for (int y = 0; y < height; y++) picture.Pixels.AsSpan((below + y) * picture.Width * 4, width * 4).CopyTo(cut.AsSpan(y * width * 4));
        return new(width, height, cut);
    }

    /// <summary>The browser's running pictures are premultiplied, its single ones aren't. Skia would do it too, but takes ten times as long.</summary>
    private static void DivideByAlpha(Span<byte> pixels)
    {
        for (int at = 0; at < pixels.Length; at += 4)
        {
            int alpha = pixels[at + 3];
            if (alpha is 0 or 255) continue;
            foreach (ref byte part in pixels.Slice(at, 3)) part = (byte)Math.Min(255, (part * 255 + alpha / 2) / alpha);
        }
    }

    private static void Swap(Span<byte> one, Span<byte> other, Span<byte> between)
    {
        for (int at = 0; at < one.Length; at += between.Length)
        {
            int length = Math.Min(between.Length, one.Length - at);
            Span<byte> a = one.Slice(at, length), b = other.Slice(at, length), kept = between[..length];
            a.CopyTo(kept);
            b.CopyTo(a);
            kept.CopyTo(b);
        }
    }

    private static string SiteOf(string address) => Uri.TryCreate(address, UriKind.Absolute, out var uri) ? uri.GetLeftPart(UriPartial.Authority) : "";

    private static string ReadBridge()
    {
        using var file = typeof(WebPage).Assembly.GetManifestResourceStream("Web/Bridge.js")!;
        using var reader = new StreamReader(file);
        return reader.ReadToEnd();
    }
}
