using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Moves its content behind a viewport by finger and wheel.</summary>
public class ScrollView : Component, IUiComponent, IBeginDrag, IDrag, IEndDrag, IPointerDown, IWheel, IDirectedDrag, IGliding
{
    // Notches move by a little more than two rows of text.
    private const float UnitsPerWheel = 2;

    private const float QuickGlide = 250;

    private readonly Glide across = new(), down = new();
    private Grip grip;
    private Vector2 start, finger;
    private int holder;
    private Vector2 told = Vector2.One;

    public UiRect? Content { get; set; }

    /// <summary>None takes the node's own rectangle.</summary>
    public UiRect? Viewport { get; set; }

    public bool Horizontal { get; set { field = value; LetGo(); } }
    public bool Vertical { get; set { field = value; LetGo(); } } = true;

    /// <summary>Gives way beyond the ends and comes back; off stops hard.</summary>
    public bool Elastic { get; set => across.IsElastic = down.IsElastic = field = value; } = true;

    public bool Inertia { get; set; } = true;

    /// <summary>How soon a glide comes to rest; 2 suits long lists.</summary>
    public float Friction { get; set => across.Friction = down.Friction = field = value; } = 2;

    public float WheelSensitivity { get; set; } = 1;

    public Scrollbar? VerticalBar
    {
        get;
        set
        {
            if (field is { } old) old.Changed -= OnBarMoved;
            field = value;
            if (value is not null) value.Changed += OnBarMoved;
        }
    }

    /// <summary>1 top (or left), 0 bottom, 1 when all fits; outside while rebounding.</summary>
    public Vector2 Position
    {
        get
        {
            Measure();
            return new(ShareOf(across), ShareOf(down));
        }
        set
        {
            if (Layout.Pending && Content is not null) Layout.Now(Content);
            Measure();
            Offset = new((1 - value.X) * across.Length, (1 - value.Y) * down.Length);
        }
    }

    /// <summary>Units scrolled from the left and from the top.</summary>
    public Vector2 Offset
    {
        get
        {
            Measure();
            return new(across.Offset, down.Offset);
        }
        set
        {
            Measure();
            across.Jump(value.X);
            down.Jump(value.Y);
            Apply();
        }
    }

    /// <summary>The content's units per second; settles at exactly 0.</summary>
    public Vector2 Velocity
    {
        get => new(-across.Velocity, down.Velocity);
        set
        {
            across.Push(Horizontal ? -value.X : 0);
            down.Push(Vertical ? value.Y : 0);
        }
    }

    /// <summary>The offset at which the content would come to rest by itself; setting it takes the speed that leads there.</summary>
    public Vector2 Landing
    {
        get => new(across.Landing, down.Landing);
        set
        {
            if (Horizontal) across.Landing = value.X;
            if (Vertical) down.Landing = value.Y;
        }
    }

    public Wired<Vector2> Scrolled { get; set; } = new();

    /// <summary>Whether a finger holds the content.</summary>
    public bool IsHeld { get; private set; }

    private UiRect View => Viewport ?? Node.Rect;

    public void Stop()
    {
        across.Stop();
        down.Stop();
    }

    /// <summary>The lists that can scroll a node, the innermost first.</summary>
    public static IEnumerable<ScrollView> Around(Node node)
    {
        for (var view = node.Parent?.Above<ScrollView>(); view is not null; view = view.Node.Parent?.Above<ScrollView>())
            if (view.Content is { } content && node.IsInside(content.Node)) yield return view;
    }

    /// <summary>Where a part of a node lies in the content, in units from its top left.</summary>
    public Rectangle PlaceOf(Node node, Rectangle part)
    {
        var content = Content!;
        var low = content.Node.ToLocal(node.ToWorld(new(part.Position, 0)));
        var high = content.Node.ToLocal(node.ToWorld(new(part.Right, part.Top, 0)));
        var local = content.Local;
        return new(low.X - local.X, local.Top - high.Y, high.X - low.X, high.Y - low.Y);
    }

    /// <summary>Glides so far that this part of the content, in units from its top left, is seen.</summary>
    public void Reveal(Rectangle part)
    {
        Measure();
        if (Horizontal) HeadFor(across, part.X, part.Right);
        if (Vertical) HeadFor(down, part.Y, part.Top);
    }

    public virtual void OnPointerDown(PointerEvent press)
    {
        if (!IsHeld) Stop();
    }

    public virtual void OnBeginDrag(PointerEvent drag)
    {
        if (!IsActiveAndEnabled || Content is null || IsOtherFinger(drag)) return;
        holder = drag.Finger;
        Hold(new(View.Node, drag));
        finger = HitTest.ToLocal(View.Node, drag.Position);
    }

    public virtual void OnDrag(PointerEvent drag)
    {
        if (!IsActiveAndEnabled || Content is null || IsOtherFinger(drag)) return;
        holder = drag.Finger;
        finger = HitTest.ToLocal(View.Node, drag.Position);
        if (!IsHeld) Hold(new(finger));
        Follow();
    }

    public virtual void OnEndDrag(PointerEvent drag)
    {
        if (!IsOtherFinger(drag)) Release(Inertia);
    }

    public virtual void OnWheel(PointerEvent wheel)
    {
        Measure();
        var glide = Vertical || !Horizontal ? down : across;
        float way = -wheel.Wheel * UnitsPerWheel * WheelSensitivity * glide.Grain;
        glide.HeadFor(Math.Clamp(glide.Heading + way, 0, glide.Length));
    }

    bool IDirectedDrag.TakesDrag(Axis axis) => axis == Axis.Horizontal ? Horizontal : Vertical;

    /// <summary>What can't move by the wheel leaves it to a view around it.</summary>
    internal bool TakesWheel
    {
        get
        {
            Measure();
            return Vertical && down.Length > 0;
        }
    }

    /// <summary>So much of its foot, in units.</summary>
    internal float HiddenByKeyboard =>
        MathF.Max(0, Keyboard.Height - Pointer.ScreenPoint(View.Node, View.Local.Position).Y) / (Node.Above<Canvas>()?.ScaleFactor ?? 1);

    bool IGliding.Catch()
    {
        if (IsHeld) return false;
        bool isQuick = Velocity.Length() > QuickGlide * MathF.Min(across.Grain, down.Grain);
        Stop();
        return isQuick;
    }

    protected override void OnUpdate()
    {
        if (Content is null || Content.Node.IsDestroyed) return;
        Measure();
        if (IsHeld && grip.IsCatchingUp) Follow();
        bool isMoving = Horizontal && !across.IsResting || Vertical && !down.IsResting;
        if (isMoving)
        {
            if (Horizontal) across.Step(Clock.RealDelta);
            if (Vertical) down.Step(Clock.RealDelta);
            Apply();
        }
        Tell();
    }

    protected override void OnDisabled()
    {
        Release(glides: false);
        Stop();
    }

    /// <summary>The first finger has the content until it lets go.</summary>
    private bool IsOtherFinger(PointerEvent drag) => IsHeld && drag.Finger != holder;

    private void Hold(Grip by)
    {
        Measure();
        IsHeld = true;
        grip = by;
        start = new(across.Hold(), down.Hold());
    }

    private void Follow()
    {
        Measure();
        var way = grip.WayTo(finger);
        if (Horizontal) across.Follow(start.X - way.X);
        if (Vertical) down.Follow(start.Y + way.Y);
        Apply();
    }

    private void Release(bool glides)
    {
        IsHeld = false;
        across.Release(glides);
        down.Release(glides);
    }

    /// <summary>A drag that goes on counts anew from where the finger is.</summary>
    private void LetGo() => Release(glides: false);

    /// <summary>Takes up where the content is and how far it may go; others may have moved or filled it.</summary>
    private void Measure()
    {
        if (Content is not { } content || content.Node.IsDestroyed) return;
        var view = ViewIn(content.Node);
        var size = content.Size * Scale(content);
        across.SetRange(size.X - view.Width, view.Width);
        down.SetRange(size.Y - view.Height, view.Height);
        var offset = OffsetOf(content, view);
        if (MathF.Abs(offset.X - across.Offset) > 0.01f * across.Grain) across.Shift(offset.X);
        if (MathF.Abs(offset.Y - down.Offset) > 0.01f * down.Grain) down.Shift(offset.Y);
    }

    private void Apply()
    {
        if (Content is not { } content || content.Node.IsDestroyed) return;
        var change = new Vector2(across.Offset, down.Offset) - OffsetOf(content, ViewIn(content.Node));
        content.Anchored += new Vector2(!Horizontal ? 0 : content.IsMirrored ? change.X : -change.X, Vertical ? change.Y : 0);
    }

    /// <summary>From the view's top left corner back to that of the content; what fits rests where its pivot says.</summary>
    private static Vector2 OffsetOf(UiRect content, Rectangle view)
    {
        var local = content.Local;
        var (place, scale) = (content.Node.LocalPosition, Scale(content));
        var spare = Vector2.Max(Vector2.Zero, view.Size - local.Size * scale);
        var pivot = content.SeenPivot;
        return new(
            view.X - place.X - local.X * scale.X + spare.X * pivot.X,
            place.Y + local.Top * scale.Y - view.Top + spare.Y * (1 - pivot.Y));
    }

    private static Vector2 Scale(UiRect content) => new(content.Node.LocalScale.X, content.Node.LocalScale.Y);

    /// <summary>The viewport in the space of the content's parent.</summary>
    private Rectangle ViewIn(Node content)
    {
        var view = View;
        if (content.Parent == view.Node || content.Parent is not { } parent) return view.Local;
        var local = view.Local;
        var low = parent.ToLocal(view.Node.ToWorld(new(local.Position, 0)));
        var high = parent.ToLocal(view.Node.ToWorld(new(local.Right, local.Top, 0)));
        return new(low.X, low.Y, high.X - low.X, high.Y - low.Y);
    }

    private void Tell()
    {
        var position = new Vector2(ShareOf(across), ShareOf(down));
        if (VerticalBar.OrNull() is { } bar)
        {
            float whole = down.Length + down.View;
            bar.Share = whole > 0 ? down.View / whole : 1;
            bar.SetQuietly(1 - position.Y);
        }
        if (position == told) return;
        told = position;
        Scrolled.Raise(position);
    }

    private void OnBarMoved(float value)
    {
        Measure();
        Offset = Offset with { Y = value * down.Length };
    }

    private static void HeadFor(Glide glide, float from, float to)
    {
        float first = to - glide.View;
        float nearest = first < from ? Math.Clamp(glide.Heading, first, from) : from;
        if (nearest != glide.Heading) glide.HeadFor(Math.Clamp(nearest, 0, glide.Length));
    }

    private static float ShareOf(Glide glide) => glide.Length > 0 ? 1 - glide.Offset / glide.Length : 1;
}
