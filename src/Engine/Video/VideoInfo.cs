/*
 * Runs ffprobe on a source and boils its JSON answer down to the few facts a player needs before
 * and while it shows pictures. A file's answer is kept and reused, while web addresses are asked
 * about each time. Missing facts become fallback values, but a source without a usable moving
 * picture throws InvalidDataException.
 */
using System.Collections.Concurrent;
using System.Globalization;
using Newtonsoft.Json.Linq;

namespace Lumavo.Engine;

/// <summary>What a video file says about itself.</summary>
internal sealed record VideoInfo
{
    /// <summary>
    /// Also keeps VideoFrame.SizeOf far inside an int: 8192 × 8192 pixels take about 100 million
    /// bytes.
    /// </summary>
    private const int LargestSide = 8192;

    /// <summary>
    /// The time of the last write is part of the key, so an overwritten file is asked about again.
    /// </summary>
    private static readonly ConcurrentDictionary<(string Source, DateTime Written), VideoInfo> OfFiles = [];

    public required int Width { get; init; }
    public required int Height { get; init; }

    /// <summary>Seconds; 0 for a stream without an end.</summary>
    public required double Length { get; init; }

    public required double FrameRate { get; init; }
    public required int AudioTracks { get; init; }

    /// <summary>Width of a pixel over its height, as two numbers; 0 and 0 when the file doesn't say.</summary>
    public required (int Numerator, int Denominator) PixelAspect { get; init; }

    /// <summary>Colours follow the newer standard of high-definition television.</summary>
    public required bool IsHighDefinitionColour { get; init; }

    public long FrameCount => (long)Math.Round(Length * FrameRate);

    /// <summary>Asks ffprobe about a file or address; about a file that stays as it is, once.</summary>
    public static VideoInfo Read(string source, CancellationToken stop)
    {
        if (VideoStream.VersionOf(source) is not { } version) return Ask(source, stop);
        return OfFiles.TryGetValue(version, out var known) ? known : OfFiles[version] = Ask(source, stop);
    }

    private static VideoInfo Ask(string source, CancellationToken stop)
    {
        using var program = FfmpegProcess.Start("ffprobe",
            ["-v", "error", "-threads", "1", "-print_format", "json", "-show_format", "-show_streams", .. VideoStream.GuardsFor(source), "-i", source], stop);
        return Read(JObject.Parse(new StreamReader(program.ReadAll()).ReadToEnd()));
    }

    private static VideoInfo Read(JObject answer)
    {
        var streams = answer["streams"]?.OfType<JObject>().ToList() ?? [];
        // Cover art in a sound file counts as a video stream too, so attached pictures are passed
        // over.
        var picture = streams.Find(s => (string?)s["codec_type"] == "video" && (int?)s["disposition"]?["attached_pic"] != 1)
            ?? throw new InvalidDataException("there is no moving picture in it");
        var (width, height) = ((int?)picture["width"] ?? 0, (int?)picture["height"] ?? 0);
        if (width is < 1 or > LargestSide || height is < 1 or > LargestSide) throw new InvalidDataException($"its pictures have {width} × {height} pixels");
        // ffmpeg turns the pictures upright while decoding, so 1920 × 1080 with a rotation of -90
        // arrives as 1080 × 1920.
        if (IsTurned(picture)) (width, height) = (height, width);

        var rate = Ratio(picture["avg_frame_rate"], '/');
        // A rate with a zero in it, such as 0/0, tells nothing. If the second one is no better, 25
        // is taken below; 30000/1001 gives about 29.97.
        if (rate.Item1 == 0 || rate.Item2 == 0) rate = Ratio(picture["r_frame_rate"], '/');
        return new VideoInfo
        {
            Width = width,
            Height = height,
            Length = Number(answer["format"]?["duration"]) ?? Number(picture["duration"]) ?? 0,
            FrameRate = rate is { Item1: > 0, Item2: > 0 } ? Math.Clamp((double)rate.Item1 / rate.Item2, 0.1, 1000) : 25,
            AudioTracks = streams.Count(s => (string?)s["codec_type"] == "audio"),
            PixelAspect = Ratio(picture["sample_aspect_ratio"], ':'),
            IsHighDefinitionColour = (string?)picture["color_space"] is { } space && space != "unknown" ? space == "bt709" : Math.Min(width, height) >= 720,
        };
    }

    private static bool IsTurned(JObject picture)
    {
        var rotation = picture["side_data_list"]?.OfType<JObject>().Select(data => Number(data["rotation"])).FirstOrDefault(angle => angle != null);
        // Half turns keep the sides: 180 leaves 0, while -90 and 270 both leave 90 and count as
        // turned.
        return Math.Abs((rotation ?? 0) % 180) > 45;
    }

    private static (int, int) Ratio(JToken? value, char sign)
    {
        // Missing or malformed text ends as (0, 0), which callers take for unknown.
        var parts = ((string?)value ?? "").Split(sign);
        return parts.Length == 2 && int.TryParse(parts[0], out var numerator) && int.TryParse(parts[1], out var denominator) ? (numerator, denominator) : (0, 0);
    }

    /// <summary>
    /// Null for absent or unreadable text such as "N/A", so that callers can fall back with ??.
    /// </summary>
    private static double? Number(JToken? value) =>
        double.TryParse((string?)value, NumberStyles.Float, CultureInfo.InvariantCulture, out var number) && double.IsFinite(number) ? number : null;
}
