namespace Lumavo.Engine;

public enum VideoSound { None, Direct, Source }

/// <summary>Plays a video file or address into a texture.</summary>
public sealed class VideoPlayer : Component
{
    /// <summary>A plain path, a file address or a web address.</summary>
    public string? Url { get; set; }
    public bool Loops { get; set; }
    public float Speed { get; set; } = 1;
    public bool PlaysAtStart { get; set; }

    public double Length => throw new NotImplementedException();
    public double Time { get; set; }

    /// <summary>-1 until the first frame.</summary>
    public long Frame { get; set; } = -1;
    public long FrameCount => throw new NotImplementedException();
    public float FrameRate => throw new NotImplementedException();

    public bool IsPlaying => throw new NotImplementedException();
    public bool IsPaused => throw new NotImplementedException();
    public bool IsPrepared => throw new NotImplementedException();
    public bool CanSeek => throw new NotImplementedException();

    /// <summary>Width and height of one pixel; 0 when unknown.</summary>
    public (int Numerator, int Denominator) PixelAspect => throw new NotImplementedException();
    public int Width => throw new NotImplementedException();
    public int Height => throw new NotImplementedException();

    /// <summary>None until the first frame; one player can feed several surfaces.</summary>
    public Texture? Texture => throw new NotImplementedException();

    /// <summary>Draws into this texture instead of one of its own.</summary>
    public RenderTexture? Target { get; set; }

    public VideoSound Sound { get; set; } = VideoSound.Direct;
    public AudioSource? SoundSource { get; set; }
    public float DirectVolume { get; set; } = 1;
    public int AudioTrackCount => throw new NotImplementedException();

    /// <summary>Switches <see cref="FrameReady"/> on.</summary>
    public bool TellsFrames { get; set; }

    public event Action<VideoPlayer>? Prepared;
    public event Action<VideoPlayer>? Started;

    /// <summary>Pausing inside it keeps that frame.</summary>
    public event Action<VideoPlayer, long>? FrameReady;

    /// <summary>Also at each loop.</summary>
    public event Action<VideoPlayer>? EndReached;
    public event Action<VideoPlayer, string>? Failed;

    public void Prepare() => throw new NotImplementedException();

    /// <summary>Prepares first if need be.</summary>
    public void Play() => throw new NotImplementedException();
    public void Pause() => throw new NotImplementedException();

    /// <summary>Back to the start; needs preparing again. The picture stays.</summary>
    public void Stop() => throw new NotImplementedException();

    private void TellAll()
    {
        Prepared.Raise(this);
        Started.Raise(this);
        FrameReady.Raise(this, Frame);
        EndReached.Raise(this);
        Failed.Raise(this, "");
    }
}
