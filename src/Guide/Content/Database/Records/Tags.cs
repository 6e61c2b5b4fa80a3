namespace Lumavo.General.Database.Records;

/// <summary>How a station's content is aligned with the real place. Stored as numbers.</summary>
public enum CalibrationMode
{
    ImageMarker = 0,
    CloudAnchor = 1,
    Geospatial = 2,
    FreePlacement = 3,
}

/// <summary>Where a station can be visited. Stored as numbers.</summary>
public enum Tag
{
    OnSite = 0,
    HomeMode = 1,
}
