/*
 * Turns a finger's place on the bar into a value from 0 to 1 and draws that value through the
 * handle's anchors. A press fixes the grip, and Follow then uses it for the press and each drag.
 * Every change of value goes through Set, which redraws and, unless quiet, raises Changed.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Shows which part of something long is seen, and moves it.</summary>
public sealed class Scrollbar : Control, IDrag
{
    private float value, grip;

    /// <summary>0 at the start, 1 at the end.</summary>
    public float Value { get => value; set => Set(value, quietly: false); }

    /// <summary>The handle's share of the length.</summary>
    public float Share { get; set { field = value; Show(); } } = 0.2f;

    public Axis Axis { get; set { field = value; Show(); } } = Axis.Vertical;
    public UiRect? Handle { get; set { field = value; Show(); } }
    public Wired<float> Changed { get; set; } = new();

    /// <summary>
    /// The part of the bar the handle's start can travel: with a Share of 0.2 it is 0.8, so value
    /// 0.5 puts the handle from 0.4 to 0.6.
    /// </summary>
    private float Room => MathF.Max(0, 1 - Math.Clamp(Share, 0, 1));

    public void SetQuietly(float to) => Set(to, quietly: true);

    public override void OnPointerDown(PointerEvent press)
    {
        base.OnPointerDown(press);
        if (!IsPressed) return;
        float place = PlaceAt(press.Position), start = value * Room;
        // Held where it was touched, the handle does not jump; a press beside it brings its middle
        // under the finger.
        grip = place >= start && place <= start + Share ? place - start : Share / 2;
        Follow(press.Position);
    }

    public void OnDrag(PointerEvent drag)
    {
        if (IsPressed) Follow(drag.Position);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Show();
    }

    private void Follow(Vector2 finger)
    {
        // A handle that fills the bar has no room to move, and dividing by it would fail.
        if (Room > 0) Value = (PlaceAt(finger) - grip) / Room;
    }

    /// <summary>0 at the left or top end of the bar, 1 at the other.</summary>
    private float PlaceAt(Vector2 finger)
    {
        var bar = Handle?.Node.Parent ?? Node;
        var local = bar.Rect.Local;
        var point = HitTest.ToLocal(bar, finger) - local.Position;
        if (local.Width <= 0 || local.Height <= 0) return 0;
        return Axis == Axis.Horizontal ? point.X / local.Width : 1 - point.Y / local.Height;
    }

    private void Set(float to, bool quietly)
    {
        to = Math.Clamp(to, 0, 1);
        // Clamp lets NaN through, so it is refused here; an unchanged value raises nothing.
        if (to == value || float.IsNaN(to)) return;
        value = to;
        Show();
        if (!quietly) Changed.Raise(value);
    }

    private void Show()
    {
        if (Handle is not { } handle) return;
        float start = value * Room, end = start + Math.Clamp(Share, 0, 1);
        if (Axis == Axis.Horizontal) handle.Anchor(handle.AnchorMin with { X = start }, handle.AnchorMax with { X = end });
        else handle.Anchor(handle.AnchorMin with { Y = 1 - end }, handle.AnchorMax with { Y = 1 - start });
    }
}
