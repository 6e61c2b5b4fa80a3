using System.Numerics;

namespace Lumavo.UI.GuideMode.EditTools;

/// <summary>
/// What the fingers on the camera's picture do in this frame. The mouse wheel stands for two of them: it pinches, and with
/// Shift it twists.
/// </summary>
public sealed class FingersBesideUi
{
    private const float Notch = 120, GrowthPerNotch = 1.06f, DegreesPerNotch = 5;

    private readonly List<Finger> fingers = [];

    public int Count => fingers.Count;

    /// <summary>Mean movement in pixels.</summary>
    public Vector2 Delta => Fingers.MeanDelta(fingers);

    public Vector2 Centre => IsWheel ? Fingers.LastPosition : Fingers.Centre(fingers);

    /// <summary>Growth of the distance between them; 1 is none.</summary>
    public float Pinch => !IsWheel ? Fingers.Spread(fingers) : IsTwistingWheel ? 1 : MathF.Pow(GrowthPerNotch, Fingers.Wheel / Notch);

    /// <summary>In degrees, anticlockwise.</summary>
    public float Twist => !IsWheel ? Fingers.Twist(fingers) : IsTwistingWheel ? DegreesPerNotch * Fingers.Wheel / Notch : 0;

    public bool IsWheel { get; private set; }

    private static bool IsTwistingWheel => Keys.IsHeld(Key.Shift);

    /// <summary>To be called once a frame, before the rest is asked for.</summary>
    public void Look()
    {
        fingers.Clear();
        for (int i = 0; i < Fingers.All.Count; i++)
            if (!Fingers.All[i].BeganOverUi) fingers.Add(Fingers.All[i]);
        IsWheel = fingers.Count == 0 && Fingers.Wheel != 0 && Pointer.HitTest(Fingers.LastPosition) is null;
    }
}
