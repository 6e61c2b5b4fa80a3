namespace Lumavo.Map;

/// <summary>Something on the map that can be tapped; its node needs a collider.</summary>
public sealed class MapTouchable : Component
{
    public Wired Touched { get; set; } = new();
}

/// <summary>Finds what a tap on the map means: one look at the colliders, however many markers there are.</summary>
public sealed class MapTouch(Camera camera) : Component
{
    private bool wasOverUi;

    /// <summary>A tap that meant no marker.</summary>
    public event Action? GroundTouched;

    protected override void OnEnabled() => Fingers.Tapped += OnTapped;

    protected override void OnDisabled() => Fingers.Tapped -= OnTapped;

    private void OnTapped(Tap tap)
    {
        // The second half of a double click on a button that has gone is not for what lies below.
        wasOverUi = tap.OverUi || wasOverUi && tap.Count > 1;
        if (wasOverUi) return;
        if (Collisions.Nearest(camera.RayAt(tap.Position), layerMask: camera.LayerMask)?.Node.Get<MapTouchable>() is { Enabled: true } touchable)
            touchable.Touched.Raise();
        else GroundTouched.Raise();
    }
}
