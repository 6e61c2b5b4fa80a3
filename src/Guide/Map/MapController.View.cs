using System.Numerics;
using Lumavo.Location;

namespace Lumavo.Map;

// Where the map looks: at its start, at the visitor, at a station.
public sealed partial class MapController
{
    private const float AnimationTime = 0.6f, RoomRound = 0.4f;

    /// <summary>Shares of the screen: a card that hides more leaves no map to speak of.</summary>
    private const float MostHidden = 0.48f, LookEvery = 0.04f;

    /// <summary>Of the screen round a chosen marker, and the seconds in which its card has come in.</summary>
    private const float ClearEdge = 0.12f, CardTime = 0.35f;

    public float focusOnUserZoomLevel = 18;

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

    private MapPoint VisitorPlace => MapPoint.At(Global.currentLocationManager!.GetCurrentLocation());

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
        KillMapAnimationTweens();
        zoom = Math.Clamp(zoom, Settings.minMapZoom, Settings.maxMapZoom);
        var centre = place - MiddleOfFreePart(zoom);
        isMapAnimating = true;
        animateLocationXTween = Lead(mapRenderer.Centre.X, centre.X, x => mapRenderer.SetView(mapRenderer.Centre with { X = x }, mapRenderer.Zoom));
        animateLocationYTween = Lead(mapRenderer.Centre.Y, centre.Y, y => mapRenderer.SetView(mapRenderer.Centre with { Y = y }, mapRenderer.Zoom));
        animateZoomLevelTween = Lead(mapRenderer.Zoom, zoom, level => mapRenderer.SetView(mapRenderer.Centre, (float)level));
        animateZoomLevelTween.WhenDone(() => isMapAnimating = false);
    }

    /// <summary>Shows all these places at once, as large as they fit.</summary>
    public void ShowAll(IReadOnlyCollection<MapPoint> places, float mostZoom)
    {
        if (places.Count == 0) return;
        MapPoint low = new(places.Min(place => place.X), places.Min(place => place.Y)), high = new(places.Max(place => place.X), places.Max(place => place.Y));
        var free = FreePart.Size / Screen.Size * mapRenderer.ViewSize;
        double share = Math.Max((high.X - low.X) / mapRenderer.MetresPerUnit / free.X, (high.Y - low.Y) / mapRenderer.MetresPerUnit / free.Y);
        float zoom = share > 0 ? mapRenderer.Zoom - (float)Math.Log2(share) - RoomRound : mostZoom;
        MoveTo(MapPoint.Between(low, high, 0.5), Math.Min(zoom, mostZoom));
    }

    public void CenterOnUser()
    {
        Global.firebaseHandler?.MapLocateUserButtonPressedAnalytics();
        keepFocusOnUserLocation = true;
        MoveTo(VisitorPlace, Math.Max(mapRenderer.Zoom, Math.Min(focusOnUserZoomLevel, Settings.mapStartingZoom)));
    }

    public void CenterOnUserAndStation()
    {
        Global.firebaseHandler?.MapLocateUserButtonPressedAnalytics();
        keepFocusOnUserLocation = false;
        if (Global.contentManager?.currentStation is { } station)
            ShowAll([VisitorPlace, MapPoint.At(station.latitude, station.longitude)], Settings.mapStartingZoom);
    }

    /// <summary>The visitor, the place to go to, and as many others round them as have room at the map's first size.</summary>
    private void ShowSurroundings()
    {
        if (Global.contentManager?.currentStation is not { } current) return;
        var room = FreePart.Size / Screen.Size * mapRenderer.ViewSize * (1 - 2 * ClearEdge);
        double metres = mapRenderer.MetresPerUnit * Math.Pow(2, mapRenderer.Zoom - Settings.mapStartingZoom);
        var visitor = VisitorPlace;
        List<MapPoint> shown = [visitor, MapPoint.At(current.latitude, current.longitude)];
        foreach (var marker in stationMarkers.OrderBy(marker => (marker.Place - visitor).Length))
            if (Fits([.. shown, marker.Place])) shown.Add(marker.Place);
        ShowAll(shown, Settings.mapStartingZoom);

        bool Fits(List<MapPoint> places) =>
            places.Max(place => place.X) - places.Min(place => place.X) < room.X * metres && places.Max(place => place.Y) - places.Min(place => place.Y) < room.Y * metres;
    }

    /// <summary>Moves the map only if the station's marker would lie below its own card or at the edge.</summary>
    public void KeepInView(StationRecord station) => Timers.After(CardTime, () =>
    {
        if (!this.Exists() || isMapAnimating) return;
        var (free, place) = (FreePart, MapPoint.At(station.latitude, station.longitude));
        var edge = free.Size * ClearEdge;
        var clear = new Rectangle(free.X + edge.X, free.Y + edge.Y, free.Width - 2 * edge.X, free.Height - 2 * edge.Y);
        var onScreen = mapRenderer.Camera.WorldToScreen(mapRenderer.ToWorld(place));
        if (!clear.Contains(new(onScreen.X, onScreen.Y))) MoveTo(place, mapRenderer.Zoom);
    });

    /// <summary>A finger on the map ends all movement of its own.</summary>
    public void ReleaseView()
    {
        keepFocusOnUserLocation = false;
        KillMapAnimationTweens();
    }

    protected override void OnLateUpdate()
    {
        HideMarkersFromAfar();
        if (!keepFocusOnUserLocation || isMapAnimating || userLocationMarkerController is not { } visitor) return;
        mapRenderer.SetView(visitor.Shown - MiddleOfFreePart(mapRenderer.Zoom), mapRenderer.Zoom);
    }

    /// <summary>From the middle of the screen, in metres of the map at that zoom.</summary>
    private MapPoint MiddleOfFreePart(float zoom)
    {
        var away = (FreePart.Centre / Screen.Size - new Vector2(0.5f)) * mapRenderer.ViewSize;
        return new MapPoint(away.X, away.Y) * (mapRenderer.MetresPerUnit * Math.Pow(2, mapRenderer.Zoom - zoom));
    }

    /// <summary>What no card hides, in screen pixels: cards come in from the left or from below.</summary>
    private static Rectangle FreePart
    {
        get
        {
            float left = HiddenBefore(share => new(share, 0.5f)) * Screen.Width, bottom = HiddenBefore(share => new(0.5f, share)) * Screen.Height;
            return new(left, bottom, Screen.Width - left, Screen.Height - bottom);
        }
    }

    /// <summary>The share of the way to the middle that the interface covers without a gap at its end.</summary>
    private static float HiddenBefore(Func<float, Vector2> place)
    {
        for (float share = MostHidden; share > 0; share -= LookEvery)
            if (Pointer.HitTest(place(share) * Screen.Size) is not null) return share == MostHidden ? 0 : share + LookEvery;
        return 0;
    }

    private Tween Lead(double from, double to, Action<double> step) =>
        Tweens.Between(0, 1, AnimationTime, share => step(from + (to - from) * share), this).Eased(Ease.InOutCubic);
}
