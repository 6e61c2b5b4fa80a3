namespace Lumavo.Engine;

public enum VideoSound { None, Direct, Source }

/// <summary>Why a video can't be played: by its file or server, for want of ffmpeg, or because something ended it.</summary>
public enum VideoFault { None, Source, NoDecoder, Interrupted }

/// <summary>Plays a video file or address into a texture.</summary>
[Content("VideoPlayer")]
public sealed class VideoPlayer : Component
{
    /// <summary>Seconds by which sound and pictures may run apart before the sound hurries or waits, and before it jumps.</summary>
    private const double SomeDrift = 0.02, MostDrift = 0.15;

    /// <summary>A looping video opens its next round this many seconds before the end.</summary>
    private const double NextRoundAhead = 1;

    /// <summary>A film from the web that ends so many seconds too early was cut off.</summary>
    private const double MostMissing = 0.5;

    /// <summary>After so many seconds a paused video lets its decoder go.</summary>
    private const double LongestPause = 10;

    private static readonly List<VideoPlayer> Players = [];

    private VideoInfo? info;
    private VideoStream? stream, nextRound;
    private VideoTexture? texture;
    private CancellationTokenSource? opening;
    private Take? heard;
    private double time, lastShown, drift, pausedFor;
    private State state;
    private long frame = -1;
    private bool wantsToPlay, hasStarted;

    /// <summary>The app has asked for another place, and no run of the decoder has begun there yet.</summary>
    private bool isSought;

    /// <summary>The run that began at a sought place hasn't shown its first picture yet.</summary>
    private bool wantsPicture;

    static VideoPlayer() => Host.OnReset(Players.Clear);

    private enum State { Closed, Opening, Paused, Playing, Ended }

    /// <summary>A plain path, a file address or a web address.</summary>
    public string? Url
    {
        get;
        set
        {
            if (IsDestroyed || field == value) return;
            Stop();
            info = null;
            field = value;
        }
    }

    /// <summary>A film that ships with the program or a bundle.</summary>
    [Setting] public VideoClip? Clip
    {
        get;
        set => (field, Url) = (value, value?.Path);
    }

    [Setting] public bool Loops { get; set; }
    [Setting] public float Speed { get; set; } = 1;
    [Setting] public bool PlaysAtStart { get; set; }

    /// <summary>Seconds; 0 until the video is prepared, and for streams without an end.</summary>
    public double Length => info?.Length ?? 0;

    /// <summary>Setting it seeks; the old picture stays until the new one is there.</summary>
    public double Time
    {
        get => time;
        set
        {
            if (!CanSeek || !double.IsFinite(value)) return;
            Seek(Math.Clamp(value, 0, Length));
        }
    }

    /// <summary>-1 until the first frame.</summary>
    public long Frame
    {
        get => frame;
        set
        {
            if (CanSeek) Time = value / info!.FrameRate;
        }
    }

    public long FrameCount => info?.FrameCount ?? 0;
    public float FrameRate => (float)(info?.FrameRate ?? 0);

    /// <summary>On the way to <see cref="Prepared"/>, or to <see cref="Failed"/>.</summary>
    public bool IsOpening => state == State.Opening;

    public bool IsPlaying => IsPrepared && wantsToPlay;
    public bool IsPaused => state == State.Paused && hasStarted && !wantsToPlay;
    public bool IsPrepared => state >= State.Paused;
    public bool CanSeek => IsPrepared && Length > 0;

    /// <summary>Width and height of one pixel; 0 when unknown.</summary>
    public (int Numerator, int Denominator) PixelAspect => info?.PixelAspect ?? (0, 0);

    public int Width => info?.Width ?? 0;
    public int Height => info?.Height ?? 0;

    /// <summary>None until the first frame; one player can feed several surfaces.</summary>
    public Texture? Texture => Target ?? (Texture?)texture;

    /// <summary>Draws into this texture instead of one of its own.</summary>
    public RenderTexture? Target { get; set; }

    /// <summary>Shows the pictures from the first one on; several may share a player's <see cref="Texture"/> instead.</summary>
    [Setting] public Renderer? Surface { get; set; }

    /// <summary>Where the first sound track goes.</summary>
    [Setting] public VideoSound Sound
    {
        get;
        set
        {
            field = value;
            if (value == VideoSound.None) Silence();
            else if (stream is { Sound: null } && IsPrepared) isSought = true;
        }
    } = VideoSound.Direct;

    /// <summary>Lends its volume and mixer group to the video's sound.</summary>
    [Setting] public AudioSource? SoundSource { get; set; }

    [Setting] public float DirectVolume { get; set; } = 1;
    public int AudioTrackCount => info?.AudioTracks ?? 0;

    /// <summary>Switches <see cref="FrameReady"/> on.</summary>
    public bool TellsFrames { get; set; }

    /// <summary>Of the latest failure.</summary>
    public VideoFault Fault { get; private set; }

    public event Action<VideoPlayer>? Prepared;
    public event Action<VideoPlayer>? Started;

    /// <summary>Pausing inside it keeps that frame.</summary>
    public event Action<VideoPlayer, long>? FrameReady;

    /// <summary>Also at each loop.</summary>
    public event Action<VideoPlayer>? EndReached;
    public event Action<VideoPlayer, string>? Failed;

    [Operation]
    public void Prepare()
    {
        if (state != State.Closed || IsDestroyed || !IsActiveAndEnabled) return;
        state = State.Opening;
        opening = new CancellationTokenSource();
        Open(Url ?? "", opening.Token).Forget();
    }

    /// <summary>Prepares first if need be.</summary>
    [Operation]
    public void Play()
    {
        if (IsDestroyed) return;
        if (!IsActiveAndEnabled)
        {
            Log.Warning($"The video player of \"{(IsAttached ? Node.Name : "")}\" is switched off and can't play.");
            return;
        }
        wantsToPlay = true;
        if (state == State.Ended) Seek(0);
        Prepare();
    }

    [Operation]
    public void Pause()
    {
        wantsToPlay = false;
        if (state == State.Playing) state = State.Paused;
        Silence();
    }

    /// <summary>Back to the start; needs preparing again. The picture stays.</summary>
    [Operation]
    public void Stop()
    {
        opening?.Cancel();
        opening = null;
        Silence();
        Close(ref stream);
        Close(ref nextRound);
        state = State.Closed;
        wantsToPlay = hasStarted = isSought = wantsPicture = false;
        time = 0;
        frame = -1;
    }

    protected override void OnEnabled()
    {
        Players.Add(this);
        if (PlaysAtStart) Play();
    }

    protected override void OnDisabled()
    {
        Players.Remove(this);
        Stop();
    }

    protected override void OnDestroyed() => texture?.DestroyNow();

    /// <summary>Each frame, for all players.</summary>
    internal static void StepAll()
    {
        for (var i = Players.Count - 1; i >= 0; i--)
            if (i < Players.Count) Players[i].Step();
    }

    private async Task Open(string url, CancellationToken stop)
    {
        try
        {
            var source = VideoStream.Locate(url) ?? throw new InvalidDataException("it is neither a file nor a web address");
            if (Network.IsOffline && !source.StartsWith("file:", StringComparison.Ordinal)) throw new InvalidDataException("the device is offline");
            var first = stream = new VideoStream(source, 0, WithSound, Host.IsDrawn);
            var facts = info ?? await Work.Run(() => VideoInfo.Read(source, stop), stop);
            if (stream == first) info = facts;
        }
        catch (Exception error)
        {
            if (!stop.IsCancellationRequested) Fail(error);
        }
    }

    private void Step()
    {
        if (info == null || (stream == null && !WakesUp())) return;
        if (stream?.Failure is { } failure)
        {
            Fail(failure);
            return;
        }
        if (state == State.Opening) FinishOpening();
        if (wantsPicture) ShowSought();
        if (isSought && !wantsPicture) BeginSought();
        if (state == State.Paused && wantsToPlay) Start();
        if (state is State.Paused or State.Ended && !isSought && !wantsPicture) Rest();
        if (state == State.Playing && !isSought && !wantsPicture) Advance(Clock.RealDelta * Math.Clamp(Speed, 0, 10));
    }

    /// <summary>Many paused videos may stand in a scene, and each decoder holds pictures and a process.</summary>
    private void Rest()
    {
        pausedFor += Clock.RealDelta;
        if (pausedFor < LongestPause) return;
        pausedFor = 0;
        Close(ref stream);
        Close(ref nextRound);
    }

    /// <summary>A resting video comes back when it is to play or to show another place.</summary>
    private bool WakesUp()
    {
        if (!IsPrepared || (!wantsToPlay && !isSought)) return false;
        return isSought = true;
    }

    private void FinishOpening()
    {
        if (Host.IsStepped) stream!.WaitFor(0);
        if (stream!.IsOver)
        {
            Fail(stream.Failure ?? new InvalidDataException("there is no picture in it"));
            return;
        }
        // The pictures of some films come after their sound.
        if (stream.NextTime == null && !stream.Reaches(0)) return;
        state = State.Paused;
        Prepared.Raise(this);
    }

    private void Start()
    {
        state = State.Playing;
        pausedFor = 0;
        if (hasStarted) return;
        hasStarted = true;
        Started.Raise(this);
    }

    private void Advance(double seconds)
    {
        var next = time + seconds;
        if (Host.IsStepped) stream!.WaitFor(next);
        if (!stream!.Reaches(next))
        {
            Silence();
            return;
        }
        time = next;
        HearOn();
        if (stream.Take(time) is { } picture) Show(picture);
        if (state == State.Playing && stream is { IsOver: true } && time >= EndTime)
        {
            if (stream.MayBeCutOff && EndTime < Length - MostMissing) Fail(new FfmpegException("the connection was lost", VideoFault.Interrupted));
            else FinishRound();
        }
        else if (Loops && nextRound == null && stream is { IsDecoded: true } && time > EndTime - NextRoundAhead) nextRound = NewStream(0);
    }

    /// <summary>The last picture stands for its time; a longer sound is heard out.</summary>
    private double EndTime => Math.Max(lastShown + 1 / info!.FrameRate, stream!.SoundEnd);

    private void FinishRound()
    {
        EndReached.Raise(this);
        if (state != State.Playing) return;
        Silence();
        if (!Loops)
        {
            state = State.Ended;
            wantsToPlay = false;
            return;
        }
        Close(ref stream);
        (stream, nextRound) = (nextRound ?? NewStream(0), null);
        time = lastShown = 0;
    }

    private void Show(VideoFrame picture)
    {
        if (!texture.Exists() || texture.Width != picture.Width || texture.Height != picture.Height)
        {
            texture?.DestroyNow();
            texture = new VideoTexture(picture.Width, picture.Height, info!.IsHighDefinitionColour) { Name = Url ?? "" };
        }
        texture.Target = Target;
        texture.Show(picture);
        lastShown = picture.Time;
        frame = (long)Math.Round(picture.Time * info!.FrameRate);
        if (Surface.Exists()) PutOn(Surface);
        if (TellsFrames) FrameReady.Raise(this, frame);
    }

    private void PutOn(Renderer surface)
    {
        if (surface.Material is { } material && material.MainTexture != Texture) material.MainTexture = Texture;
        surface.Visible = true;
    }

    private void Seek(double to)
    {
        Silence();
        time = to;
        // The first picture of a film that was only prepared is at hand.
        if (to == 0 && frame < 0 && state == State.Paused && stream is not null) wantsPicture = true;
        else isSought = true;
        if (state == State.Ended) state = State.Paused;
    }

    /// <summary>One run at a time: whoever drags a slider sees the places that the decoder could reach.</summary>
    private void BeginSought()
    {
        Close(ref stream);
        Close(ref nextRound);
        stream = NewStream(time);
        lastShown = time;
        isSought = false;
        wantsPicture = true;
    }

    /// <summary>The first picture of a sought place is shown at once, also while paused.</summary>
    private void ShowSought()
    {
        if (Host.IsStepped) stream!.WaitFor(stream.Start);
        if (stream!.NextTime is { } first && stream.Take(first) is { } picture) Show(picture);
        else if (!stream.Reaches(stream.Start)) return;
        wantsPicture = false;
    }

    /// <summary>Begins a little before, so that the picture which stands at that time is among those that come.</summary>
    private VideoStream NewStream(double from)
    {
        var standing = Math.Floor(from * info!.FrameRate + 0.01);
        var start = Math.Max(0, (standing - 0.4) / info.FrameRate);
        return new VideoStream(VideoStream.Locate(Url!)!, start, WithSound, Host.IsDrawn);
    }

    private int? WithSound => Sound == VideoSound.None ? null : 0;

    private void HearOn()
    {
        if (stream!.Sound == null || Sound == VideoSound.None || info!.AudioTracks == 0) return;
        var speed = Math.Clamp(Speed, 0, 10);
        var place = (time - stream.Start) * Mixer.Frequency;
        if (heard == null || Math.Abs(drift) > MostDrift)
        {
            heard?.Release();
            heard = new Take(stream.Sound, place);
            drift = 0;
            Audio.Mixer.Add(heard);
        }
        // The device takes sound in blocks and frames come unevenly, so only the mean tells anything.
        if (!heard.Ended) drift += ((place - heard.Position) / Mixer.Frequency - drift) * Math.Min(1, 2 * Clock.RealDelta);
        heard.Rate = speed * (MathF.Abs((float)drift) < SomeDrift ? 1 : 1 + MathF.CopySign(0.01f, (float)drift));
        heard.Pitch = speed > 0 ? 1 / speed : 1;
        if (Sound == VideoSound.Direct) heard.SetVolume(DirectVolume, DirectVolume);
        else SoundSource.OrNull()?.LendVolume(heard);
    }

    private void Silence()
    {
        heard?.Release();
        heard = null;
    }

    private void Fail(Exception error)
    {
        var name = (Url ?? "").Split('?')[0];
        var message = $"The video \"{name}\" can't be played: {error.Message}";
        Log.Warning(message);
        Fault = (error as FfmpegException)?.Fault ?? VideoFault.Source;
        Stop();
        Failed.Raise(this, message);
    }

    private static void Close(ref VideoStream? stream)
    {
        stream?.Dispose();
        stream = null;
    }
}
