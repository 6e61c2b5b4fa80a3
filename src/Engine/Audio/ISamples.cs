namespace Lumavo.Engine;

/// <summary>A run of stereo frames that a <see cref="Take"/> reads; positions outside it are silent.</summary>
internal interface ISamples
{
    /// <summary>Frames per second.</summary>
    int Frequency { get; }

    /// <summary>Number of frames, or long.MaxValue while the end isn't known.</summary>
    long Length { get; }

    /// <summary>Frames from 0 to here can be read now; a stream that lags behind has fewer than it will have.</summary>
    long Ready { get; }

    /// <summary>Fills the span with left and right samples from a frame on. Around the sound lies silence, or the sound again when it loops.</summary>
    void Read(long frame, Span<float> stereo, bool loop);
}
