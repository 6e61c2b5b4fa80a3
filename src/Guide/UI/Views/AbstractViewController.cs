using System.Numerics;

namespace Lumavo.UI.Widgets;

public enum ViewAnimationMethod { Fade = 0, Instant = 1, SlideFromBottom = 2 }

/// <summary>Base of every view: how it comes, goes, and tells of it.</summary>
public abstract class AbstractViewController : Component
{
    private const float SlideSeconds = 0.25f;

    /// <summary>Grows with every animation; an older one that still runs no longer counts.</summary>
    private int animation;
    private bool _isShowing, _isHiding;
    private Tween? slide;

    protected CanvasGroup _viewCanvasGroup = null!;
    protected ScrollView? scrollRect;

    public ViewAnimationMethod animationMethod = ViewAnimationMethod.Fade;
    public bool disableViewNameLogging;

    /// <summary>Whether the way back (Escape) closes it.</summary>
    public bool ClosesOnBack { get; init; }

    /// <summary>From the end of a show to the end of a hide.</summary>
    public bool isVisible { get; private set; }

    public event Action? OnViewWillBecomeVisible, OnViewWillBecomeInvisible, OnViewDidBecomeVisible, OnViewDidBecomeInvisible;

    private static UIManager? Manager => Global.Instance?.uiManager;

    protected override void OnCreated() => Setup();

    /// <summary>Takes up its parts and hides. Subclasses call it first.</summary>
    protected virtual void Setup()
    {
        scrollRect = Node.Find<ScrollView>(includeInactive: true);
        _viewCanvasGroup = Node.GetOrAdd<CanvasGroup>();
        SceneNodeHelpers.SetCanvasGroupVisibleInteractable(_viewCanvasGroup, false, fade: false);
    }

    public void Show() => Show(true, null);

    public void Hide() => Show(false, null);

    public void Hide(Action? onHideComplete) => Show(false, onHideComplete);

    /// <summary>Reverses an animation that runs the other way; the callback runs when this one has ended.</summary>
    public void Show(bool show, Action? onShowComplete)
    {
        bool isMoving = _isShowing || _isHiding;
        if (!isMoving && show == isVisible)
        {
            onShowComplete?.Invoke();
            return;
        }
        if (Manager is not { } manager || (show ? _isShowing : _isHiding)) return;

        (_isShowing, _isHiding) = (show, !show);
        int number = ++animation;
        manager.ViewControllersAnimating++;
        if (show)
        {
            manager.openViewControllers.Add(this);
            OnViewWillBecomeVisible.Raise();
            Node.Active = true;
        }
        else OnViewWillBecomeInvisible.Raise();

        Animate(show, () =>
        {
            manager.ViewControllersAnimating--;
            if (number != animation) return;
            if (show) FinishShow(onShowComplete);
            else FinishHide(manager, onShowComplete);
        });
    }

    public virtual bool IsScrolling() => scrollRect is { } scroll && scroll.Velocity.LengthSquared() > 0;

    private void Animate(bool show, Action done)
    {
        slide?.Kill();
        slide = null;
        if (animationMethod != ViewAnimationMethod.SlideFromBottom)
        {
            SceneNodeHelpers.SetCanvasGroupVisibleInteractable(_viewCanvasGroup, show, animationMethod == ViewAnimationMethod.Fade, done);
            return;
        }
        var below = new Vector2(0, -Screen.Height);
        if (show)
        {
            Node.Rect.Anchored = below;
            SceneNodeHelpers.SetCanvasGroupVisibleInteractable(_viewCanvasGroup, true, fade: false);
        }
        slide = Node.AnchoredTo(show ? Vector2.Zero : below, SlideSeconds).Snapped().WhenDone(done).WhenKilled(done);
    }

    private void FinishShow(Action? done)
    {
        SceneNodeHelpers.SetCanvasGroupVisibleInteractable(_viewCanvasGroup, true, fade: false);
        isVisible = true;
        done?.Invoke();
        OnViewDidBecomeVisible.Raise();
        _isShowing = false;
        if (!disableViewNameLogging) Global.Instance?.firebaseHandler?.ScreenNameAnalytics(GetType().FullName!);
    }

    private void FinishHide(UIManager manager, Action? done)
    {
        SceneNodeHelpers.SetCanvasGroupVisibleInteractable(_viewCanvasGroup, false, fade: false);
        Node.Active = false;
        isVisible = false;
        done?.Invoke();
        OnViewDidBecomeInvisible.Raise();
        _isHiding = false;
        manager.openViewControllers.RemoveAll(view => view == this);
    }
}

/// <summary>A view without behaviour of its own that hands its notices on to what the layout wires.</summary>
public sealed class GenericViewController : AbstractViewController
{
    public readonly Wired onViewWillAppear = new(), onViewDidAppear = new(), onViewWillDisappear = new(), onViewDidDisappear = new();

    protected override void Setup()
    {
        base.Setup();
        OnViewWillBecomeVisible += onViewWillAppear.Raise;
        OnViewDidBecomeVisible += onViewDidAppear.Raise;
        OnViewWillBecomeInvisible += onViewWillDisappear.Raise;
        OnViewDidBecomeInvisible += onViewDidDisappear.Raise;
    }
}
