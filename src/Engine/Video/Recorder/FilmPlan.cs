namespace Lumavo.Engine;

/// <summary>What a film shall be like.</summary>
public sealed record FilmPlan
{
    /// <summary>Where the film lies once it is whole.</summary>
    public required string Path { get; init; }

    /// <summary>Both even: the eyes' share of colour is kept for four pixels at a time.</summary>
    public required int Width { get; init; }
    public required int Height { get; init; }

    public int PicturesPerSecond { get; init; } = 30;

    /// <summary>With the person's own microphone, else with the sound that the device plays.</summary>
    public bool HearsRoom { get; init; }

    /// <summary>Stands in every picture, at this place in pixels from the bottom left.</summary>
    public (Texture Picture, Rectangle Place)? Signature { get; init; }

    /// <summary>Where it grows until then.</summary>
    internal string Pieces => Path + Recorder.InPieces;

    /// <summary>
    /// In pieces of a second that can be played by themselves, so that a film which ends suddenly is a film up to there. The
    /// colours are those that players take for granted.
    /// </summary>
    internal string[] Arguments =>
    [
        "-v", "error", "-f", "matroska", "-i", "pipe:0", "-map", "0:v", "-map", "0:a",
        "-vf", $"vflip,scale={Width}:{Height}:flags=bilinear:out_color_matrix=bt709:out_range=tv", "-pix_fmt", "yuv420p",
        "-colorspace", "bt709", "-color_primaries", "bt709", "-color_trc", "bt709",
        "-c:v", "libx264", "-preset", "ultrafast", "-threads", "2", "-crf", "22", "-fps_mode", "cfr", "-r", $"{PicturesPerSecond}", "-g", $"{PicturesPerSecond}",
        "-c:a", "aac", "-b:a", "160k", "-movflags", "frag_keyframe+delay_moov+default_base_moof", "-flush_packets", "1", "-f", "mp4", "-y", Pieces,
    ];
}
