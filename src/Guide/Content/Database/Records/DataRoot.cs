namespace Lumavo.General.Database;

/// <summary>The whole content of a tour, as it is stored and sent. The names of all records' fields are the keys of its JSON.</summary>
public sealed class DataRoot
{
    public int version;
    public List<SceneRecord> scenes = [];
    public List<TourRecord> tours = [];

    /// <summary>In the order in which the tour visits them.</summary>
    public List<StationRecord> stations = [];

    /// <summary>Values that only one edition knows.</summary>
    public Dictionary<string, string> projectSpecificFields = [];

    /// <summary>When it was last saved, in UTC; see <see cref="DatabaseManager.NowUTCFormatted"/>.</summary>
    public string? timestamp;

    /// <summary>Who was logged in when it was last saved.</summary>
    public string? login;
}
