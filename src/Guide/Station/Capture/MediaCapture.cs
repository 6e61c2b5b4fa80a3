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
