/*
 * Turns a finger's place along a line into a value between Minimum and Maximum, and shows it by
 * moving anchors. Press and drag go through Follow to Share and Value; a new value passes Set,
 * which rounds, clamps, redraws with Show and raises Changed unless quiet. Shares run from 0 at
 * Minimum to 1 at Maximum, and ShareAt and Place mirror them for reversed directions.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>
/// The order counts: Axis takes what stands before BottomToTop as horizontal.
/// </summary>
public enum SliderDirection { LeftToRight, RightToLeft, BottomToTop, TopToBottom }

/// <summary>A value between two ends, set by a finger.</summary>
[Content("Slider")]
public sealed class Slider : Control, IBeginDrag, IDrag, IDirectedDrag
{
    /// <summary>
    /// valueBefore is the value at the press, which OnPointerUp brings back when the drag went to
    /// another node.
    /// </summary>
    private float value, valueBefore;

    // From the finger to the middle of the handle, so that the handle doesn't jump when it is caught off centre.
    private float grip;

    [Setting] public float Value { get => value; set => Set(value, quietly: false); }
    [Setting] public float Minimum { get; set { field = value; Set(this.value, quietly: false); } }
    [Setting] public float Maximum { get; set { field = value; Set(this.value, quietly: false); } } = 1;
    [Setting] public bool WholeNumbers { get; set { field = value; Set(this.value, quietly: false); } }

    /// <summary>Where the filled part of the line begins; none takes the lowest value.</summary>
    public float? Origin { get; set { field = value; Show(); } }

    [Setting] public SliderDirection Direction { get; set { field = value; Show(); } }

    /// <summary>Its anchors follow the value.</summary>
    [Setting] public UiRect? FillArea { get; set { field = value; Show(); } }
    [Setting] public UiRect? Handle { get; set { field = value; Show(); } }

    [Setting] public Wired<float> Changed { get; set; } = new();

    /// <summary>The finger has let go.</summary>
    [Setting] public Wired<float> Released { get; set; } = new();

    /// <summary>The value as a share of the way from 0 to 1.</summary>
    public float Share
    {
        get => ShareOf(value);
        set => Value = float.Lerp(Minimum, Maximum, Math.Clamp(value, 0, 1));
    }

    private Axis Axis => Direction < SliderDirection.BottomToTop ? Axis.Horizontal : Axis.Vertical;

    private bool IsReversed => Direction is SliderDirection.RightToLeft or SliderDirection.TopToBottom;

    public void SetQuietly(float to) => Set(to, quietly: true);

    public override void OnPointerDown(PointerEvent press)
    {
        base.OnPointerDown(press);
        valueBefore = value;
        if (!IsPressed) return;
        // Caught at share 0.55 while the value stands at 0.5, the grip is 0.05 and Follow
        // subtracts it again, so the press alone moves nothing. Off the handle the grip is 0 and
        // the value jumps to the finger.
        grip = Handle is { } handle && HitTest.Covers(handle.Node, press.Position) ? ShareAt(press.Position) - Share : 0;
        Follow(press.Position);
    }

    public override void OnPointerUp(PointerEvent release)
    {
        if (!IsPressed) return;
        base.OnPointerUp(release);
        // The finger turned out to scroll the list around this slider.
        if (release.IsDragging && release.Dragged != Node) Value = valueBefore;
        // Comes after the restoring, so listeners get the value that stays.
        Released.Raise(value);
    }

    public void OnBeginDrag(PointerEvent drag) { }

    public void OnDrag(PointerEvent drag)
    {
        if (IsPressed) Follow(drag.Position);
    }

    bool IDirectedDrag.TakesDrag(Axis axis) => axis == Axis;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Show();
    }

    private void Follow(Vector2 finger) => Share = ShareAt(finger) - grip;

    private float ShareOf(float of) => Maximum > Minimum ? (of - Minimum) / (Maximum - Minimum) : 0;

    private float ShareAt(Vector2 finger)
    {
        // The handle's anchors are shares of its parent, so the finger is measured along that same
        // parent.
        var way = (Handle ?? FillArea)?.Node.Parent ?? Node;
        var local = way.Rect.Local;
        if (local.Size[(int)Axis] <= 0) return 0;
        float share = (HitTest.ToLocal(way, finger) - local.Position)[(int)Axis] / local.Size[(int)Axis];
        return IsReversed ? 1 - share : share;
    }

    private void Set(float to, bool quietly)
    {
        // Math.Clamp throws when its lower end exceeds the upper, as can happen while Minimum and
        // Maximum are set one after the other; the inner Max then leaves Minimum as the one
        // possible value.
        to = Math.Clamp(WholeNumbers ? MathF.Round(to) : to, Minimum, MathF.Max(Minimum, Maximum));
        // NaN passes through Clamp and equals nothing, so it needs its own check.
        if (to == value || float.IsNaN(to)) return;
        value = to;
        Show();
        if (!quietly) Changed.Raise(value);
    }

    private void Show()
    {
        // From -10 to 10 with Origin 0, a value of 5 fills 0.5 to 0.75; reversed it fills 0.25 to
        // 0.5, hence Min and Max.
        float place = Place(Share), origin = Place(ShareOf(Origin ?? Minimum));
        Span(FillArea, MathF.Min(origin, place), MathF.Max(origin, place));
        Span(Handle, place, place);
    }

    private float Place(float share) => IsReversed ? 1 - share : share;

    private void Span(UiRect? rect, float from, float to)
    {
        if (rect is null) return;
        if (Axis == Axis.Horizontal) rect.Anchor(rect.AnchorMin with { X = from }, rect.AnchorMax with { X = to });
        else rect.Anchor(rect.AnchorMin with { Y = from }, rect.AnchorMax with { Y = to });
    }
}
