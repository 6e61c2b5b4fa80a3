/*
 * Shows one station on the map and turns a tap on it into a choice of that station. Whoever owns
 * the marker sets station and stationMarkerLocation, then calls InitMarker, which resets place,
 * cluster, style and state; the same marker can later be given another station. ShowMarker builds
 * the visible part on first need, so until then the labels and renderer may be null and the
 * methods only record what they are told. SetState is the way to a new look, through Paint and
 * Dress, and OnLateUpdate moves the node along with the map.
 */
using System.Numerics;

namespace Lumavo.Map;

/// <summary>The marker of one station: its number, title and walking time, and what a tap on it does.</summary>
public sealed partial class StationMarkerBehaviour : Component
{
    public enum StationMarkerStyle { AR = 0, NoAR = 1 }

    public enum StationMarkerState { Neutral = 0, Next = 1, Visited = 2 }

    public enum StationClusterState { None = 0, InProcess = 1, InCluster = 2 }

    private const float HighlightTime = 0.1f, Brighter = 1.2f, FaintestColour = 0.1f, StationChangeDelay = 0.25f;

    private static readonly int BaseColour = Shader.PropertyId("_BaseColor");
    private static readonly int OutlineStrength = Shader.PropertyId("_OutlineStrength");
    private static readonly int OutlineColour = Shader.PropertyId("_OutlineColor");

    /// <summary>
    /// A static event outlives the markers, so a reset has to drop its listeners.
    /// </summary>
    static StationMarkerBehaviour() => Host.OnReset(() => OnNeutralStationMarkerClicked = null);

    /// <summary>Any marker that is not the next one was tapped.</summary>
    public static event Action? OnNeutralStationMarkerClicked;

    public Colour markerNeutralColor, markerVisitedColor, markerNextColor;
    public bool useMarkerOutline;
    public Colour markerOutlineColor = Colour.White;
    public float markerOutlineStrength;

    public MeshRenderer? markerRenderer;

    /// <summary>The visible part; made when the marker first comes into view, unless its template has one.</summary>
    public Node? parent;

    public StationRecord station = new();
    public GeoLocation stationMarkerLocation = new(0, 0);

    public WorldText? numberLabelText;
    public Node? distanceLabelParent;
    public WorldText? distanceLabelText;
    public Localise? stationTitleTerm;
    public WorldText? stationTitleText;

    public Collider? touchCollider;
    public MapTouchable? touchSelectComponent;

    /// <summary>
    /// The built-in template starts with false, so that the first ShowMarker(true) counts as a
    /// change and lets the marker grow.
    /// </summary>
    public bool markerIsVisible = true;

    public Wired onMarkerSelected = new(), onMarkerDeselected = new();

    /// <summary>Places without a camera view have a smaller marker.</summary>
    public StationMarkerStyle markerStyle;

    public StationMarkerState markerState;
    public StationClusterState stationClusterState { get; private set; }

    /// <summary>The cluster that stands for this marker.</summary>
    public Cluster? clusterParent { get; private set; }

    /// <summary>Where the tour begins.</summary>
    public bool isFirstStation;

    public bool isHighlighted;

    private readonly float _spawnScale = 1;
    /// <summary>
    /// Equal to markerState after a repaint in the same state, which keeps the selected and
    /// deselected events from being raised again.
    /// </summary>
    private StationMarkerState _previousMarkerState;
    private bool _shouldUpdateMarker = true;
    /// <summary>
    /// The map version for which the node was last placed.
    /// </summary>
    private int placedAt = -1;
    private StepAside aside;

    /// <summary>Values of this marker alone, above those of the shared material.</summary>
    private Material _materialPropertyBlock => field ??= new("MapMarker");

    /// <summary>The station's place on the flat map.</summary>
    internal MapPoint Place { get; private set; }

    /// <summary>Where it stands now, from that place.</summary>
    internal Vector2 Beside => aside.Shown;

    private static Global Global => Global.Instance;

    private static ProjectConfiguration Settings => Global.settings;

    protected override void OnCreated()
    {
        FindParts();
        SetState(StationMarkerState.Neutral);
    }

    /// <summary>
    /// Runs on creation for a template that brings its own parts, and again at the end of Build,
    /// when the collider and the touchable exist.
    /// </summary>
    private void FindParts()
    {
        touchCollider = Node.Find<Collider>(includeInactive: true);
        touchSelectComponent = Node.Find<MapTouchable>(includeInactive: true);
        SetMarkerOutline(useMarkerOutline);
    }

    protected override void OnEnabled()
    {
        // A marker that has not been given a station has nothing to compare with the current one.
        if (station.stationIDInt != 0) ShowWhetherCurrent();
    }

    protected override void OnLateUpdate()
    {
        var map = Global.mapRenderer;
        // Works only if the map has moved, an update was asked for or the marker is still gliding.
        // A hidden marker returns before the flag is cleared, so a request made meanwhile is met
        // once it shows.
        if (!markerIsVisible || placedAt == map.Version && !_shouldUpdateMarker && !aside.IsMoving) return;
        (placedAt, _shouldUpdateMarker) = (map.Version, false);
        aside.Glide();
        // The sideways shift lies on the ground: (0.3, -0.2) adds 0.3 to X and takes 0.2 from Z. Y
        // comes from the node itself, which keeps its height as long as ToWorld gives 0 there.
        Node.LocalPosition = map.ToWorld(Place) + new Vector3(aside.Shown.X, Node.LocalPosition.Y, aside.Shown.Y);
    }

    /// <summary>Goes so far aside from its place that another marker doesn't cover it.</summary>
    internal void Stand(Vector2 beside) => aside.Wanted = beside;

    /// <summary>Until it is dressed anew, it marks another place than its station's own.</summary>
    internal void StandAt(MapPoint place)
    {
        // Leaves stationMarkerLocation alone, from which InitMarker takes the place again.
        Place = place;
        _shouldUpdateMarker = true;
    }

    /// <summary>Dresses the marker for the station that it has just been given.</summary>
    public void InitMarker()
    {
        Node.LocalScale = new Vector3(_spawnScale);
        Place = MapPoint.At(stationMarkerLocation);
        _shouldUpdateMarker = true;
        SetClusterParent(null);
        // Must come before the state is set, because Dress picks the disc's size by style.
        markerStyle = station.isARStation ? StationMarkerStyle.AR : StationMarkerStyle.NoAR;
        ShowWhetherCurrent();
        ShowTitle();
    }

    public void SetStationNumber()
    {
        // Build calls this once the label exists. InitMarker doesn't, so a built marker with a new
        // station needs this call as well.
        if (numberLabelText is null) return;
        numberLabelText.Node.Active = Settings.numberMapMarkers;
        numberLabelText.Text = station.GetNumber();
    }

    public void SetMarkerOutline(bool enabled)
    {
        // Kept even without a renderer; FindParts applies it after Build has made one.
        useMarkerOutline = enabled;
        markerOutlineStrength = enabled ? 1 : 0;
        if (markerRenderer is null) return;
        _materialPropertyBlock.Set(OutlineColour, markerOutlineColor);
        _materialPropertyBlock.Set(OutlineStrength, markerOutlineStrength);
        WriteBlock();
    }

    public void SetState(StationMarkerState state)
    {
        (_previousMarkerState, markerState) = (markerState, state);
        switch (state)
        {
            case StationMarkerState.Neutral or StationMarkerState.Visited:
                Paint(state == StationMarkerState.Neutral ? markerNeutralColor : markerVisitedColor);
                // Raised only on the way out of Next, so going from neutral to visited stays
                // silent.
                if (_previousMarkerState == StationMarkerState.Next) onMarkerDeselected.Raise();
                break;
            case StationMarkerState.Next:
                Paint(markerNextColor);
                // Painted first, so listeners find the new look. A repaint of the next marker
                // doesn't raise this again.
                if (_previousMarkerState != StationMarkerState.Next) onMarkerSelected.Raise();
                LeadToStation();
                break;
            default: throw new ArgumentOutOfRangeException(nameof(state), state, "A marker is neutral, next or visited.");
        }
        UpdateMarkerDurationText();
    }

    public void SetShouldUpdate()
    {
        UpdateMarkerDurationText();
        _shouldUpdateMarker = true;
    }

    /// <summary>Minutes on foot to the current station, on its own marker only; nobody walks to what stands at home.</summary>
    public void UpdateMarkerDurationText()
    {
        // Hides the label when there is no current station, when it stands at home or isn't this
        // one, or when the location is missing or stale.
        if (!Settings.showMarkerDistanceLabel || Global.contentManager.currentStation is not { isHomeStation: false } current || !current.Equals(station)
            || Global.currentLocationManager is not { IsLocationFresh: true } location)
        {
            ShowMarkerDuration(false);
            return;
        }
        string text = WalkingTime((float)location.DistanceTo(current));
        if (distanceLabelText is not null) distanceLabelText.Text = text;
        ShowMarkerDuration(text != "");
    }

    public void ShowMarkerDuration(bool show)
    {
        if (distanceLabelParent is null) return;
        distanceLabelParent.Active = show;
        // The texts are stacked, so showing or hiding one changes where they end.
        PlaceTexts();
    }

    public void ShowMarker(bool show, bool fade)
    {
        // Has to come before the rest, which relies on parent, the collider and the touchable.
        if (show && parent is null) Build();
        if (show != markerIsVisible)
        {
            if (parent is not null) parent.Active = show;
            if (show) MapShapes.Grow(parent!);
            markerIsVisible = show;
            _shouldUpdateMarker = true;
            // Forgets the step aside, so that the marker next appears at its own place and doesn't
            // glide from an old one.
            if (!show) aside = default;
        }
        // Set even if visibility didn't change, as Build may just have made these parts.
        if (touchCollider is not null) touchCollider.Enabled = show;
        if (touchSelectComponent is not null) touchSelectComponent.Enabled = show;
    }

    /// <summary>None sets the marker free.</summary>
    public void SetClusterParent(Cluster? cluster)
    {
        // Changes no visibility by itself; ShowMarkerIfNotInCluster does that afterwards.
        clusterParent = cluster;
        stationClusterState = cluster is null ? StationClusterState.None : StationClusterState.InCluster;
    }

    public void ShowMarkerIfNotInCluster() => ShowMarker(stationClusterState != StationClusterState.InCluster, false);

    /// <summary>Whoever reads a story, or is on the way to the camera, stays with their station.</summary>
    internal static bool CanBeChosen => !Global.currentLocationManager.isCameraUIStarted && !Global.previewPanelController.IsTellingStory;

    public void OnStationMarkerTouch() => OnStationMarkerTouch(false);

    public void OnStationMarkerTouch(bool selectEvenIfMarkerNotVisible)
    {
        if (AppStatus.Instance?.appUIState == AppStatus.AppUIState.onboarding) return;
        // Choosing a station rebuilds all markers, and this one may then stand for another station.
        var touched = station;
        // A choice from the screen reader's list passes true and doesn't count as a tap on a
        // neutral marker.
        if (!selectEvenIfMarkerNotVisible && markerState != StationMarkerState.Next) OnNeutralStationMarkerClicked.Raise();
        Highlight();
        // With the camera view on and no mini map, a tap only lights the marker up.
        if (Global.arCalibrationManager.IsAREnabled && !Settings.useMiniMap) return;
        if (!markerIsVisible && !selectEvenIfMarkerNotVisible) return;

        if (Settings.allowAccessibilityMode && Global.accessibilityModeEnabled) Speech.Speak($"Station {touched.GetNumber()}");
        // Asked before Select, which makes the touched station the current one.
        if (!touched.Equals(Global.contentManager.currentStation)) Global.firebaseHandler.OtherStationMarkerPressedAnalytics();
        if (CanBeChosen) Select(touched);
        Global.firebaseHandler.StationMarkerPressedAnalytics(touched.stationID);
    }

    private static void Select(StationRecord touched)
    {
        var content = Global.contentManager;
        // Set before the station changes: LeadToStation does nothing while it is true, so markers
        // dressed anew by the change can't put another station in its place.
        content.manuallySelectedStation = true;
        Global.previewPanelController.SkipPreview(touched);
        content.SetCurrentStation(touched, true);
        // Taken from the record and not from Place, which StandAt may have moved.
        Global.mapController.KeepInView(MapPoint.At(touched.latitude, touched.longitude));
        Global.poiPanel.Show(navBarContentOnly: true, navBarUpperPartOnly: true, offset: 0);
    }

    private void ShowWhetherCurrent()
    {
        // With progress on, being current doesn't decide the state, and whoever sets it calls
        // SetState.
        if (Settings.advanceStationProgress) return;
        SetState(station.Equals(Global.contentManager.currentStation) ? StationMarkerState.Next : StationMarkerState.Neutral);
    }

    /// <summary>Texts in the present language.</summary>
    internal void Translate()
    {
        ShowTitle();
        UpdateMarkerDurationText();
    }

    private void SetStationTitle()
    {
        if (stationTitleTerm is null) return;
        // The Localise component works only where the title has a translation; the text itself
        // comes from GetTitle either way.
        stationTitleTerm.Enabled = Global.GetTermTranslationOrEmpty(station.titleTerm) != "";
        if (stationTitleTerm.Enabled) stationTitleTerm.Term = station.titleTerm;
        if (stationTitleText is not null)
            stationTitleText.Text = station.GetTitle();
    }

    /// <summary>With progress on, the marker that becomes the next one makes its station current.</summary>
    private void LeadToStation()
    {
        if (!Settings.advanceStationProgress || Global.contentManager is not { manuallySelectedStation: false, currentStation: { } current } content) return;
        // Ends the circle: once the station is current, further repaints of this marker change
        // nothing.
        if (current.Equals(station)) return;
        content.TakeStation(station);
        // The station is taken at once, but its listeners hear of it from here only a quarter of a
        // second later.
        Timers.After(StationChangeDelay, () => content.OnCurrentStationChanged.Raise());
    }

    private static string WalkingTime(float metres)
    {
        // Halves go to the even minute: 2.5 becomes 2 and 3.5 becomes 4, while 0.5 becomes 0 and
        // so counts as close by.
        var time = TimeSpan.FromMinutes(Math.Round(metres / CurrentLocationManager.MetresPerMinute, MidpointRounding.ToEven));
        if (time.TotalMinutes < 1) return Global.GetTermTranslationOrTerm("Proximity.CloseBy");
        // Only the largest unit is told and the rest dropped: 125 minutes give 2 hours, and 1500
        // give 1 day.
        var (number, unit) = time.Days > 0 ? (time.Days, time.Days == 1 ? "Time.Day" : "Time.Days")
            : time.Hours > 0 ? (time.Hours, "Time.ShortHour") : (time.Minutes, "Time.ShortMinute");
        return $"{number} {Global.GetTermTranslationOrEmpty(unit)}";
    }

    private void Highlight()
    {
        // A second tap during the highlight would otherwise take the brightened colour for the
        // real one and keep it.
        if (isHighlighted || markerRenderer is null) return;
        isHighlighted = true;
        var colour = _materialPropertyBlock.GetColour(BaseColour);
        _materialPropertyBlock.Set(BaseColour, colour * new Colour(Brighter, Brighter, Brighter, Brighter));
        WriteBlock();
        Timers.After(HighlightTime, () =>
        {
            isHighlighted = false;
            // The marker may have been destroyed while the timer ran.
            if (!markerRenderer.Exists()) return;
            _materialPropertyBlock.Set(BaseColour, colour);
            // Paints the state that holds now, which may have changed since the tap. As it is the
            // same state again, no selection event is raised.
            SetState(markerState);
        });
    }

    private void Paint(Colour colour)
    {
        // Without a renderer the state is only remembered, and Build paints it later.
        if (markerRenderer is null) return;
        _materialPropertyBlock.Set(BaseColour, colour);
        // A colour with an alpha of 0.1 or less hides the disc altogether.
        markerRenderer.Enabled = colour.A > FaintestColour;
        // Writes the outline's colour into the block, so it has to run before WriteBlock.
        Dress();
        WriteBlock();
    }

    private void WriteBlock()
    {
        if (markerRenderer is not null) markerRenderer.Overrides = _materialPropertyBlock;
    }
}
