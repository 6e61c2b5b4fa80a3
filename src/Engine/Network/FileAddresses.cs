/*
 * Sits in front of the network handler so that a file on disk is answered like a page on a server,
 * with status, length and date. Callers need no second path for local addresses.
 */
using System.Net;

namespace Lumavo.Engine;

/// <summary>Answers file:// addresses from the disk; everything else goes on to the network.</summary>
internal sealed class FileAddresses(HttpMessageHandler network) : DelegatingHandler(network)
{
    protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken stop) =>
        request.RequestUri is { IsFile: true } address ? Task.FromResult(Answer(request, address.LocalPath)) : base.SendAsync(request, stop);

    private static HttpResponseMessage Answer(HttpRequestMessage request, string path)
    {
        if (request.Method != HttpMethod.Get && request.Method != HttpMethod.Head) return new(HttpStatusCode.MethodNotAllowed);
        var file = new FileInfo(path);
        if (!file.Exists) return new(HttpStatusCode.NotFound);
        // A HEAD request gets an empty body and leaves the file unopened, yet its headers still
        // carry the file's real length and date, as a server's would.
        HttpContent body = request.Method == HttpMethod.Get ? new StreamContent(file.OpenRead()) : new ByteArrayContent([]);
        body.Headers.ContentLength = file.Length;
        body.Headers.LastModified = file.LastWriteTimeUtc;
        return new(HttpStatusCode.OK) { Content = body };
    }
}
