using System.Collections;
using System.Numerics;

namespace Lumavo.Map;

// Where the map looks: at its start, at the visitor, at a station.
public sealed partial class MapController
{
    private const float AnimationTime = 0.6f, RoomRound = 0.4f;

    /// <summary>Shares of the screen: a card that hides more leaves no map to speak of.</summary>
    private const float MostHidden = 0.48f, MostHiddenBelow = 0.68f, MostHiddenAbove = 0.3f, LookEvery = 0.04f, LookCloser = 0.01f, MostAway = 0.3f;

    /// <summary>The same where a low screen's card stands, and the share of the height at which it surely does.</summary>
    private const float MostHiddenBeside = 0.66f, LowHeight = 0.3f;

    /// <summary>Interface units above what lies at the foot of the screen, where messages come up: round their text, and for it.</summary>
    private const float RoundMessages = 156, MessageText = 106;

    /// <summary>What a marker takes above and below its middle.</summary>
    private const float HalfMarker = 77;

    /// <summary>Of the screen round a chosen marker, and the seconds in which its card has come in.</summary>
    private const float ClearEdge = 0.12f, CardTime = 0.35f;

    /// <summary>Interface units that a marker's title reaches to each side.</summary>
    private const float HalfTitle = 160;

    public float focusOnUserZoomLevel = 18;

    /// <summary>From the screen's middle to that of its free part, when it was last asked for, in the map's world.</summary>
    private Vector2 freeMiddle;

    /// <summary>A finger has chosen what the map shows.</summary>
    private bool isOwnView;

    /// <summary>What the places on the map were last arranged for.</summary>
    private (Vector2 Screen, bool IsMirrored) shape;

    /// <summary>The view stays with the visitor until a finger moves the map.</summary>
    public bool keepFocusOnUserLocation
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            OnFocusChanged.Raise(value);
        }
    }

    /// <summary>Whether the view now stays with the visitor.</summary>
    public event Action<bool>? OnFocusChanged;

    public Tween? animateLocationXTween, animateLocationYTween, animateZoomLevelTween;
    public bool isMapAnimating;

    /// <summary>By a whole page, below which nobody can tell what the cards leave free.</summary>
    private static bool IsCovered => Global.uiManager.Front > (int)CanvasOrder.Panel;

    private MapPoint VisitorPlace => MapPoint.At(Global.currentLocationManager.GetCurrentLocation());

    public void KillMapAnimationTweens()
    {
        isMapAnimating = false;
        animateLocationXTween?.Kill();
        animateLocationYTween?.Kill();
        animateZoomLevelTween?.Kill();
    }

    /// <summary>Glides there; the place ends in the middle of the part that no panel hides.</summary>
    public void MoveTo(MapPoint place, float zoom)
    {
        zoom = Math.Clamp(zoom, Settings.minMapZoom, Settings.maxMapZoom);
        PutInMiddle(place - MiddleOfFreePart(zoom), zoom);
    }

    /// <summary>Glides until the place is in the middle of the whole screen.</summary>
    public void PutInMiddle(MapPoint centre, float zoom)
    {
        KillMapAnimationTweens();
        isMapAnimating = true;
        animateLocationXTween = Lead(mapRenderer.Centre.X, centre.X, x => mapRenderer.SetView(mapRenderer.Centre with { X = x }, mapRenderer.Zoom));
        animateLocationYTween = Lead(mapRenderer.Centre.Y, centre.Y, y => mapRenderer.SetView(mapRenderer.Centre with { Y = y }, mapRenderer.Zoom));
        animateZoomLevelTween = Lead(mapRenderer.Zoom, zoom, level => mapRenderer.SetView(mapRenderer.Centre, (float)level));
        animateZoomLevelTween.WhenDone(() => isMapAnimating = false);
    }

    /// <summary>Shows all these places at once, as large as they fit.</summary>
    public void ShowAll(IReadOnlyCollection<MapPoint> places, float mostZoom)
    {
        if (places.Count > 0) MoveTo(MiddleOf(places), Math.Min(ZoomFor(places, Room), mostZoom));
    }

    /// <summary>The same between two zooms, and with the place to go to and the visitor if they have room there, too.</summary>
    internal void ShowAmongOthers(IEnumerable<MapPoint> places, float leastZoom, float mostZoom)
    {
        keepFocusOnUserLocation = false;
        var room = Room;
        List<MapPoint> shown = [.. places];
        foreach (var other in (MapPoint?[])[NextMarker?.Place, Global.currentLocationManager.IsLocationKnown ? VisitorPlace : null])
            if (other is { } place && ZoomFor([.. shown, place], room) >= leastZoom) shown.Add(place);
        MoveTo(MiddleOf(shown), Math.Clamp(ZoomFor(shown, room), leastZoom, mostZoom));
    }

    /// <summary>What no card hides, in units of the map's world.</summary>
    private Vector2 Room => FreePart.Size / Screen.Size * mapRenderer.ViewSize;

    /// <summary>The closest at which all have that room.</summary>
    private float ZoomFor(IReadOnlyCollection<MapPoint> places, Vector2 room)
    {
        var (low, high) = Around(places);
        var share = (high - low) / room;
        float largest = Math.Max(share.X, share.Y);
        return largest > 0 ? mapRenderer.Zoom - MathF.Log2(largest) - RoomRound : Settings.maxMapZoom;
    }

    private MapPoint MiddleOf(IReadOnlyCollection<MapPoint> places)
    {
        var (low, high) = Around(places);
        var middle = (low + high) / 2;
        return mapRenderer.ToMap(new(middle.X, 0, middle.Y));
    }

    /// <summary>The lower left and upper right corners, in the map's world.</summary>
    private (Vector2 Low, Vector2 High) Around(IEnumerable<MapPoint> places)
    {
        Vector2 low = new(float.PositiveInfinity), high = new(float.NegativeInfinity);
        foreach (var place in places)
        {
            var at = mapRenderer.ToWorld(place);
            (low, high) = (Vector2.Min(low, new(at.X, at.Z)), Vector2.Max(high, new(at.X, at.Z)));
        }
        return (low, high);
    }

    public void CenterOnUser()
    {
        Global.firebaseHandler.MapLocateUserButtonPressedAnalytics();
        keepFocusOnUserLocation = true;
        MoveTo(VisitorPlace, Math.Max(mapRenderer.Zoom, Math.Min(focusOnUserZoomLevel, Settings.mapStartingZoom)));
    }

    public void CenterOnUserAndStation()
    {
        Global.firebaseHandler.MapLocateUserButtonPressedAnalytics();
        keepFocusOnUserLocation = false;
        if (Global.contentManager.currentStation is { } station)
            ShowAll([VisitorPlace, MapPoint.At(station.latitude, station.longitude)], Settings.mapStartingZoom);
    }

    /// <summary>The visitor, the place to go to, and as many others round them as have room at the map's first size.</summary>
    private void ShowSurroundings()
    {
        if (Global.contentManager.currentStation is not { } current)
        {
            // An author who hasn't logged in yet has no tour, but may stand anywhere.
            MoveTo(VisitorPlace, Settings.mapStartingZoom);
            return;
        }
        isOwnView = false;
        var room = Room;
        var next = MapPoint.At(current.latitude, current.longitude);
        var visitor = Global.currentLocationManager.IsLocationPermissionDenied ? next : VisitorPlace;
        // Between a visitor and a tour in another town there is nothing to see.
        if (ZoomFor([visitor, next], room) < Settings.minMapZoom - RoomRound) visitor = next;
        List<MapPoint> shown = [visitor, next];
        foreach (var marker in stationMarkers.OrderBy(marker => (marker.Place - visitor).Length))
            if (ZoomFor([.. shown, marker.Place], room) >= Settings.mapStartingZoom) shown.Add(marker.Place);
        ShowAll(shown, Settings.mapStartingZoom);
    }

    /// <summary>As after the start, once somebody sees the map again, and unless the place to go to is in view already.</summary>
    private IEnumerator ShowOtherTour()
    {
        yield return Wait.While(() => IsCovered || !mapRenderer.Camera.Enabled);
        if (NextMarker is { } next) KeepInView(next.Place, ShowSurroundings);
    }

    /// <summary>Moves the map only if what stands there would lie below its own card or at the edge.</summary>
    public void KeepInView(MapPoint place) => KeepInView(place, () => MoveTo(place, mapRenderer.Zoom));

    private void KeepInView(MapPoint place, Action show) => Timers.After(CardTime, () =>
    {
        if (!this.Exists() || mapRenderer.IsSmall) return;
        if (isMapAnimating)
        {
            // What it moves for may have been a smaller card.
            KeepInView(place, show);
            return;
        }
        var free = FreePart;
        var edge = Vector2.Max(free.Size * ClearEdge, new(HalfTitle * Screen.UnitScale, 0));
        var clear = new Rectangle(free.X + edge.X, free.Y + edge.Y, free.Width - 2 * edge.X, free.Height - 2 * edge.Y);
        var onScreen = mapRenderer.Camera.WorldToScreen(mapRenderer.ToWorld(place));
        if (clear.Contains(new(onScreen.X, onScreen.Y))) return;
        keepFocusOnUserLocation = false;
        show();
    });

    /// <summary>The place to go to may have changed without a touch on the map. Who watches their own way goes on doing so.</summary>
    private void KeepNextInView()
    {
        if (!keepFocusOnUserLocation && Global.contentManager.currentStation is { } next) KeepInView(MapPoint.At(next.latitude, next.longitude));
    }

    /// <summary>A finger can't push the map so far away from the tour and the visitor that none of it would be in view.</summary>
    public MapPoint KeepWithinReach(MapPoint from, MapPoint wanted)
    {
        // A new place may be where nothing is yet.
        if (Global.timebaseManager.placementMode != UI.GuideMode.Timebase.TimebaseManager.PlacementMode.None) return wanted;
        var places = stationMarkers.ConvertAll(marker => marker.Place);
        places.Add(VisitorPlace);
        var room = mapRenderer.ViewSize * ((float)mapRenderer.MetresPerUnit * MostAway);
        return new(
            Held(from.X, wanted.X, places.Min(place => place.X) - room.X, places.Max(place => place.X) + room.X),
            Held(from.Y, wanted.Y, places.Min(place => place.Y) - room.Y, places.Max(place => place.Y) + room.Y));

        // Whoever stands beyond it already can only come back.
        static double Held(double from, double wanted, double least, double most) => Math.Clamp(wanted, Math.Min(from, least), Math.Max(from, most));
    }

    /// <summary>Shows a place again that has gone out of view.</summary>
    public void BringBack(StationRecord station)
    {
        keepFocusOnUserLocation = false;
        MoveTo(MapPoint.At(station.latitude, station.longitude), Math.Max(mapRenderer.Zoom, Settings.mapStartingZoom));
    }

    /// <summary>A finger on the map ends all movement of its own.</summary>
    public void ReleaseView()
    {
        isOwnView = true;
        keepFocusOnUserLocation = false;
        KillMapAnimationTweens();
    }

    /// <summary>
    /// On a turned device, or in a language that runs the other way, the cards lie elsewhere: the places go where one can see them,
    /// or what a finger had put in the middle.
    /// </summary>
    private void FollowShape()
    {
        var now = (Screen.Size, Localisation.IsRightToLeft);
        if (shape == now || IsCovered) return;
        bool isFirst = shape == default;
        shape = now;
        if (isFirst || keepFocusOnUserLocation) return;
        var middle = mapRenderer.ToMap(new(freeMiddle.X, 0, freeMiddle.Y));
        Timers.After(CardTime, () =>
        {
            if (!this.Exists() || AppStatus.Instance?.appUIState != AppStatus.AppUIState.map) return;
            if (isOwnView) MoveTo(middle, mapRenderer.Zoom);
            else ShowSurroundings();
        });
    }

    protected override void OnLateUpdate()
    {
        if (mapRenderer.IsSmall || !mapRenderer.Camera.Enabled) return;
        HideMarkersFromAfar();
        FollowShape();
        if (!keepFocusOnUserLocation || isMapAnimating || userLocationMarkerController is not { } visitor) return;
        mapRenderer.SetView(visitor.Shown - MiddleOfFreePart(mapRenderer.Zoom), mapRenderer.Zoom);
    }

    /// <summary>What the place to go to takes of the screen, with its name and the way there.</summary>
    internal Rectangle? NextOnScreen
    {
        get
        {
            if (mapRenderer.IsSmall || !mapRenderer.Camera.Enabled || NextMarker is not { markerIsVisible: true } next) return null;
            Rectangle? all = null;
            foreach (var part in next.Covered())
                if (part.OnScreen(mapRenderer) is var area) all = all?.Union(area) ?? area;
            return all;
        }
    }

    /// <summary>From the middle of the screen, in metres of the map at that zoom.</summary>
    private MapPoint MiddleOfFreePart(float zoom)
    {
        freeMiddle = (FreePart.Centre / Screen.Size - new Vector2(0.5f)) * mapRenderer.ViewSize;
        return mapRenderer.WayOf(new(freeMiddle.X, 0, freeMiddle.Y)) * Math.Pow(2, mapRenderer.Zoom - zoom);
    }

    /// <summary>Where large letters leave no room for a message and for the name of the place to go to, only the card names it.</summary>
    internal bool NamesNext { get; private set; } = true;

    /// <summary>What no card hides, in screen pixels.</summary>
    private Rectangle FreePart => LowScreen.IsLow(Screen.Height / Screen.UnitScale) ? FreeOnLowScreen : FreeOnTallScreen;

    /// <summary>Cards come in from where a line begins or from below, where large letters make them tall, and at the top stands how far one is.</summary>
    private Rectangle FreeOnTallScreen
    {
        get
        {
            float aside = HiddenBefore(MostHidden, static share => new(Localisation.IsRightToLeft ? 1 - share : share, 0.5f)) * Screen.Width;
            float bottom = HiddenBefore(MostHiddenBelow, static share => new(0.5f, share)) * Screen.Height;
            float top = HiddenBefore(MostHiddenAbove, static share => new(0.5f, 1 - share)) * Screen.Height;
            float half = HalfMarker * Screen.UnitScale, message = RoomForMessages, left = Screen.Height - bottom - top - half;
            float names = MathF.Max(half, (NextMarker?.TextsEnd ?? 0) * Screen.Height / mapRenderer.ViewSize.Y);
            // First the name gives way, then the message.
            bool hasMessage = bottom == 0 || left > message + half;
            NamesNext = !hasMessage || bottom == 0 || left > message + names;
            bottom += (hasMessage ? message : 0) + (NamesNext ? names : half);
            return new(Localisation.IsRightToLeft ? 0 : aside, bottom, Screen.Width - aside, Screen.Height - bottom - top);
        }
    }

    /// <summary>A phone held across has no room above its card, but beside it, below the buttons.</summary>
    private static Rectangle FreeOnLowScreen
    {
        get
        {
            float left = HiddenBefore(MostHiddenBeside, static share => new(share, LowHeight));
            float right = 1 - HiddenBefore(MostHiddenBeside, static share => new(1 - share, LowHeight));
            float top = HiddenBefore(MostHiddenAbove, share => new((left + right) / 2, 1 - share)) * Screen.Height, bottom = RoomForMessages;
            return new(left * Screen.Width, bottom, (right - left) * Screen.Width, Screen.Height - bottom - top);
        }
    }

    private static float RoomForMessages => (RoundMessages + MessageText * NativeFontSettings.GetFontScale()) * Screen.UnitScale;

    /// <summary>The share of the way across that the interface covers without a gap at its end.</summary>
    private static float HiddenBefore(float most, Func<float, Vector2> place)
    {
        if (IsHidden(most)) return 0;
        float free = most;
        while (free > 0 && !IsHidden(free - LookEvery)) free -= LookEvery;
        if (free <= 0) return 0;
        float hidden = free - LookEvery;
        while (free - LookCloser > hidden && !IsHidden(free - LookCloser)) free -= LookCloser;
        return free;

        bool IsHidden(float share) => Pointer.HitTest(place(share) * Screen.Size) is not null;
    }

    private Tween Lead(double from, double to, Action<double> step) =>
        Tweens.Between(0, 1, AnimationTime, share => step(from + (to - from) * share), this).Eased(Ease.InOutCubic);
}
