namespace Lumavo.Engine;

/// <summary>Still pictures of videos, made by a worker without playing them.</summary>
public static class VideoPicture
{
    /// <summary>Pixels that aren't square are drawn out, never squeezed.</summary>
    private const string SquarePixels = "scale='if(gt(sar,1),iw*sar,iw)':'if(gt(sar,1),ih,ih/sar)',setsar=1";

    /// <summary>The first picture of a file or address. Throws <see cref="InvalidDataException"/> when it has none.</summary>
    public static async Task<Texture> First(string source, CancellationToken token = default) =>
        await Texture.Decode(await Work.Run(() => ReadFirst(source, token), token), token: token);

    /// <summary>Whether a film has anything to show; also yes when nobody can tell. For workers.</summary>
    internal static bool IsThere(string file)
    {
        try
        {
            ReadFirst(file, default);
            return true;
        }
        catch (InvalidDataException fault)
        {
            return fault.InnerException is not FfmpegException { Fault: VideoFault.Source };
        }
    }

    /// <summary>The first picture as a file of its own; for workers.</summary>
    internal static byte[] ReadFirst(string address, CancellationToken token)
    {
        string source = VideoStream.Locate(address) ?? throw new InvalidDataException($"\"{address}\" is no video's address.");
        try
        {
            using var program = FfmpegProcess.Start("ffmpeg",
                ["-v", "error", "-nostdin", "-threads", "1", .. VideoStream.GuardsFor(source), "-i", source, "-map", "0:V:0", "-frames:v", "1",
                 "-vf", SquarePixels, "-f", "image2pipe", "-c:v", "bmp", "pipe:1"], token);
            return program.ReadAll().ToArray();
        }
        catch (FfmpegException error)
        {
            throw new InvalidDataException(error.Message, error);
        }
    }
}
