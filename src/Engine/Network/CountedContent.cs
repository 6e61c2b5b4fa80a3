using System.Net;

namespace Lumavo.Engine;

/// <summary>A request's body that tells how much of it has been sent.</summary>
internal sealed class CountedContent : HttpContent
{
    private readonly HttpContent inner;
    private readonly Action<long> sent;

    public CountedContent(HttpContent inner, Action<long> sent)
    {
        this.inner = inner;
        this.sent = sent;
        foreach (var (name, values) in inner.Headers) Headers.TryAddWithoutValidation(name, values);
    }

    protected override Task SerializeToStreamAsync(Stream stream, TransportContext? context) =>
        SerializeToStreamAsync(stream, context, CancellationToken.None);

    protected override async Task SerializeToStreamAsync(Stream stream, TransportContext? context, CancellationToken stop)
    {
        var buffer = new byte[64 * 1024];
        // The content keeps its stream, and sends it once more when the server sends us on.
        var body = await inner.ReadAsStreamAsync(stop);
        body.Position = 0;
        long total = 0;
        while (await body.ReadAsync(buffer, stop) is var count and > 0)
        {
            await stream.WriteAsync(buffer.AsMemory(0, count), stop);
            sent(total += count);
        }
    }

    protected override bool TryComputeLength(out long length)
    {
        length = inner.Headers.ContentLength ?? -1;
        return length >= 0;
    }

    protected override void Dispose(bool disposing)
    {
        if (disposing) inner.Dispose();
        base.Dispose(disposing);
    }
}
