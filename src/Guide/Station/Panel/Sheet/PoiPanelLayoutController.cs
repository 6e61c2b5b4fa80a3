using System.Numerics;

namespace Lumavo.UI.Panels.POIPanel.Core;

/// <summary>Where the sheet stands, between its lower and its upper bound, and how it comes and goes.</summary>
public sealed partial class PoiPanelLayoutController : Component, IUiComponent
{
    private const float Tolerance = 0.1f, ListFadesWithin = 150;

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
        get => Node.Rect.Anchored.Y;
        private set
        {
            Node.Rect.Anchored = Node.Rect.Anchored with { Y = value };
            headGroup.Alpha = Math.Clamp((value - GetLowerBound()) / ListFadesWithin, 0, 1);
            listGroup.Alpha = Math.Clamp((value - AtHead) / ListFadesWithin, 0, 1);
            OnPanelMoved.Raise();
        }
    }

    public bool IsAnimating => motion is not null;

    /// <summary>The position that shows the head and no more.</summary>
    internal float AtHead => HeadPosition(upperPartOnly: false);

    internal bool IsBelowTop => Position < GetUpperBound() - 1;

    private bool IsShown => group is { Interactable: true, BlocksInput: true };

    public float GetLowerBound() => HandleHeight + (navBarContent.Children.Count > 0 ? _currentLayout.lowerBoundOffset : 0);

    public float GetUpperBound()
    {
        float list = scrollContent.Children.Count > 0 ? scrollContent.Rect.Height : 0;
        float whole = AtHead + list;
        float most = Canvas.Height * _currentLayout.scrollableScreenArea;
        return MathF.Max(GetLowerBound(), MathF.Min(whole, most) + _currentLayout.upperBoundOffset);
    }

    /// <summary>To its head, to the head's upper part, or as far as its content needs.</summary>
    public void Show(bool navBarContentOnly, bool navBarUpperPartOnly, float offset, Action? onComplete = null)
    {
        motion?.Stop();
        if (!IsShown) Position = -Margin;
        isClosed = false;
        SetShown(true);
        float target = navBarUpperPartOnly || navBarContentOnly ? HeadPosition(navBarUpperPartOnly) : GetUpperBound();
        MoveTo(target + offset, onComplete);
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
        MoveTo(fully ? -Margin : GetLowerBound(), () =>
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

    public void EnsureWithinBounds()
    {
        if (!IsShown || IsAnimating || isDragged) return;
        float inside = Math.Clamp(Position, GetLowerBound(), GetUpperBound());
        if (MathF.Abs(inside - Position) > Tolerance) MoveTo(inside, () => isClosed = inside <= GetLowerBound());
    }

    public void SetPositionAbsolute(float position)
    {
        Position = Math.Clamp(position, GetLowerBound(), GetUpperBound());
        EnsureWithinBounds();
    }

    protected override void OnStarted()
    {
        ApplyLayout();
        if (Global.Instance?.arSceneManager is { } scenes) scenes.OnSceneContentPlaced += DropWaitingHides;
    }

    private float HeadPosition(bool upperPartOnly)
    {
        float height = upperPartOnly && navBarContent.Children.Count > 0 ? navBarContent.Children[0].Rect.Height : NavBarHeight;
        return HandleHeight + height + HeadMargin + _currentLayout.lowerBoundOffset;
    }

    /// <summary>New content stays in view; whoever waits for the sheet to be gone need wait no longer.</summary>
    private void DropWaitingHides()
    {
        while (_animateCallQueue.TryDequeue(out var hide)) hide.Done?.Invoke();
    }

    private void SetShown(bool isShown)
    {
        group.Alpha = isShown ? 1 : 0;
        group.Interactable = group.BlocksInput = isShown;
        if (!ScreenReader.IsActive) return;
        foreach (var element in Node.FindAll<ReaderElement>(includeInactive: true)) element.Enabled = isShown;
    }
}
