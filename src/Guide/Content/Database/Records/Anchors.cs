using System.Numerics;

namespace Lumavo.General.Database.Records;

/// <summary>Stored as numbers.</summary>
public enum CloudAnchorType
{
    Local = 0,
    LocalEarth = 1,
}

/// <summary>An anchor that is kept by a service, so that every device finds the same spot.</summary>
public sealed class CloudAnchorRecord : ICloneable
{
    public string cloudAnchorID = "";

    /// <summary>As <see cref="DatabaseManager.NowUTCFormatted"/> writes moments.</summary>
    public string? cloudAnchorExpiryDate;

    public CloudAnchorType cloudAnchorType = CloudAnchorType.Local;

    /// <summary>Only for additional anchors: how they and the station's main anchor see each other.</summary>
    public PoseRecord? offsetFromMain, offsetToMain;

    public object Clone() => MemberwiseClone();
}

/// <summary>An offset between two anchors.</summary>
public sealed class PoseRecord : ICloneable
{
    public float x, y, z;

    /// <summary>Difference of the two headings in degrees.</summary>
    public float angleOffsetY;

    public object Clone() => MemberwiseClone();
}

/// <summary>Where a station lies on the earth.</summary>
public sealed class AnchorPose
{
    public bool isValid;
    public double latitude, longitude, altitude;

    /// <summary>Degrees from north.</summary>
    public double heading;

    /// <summary>Seen from axes that point east, up and north.</summary>
    public Quaternion eunRotation = Quaternion.Identity;
}
