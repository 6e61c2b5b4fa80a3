using System.Collections;
using System.Numerics;

namespace Lumavo.General;

// Brings one of the items to the middle. All places and speeds are those of the list's own space, so it may stand anywhere in the world.
public partial class SnapScrollCtrl
{
    private const float FarthestItem = 1000;

    /// <summary>A glide this slow ends within a few centimetres.</summary>
    private const float RestingSpeed = 0.6f;

    /// <summary>Share of the way after so many seconds; the last key ends the movement.</summary>
    public KeyedCurve stickAnimCurve = new((0, 0), (0.25f, 1));

    /// <summary>The list has come to rest when a sixtieth of a second moves it by less than this share of its length.</summary>
    public float minMoveDelta = 0.002f;

    /// <summary>Shorter ways are jumped.</summary>
    public float minStickSpeed = 0.01f;

    /// <summary>While the list comes back from beyond an end, shorter ways are left to it.</summary>
    public float minStickDistance = 1;

    /// <summary>Slower drags snap at once; a faster one glides on and snaps where it comes to rest.</summary>
    public float stickOnEndDragSpeed = 1.5f;

    private Routine? snapping;
    private Vector2 curScrollPos, preScrollPos, fromPos, toPos;
    private float keyParam;

    public bool isSticking { get; private set; }

    /// <summary>The snap point.</summary>
    public Vector3 centerPos => transCenter is { } centre ? centre.Position : scrollRect is { } scroll ? scroll.Node.Position : Vector3.Zero;

    /// <summary>Whether the list was pulled beyond an end.</summary>
    public bool isRebounding => curScrollPos.X is < 0 or > 1 || curScrollPos.Y is < 0 or > 1;

    /// <summary>Selects an item and brings it to the middle.</summary>
    public void SetAndStickItem(SnapScrollItem item)
    {
        if (isSticking || mScroll is { isDraging: true }) return;
        curShowItem = item;
        ButtonsEnable(items.IndexOf(item));
        StickToSelectItem();
    }

    /// <summary>Brings the nearest item to the middle.</summary>
    public virtual void Stick()
    {
        SnapScrollItem? nearest = null;
        float shortest = FarthestItem;
        foreach (var item in items)
        {
            float distance = WayToCentre(item).Length();
            if (distance >= shortest) continue;
            (nearest, shortest) = (item, distance);
        }
        if (nearest is not null) SetAndStickItem(nearest);
    }

    public virtual void StickWithDragEnd()
    {
        if (isSticking) return;
        if (Speed < stickOnEndDragSpeed) Stick();
        else AimGlide();
    }

    /// <summary>Whoever takes hold of the list has it at once.</summary>
    internal void GiveWay()
    {
        snapping?.Stop();
        isSticking = false;
    }

    /// <summary>A quick glide ends with the last item that it would have reached by itself, but at least with the next one.</summary>
    private void AimGlide()
    {
        if (scrollRect is not { } scroll) return;
        // As the list glides one way, the way to an item's centre runs against it.
        var glide = scroll.Landing - scroll.Offset;
        var along = Vector2.Normalize(AlongAxes(new(glide.X, -glide.Y, 0)));
        float length = glide.Length(), leastLeft = float.PositiveInfinity;
        Vector2? best = null;
        foreach (var item in items)
        {
            var way = -AlongAxes(WayToCentre(item));
            float ahead = Vector2.Dot(way, along);
            if (ahead < minStickSpeed) continue;
            float left = ahead <= length ? length - ahead : FarthestItem + ahead;
            if (left >= leastLeft) continue;
            (best, leastLeft) = (way, left);
        }
        if (best is { } goal) scroll.Landing = scroll.Offset + new Vector2(goal.X, -goal.Y);
    }

    private float Speed => scrollRect?.Velocity.Length() ?? 0;

    /// <summary>A touch may stop the list between two items without dragging it.</summary>
    private void StickWhereStopped()
    {
        if (isSticking || mSelectItem is null || mScroll is not { isDraging: false } || isRebounding || Speed > 0) return;
        if (AlongAxes(WayToCentre(mSelectItem)).Length() > minStickSpeed) Stick();
    }

    private void OnScroll(Vector2 position)
    {
        if (isCenterScaleEffect)
            foreach (var item in items) item.SetScale(ScaleAt(AlongAxes(WayToCentre(item)).Length()));
        curScrollPos = position;
        if (isSticking || mScroll is { isDraging: true }) return;
        float moveDelta = Vector2.Distance(preScrollPos, position) / Math.Max(Clock.RealDelta * 60, 1e-3f);
        preScrollPos = position;
        // In a long list even a quick glide moves by a small share of the length.
        if (moveDelta < minMoveDelta && Speed < RestingSpeed) Stick();
    }

    private float ScaleAt(float distance)
    {
        float target = distance < CentredWithin ? CentredScale : 1;
        return (target - 1) * Math.Clamp(1 - distance / scaleRange, 0, 1) + 1;
    }

    /// <summary>From the item to the snap point.</summary>
    private Vector3 WayToCentre(SnapScrollItem item)
    {
        var space = Content.Parent ?? Content;
        return space.ToLocal(centerPos) - space.ToLocal(item.Node.Position);
    }

    private Vector2 AlongAxes(Vector3 way) => new(IsHorizontal ? way.X : 0, IsVertical ? way.Y : 0);

    private void StickToSelectItem()
    {
        if (mSelectItem is not { } item) return;
        var way = AlongAxes(WayToCentre(item));
        if (way.Length() < minStickSpeed || !IsActiveAndEnabled) Jump(item);
        else if (!isRebounding || way.Length() >= minStickDistance) snapping = StartRoutine(Snap(way));
    }

    private void Jump(SnapScrollItem item)
    {
        Content.Rect.Anchored += AlongAxes(WayToCentre(item));
        scrollRect?.Stop();
    }

    private IEnumerator Snap(Vector2 way)
    {
        isSticking = true;
        // The speed of the glide is carried into the snap and fades with it, so that no hitch is seen.
        var speed = scrollRect?.Velocity ?? default;
        scrollRect?.Stop();
        var content = Content.Rect;
        float duration = stickAnimCurve.Duration;
        keyParam = 0;
        (fromPos, toPos) = (content.Anchored, content.Anchored + way);
        while (keyParam < duration)
        {
            yield return Wait.EndOfFrame;
            keyParam = Math.Min(duration, keyParam + Clock.RealDelta);
            float left = 1 - keyParam / duration;
            content.Anchored = fromPos + way * stickAnimCurve.At(keyParam) + AlongAxes(new(speed * keyParam * left * left, 0));
        }
        content.Anchored = toPos;
        scrollRect?.Stop();
        yield return null;
        isSticking = false;
    }
}
