/*
 * Carries out one HttpCall and turns its result or failure into an HttpAnswer. Run starts a
 * countdown of silence and hands its token to Transfer, which sends the request and passes the
 * response to Receive; from there the body goes through Copy into memory or a file. Chunks sent or
 * received restart the countdown, so a slow transfer may last long while a stalled one ends.
 * Cancellation by the caller's token is not turned into an answer but goes on to the caller.
 */
using System.Net;
using System.Net.Http.Headers;
using System.Net.Sockets;
using System.Text;

namespace Lumavo.Engine;

/// <summary>One request on its way through the network, on a worker.</summary>
internal sealed class HttpTransfer(HttpCall call, Uri address, FrameProgress progress)
{
    private const int BufferSize = 64 * 1024;

    /// <summary>A connection can be dead without either side noticing.</summary>
    internal static TimeSpan LongestSilence { get; set; } = TimeSpan.FromMinutes(1);

    /// <summary>
    /// Run sets this before Transfer starts, and HearOn and the upload callback rely on that. It
    /// belongs to a single run, so each request needs its own instance.
    /// </summary>
    private CancellationTokenSource? silence;

    private static readonly HttpClient Client = new(new FileAddresses(new SocketsHttpHandler
    {
        AutomaticDecompression = DecompressionMethods.All,
        Proxy = new PersonsProxy(),
        PooledConnectionLifetime = TimeSpan.FromMinutes(5),
    }))
    {
        // The client's own limit would cut off a long but lively download. The silence countdown
        // and the caller's token end a request instead.
        Timeout = Timeout.InfiniteTimeSpan,
        DefaultRequestHeaders = { { "User-Agent", "Lumavo" } },
    };

    public async Task<HttpAnswer> Run(CancellationToken stop)
    {
        using var heard = silence = CancellationTokenSource.CreateLinkedTokenSource(stop);
        try
        {
            HearOn();
            return await Transfer(silence.Token);
        }
        catch (OperationCanceledException) when (!stop.IsCancellationRequested)
        {
            // The countdown is linked to the caller's token, so either can cancel it. Only when
            // the caller's token is untouched was it silence; otherwise Http.Send has to tell a
            // time limit or lost network from a cancelled call.
            return Http.ConnectionFailed("The server has fallen silent.");
        }
    }

    /// <summary>
    /// A new CancelAfter replaces the earlier deadline, it doesn't add to it.
    /// </summary>
    private void HearOn() => silence!.CancelAfter(LongestSilence);

    private async Task<HttpAnswer> Transfer(CancellationToken stop)
    {
        try
        {
            // The body is made inside the try, so a form file that can't be opened ends as a
            // DataError answer.
            using var request = new HttpRequestMessage(new HttpMethod(call.Method), address) { Content = MakeBody() };
            foreach (var (name, value) in call.Headers)
                if (!request.Headers.TryAddWithoutValidation(name, value)) request.Content?.Headers.TryAddWithoutValidation(name, value);
            // Returns once the headers are there. Otherwise the client would buffer the whole body
            // first, past the size limits and the countdown in Copy.
            using var response = await Client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, stop);
            HearOn();
            return await Receive(response, stop);
        }
        catch (Exception error) when (error is NotSupportedException or UriFormatException)
        {
            return Http.ConnectionFailed("The address, or one to which its server sends us on, is none where a server can be.");
        }
        catch (HttpRequestException error)
        {
            return Http.ConnectionFailed(error.Message);
        }
        catch (IOException error) when (error is HttpIOException || error.InnerException is SocketException)
        {
            // Must come before the general IOException below, which would report a broken
            // connection as trouble with local data.
            return Http.ConnectionFailed($"The connection broke: {error.Message}");
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or InvalidDataException or ArgumentException)
        {
            return new(HttpOutcome.DataError, 0, [], $"Data Processing Error: {error.Message}", null);
        }
    }

    private async Task<HttpAnswer> Receive(HttpResponseMessage response, CancellationToken stop)
    {
        var type = response.Content.Headers.ContentType?.ToString();
        var status = (int)response.StatusCode;
        if (!response.IsSuccessStatusCode)
            return new(HttpOutcome.HttpError, status, await Read(response, stop) ?? [], $"HTTP {status} {response.ReasonPhrase}".TrimEnd(), type)
            {
                RetryAfter = PauseOf(response),
            };
        if (call.SaveTo is { } path)
        {
            // The type is judged before anything is saved: a refused page skips Save, so no file
            // is touched.
            var saved = new HttpAnswer(HttpOutcome.Success, status, [], null, type).To(call);
            return !saved.IsSuccess || await Save(response, path, stop) ? saved : TooLong(call.LongestFile);
        }
        return await Read(response, stop) is { } answer ? new(HttpOutcome.Success, status, answer, null, type) : TooLong(call.LongestAnswer);

        HttpAnswer TooLong(long most) => new(HttpOutcome.DataError, status, [], $"Data Processing Error: the answer is longer than {most >> 20} MB", type);
    }

    /// <summary>A moment is meant on the server's own clock.</summary>
    private static double? PauseOf(HttpResponseMessage response) =>
        (response.Headers.RetryAfter?.Delta ?? response.Headers.RetryAfter?.Date - response.Headers.Date)?.TotalSeconds;

    /// <summary>None when the answer is longer than it may be.</summary>
    private async Task<byte[]?> Read(HttpResponseMessage response, CancellationToken stop)
    {
        // An unknown length is null and compares as false; then Copy finds out by counting.
        if (response.Content.Headers.ContentLength > call.LongestAnswer) return null;
        using var memory = new MemoryStream();
        return await Copy(response, memory, stop, call.LongestAnswer) ? memory.ToArray() : null;
    }

    /// <summary>False, and no file, when the answer is longer than it may be.</summary>
    private async Task<bool> Save(HttpResponseMessage response, string path, CancellationToken stop)
    {
        if (response.Content.Headers.ContentLength > call.LongestFile) return false;
        using var file = new ArrivingFile(path);
        if (!await Copy(response, file.Content, stop, call.LongestFile)) return false;
        // Reached only with the complete body; one that is too long, or an exception, leaves
        // without it.
        file.Finish();
        return true;
    }

    /// <summary>False when there is more than may come.</summary>
    private async Task<bool> Copy(HttpResponseMessage response, Stream to, CancellationToken stop, long most)
    {
        var length = response.Content.Headers.ContentLength;
        var buffer = new byte[BufferSize];
        await using var body = await response.Content.ReadAsStreamAsync(stop);
        long received = 0;
        while (await body.ReadAsync(buffer, stop) is var count and > 0)
        {
            await to.WriteAsync(buffer.AsMemory(0, count), stop);
            received += count;
            // The chunk is already written here, so the target may hold more than the limit and
            // the callers must drop it. Exactly the limit still passes: with 100,000 allowed,
            // 65,536 goes on and 131,072 ends it.
            if (received > most) return false;
            HearOn();
            if (length > 0) progress.Report((float)received / length.Value);
        }
        return true;
    }

    private HttpContent? MakeBody()
    {
        HttpContent? body =
            call.Json is { } json ? new StringContent(json, Encoding.UTF8, "application/json")
            : call.Form is { } form ? MakeForm(form)
            : null;
        if (body is null) return null;
        long? all = body.Headers.ContentLength;
        return new CountedContent(body, sent =>
        {
            // With the last byte out, LongestWork replaces the usual silence, until the response
            // headers call HearOn again. A body of 100,000 bytes may report 65,536, then 100,000,
            // and only the second matches. An unknown length never matches.
            if (sent == all && call.LongestWork is { } seconds) silence!.CancelAfter(TimeSpan.FromSeconds(seconds));
            else HearOn();
            call.Uploaded?.Invoke(sent);
        });
    }

    private static HttpContent MakeForm(IReadOnlyList<FormPart> parts)
    {
        // Plain values alone, or no parts at all, go as a simple URL-encoded form; a single part
        // with a file, file name or type makes the whole form multipart.
        if (parts.All(part => part is { FilePath: null, FileName: null, ContentType: null }))
            return new FormUrlEncodedContent(parts.Select(part => KeyValuePair.Create(part.Name, part.Value ?? "")));

        // Names of files are sent as they are: not every server decodes them.
        var form = new MultipartContent("form-data") { HeaderEncodingSelector = (_, _) => Encoding.UTF8 };
        foreach (var part in parts)
        {
            // The open file belongs to its content and is closed when the request is disposed.
            HttpContent content = part.FilePath is { } path ? new StreamContent(File.OpenRead(path)) : new StringContent(part.Value ?? "");
            var fileName = part.FileName ?? Path.GetFileName(part.FilePath);
            if (part.ContentType is { } type) content.Headers.ContentType = MediaTypeHeaderValue.Parse(type);
            content.Headers.TryAddWithoutValidation(
                "Content-Disposition", $"form-data; name={Quote(part.Name)}" + (fileName is null ? "" : $"; filename={Quote(fileName)}"));
            form.Add(content);
        }
        return form;

        // A quote or line break in a name would end the header's value early: a"b becomes "a%22b".
        static string Quote(string name) => $"\"{name.Replace("\"", "%22").ReplaceLineEndings("%0A")}\"";
    }
}
