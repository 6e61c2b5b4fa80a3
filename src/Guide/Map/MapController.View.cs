using Lumavo.Location;

namespace Lumavo.Map;

// Where the map looks: at its start, at the visitor, at a station.
public sealed partial class MapController
{
    private const float AnimationTime = 0.6f, ClosestZoomOut = 0.4f;

    public float focusOnUserZoomLevel = 18, startZoomLevel = 16.7f;

    /// <summary>The view stays with the visitor until a finger moves the map.</summary>
    public bool keepFocusOnUserLocation;

    /// <summary>What panels hide of the map at each edge, in screen pixels; the view centres in what is left.</summary>
    public Padding covered;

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
        var free = FreeSize;
        double share = Math.Max((high.X - low.X) / mapRenderer.MetresPerUnit / free.X, (high.Y - low.Y) / mapRenderer.MetresPerUnit / free.Y);
        float zoom = share > 0 ? mapRenderer.Zoom - (float)Math.Log2(share) - ClosestZoomOut : mostZoom;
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

    /// <summary>A finger on the map ends all movement of its own.</summary>
    public void ReleaseView()
    {
        keepFocusOnUserLocation = false;
        KillMapAnimationTweens();
    }

    protected override void OnLateUpdate()
    {
        if (!keepFocusOnUserLocation || isMapAnimating || userLocationMarkerController is not { } visitor) return;
        mapRenderer.SetView(visitor.Shown - MiddleOfFreePart(mapRenderer.Zoom), mapRenderer.Zoom);
    }

    /// <summary>World units that panels leave free.</summary>
    private System.Numerics.Vector2 FreeSize
    {
        get
        {
            var hidden = new System.Numerics.Vector2(covered.Left + covered.Right, covered.Top + covered.Bottom) / Screen.Size;
            return mapRenderer.ViewSize * (System.Numerics.Vector2.One - hidden);
        }
    }

    /// <summary>From the middle of the screen, in metres of the map at that zoom.</summary>
    private MapPoint MiddleOfFreePart(float zoom)
    {
        var away = new System.Numerics.Vector2(covered.Left - covered.Right, covered.Bottom - covered.Top) / 2 / Screen.Size * mapRenderer.ViewSize;
        return new MapPoint(away.X, away.Y) * (mapRenderer.MetresPerUnit * Math.Pow(2, mapRenderer.Zoom - zoom));
    }

    private Tween Lead(double from, double to, Action<double> step) =>
        Tweens.Between(0, 1, AnimationTime, share => step(from + (to - from) * share), this).Eased(Ease.InOutCubic);
}
