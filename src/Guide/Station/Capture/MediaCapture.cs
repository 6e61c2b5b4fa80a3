using System.Globalization;

namespace Lumavo.General;

/// <summary>A photo: its picture, and the file that a worker is writing. Who shows the picture frees it.</summary>
public sealed record Photo(Texture Picture, Task<string> File);

/// <summary>Takes the camera's picture and films it, signed in the corner.</summary>
public sealed class MediaCapture
{
    private const int JpegQuality = 90;

    /// <summary>The signature's width as a share of the picture's middling side, and its distance from the edges.</summary>
    private const float SignatureShare = 0.15f, SignatureMargin = 0.028f;

    /// <summary>A film that is ended at once was a slip of the finger.</summary>
    private const double ShortestFilm = 1;

    private Recorder? film;

    /// <summary>Lies in the lower right corner of everything that is taken; none leaves it free.</summary>
    public Texture? _watermarkTexture;

    public bool isRecordingVideo => film is not null;

    /// <summary>Seconds that the running film has.</summary>
    public double RecordedSeconds => film?.Length ?? 0;

    /// <summary>The film has to end: the disk is full, or the program that writes it is gone.</summary>
    public bool IsRecordingBroken => film is { IsBroken: true };

    /// <summary>The microphone was pulled out: the film goes on with the device's own sound.</summary>
    public bool HasLostMicrophone => film is { HasLostMicrophone: true };

    /// <summary>Takes the picture at once, with all pixels of the device; its file follows.</summary>
    public Photo CapturePhoto(Camera camera)
    {
        var picture = new RenderTexture(Screen.Width, Screen.Height) { HasDepth = false };
        camera.Photograph(picture);
        if (_watermarkTexture.OrNull() is { } signature) Graphics.Stamp(signature, picture, CornerOf(picture.Width, picture.Height, signature));
        return new(picture, Write(picture, CaptureFolder.NewFile("jpg")));
    }

    public void StartVideoRecording(int width, int height, int frameRate, bool hearsRoom) => film = Recorder.Start(new()
    {
        Path = CaptureFolder.NewFile("mp4"),
        Width = width,
        Height = height,
        PicturesPerSecond = frameRate,
        HearsRoom = hearsRoom,
        Signature = _watermarkTexture.OrNull() is { } signature ? (signature, CornerOf(width, height, signature)) : null,
    });

    /// <summary>The film's file, written by a worker; none in the film's first second, which goes on.</summary>
    public Task<string>? StopVideoRecording(bool atAnyTime = false)
    {
        if (film is not { } ending || !atAnyTime && !ending.IsBroken && ending.Length < ShortestFilm) return null;
        film = null;
        return ending.Stop();
    }

    /// <summary>Ends a film without keeping it.</summary>
    public void Abort()
    {
        film?.Abort();
        film = null;
    }

    private static async Task<string> Write(RenderTexture picture, string path)
    {
        // Taking it was enough for one frame.
        await Task.Yield();
        var pixels = await picture.ReadLater() ?? throw new IOException("The picture can't be fetched from the graphics card.");
        try
        {
            await Work.Run(() => Files.Write(path, pixels.EncodeJpeg(JpegQuality)));
        }
        finally
        {
            pixels.DestroyNow();
        }
        return path;
    }

    private static Rectangle CornerOf(int width, int height, Texture signature)
    {
        float side = MathF.Sqrt(width * (float)height), length = side * SignatureShare, margin = side * SignatureMargin;
        return new(width - margin - length, margin, length, length * signature.Height / signature.Width);
    }
}

/// <summary>
/// Where captures lie until they are in the album, or on somebody's own phone. What a run had to leave behind, the next one
/// brings into the album.
/// </summary>
internal static class CaptureFolder
{
    private const string Settled = ".settled.mp4";

    private static string Folder => Path.Combine(Files.DataFolder, "captures");

    public static bool MayKeep => Permissions.StateOf(DevicePermission.AlbumWrite) == PermissionState.Granted;

    public static string NewFile(string extension)
    {
        Directory.CreateDirectory(Folder);
        string time = Clock.Now.ToString("ddMMyyHHmmss", CultureInfo.InvariantCulture);
        while (true)
        {
            string path = Path.Combine(Folder, $"{time}_{Random.Shared.Next(1000)}.{extension}");
            if (!File.Exists(path)) return path;
        }
    }

    /// <summary>Moves a capture into the album; for workers. Answers its place there.</summary>
    public static string Keep(string file) =>
        Album.Keep(file, IsFilm(file) ? "Vedir.mp4" : $"Vedir_{Path.GetFileNameWithoutExtension(file).Split('_')[0]}.jpg");

    /// <summary>Brings what lies here into the album, but for what is still being used.</summary>
    public static Task KeepLeftovers(IReadOnlyCollection<string> used) => !MayKeep ? Task.CompletedTask : Work.Run(() =>
    {
        if (!Directory.Exists(Folder)) return;
        foreach (string file in Directory.GetFiles(Folder).Except(used))
        {
            try
            {
                if (file.EndsWith(Settled, StringComparison.Ordinal)) File.Delete(file);
                else
                {
                    if (IsFilm(file)) Recorder.SettleLeftOver(file);
                    Keep(file);
                }
            }
            catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
            {
                Log.Warning($"{Path.GetFileName(file)} waits for another time: {fault.Message}");
            }
        }
    });

    private static bool IsFilm(string file) => file.EndsWith(".mp4", StringComparison.Ordinal);
}
