namespace Lumavo.General.Database.Records;

/// <summary>Stations in the order of a walk.</summary>
public sealed class TourRecord : ICloneable
{
    public string tourID = "";

    /// <summary>May become the current tour.</summary>
    public bool active;

    public List<StationRecord> stations = [];

    /// <summary>Shares its lists with this one.</summary>
    public object Clone() => MemberwiseClone();
}
