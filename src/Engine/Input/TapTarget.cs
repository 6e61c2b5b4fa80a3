namespace Lumavo.Engine;

/// <summary>Tells when the collider of its node is tapped, as seen by a camera.</summary>
[Content("TapTarget")]
public sealed class TapTarget : Component
{
    /// <summary>None takes the main camera.</summary>
    public Camera? Camera { get; set; }

    [Setting] public Wired Tapped { get; set; } = new();

    protected override void OnEnabled() => Fingers.Tapped += OnTapped;

    protected override void OnDisabled() => Fingers.Tapped -= OnTapped;

    private void OnTapped(Tap tap)
    {
        if (tap.OverUi || (Camera.OrNull() ?? Camera.Main) is not { } camera) return;
        if (Collisions.Nearest(camera.RayAt(tap.Position), layerMask: camera.LayerMask) is { } hit && hit.Node == Node) Tapped.Raise();
    }
}
