using System.Numerics;

namespace Lumavo.UI.GuideMode.EditTools;

/// <summary>Sizes its node with two fingers.</summary>
public sealed class PinchScale : Component
{
    public readonly FingersBesideUi Use = new();

    public Camera? manipulationCamera;

    /// <summary>The node keeps its place between the fingers, not its own.</summary>
    public bool relative;

    public bool isScaling = true;

    /// <summary>Fingers may be turning it instead; the wheel always sizes.</summary>
    public bool takesFingers = true;

    protected override void OnUpdate()
    {
        Use.Look();
        isScaling = (takesFingers && Use.Count >= 2) || Use.IsWheel;
        if (!isScaling) return;
        float pinch = Use.Pinch;
        if (pinch == 1) return;
        if (relative) Translate(pinch, Use.Centre);
        Node.LocalScale *= pinch;
    }

    /// <summary>Moves the node away from the middle of the fingers as it grows, and towards it as it shrinks.</summary>
    public void Translate(float pinchScale, Vector2 screenCenter)
    {
        if (manipulationCamera.OrNull() is not { } camera) return;
        var seen = camera.WorldToScreen(Node.Position);
        var place = screenCenter + (new Vector2(seen.X, seen.Y) - screenCenter) * pinchScale;
        Node.Position = camera.ScreenToWorld(new(place, seen.Z));
    }
}
