using System.Numerics;

namespace Lumavo.UI.Panels;

/// <summary>Where a window stands until somebody moves it.</summary>
public enum positionEnum { Center, LowerCenter, UpperCenter, LowerLeft, MiddleLeft, UpperLeft, LowerRight, MiddleRight, UpperRight }

/// <summary>
/// Makes a window over the camera view that folds, is dragged by its title and sized at a corner. It never leaves the screen,
/// and remembers its size and place for each way of holding the device.
/// </summary>
public sealed class PanelHandler : Component, IUiComponent
{
    private const float FoldSeconds = 0.25f, Edge = 0.01f;
    private const double DoubleTap = 0.3, BetweenSizes = 0.05;

    private readonly Queue<bool> foldOutQueue = new();
    private readonly Dictionary<bool, (Vector2 Size, Vector2 Place)> known = [];
    private Tween? fold;
    private bool isFoldingOut, isPortrait;
    private Vector2 mouseStartDragPosition;
    private double lastTap = double.NegativeInfinity, lastTimeSinceResize;

    public event Action? OnDraggingStarted, OnViewOpened, OnViewClosed;

    /// <summary>The distance from where the position would put it, in the canvas's units; x to the right, y upwards.</summary>
    public (positionEnum positionEnum, Vector2 offset) defaultPosition;

    /// <summary>Its layout alone says where it stands, and how large it is.</summary>
    public bool isStatic;

    public float minimumWidth, minimumHeight;

    /// <summary>As last folded.</summary>
    public bool isOpen { get; private set; }

    public bool isDragging { get; private set; }

    private float Scale => Node.Above<Canvas>()?.ScaleFactor ?? 1;

    /// <summary>In the canvas's units, without corners and cut-outs.</summary>
    public Vector2 ScreenSize => Node.Parent!.Rect.Size;

    private UiRect Window => Node.Rect;

    /// <summary>0 at the left or upper edge, 1 at the other.</summary>
    private Vector2 Share => defaultPosition.positionEnum switch
    {
        positionEnum.LowerCenter => new(0.5f, 1),
        positionEnum.UpperCenter => new(0.5f, 0),
        positionEnum.LowerLeft => new(0, 1),
        positionEnum.MiddleLeft => new(0, 0.5f),
        positionEnum.UpperLeft => new(0, 0),
        positionEnum.LowerRight => new(1, 1),
        positionEnum.MiddleRight => new(1, 0.5f),
        positionEnum.UpperRight => new(1, 0),
        _ => new(0.5f),
    };

    protected override void OnStarted()
    {
        isPortrait = Screen.Width < Screen.Height;
        Window.InReadingOrder();
        if (!isStatic) SetDefaultPosition();
    }

    protected override void OnEnabled()
    {
        DetectDeviceOrientationChange.Listen(FollowScreen);
        FollowScreen();
    }

    protected override void OnDisabled() => DetectDeviceOrientationChange.Forget(FollowScreen);

    /// <summary>What it holds may have grown.</summary>
    protected override void OnRectChanged() => CheckIfWindowOffScreen();

    /// <summary>One fold after another, in the order in which they were asked for.</summary>
    public void FoldOut(bool state)
    {
        if (isFoldingOut)
        {
            foldOutQueue.Enqueue(state);
            return;
        }
        isFoldingOut = true;
        if (state && !Node.Active)
        {
            Node.LocalScale = Node.LocalScale with { Y = 0 };
            Node.Active = true;
        }
        fold = Node.ScaleTo(new Vector3(1, state ? 1 : 0, 1), FoldSeconds).WhenDone(() => EndFold(state));
    }

    /// <summary>Folded at once, whatever it was about to do.</summary>
    public void PutAway()
    {
        foldOutQueue.Clear();
        fold?.Kill();
        bool wasOpen = isOpen;
        Node.Active = isOpen = isFoldingOut = false;
        if (wasOpen) OnViewClosed.Raise();
    }

    public void SetDefaultPosition()
    {
        if (isStatic) return;
        var (screen, size, share) = (ScreenSize, Window.Size, Share);
        Window.Anchor(Vector2.UnitY, Vector2.UnitY);
        Window.Pivot = Vector2.UnitY;
        Window.SizeDelta = size;
        float Along(float whole, float own, float part) => part == 0.5f ? (whole - own) / 2 : part == 0 ? Edge * whole : (1 - Edge) * whole - own;
        Window.Anchored = new Vector2(Along(screen.X, size.X, share.X), -Along(screen.Y, size.Y, share.Y)) + defaultPosition.offset;
    }

    /// <summary>A sheet as wide as the screen, so high above its foot; none makes it a window again.</summary>
    public void RestOn(float? foot)
    {
        bool wasStatic = isStatic;
        isStatic = foot != null;
        Node.GetOrAdd<UIPushAway>().Enabled = isStatic;
        if (Node.Get<RoundedImage>() is { } ground) ground.Radii = isStatic ? new(Pieces.CardRadius, Pieces.CardRadius, 0, 0) : new(Pieces.CardRadius);
        if (foot is { } height)
        {
            Window.Anchor(Vector2.Zero, Vector2.UnitX);
            Window.Pivot = new(0.5f, 0);
            (Window.SizeDelta, Window.Anchored) = (Window.SizeDelta with { X = 0 }, new(0, height));
        }
        else if (wasStatic)
        {
            Window.Anchor(Vector2.UnitY, Vector2.UnitY);
            Window.SizeDelta = Window.SizeDelta with { X = minimumWidth };
            SetDefaultPosition();
        }
    }

    public void SaveSizeAndPosition() => known[Screen.Width < Screen.Height] = (Window.SizeDelta, Window.Anchored);

    /// <summary>Two quick taps on the title bring it home.</summary>
    public void CountTap()
    {
        bool isSecond = Clock.RealTime - lastTap < DoubleTap;
        lastTap = isSecond ? double.NegativeInfinity : Clock.RealTime;
        if (!isSecond) return;
        SetDefaultPosition();
        SaveSizeAndPosition();
    }

    public void SetDragState(bool state)
    {
        isDragging = state;
        mouseStartDragPosition = InputHelpers.GetMouseOrTouchPosition();
        if (state)
        {
            OnDraggingStarted.Raise();
            return;
        }
        CheckIfWindowOffScreen();
        SaveSizeAndPosition();
    }

    public void Drag()
    {
        if (isStatic) return;
        Window.Anchored += FollowFinger();
    }

    public void Resize()
    {
        if (isStatic || Clock.RealTime - lastTimeSinceResize < BetweenSizes) return;
        var growth = FollowFinger();
        Window.SizeDelta = Vector2.Max(Window.SizeDelta + new Vector2(growth.X, -growth.Y), new(minimumWidth, minimumHeight));
        lastTimeSinceResize = Clock.RealTime;
    }

    /// <summary>How far the finger has gone since it was last asked; x as the window counts it.</summary>
    private Vector2 FollowFinger()
    {
        var finger = InputHelpers.GetMouseOrTouchPosition();
        var way = (finger - mouseStartDragPosition) / Scale;
        mouseStartDragPosition = finger;
        return Window.IsMirrored ? way with { X = -way.X } : way;
    }

    /// <summary>At an edge that it doesn't belong to, a window gets smaller before it gives way.</summary>
    public void CheckIfWindowOffScreen()
    {
        if (isStatic || isDragging || !IsAttached) return;
        var (screen, share, offset) = (ScreenSize, Share, defaultPosition.offset);
        float left = Edge * screen.X + (share.X == 0 ? offset.X : 0), right = (1 - Edge) * screen.X + (share.X == 1 ? offset.X : 0);
        float top = -Edge * screen.Y + (share.Y == 0 ? offset.Y : 0), bottom = -(1 - Edge) * screen.Y + (share.Y == 1 ? offset.Y : 0);
        var size = Window.SizeDelta;
        var place = Window.Anchored;
        if (place.X + size.X > right && share.X != 1) size.X = MathF.Max(minimumWidth, MathF.Min(size.X, right - place.X));
        bool isAsTallAsContent = Node.Get<SizeFitter>() != null;
        if (place.Y - size.Y < bottom && share.Y != 1 && !isAsTallAsContent) size.Y = MathF.Max(minimumHeight, MathF.Min(size.Y, place.Y - bottom));
        Window.SizeDelta = size;
        Window.Anchored = new(MathF.Max(left, MathF.Min(place.X, right - size.X)), MathF.Min(top, MathF.Max(place.Y, bottom + size.Y)));
    }

    private void EndFold(bool state)
    {
        Node.Active = isOpen = state;
        (state ? OnViewOpened : OnViewClosed).Raise();
        isFoldingOut = false;
        if (foldOutQueue.TryDequeue(out bool next)) FoldOut(next);
    }

    private void FollowScreen()
    {
        if (isStatic) return;
        bool isUpright = Screen.Width < Screen.Height;
        if (isUpright != isPortrait)
        {
            isPortrait = isUpright;
            if (known.TryGetValue(isUpright, out var last)) (Window.SizeDelta, Window.Anchored) = last;
            else SetDefaultPosition();
        }
        CheckIfWindowOffScreen();
    }
}
