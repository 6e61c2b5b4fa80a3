using System.Numerics;

namespace Lumavo.General;

/// <summary>Finds where on the screen a sign begins whose middle shall lie before a place in the room.</summary>
public sealed class ScreenCanvasPositioner
{
    /// <summary>Pixels, with room to both sides of the name.</summary>
    public const float Width = 600;

    /// <summary>In pixels; its z is the depth, negative for what lies behind the visitor.</summary>
    public Vector3 CalculateOnScreenPosition(Node worldTransform) =>
        Surroundings.Camera is { } camera ? camera.WorldToScreen(worldTransform.Position) - new Vector3(Width / 2, 0, 0) : default;
}
