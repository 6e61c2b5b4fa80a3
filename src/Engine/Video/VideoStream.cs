using System.Collections.Concurrent;
using System.Globalization;
using System.Runtime.InteropServices;

namespace Lumavo.Engine;

/// <summary>
/// One run of ffmpeg from some second of a video on. A thread of its own reads pictures and sound a little ahead;
/// whoever seeks starts another run.
/// </summary>
internal sealed class VideoStream : IDisposable
{
    private const int FramesAhead = 10;
    private const long BytesAhead = 96 << 20;

    /// <summary>How long stepped frames wait for a picture: one from a file comes, however busy the machine is, but a server may never send it.</summary>
    private static readonly TimeSpan Patience = TimeSpan.FromMinutes(1), PatienceWithOthers = TimeSpan.FromSeconds(5);

    /// <summary>A video may be a list of others: one in a file reaches only for files, one on the web only for web addresses.</summary>
    private static readonly string[]
        FileGuards = ["-protocol_whitelist", "file,crypto,data"],
        WebGuards =
        [
            "-protocol_whitelist", "http,https,tcp,tls,crypto,data", "-rw_timeout", "20000000",
            "-reconnect", "1", "-reconnect_streamed", "1", "-reconnect_delay_max", "4",
        ];

    /// <summary>When the pictures of silent films come that nobody looks at: their next round needs no decoder.</summary>
    private static readonly ConcurrentDictionary<(string Source, DateTime Written), UnseenFilm> UnseenFilms = [];

    private readonly Queue<VideoFrame> frames = [];
    private readonly CancellationTokenSource stop = new();
    private readonly string source;
    private readonly int? audioTrack;
    private readonly bool isSeen;
    private long heard;
    private int most = FramesAhead;

    /// <summary>Stepped frames have waited long enough for the next picture.</summary>
    private bool isLate;

    private bool complete;
    private double latest = double.NegativeInfinity;

    private sealed record UnseenFilm(int Width, int Height, IReadOnlyList<double> Times);

    /// <param name="source">What <see cref="Locate"/> made of the app's address.</param>
    /// <param name="start">Seconds from the start of the video.</param>
    /// <param name="audioTrack">Track to decode with the pictures, if any.</param>
    /// <param name="isSeen">Whether anybody can look at the pictures; else they come at their times, but empty, which costs a hundredth.</param>
    public VideoStream(string source, double start, int? audioTrack, bool isSeen = true)
    {
        this.source = source;
        Start = start;
        this.audioTrack = audioTrack;
        // Pictures that aren't decoded can only be counted from the start of a film.
        this.isSeen = isSeen || start > 0;
        if (audioTrack != null) Sound = new StreamedSound();
        new Thread(Run) { IsBackground = true, Name = "Video" }.Start();
    }

    /// <summary>Seconds from the start of the video at which this run begins.</summary>
    public double Start { get; }

    /// <summary>The sound from the start of this run on.</summary>
    public StreamedSound? Sound { get; }

    /// <summary>Why there will be no more pictures, unless the video simply ended.</summary>
    public Exception? Failure { get; private set; }

    /// <summary>The decoder came to an end, but wasn't content with what it got: the connection may have been lost on the way.</summary>
    public bool MayBeCutOff { get; private set; }

    /// <summary>Time of the next picture; null while there is none.</summary>
    public double? NextTime
    {
        get { lock (frames) return frames.Count > 0 ? frames.Peek().Time : null; }
    }

    /// <summary>All pictures have been taken and no more will come.</summary>
    public bool IsOver
    {
        get { lock (frames) return complete && frames.Count == 0; }
    }

    /// <summary>The decoder has come to the end; some pictures may still wait.</summary>
    public bool IsDecoded
    {
        get { lock (frames) return complete; }
    }

    /// <summary>Time at which the sound ends, as far as it is decoded.</summary>
    public double SoundEnd => Sound == null ? 0 : Start + (double)Sound.Written / Mixer.Frequency;

    /// <summary>The decoder goes on when some of its sound has been heard. Where a film has no pictures for a while, none comes before.</summary>
    private bool RestsForSound => Sound?.IsFull(Volatile.Read(ref heard)) ?? false;

    /// <summary>Whether the decoder has come so far; else the video has to wait for it.</summary>
    public bool Reaches(double time)
    {
        lock (frames) return complete || latest > time || SoundEnd > time + 0.5;
    }

    /// <summary>What goes before a source on every command line.</summary>
    public static string[] GuardsFor(string source) => IsOnWeb(source) ? WebGuards : FileGuards;

    private static bool IsOnWeb(string source) => source.StartsWith("http", StringComparison.Ordinal);

    /// <summary>An address as ffmpeg takes it; null when it is neither a file nor a web address.</summary>
    public static string? Locate(string address)
    {
        if (string.IsNullOrWhiteSpace(address)) return null;
        if (Path.IsPathRooted(address)) return "file:" + address;
        if (!address.Contains("://", StringComparison.Ordinal)) return "file:" + Path.GetFullPath(address);
        if (!Uri.TryCreate(address, UriKind.Absolute, out var uri)) return null;
        return uri.Scheme switch
        {
            "file" => "file:" + uri.LocalPath,
            "http" or "https" => uri.AbsoluteUri,
            _ => null,
        };
    }

    /// <summary>Tells one state of a file from another; none for web addresses.</summary>
    public static (string Source, DateTime Written)? VersionOf(string source) =>
        source.StartsWith("file:", StringComparison.Ordinal) && File.Exists(source[5..]) ? (source, File.GetLastWriteTimeUtc(source[5..])) : null;

    /// <summary>The latest picture due at a time, or null when none is due that wasn't taken before.</summary>
    public VideoFrame? Take(double time)
    {
        lock (frames)
        {
            Volatile.Write(ref heard, (long)((time - Start) * Mixer.Frequency));
            VideoFrame? latest = null;
            while (frames.Count > 0 && frames.Peek().Time <= time)
            {
                latest?.Dispose();
                latest = frames.Dequeue();
            }
            Monitor.PulseAll(frames);
            return latest;
        }
    }

    /// <summary>Waits until the picture for a time has been decoded; only for programs that are driven step by step.</summary>
    public void WaitFor(double time)
    {
        var patience = IsOnWeb(source) ? PatienceWithOthers : Patience;
        long started = System.Diagnostics.Stopwatch.GetTimestamp();
        lock (frames)
        {
            while (!complete && !(latest > time) && frames.Count < most && !RestsForSound && !isLate)
            {
                Monitor.Wait(frames, 20);
                isLate = System.Diagnostics.Stopwatch.GetElapsedTime(started) > patience;
            }
        }
    }

    public void Dispose()
    {
        stop.Cancel();
        lock (frames)
        {
            while (frames.Count > 0) frames.Dequeue().Dispose();
            Monitor.PulseAll(frames);
        }
    }

    private void Run()
    {
        try
        {
            if (isSeen || Sound != null || VersionOf(source) is not { } version) Decode(Read);
            else Replay(UnseenFilms.TryGetValue(version, out var known) ? known : Scan(version));
        }
        catch (Exception error) when (stop.IsCancellationRequested)
        {
            System.Diagnostics.Debug.WriteLine("A video was closed: " + error.Message);
        }
        catch (Exception error)
        {
            Failure = error;
        }
        Sound?.Complete();
        lock (frames)
        {
            complete = true;
            Monitor.PulseAll(frames);
        }
    }

    private void Decode(Action<MatroskaReader> read)
    {
        using var program = FfmpegProcess.Start("ffmpeg", Arguments(), stop.Token);
        try
        {
            read(new MatroskaReader(new BufferedStream(program.Output, 1 << 16)));
        }
        catch (EndOfStreamException)
        {
            // Perhaps the decoder was killed, which says nothing against the film. After other faults it may go on writing, and would never end.
            program.Finish();
            throw;
        }
        program.Finish();
        MayBeCutOff = IsOnWeb(source) && program.HasComplained;
    }

    private UnseenFilm Scan((string, DateTime) version)
    {
        var film = new UnseenFilm(0, 0, []);
        Decode(reader =>
        {
            List<double> times = [];
            while (reader.Next() is { } block)
            {
                reader.Skip(block.Size);
                times.Add(block.Time);
            }
            film = new UnseenFilm(reader.Width, reader.Height, times);
        });
        if (film.Times.Count > 0) UnseenFilms[version] = film;
        return film;
    }

    private void Replay(UnseenFilm film)
    {
        foreach (double time in film.Times) Add(new VideoFrame(film.Width, film.Height, time));
    }

    private string[] Arguments()
    {
        string[] sound = audioTrack is { } track ? ["-map", $"0:a:{track}?", "-c:a", "pcm_s16le", "-ar", $"{Mixer.Frequency}", "-ac", "2"] : [];
        // Where the pictures begin later than the sound, seeking to the start would skip what comes before them.
        string[] from = Start > 0 ? ["-ss", Start.ToString("0.###", CultureInfo.InvariantCulture)] : [];
        // More threads only delay the first picture: two decode faster than any film plays.
        // Undecoded pictures come in the order of decoding; its times are even, too.
        string[] pictures = isSeen ? ["-c:v", "rawvideo", "-pix_fmt", "yuv420p"] : ["-c:v", "copy", "-bsf:v", "setts=pts=DTS-STARTDTS"];
        return ["-v", "error", "-nostdin", "-threads", "2", .. GuardsFor(source), .. from, "-i", source,
            "-map", "0:V:0", .. pictures, .. sound, "-f", "matroska", "-flush_packets", "1", "pipe:1"];
    }

    private void Read(MatroskaReader reader)
    {
        var sound = new byte[1 << 16];
        while (reader.Next() is { } block)
        {
            if (block.Track == reader.VideoTrack) AddFrame(reader, block.Time, block.Size);
            else AddSound(reader, ref sound, block.Size);
        }
    }

    private void AddFrame(MatroskaReader reader, double time, int size)
    {
        if (isSeen && size != VideoFrame.SizeOf(reader.Width, reader.Height)) throw new InvalidDataException("a picture has the wrong size");
        var frame = new VideoFrame(reader.Width, reader.Height, Start + time);
        if (isSeen) reader.Read(frame.Data);
        else reader.Skip(size);
        Add(frame);
    }

    private void Add(VideoFrame frame)
    {
        lock (frames)
        {
            most = (int)Math.Clamp(BytesAhead / VideoFrame.SizeOf(frame.Width, frame.Height), 3, FramesAhead);
            while (frames.Count >= most && !stop.IsCancellationRequested) Monitor.Wait(frames);
            if (stop.IsCancellationRequested) frame.Dispose();
            else
            {
                frames.Enqueue(frame);
                latest = frame.Time;
                isLate = false;
            }
            Monitor.PulseAll(frames);
        }
        stop.Token.ThrowIfCancellationRequested();
    }

    private void AddSound(MatroskaReader reader, ref byte[] buffer, int size)
    {
        if (size > buffer.Length) Array.Resize(ref buffer, size);
        reader.Read(buffer.AsSpan(0, size));
        lock (frames)
            while (RestsForSound && !stop.IsCancellationRequested) Monitor.Wait(frames);
        stop.Token.ThrowIfCancellationRequested();
        Sound!.Add(MemoryMarshal.Cast<byte, short>(buffer.AsSpan(0, size)));
    }
}
