using Microsoft.AspNetCore.Mvc;
using Microsoft.AspNetCore.WebUtilities;
using Microsoft.Net.Http.Headers;

namespace Lumavo.ContentServer;

/// <summary>A form whose file went to disk while it arrived.</summary>
internal sealed record Upload(Dictionary<string, string> Fields, string Path, string FileName)
{
    private const int LongestField = 4096, LongestBoundary = 70, MostFields = 8, PieceSize = 1 << 16;

    /// <summary>For the few ways in that take files; whatever else is sent is short.</summary>
    public static readonly RequestSizeLimitAttribute MayBeLarge = new(bytes: 1L << 30);

    /// <summary>
    /// Reads the parts in their order and asks before the file whether it is welcome. None, and nothing left on the disk,
    /// when it isn't or never comes. A field that is longer than any that is meant is refused by its name, and so is what is no form or breaks off.
    /// </summary>
    public static async Task<Upload?> Receive(HttpRequest request, string path, Func<Dictionary<string, string>, string, bool> isWelcome)
    {
        string? boundary = MediaTypeHeaderValue.TryParse(request.ContentType, out var type) ? HeaderUtilities.RemoveQuotes(type.Boundary).Value : null;
        if (boundary is not { Length: > 0 and <= LongestBoundary }) throw new BadHttpRequestException("This is no form.");
        var reader = new MultipartReader(boundary, request.Body);
        var fields = new Dictionary<string, string>();
        int fieldsLeft = MostFields;
        while (await Sent(reader.ReadNextSectionAsync(request.HttpContext.RequestAborted)) is { } part)
        {
            var content = part.GetContentDispositionHeader();
            if (content == null) return null;
            string name = HeaderUtilities.RemoveQuotes(content.Name).ToString();
            if (!content.IsFileDisposition())
            {
                if (fieldsLeft-- == 0) throw new BadHttpRequestException("The form has too many fields.");
                fields[name] = await ReadField(part) ?? throw new BadHttpRequestException($"\"{name}\" is too long.");
                continue;
            }
            string fileName = HeaderUtilities.RemoveQuotes(content.FileNameStar.HasValue ? content.FileNameStar : content.FileName).ToString();
            if (!isWelcome(fields, fileName)) return null;
            await Save(part, path, request.HttpContext.RequestAborted);
            return new(fields, path, fileName);
        }
        return null;
    }

    /// <summary>None for one that is longer than any that is meant.</summary>
    private static async Task<string?> ReadField(MultipartSection part)
    {
        using var reader = new StreamReader(part.Body);
        char[] text = new char[LongestField + 1];
        int length = await Sent(reader.ReadBlockAsync(text).AsTask());
        return length > LongestField ? null : new(text, 0, length);
    }

    private static async Task Save(MultipartSection part, string path, CancellationToken token)
    {
        try
        {
            await using var file = File.Create(path);
            byte[] some = new byte[PieceSize];
            while (await Sent(part.Body.ReadAsync(some, 0, some.Length, token)) is var count and > 0) await file.WriteAsync(some.AsMemory(0, count), token);
            file.Flush(flushToDisk: true);
        }
        catch
        {
            File.Delete(path);
            throw;
        }
    }

    /// <summary>What breaks off, or is no form at all, is the sender's fault; a disk that is full isn't.</summary>
    private static async Task<T> Sent<T>(Task<T> reading)
    {
        try
        {
            return await reading;
        }
        catch (Exception error) when (error is InvalidDataException or IOException and not BadHttpRequestException)
        {
            throw new BadHttpRequestException("The form can't be read, or breaks off.", error);
        }
    }
}
