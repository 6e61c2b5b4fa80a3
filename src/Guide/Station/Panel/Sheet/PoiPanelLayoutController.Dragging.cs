namespace Lumavo.UI.Panels.POIPanel.Core;

// Following the finger.
public sealed partial class PoiPanelLayoutController : IBeginDrag, IDrag, IEndDrag
{
    private const float Fling = 6, Quick = 5, NearLowerBound = 25;
    private const double Pause = 0.08;

    /// <summary>Largest speed, in units a frame.</summary>
    public float maxScrollVelocity = 500;

    /// <summary>What a fling loses of its speed in a hundredth of a second.</summary>
    public float drag = 2;

    /// <summary>How hard the sheet resists beyond its bounds, where it gives way by at most the inverse of this.</summary>
    public float dragFactor = 0.025f;

    /// <summary>Where the finger would have the sheet, bounds or not.</summary>
    private float pulledTo;

    private bool isDragged;
    private double lastMove;

    /// <summary>Catches what a finger meets while the sheet flies, so that stopping it presses nothing.</summary>
    public Node ScrollCollider { get; private set; } = null!;

    /// <summary>How far the sheet would glide if nothing held it.</summary>
    private float Glide => _velocity * MathF.Abs(_velocity) * FramesPerSecond / (2 * 100 * drag);

    public bool IsScrolling() => isDragged || _velocity != 0;

    public bool IsScrollingInside() => scrollRect.Velocity.Y != 0;

    public void OnBeginDrag(PointerEvent drag)
    {
        if (!IsShown) return;
        motion?.Stop();
        isDragged = true;
        pulledTo = Position;
        _velocity = 0;
    }

    public void OnDrag(PointerEvent drag) => OnPanelDrag(drag);

    public void OnEndDrag(PointerEvent drag) => OnPanelReleaseDrag();

    /// <summary>The list moves while it is away from its top, or once the sheet is fully open; else the sheet does.</summary>
    public void OnPanelDragFromScrollRect(PointerEvent drag)
    {
        if (!IsShown) return;
        bool isListFirst = drag.Delta.Y < 0 ? scrollRect.Offset.Y > 0.5f : !IsBelowTop;
        LetListScroll(isListFirst);
        if (isListFirst) pulledTo = Position;
        else OnPanelDrag(drag);
    }

    /// <summary>Beyond its bounds the sheet gives way a little.</summary>
    public void OnPanelDrag(PointerEvent drag)
    {
        if (!isDragged || MathF.Abs(drag.Delta.X) > MathF.Abs(drag.Delta.Y)) return;
        float step = drag.Delta.Y / Node.WorldScale.Y;
        pulledTo += step;
        float speed = step / MathF.Max(Clock.RealDelta * FramesPerSecond, 0.1f);
        _velocity = Math.Clamp(float.Lerp(_velocity, speed, 0.5f), -maxScrollVelocity, maxScrollVelocity);
        lastMove = Clock.RealTime;
        if (MathF.Abs(_velocity) >= Quick) ScrollCollider.Active = true;
        float inside = Inside(pulledTo), beyond = pulledTo - inside;
        Position = inside + beyond / (1 + dragFactor * MathF.Abs(beyond));
        OnPanelDragged.Raise();
    }

    /// <summary>Each set makes the list count anew from the finger.</summary>
    private void LetListScroll(bool mayScroll)
    {
        if (scrollRect.Vertical != mayScroll) scrollRect.Vertical = mayScroll;
    }

    /// <summary>Goes on to the resting place that the finger has sent it to.</summary>
    public void OnPanelReleaseDrag()
    {
        if (!isDragged) return;
        isDragged = false;
        LetListScroll(true);
        if (Clock.RealTime - lastMove > Pause) _velocity = 0;

        float lower = GetLowerBound(), target = RestingPlace(Position + Glide);
        if (Position <= lower + NearLowerBound || target <= lower) Hide(fully: false);
        else
        {
            isClosed = false;
            MoveTo(() => Inside(target), pace: null);
        }
    }

    /// <summary>
    /// Its handle, its head or fully open: the nearest one, but never against a fling. From above its head no fling takes
    /// the sheet further than there.
    /// </summary>
    private float RestingPlace(float landing)
    {
        float head = MathF.Min(AtHead, GetUpperBound());
        float[] places = Position < head - NearLowerBound ? [GetLowerBound(), head, GetUpperBound()] : [head, GetUpperBound()];
        var ahead = places.Where(place => MathF.Abs(_velocity) < Fling || (place - Position) * _velocity > 0).DefaultIfEmpty(_velocity > 0 ? places[^1] : places[0]);
        return ahead.MinBy(place => MathF.Abs(place - landing));
    }
}
