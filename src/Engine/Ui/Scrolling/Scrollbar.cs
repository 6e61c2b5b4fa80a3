/*
 * Places a handle along a bar and turns presses and drags on that bar into a value from 0 to 1.
 * Pointer input becomes a place on the bar, then a value, which Set clamps, stores, shows and
 * reports, so changes from code and from the finger take the same way. Show turns value and share
 * into the handle's anchors and is called by whatever alters either. A bar that fades starts
 * invisible and appears for a moment with each change.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Shows which part of something long is seen, and moves it.</summary>
public sealed class Scrollbar : Control, IDrag
{
    // However long the list, its handle can be seen.
    private const float SmallestHandle = 0.06f;

    private const float FadeAfter = 0.8f, FadeSeconds = 0.3f;

    /// <summary>
    /// The grip is the distance from the handle's start to the finger, as a share of the bar.
    /// </summary>
    private float value, grip;
    private Tween? fade;

    /// <summary>0 at the start, 1 at the end.</summary>
    public float Value { get => value; set => Set(value, quietly: false); }

    /// <summary>The handle's share of the length.</summary>
    public float Share { get; set { if (field == value) return; field = value; Show(); } } = 0.2f;

    public Axis Axis { get; set { field = value; Show(); } } = Axis.Vertical;
    public UiRect? Handle { get; set { field = value; Show(); } }
    public Wired<float> Changed { get; set; } = new();

    /// <summary>Seen only while it moves, as on phones.</summary>
    public bool FadesAway { get; set; }

    private float Shown => Math.Clamp(Share, SmallestHandle, 1);

    /// <summary>
    /// The way that the handle's start can go: a share of 0.2 leaves 0.8, and a full handle leaves
    /// 0, with which Follow doesn't divide.
    /// </summary>
    private float Room => 1 - Shown;

    public void SetQuietly(float to) => Set(to, quietly: true);

    public override void OnPointerDown(PointerEvent press)
    {
        base.OnPointerDown(press);
        if (!IsPressed) return;
        float place = PlaceAt(press.Position), start = value * Room;
        // A press on the handle keeps its distance, so that nothing jumps; elsewhere the handle's
        // middle comes to the finger. With value 0.5 and share 0.2 the handle covers 0.4 to 0.6: a
        // press at 0.45 grips at 0.05, one at 0.9 at 0.1, which makes the value 1.
        grip = place >= start && place <= start + Shown ? place - start : Shown / 2;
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
        if (FadesAway) Node.GetOrAdd<CanvasGroup>().Alpha = 0;
    }

    private void Follow(Vector2 finger)
    {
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
        // Clamp lets NaN through and NaN equals nothing, so it needs a test of its own.
        if (to == value || float.IsNaN(to)) return;
        value = to;
        Show();
        if (FadesAway && Shown < 1) Appear();
        if (!quietly) Changed.Raise(value);
    }

    private void Show()
    {
        if (Handle is not { } handle) return;
        float start = value * Room, end = start + Shown;
        // Anchors count upwards while the value counts from the top, so the vertical bar swaps and
        // mirrors both ends.
        if (Axis == Axis.Horizontal) handle.Anchor(handle.AnchorMin with { X = start }, handle.AnchorMax with { X = end });
        else handle.Anchor(handle.AnchorMin with { Y = 1 - end }, handle.AnchorMax with { Y = 1 - start });
    }

    private void Appear()
    {
        if (!IsActiveAndEnabled) return;
        var group = Node.GetOrAdd<CanvasGroup>();
        group.Alpha = 1;
        // An earlier fade would go on dimming the bar that has just been shown.
        fade?.Kill();
        fade = group.FadeTo(0, FadeSeconds).After(FadeAfter);
    }
}
