using System.Text;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Lumavo.ContentServer;

/// <summary>Stands in for a chat or an office that is told things: prints what is posted to it.</summary>
internal static class InboxApi
{
    private const int LongestPost = 64 * 1024;

    public static void Map(WebApplication app) => app.MapPost("/inbox/{name}", Receive);

    private static async Task<IResult> Receive(HttpRequest request, string name)
    {
        var post = new byte[LongestPost + 1];
        int length = await request.Body.ReadAtLeastAsync(post, post.Length, throwOnEndOfStream: false, request.HttpContext.RequestAborted);
        if (length > LongestPost) return Results.StatusCode(StatusCodes.Status413PayloadTooLarge);
        Console.WriteLine($"{Printable(name)}: {Printable(WordsOf(Encoding.UTF8.GetString(post, 0, length)))}");
        return Results.Text("ok");
    }

    /// <summary>A chat's post holds one text; everything else is shown as it came.</summary>
    private static string WordsOf(string post)
    {
        try
        {
            return JToken.Parse(post) is JObject { Count: 1 } only && only["text"] is JValue { Value: string text } ? text : post;
        }
        catch (JsonException)
        {
            return post;
        }
    }

    /// <summary>On one line, and without characters that steer a terminal.</summary>
    private static string Printable(string text) => string.Concat(text.ReplaceLineEndings(" ").Where(letter => !char.IsControl(letter)));
}
