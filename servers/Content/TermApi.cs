using Lumavo.Network;

namespace Lumavo.ContentServer;

/// <summary>The sheet with the texts of all tours. Everybody reads it; authors change the terms that begin with their login.</summary>
internal sealed class TermApi(string file, Accounts accounts, Func<HttpRequest, string?> loginOf)
{
    private readonly Lock writing = new();

    public void Map(WebApplication app)
    {
        app.MapGet("/terms.csv", () => File.Exists(file) ? Results.File(file, "text/csv; charset=utf-8") : Results.NotFound());
        app.MapPost("/backend/terms", Take).WithMetadata(Upload.MayBeLarge);
    }

    /// <summary>A new server has the texts of its edition. What somebody has put there already stays as it is.</summary>
    public static void Begin(string file, string shipped)
    {
        if (!File.Exists(file))
        {
            Write(file, Csv.TextOf(File.ReadAllBytes(shipped)));
            return;
        }
        var sheet = Read(shipped);
        sheet.Merge(Read(file));
        Write(file, sheet.ToString());
    }

    /// <summary>Without a mark at the beginning, spreadsheets take its letters for those of an older alphabet.</summary>
    private static void Write(string file, string sheet) => Files.Write(file, '\uFEFF' + sheet);

    private static TermSheet Read(string file)
    {
        try
        {
            return new(Csv.TextOf(File.ReadAllBytes(file)));
        }
        catch (FormatException error)
        {
            throw new ServerException($"{file} can't be read: {error.Message}");
        }
    }

    /// <summary>Merges the sent texts; replacing, it first removes all others of the sender.</summary>
    private async Task<IResult> Take(HttpRequest request, bool replace = false)
    {
        if (loginOf(request) is not { Length: > 0 } login) return Results.Unauthorized();
        string arriving = $"{file}.{Guid.NewGuid():N}.part";
        if (await Upload.Receive(request, arriving, (_, _) => true) == null) return Results.BadRequest();
        try
        {
            var sent = new TermSheet(await File.ReadAllTextAsync(arriving));
            var logins = accounts.All();
            if (!sent.Terms.All(IsOwn)) return Results.StatusCode(StatusCodes.Status403Forbidden);
            lock (writing)
            {
                var shared = new TermSheet(File.Exists(file) ? Csv.TextOf(File.ReadAllBytes(file)) : "");
                if (replace) shared.Remove(IsOwn);
                shared.Merge(sent);
                Write(file, shared.ToString());
            }
            return Results.NoContent();

            // One login may begin like another.
            bool IsOwn(string term) => logins.Where(known => term.StartsWith(known + "-", StringComparison.Ordinal)).MaxBy(known => known.Length) == login;
        }
        catch (FormatException error)
        {
            return Results.BadRequest(error.Message);
        }
        finally
        {
            File.Delete(arriving);
        }
    }
}
