using System.Numerics;

namespace Lumavo.UI.Panels.POIPanel.Core;

/// <summary>Where the sheet stands, between its lower and its upper bound, and how it comes and goes.</summary>
public sealed partial class PoiPanelLayoutController : Component, IUiComponent, IWheel
{
    private const float Tolerance = 0.1f, HeadFadesWithin = 150, TurnsAfter = 300, TurnsWithin = 300;

    /// <summary>Hides that came while the sheet moved.</summary>
    private readonly Queue<(bool Fully, Action? Done)> _animateCallQueue = new();

    /// <summary>The sheet rests at its lower bound, or below.</summary>
    public bool isClosed = true;

    /// <summary>After every change of the position.</summary>
    public event Action? OnPanelMoved;

    public event Action? OnPanelDragged;
    public event Action? OnPoiContentRefreshed;

    /// <summary>How far the sheet is pulled up, in the canvas's units.</summary>
    public float Position
    {
        get => panel.Anchored.Y;
        private set
        {
            panel.Anchored = panel.Anchored with { Y = value };
            headGroup.Alpha = Math.Clamp((value - GetLowerBound()) / HeadFadesWithin, 0, 1);
            ShowList(Openness);
            if (HeadGrowth > 0) PlaceList();
            BendHandle(Openness);
            OnPanelMoved.Raise();
        }
    }

    /// <summary>0 while the sheet shows no more than its head, 1 as soon as its list can be read.</summary>
    public float Openness
    {
        get
        {
            float head = AtHead, third = (GetUpperBound() - head) / 3;
            if (third < 1) return 0;
            float from = MathF.Min(NavBarHeight + TurnsAfter, head + third);
            return Math.Clamp((Position - from) / MathF.Min(TurnsWithin, third), 0, 1);
        }
    }

    public bool IsAnimating => motion is not null;

    /// <summary>The position that shows the head and no more.</summary>
    internal float AtHead => GetLowerBound() + HandleHeight + NavBarHeight;

    internal bool IsBelowTop => Position < GetUpperBound() - 1;

    /// <summary>More is seen of it than its head.</summary>
    public bool IsRaised => IsShown && Position > AtHead + 1;

    private bool IsShown => group is { Interactable: true, BlocksInput: true };

    public float GetLowerBound() => HandleHeight + safeBelow + (navBarContent.Children.Count > 0 ? _currentLayout.lowerBoundOffset : 0);

    public float GetUpperBound()
    {
        float list = scrollContent.Children.Count > 0 ? scrollContent.Rect.Height + HeadGrowth : 0;
        float most = canvas.Height * _currentLayout.scrollableScreenArea;
        float wanted = MathF.Min(list + HandleHeight + NavBarHeight, most) + _currentLayout.upperBoundOffset + safeBelow;
        // The way out stays free; a low screen has no room for that.
        if (!LowScreen.IsLow(canvas.Height)) wanted = MathF.Min(wanted, canvas.Height - TopButtons);
        return MathF.Max(GetLowerBound(), wanted);
    }

    /// <summary>
    /// To its head, to the head's upper part, or as far as its content needs. The completion also runs when something else
    /// moves the sheet before it is there.
    /// </summary>
    public void Show(bool navBarContentOnly, bool navBarUpperPartOnly, float offset, Action? onComplete = null)
    {
        motion?.Stop();
        if (group.Alpha == 0) Position = -Margin;
        isClosed = false;
        SetShown(true);
        Func<float> target = navBarUpperPartOnly ? AtUpperPart : navBarContentOnly ? () => AtHead : GetUpperBound;
        MoveTo(() => target() + offset, Opening, onComplete, onComplete);
    }

    /// <summary>To its handle, or quite out of the screen.</summary>
    public void Hide(bool fully, Action? onComplete = null)
    {
        if (IsAnimating)
        {
            _animateCallQueue.Enqueue((fully, onComplete));
            return;
        }
        if (!IsShown)
        {
            isClosed = true;
            onComplete?.Invoke();
            return;
        }
        // A finger on a sheet that leaves would keep it on the map.
        if (fully) group.Interactable = group.BlocksInput = false;
        MoveTo(fully ? () => -Margin : GetLowerBound, Closing, () =>
        {
            if (fully) SetShown(false);
            isClosed = true;
            Rest();
        }, Rest);

        void Rest()
        {
            onComplete?.Invoke();
            scrollRect.Offset = Vector2.Zero;
        }
    }

    public void Open() => Show(false, false, 0);

    /// <summary>Back to its head.</summary>
    public void Lower() => Show(true, false, 0);

    /// <summary>The first notch opens the sheet.</summary>
    public void OnWheel(PointerEvent wheel)
    {
        if (wheel.Wheel < 0 && IsBelowTop) Open();
    }

    public void EnsureWithinBounds()
    {
        if (!IsShown || IsAnimating || isDragged) return;
        float inside = Inside(Position);
        if (MathF.Abs(inside - Position) > Tolerance) MoveTo(() => Inside(inside), Correcting, () => isClosed = inside <= GetLowerBound());
    }

    public void SetPositionAbsolute(float position)
    {
        Position = Inside(position);
        EnsureWithinBounds();
    }

    protected override void OnStarted()
    {
        ApplyLayout();
        Global.Instance.arSceneManager.OnSceneContentPlaced += DropWaitingHides;
    }

    private float Inside(float position) => Math.Clamp(position, GetLowerBound(), GetUpperBound());

    /// <summary>Shows the head's first two pieces.</summary>
    private float AtUpperPart()
    {
        var pieces = navBarContent.Children;
        if (pieces.Count == 0) return AtHead;
        float height = pieces[0].Rect.Height + (pieces.Count > 1 ? PieceSpacing + pieces[1].Rect.Height : 0);
        return MathF.Min(AtHead, GetLowerBound() + height + _currentLayout.lowerBoundOffset);
    }

    /// <summary>New content stays in view; whoever waits for the sheet to be gone need wait no longer.</summary>
    private void DropWaitingHides()
    {
        while (_animateCallQueue.TryDequeue(out var hide)) hide.Done?.Invoke();
    }

    /// <summary>A list that can't be read takes no touches either.</summary>
    private void ShowList(float share)
    {
        listGroup.Alpha = share;
        listGroup.Interactable = listGroup.BlocksInput = share > 0;
    }

    private void SetShown(bool isShown)
    {
        group.Alpha = isShown ? 1 : 0;
        group.Interactable = group.BlocksInput = readers.Enabled = isShown;
    }
}
