namespace Lumavo.Engine;

/// <summary>The map of the surroundings that the device keeps for times without a network.</summary>
public static class OfflineMap
{
    static OfflineMap() => Host.OnReset(() => File = null);

    /// <summary>A GeoJSON file; each feature's "kind" says what it is: street, building, water, green, …</summary>
    public static string? File { get; set; }
}
