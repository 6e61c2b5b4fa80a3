/*
 * Shows a route's walking time as text lying on the map at the route's halfway point: Build
 * creates node, text and component together, and late updates move the node whenever the map's
 * version changes.
 */
namespace Lumavo.Map;

/// <summary>Says on the map how many minutes a way takes, in its middle.</summary>
public sealed class DurationLabelManager(WorldText durationText) : Component
{
    private const float Size = 0.4f, Height = 0.1f;

    private MapRenderer map = null!;
    /// <summary>
    /// The map version the node was last placed for; -1 until the first placing.
    /// </summary>
    private int placedAt = -1;

    public GeoLocation durationLabelAnchorGeoLocation { get; private init; } = new(0, 0);

    internal MapPoint Place { get; private init; }

    internal int Minutes { get; private set; }

    internal MarkedPlace Covered => MarkedPlace.Text(Place, durationText);

    internal static DurationLabelManager Build(Node way, MapRenderer map, WalkingRoute route)
    {
        var node = way.Child("Minutes");
        node.LocalAngles = new(90, 0, 0);
        var text = node.Add(new WorldText { Size = Size, Weight = 600, SharedMaterial = MapMaterials.HaloedText, Colour = UI.Theme.Colour("WayColor") });
        var middle = route.Middle;
        var label = node.Add(new DurationLabelManager(text) { map = map, Place = middle, durationLabelAnchorGeoLocation = middle.ToGeo() });
        // Metres over metres per minute gives minutes; times 60 because SetDurationText takes
        // seconds.
        label.SetDurationText((float)(route.Metres / CurrentLocationManager.MetresPerMinute * 60));
        return label;
    }

    /// <summary>Takes seconds.</summary>
    public void SetDurationText(float duration)
    {
        // Halves go to the even number: 150 seconds give 2, 210 give 4. Up to 30 seconds give 0,
        // and TourWay hides such a label.
        Minutes = (int)MathF.Round(duration / 60, MidpointRounding.ToEven);
        Translate();
    }

    protected override void OnLateUpdate()
    {
        if (placedAt == map.Version) return;
        placedAt = map.Version;
        Node.LocalPosition = map.ToWorld(Place) with { Y = Height };
    }

    /// <summary>
    /// Reads Minutes, so that must be set first; TourWay calls this again when the language
    /// changes.
    /// </summary>
    internal void Translate() => durationText.Text = $"{Minutes.ToString(Localisation.Culture)} {Global.Instance.GetTermTranslationOrTerm("Time.ShortMinute")}";
}
