namespace Lumavo.General.Database.Records;

/// <summary>A stop of the tour. Two of them are equal when their numbers are.</summary>
public sealed partial class StationRecord : ICloneable, IEquatable<StationRecord>
{
    /// <summary>The number as text, with at least three digits.</summary>
    public string stationID = "";

    public int stationIDInt;
    public bool active = true;

    /// <summary>Kept off the map and out of the tour's order.</summary>
    public bool isHomeStation;

    public bool isARStation = true;
    public string titleTerm = "";
    public CalibrationMode calibrationMode = CalibrationMode.ImageMarker;

    public string worldmapFilename = "";
    public float worldmapExtent;

    /// <summary>Heading of the content's origin when the world map was saved.</summary>
    public float angleZtoNorth;

    /// <summary>Played together by a group on several devices.</summary>
    public bool useMultiUser;

    public double latitude, longitude;
    public AnchorPose anchorPose = new();

    /// <summary>First and last day of the station, and the one shown for it: "yyyy/MM/dd" or empty.</summary>
    public string fromDateTime = "", toDateTime = "", dateTime = "";

    public bool useCloudAnchors;
    public CloudAnchorRecord? mainCloudAnchor;
    public List<CloudAnchorRecord> additionalCloudAnchors = [];

    /// <summary>In playing order.</summary>
    public List<SceneRecord> scenes = [];

    public bool isPinned;
    public LocalizedAssets introAudio = new();
    public bool playFirstVideoInFullscreenAutomatically;
    public LocalizedAssets introVideoLocalized = new();

    /// <summary>What a station without AR shows instead.</summary>
    public string noARTextTerm = "";
    public List<SceneObjectRecord> noARObjects = [];

    /// <summary>Its picture stands for the station.</summary>
    public SceneObjectRecord thumbnailObject = new();

    public List<Tag> tags = [];

    /// <summary>Place in the tour, from 0; -1 for a station that the database doesn't hold.</summary>
    public int GetOrder() => Global.Instance.databaseManager.stations.FindIndex(station => station.stationID == stationID);

    /// <summary>What visitors know it by: on the map, on its card, and aloud.</summary>
    public string GetNumber() => FormattableString.Invariant($"{GetOrder() + 1}");

    /// <summary>Its name in the visitor's language, else in another one. Without any name it is known by its number.</summary>
    public string GetTitle()
    {
        string title = Localisation.TranslateIntoAny(titleTerm);
        return !string.IsNullOrWhiteSpace(title)
            ? title
            : Global.Instance.GetTermTranslationOrTerm("Untitled ({0})").Replace("{0}", GetNumber(), StringComparison.Ordinal);
    }

    /// <summary>The same for labels that follow the language by themselves.</summary>
    public string GetTitleOrTerm() => Localisation.Translate(titleTerm) != "" ? titleTerm : GetTitle();

    /// <summary>Whether any of its anchors is tied to the earth.</summary>
    public bool HasECA() =>
        mainCloudAnchor is { } main &&
        (main.cloudAnchorType == CloudAnchorType.LocalEarth || anchorPose.isValid ||
         additionalCloudAnchors.Exists(anchor => anchor.cloudAnchorType == CloudAnchorType.LocalEarth));

    /// <summary>The memorial stones of a host app fill all of their surroundings: they have no panel and no arrow, and are nobody's neighbour.</summary>
    internal bool IsAllAround => stationID == "031" && Global.Instance.settings.IsHosted;

    /// <summary>Whoever has found the other one stands right for this one, too: the same board, the same anchors, or the same spot on the map.</summary>
    internal bool IsFoundLike(StationRecord other) => DatabaseText.AreSame(AnchoringOf(this), AnchoringOf(other));

    private static object AnchoringOf(StationRecord station) => new
    {
        station.stationID, station.isARStation, station.calibrationMode, station.useCloudAnchors, station.mainCloudAnchor, station.additionalCloudAnchors,
        station.worldmapFilename, station.angleZtoNorth, station.anchorPose,
        Spot = station.calibrationMode == CalibrationMode.Geospatial ? (station.latitude, station.longitude) : default,
    };

    public bool HasTag(Tag tag) => tags.Contains(tag);

    public void AddTag(Tag tag)
    {
        if (HasTag(tag)) Logger.LogToConsole($"The tag was already assigned to station {stationID}");
        else tags.Add(tag);
    }

    public void RemoveTag(Tag tag)
    {
        if (!tags.Remove(tag)) Logger.LogToConsole($"Station {stationID} was never tagged as {tag}");
    }

    public bool Equals(StationRecord? other) => other is not null && other.stationIDInt == stationIDInt;

    public override bool Equals(object? other) => Equals(other as StationRecord);

    public override int GetHashCode() => stationIDInt;

    public override string ToString() => stationID;

    /// <summary>Shares its lists and records with this one.</summary>
    public object Clone() => MemberwiseClone();
}
