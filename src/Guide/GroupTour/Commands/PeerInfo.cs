namespace Lumavo.Network;

/// <summary>What is known of another device of the group.</summary>
public sealed class PeerInfo
{
    private const long ConnectedSeconds = 6, CalibratedSeconds = 4;

    private bool _isCalibrated;
    private long calibratedTime;

    /// <summary>When it was last heard from, in seconds since 1970.</summary>
    public long lastUpdated = Now;

    public HashSet<string> DownloadedContentPerStation { get; } = [];

    public bool IsConnected => Now - lastUpdated < ConnectedSeconds;

    /// <summary>A report holds for some seconds unless renewed.</summary>
    public bool IsCalibrated
    {
        get => _isCalibrated && Now - calibratedTime <= CalibratedSeconds;
        set => (_isCalibrated, calibratedTime) = (value, Now);
    }

    private static long Now => new DateTimeOffset(Clock.UtcNow).ToUnixTimeSeconds();
}
