using System.Numerics;

namespace Lumavo.Helpers;

/// <summary>Where the visitor points, and how the wheel turns. The mouse is a finger.</summary>
public static class InputHelpers
{
    private const float WheelPerUnit = 200;

    public static Vector2 GetMouseOrTouchPosition() => Fingers.All.Count > 0 ? Fingers.All[0].Position : Fingers.LastPosition;

    public static float GetMouseScrollDelta() => Fingers.Wheel / WheelPerUnit;
}
