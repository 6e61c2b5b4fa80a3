/*
 * Lines up child nodes around the middle of an area and scrolls them sideways until one rests
 * there. Refresh collects the entries, Measure finds their centres, and Place puts each at its
 * centre less the glide's offset. A drag holds the glide and moves the offset; on release the
 * subclass's Land picks an entry, and Choose sends the glide there, while OnUpdate steps it each
 * frame. Offsets and centres count from the first entry's middle and grow towards later entries in
 * either writing direction; only Direction turns them into x.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Entries side by side, moved by a finger, of which one comes to rest in the middle.</summary>
public abstract class Strip : Component, IUiComponent, IBeginDrag, IDrag, IEndDrag, IDirectedDrag, IGliding
{
    private readonly Glide glide = new();
    private readonly List<Node> entries = [];
    /// <summary>
    /// Runs parallel to the entries, and Measure alone fills it; the first centre is 0.
    /// </summary>
    private readonly List<float> centres = [];
    private Grip grip;
    private float start;
    /// <summary>
    /// The finger that moves the strip; it counts only while the glide is held.
    /// </summary>
    private int holder;
    private Vector2 finger;
    private bool wasRightToLeft;

    private protected Strip() { }

    /// <summary>Its active children are the entries; none takes those of the own node.</summary>
    public UiRect? Content { get; set { field = value; if (IsAttached) Refresh(); } }

    /// <summary>Between two entries in units.</summary>
    public float Spacing { get; set; }

    /// <summary>Where the strip stands: 0 is the first entry, 0.5 halfway to the second.</summary>
    public float Progress
    {
        get
        {
            // With centres 0, 100 and 300, an offset of 200 first meets 300 and gives 2 - 100 /
            // 200 = 1.5. Beyond the last centre the last index is returned, and 0 without entries.
            for (int i = 1; i < centres.Count; i++)
                if (centres[i] >= glide.Offset) return i - (centres[i] - glide.Offset) / (centres[i] - centres[i - 1]);
            return Math.Max(0, centres.Count - 1);
        }
    }

    private protected IReadOnlyList<Node> Entries => entries;

    /// <summary>
    /// Stays the same during a drag and changes in Choose, when the strip gets its new goal, not
    /// when it arrives.
    /// </summary>
    private protected int Current { get; private set; }

    private UiRect Area => Content ?? Node.Rect;

    // In right-to-left languages the first entry stands at the right.
    private static float Direction => Ui.IsRightToLeft ? -1 : 1;

    /// <summary>Takes up entries that were added, removed or hidden; the one in the middle stays there.</summary>
    public void Refresh()
    {
        // Remembered as a node, since its index shifts when entries before it come or go. If it's
        // gone itself, the old index is kept and Choose clamps it to the new count.
        var middle = Current < entries.Count ? entries[Current] : null;
        entries.Clear();
        foreach (var child in Area.Node.Children)
            if (child is { Active: true, HasRect: true }) entries.Add(child);
        Measure();
        int place = middle is null ? -1 : entries.IndexOf(middle);
        Choose(place >= 0 ? place : Current, animated: false);
    }

    public virtual void OnBeginDrag(PointerEvent drag)
    {
        if (!IsActiveAndEnabled || entries.Count == 0 || IsOtherFinger(drag)) return;
        holder = drag.Finger;
        grip = new(Node, drag);
        finger = HitTest.ToLocal(Node, drag.Position);
        start = glide.Hold();
        TellDragBegan();
    }

    public virtual void OnDrag(PointerEvent drag)
    {
        if (!IsActiveAndEnabled || entries.Count == 0 || IsOtherFinger(drag)) return;
        holder = drag.Finger;
        finger = HitTest.ToLocal(Node, drag.Position);
        // The hold can be lost in the middle of a drag, as OnDisabled releases it; the drag then
        // begins anew from where finger and strip are now.
        if (!glide.IsHeld)
        {
            grip = new(finger);
            start = glide.Hold();
        }
        Follow();
    }

    public virtual void OnEndDrag(PointerEvent drag)
    {
        // Unlike the other drag methods this doesn't ask whether the strip is active or has
        // entries, so a held glide is let go in those cases too.
        if (!glide.IsHeld || IsOtherFinger(drag)) return;
        glide.Release(glides: true);
        Choose(Land(glide.Offset, glide.Velocity, glide.Landing), animated: true);
    }

    bool IDirectedDrag.TakesDrag(Axis axis) => axis == Axis.Horizontal;

    bool IGliding.Catch() => false;

    protected override void OnEnabled() => Refresh();

    protected override void OnDisabled()
    {
        glide.Release(glides: false);
        // Nothing steps the glide while disabled, so the strip is put squarely on its current
        // entry instead of staying between two.
        Choose(Current, animated: false);
    }

    protected override void OnChildrenChanged() => Refresh();

    protected override void OnUpdate()
    {
        // Widths and the writing direction can change without a call to Refresh, so they are
        // compared in each frame.
        bool hasChanged = Measure();
        if (glide.IsHeld)
        {
            // The grip may still have way to make up while the finger rests and sends no drag.
            if (grip.IsCatchingUp) Follow();
            return;
        }
        // Moved centres make the glide's old goal wrong, so it jumps to the current entry's new
        // centre, and Place still runs below.
        if (hasChanged) glide.Jump(Current < centres.Count ? centres[Current] : 0);
        else if (glide.IsResting) return;
        glide.Step(Clock.RealDelta);
        Place();
    }

    private protected abstract float WidthOf(Node entry);

    /// <summary>Puts an entry this far from the middle of the area.</summary>
    private protected abstract void Put(UiRect entry, float x);

    /// <summary>The entry that a released strip goes to.</summary>
    private protected abstract int Land(float offset, float speed, float landing);

    private protected abstract void TellDragBegan();

    private protected abstract void TellChanged(int index);

    /// <summary>
    /// Of two entries equally near the earlier wins: with centres 0 and 100, an offset of 50 gives
    /// 0. Without entries it gives 0 as well.
    /// </summary>
    private protected int NearestTo(float offset)
    {
        int nearest = 0;
        for (int i = 1; i < centres.Count; i++)
            if (MathF.Abs(centres[i] - offset) < MathF.Abs(centres[nearest] - offset)) nearest = i;
        return nearest;
    }

    /// <summary>
    /// Accepts any index and clamps it; an empty strip gets index 0 at place 0. The strip moves
    /// even if the index stays, which brings it back after a short drag, but TellChanged is called
    /// only for a new index, once Current holds it.
    /// </summary>
    private protected void Choose(int index, bool animated)
    {
        index = Math.Clamp(index, 0, Math.Max(0, entries.Count - 1));
        float place = index < centres.Count ? centres[index] : 0;
        if (animated && Node.ActiveInTree) glide.HeadFor(place);
        else glide.Jump(place);
        Place();
        if (index == Current) return;
        Current = index;
        TellChanged(index);
    }

    private bool IsOtherFinger(PointerEvent drag) => glide.IsHeld && drag.Finger != holder;

    private void Follow()
    {
        // From a start of 100, a way of 30 to the right gives offset 70, or 130 in right-to-left
        // languages. Place applies the same sign, so entries go with the finger both ways.
        glide.Follow(start - grip.WayTo(finger).X * Direction);
        Place();
    }

    /// <summary>Finds the middle of each entry, from that of the first; true if they stand elsewhere now.</summary>
    private bool Measure()
    {
        // Widths 100 and 200 with spacing 10 give centres 0 and 160: the first half of 50 and the
        // spacing put the edge at 60, and the second half adds 100. Another number of entries
        // counts as a change, and the old centres are dropped so that none is left over.
        bool hasOthers = centres.Count != entries.Count, hasChanged = hasOthers || wasRightToLeft != Ui.IsRightToLeft;
        wasRightToLeft = Ui.IsRightToLeft;
        if (hasOthers) centres.Clear();
        float edge = 0;
        for (int i = 0; i < entries.Count; i++)
        {
            float half = WidthOf(entries[i]) / 2;
            float centre = i == 0 ? 0 : edge + half;
            edge = centre + half + Spacing;
            if (i == centres.Count) centres.Add(centre);
            hasChanged |= centres[i] != centre;
            centres[i] = centre;
        }
        glide.SetRange(centres.Count > 0 ? centres[^1] : 0, Area.Width);
        return hasChanged;
    }

    private void Place()
    {
        // An entry may have been destroyed since the last Refresh, so each is checked before its
        // rectangle is used.
        for (int i = 0; i < entries.Count && i < centres.Count; i++)
            if (entries[i].Exists()) Put(entries[i].Rect, (centres[i] - glide.Offset) * Direction);
    }
}
