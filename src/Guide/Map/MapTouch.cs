namespace Lumavo.Map;

/// <summary>Something on the map that can be tapped; its node needs a collider.</summary>
public sealed class MapTouchable : Component
{
    public Wired Touched { get; set; } = new();
}

/// <summary>Finds what a tap on the map means: one look at the colliders, however many markers there are.</summary>
public sealed class MapTouch(Camera camera) : Component
{
    protected override void OnEnabled() => Fingers.Tapped += OnTapped;

    protected override void OnDisabled() => Fingers.Tapped -= OnTapped;

    private void OnTapped(Tap tap)
    {
        if (tap.OverUi || Collisions.Nearest(camera.RayAt(tap.Position), layerMask: camera.LayerMask) is not { } hit) return;
        if (hit.Node.Get<MapTouchable>() is { Enabled: true } touchable) touchable.Touched.Raise();
    }
}
