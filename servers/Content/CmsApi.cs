/*
 * Answers requests for media, folders and bundles from the MediaLibrary. Most routes pass through
 * ForAuthor, which checks the token before it runs the route's own work; GetAsset has a check of
 * its own, and both upload routes share AddFile, which is told how to recognise an author. Found
 * data is wrapped in "data" and explained refusals in "errors", while assets go out as bare bytes.
 */
using Lumavo.Network;
using SkiaSharp;

namespace Lumavo.ContentServer;

/// <summary>Media, folders and ready-made objects, as every edition's guide asks for them.</summary>
internal sealed class CmsApi(MediaLibrary library, Tokens tokens)
{
    public void Map(WebApplication app)
    {
        var cms = app.MapGroup("/cms");
        cms.MapGet("/folders", (HttpRequest request) => ForAuthor(request, () => Data(library.GetFolders())));
        cms.MapGet("/folders/{id}", (HttpRequest request, string id) => ForAuthor(request, () => One(library.GetFolders().Find(folder => folder.id == id))));
        cms.MapGet("/files", (HttpRequest request) => ForAuthor(request, () => Data(library.GetFiles())));
        cms.MapGet("/files/{id}", (HttpRequest request, string id) => ForAuthor(request, () => One(library.GetFile(id))));
        cms.MapGet("/items/assetbundles", (HttpRequest request) => ForAuthor(request, () => Data(library.GetBundles())));
        cms.MapGet("/items/assetbundles/{id}", (HttpRequest request, string id) => ForAuthor(request, () => One(library.GetBundles().Find(bundle => bundle.id == id))));
        cms.MapGet("/assets/{id}", GetAsset);
        cms.MapPost("/folders", (HttpRequest request, NewFolder folder) => ForAuthor(request, () => AddFolder(folder)));
        cms.MapPost("/files", (HttpRequest request) => AddFile(request, _ => IsAuthor(request))).WithMetadata(Upload.MayBeLarge);
        cms.MapDelete("/files/{id}", (HttpRequest request, string id) => ForAuthor(request, () => Delete(id)));
        // Here the token is one of the form's fields, so it can only be judged once Upload has
        // read them; AddFile therefore takes the check as a function.
        app.MapPost("/vcon/uploader", (HttpRequest request) => AddFile(request, fields => tokens.IsAuthor(fields.GetValueOrDefault("token"))))
            .WithMetadata(Upload.MayBeLarge);
    }

    private IResult GetAsset(HttpRequest request, string id, int width = 0, int height = 0, string? fit = null, string? format = null)
    {
        if (!tokens.MaySeeMedia(TokenOf(request))) return Refused();
        // The row alone isn't enough: without its file on the disk, the answer would fail only
        // while it is being sent.
        if (library.GetFile(id) is not { } file || !File.Exists(library.PathOf(file))) return Results.NotFound();
        string path = library.PathOf(file);
        // Without a fit, width, height and format have no effect. Ranges let a player jump within
        // a long video.
        if (fit == null) return Results.File(path, file.type, enableRangeProcessing: true);
        if (!file.type.StartsWith("image/", StringComparison.Ordinal)) return Problem(StatusCodes.Status415UnsupportedMediaType, "This file is no picture.");
        try
        {
            // Only "png" overrides the file's own type: a JPEG asked for as "webp" stays a JPEG.
            var kind = format == "png" ? SKEncodedImageFormat.Png : PictureScaler.FormatOf(file.type);
            // Any fit but "inside" crops. For 400 x 400, a picture of 800 x 600 becomes 400 x 300
            // with "inside"; otherwise its middle 600 x 600 fill the whole square.
            byte[] picture = fit == "inside" ? PictureScaler.Inside(path, width, height, kind) : PictureScaler.Cover(path, width, height, kind);
            return Results.Bytes(picture, $"image/{kind.ToString().ToLowerInvariant()}");
        }
        catch (InvalidDataException error)
        {
            return Problem(StatusCodes.Status415UnsupportedMediaType, error.Message);
        }
    }

    private IResult AddFolder(NewFolder folder) =>
        string.IsNullOrWhiteSpace(folder.name)
            ? Problem(StatusCodes.Status400BadRequest, "A folder needs a name.")
            : Data(library.GetOrAddFolder(folder.name, folder.parent));

    private async Task<IResult> AddFile(HttpRequest request, Func<Dictionary<string, string>, bool> isAuthor)
    {
        // Tells the two reasons for a missing upload apart. It is set before the file's name is
        // judged, so an author with an unwanted kind of file gets 415, and a stranger 401 whatever
        // the name.
        bool isKnown = false;
        Upload? upload;
        try
        {
            upload = await Upload.Receive(request, library.NewPath(), (fields, fileName) => (isKnown = isAuthor(fields)) && MediaLibrary.Accepts(fileName));
        }
        catch (BadHttpRequestException error)
        {
            return Problem(error.StatusCode, error.Message);
        }
        if (upload == null) return isKnown ? Problem(StatusCodes.Status415UnsupportedMediaType, "Files of this kind aren't kept here.") : Refused();
        string folder = upload.Fields.GetValueOrDefault("folder", "");
        return Data(library.Add(upload.Path, upload.FileName, folder == "" ? null : folder));
    }

    private IResult Delete(string id)
    {
        if (library.GetFile(id) is not { } file) return Results.NotFound();
        library.Delete(file);
        return Results.NoContent();
    }

    /// <summary>
    /// The answer comes as a function, so that the library isn't touched for a refused request.
    /// </summary>
    private IResult ForAuthor(HttpRequest request, Func<IResult> answer) => IsAuthor(request) ? answer() : Refused();

    private bool IsAuthor(HttpRequest request) => tokens.IsAuthor(TokenOf(request));

    /// <summary>
    /// The query is the fallback, so that a plain link can carry its token; with neither, the
    /// result is an empty text.
    /// </summary>
    private static string TokenOf(HttpRequest request) => Tokens.Of(request) is { Length: > 0 } token ? token : request.Query["access_token"].ToString();

    /// <summary>
    /// The parameter's name becomes the JSON's property, so renaming it changes what guides
    /// receive.
    /// </summary>
    private static IResult Data(object data) => Results.Json(new { data });

    private static IResult One(object? data) => data == null ? Results.NotFound() : Data(data);

    private static IResult Refused() => Problem(StatusCodes.Status401Unauthorized, "Invalid user credentials.");

    private static IResult Problem(int status, string message) => Results.Json(new { errors = new[] { new { message } } }, statusCode: status);

    private sealed record NewFolder(string? name, string? parent);
}
