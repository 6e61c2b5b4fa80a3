using System.Collections;

namespace Lumavo.UI.Widgets;

public enum ViewAnimationMethod { Fade = 0, Instant = 1, SlideFromBottom = 2 }

/// <summary>Base of every view: how it comes, goes, and tells of it. A node with a document shows that, any other its own canvas group.</summary>
public abstract class AbstractViewController : Component
{
    private const float Seconds = 0.25f;

    private ViewSurface surface = null!;
    private Tween? motion;

    /// <summary>Grows with every animation; an older one that ends only lowers the count.</summary>
    private int animation;

    private bool _isShowing, _isHiding, _scrollViewScrolling;
    private double _lastScrollValueChangedTime;

    /// <summary>What rests while the view is hidden; documents hide only their elements.</summary>
    protected Node? _view;

    protected CanvasGroup? _viewCanvasGroup;
    protected UiDocument? _uiDocument;
    protected ScrollView? scrollRect;

    public ViewAnimationMethod animationMethod = ViewAnimationMethod.Fade;
    public bool disableViewNameLogging;

    /// <summary>Whether the way back (Escape) closes it.</summary>
    public bool ClosesOnBack { get; set; }

    /// <summary>From the end of a show to the end of a hide.</summary>
    public bool isVisible { get; private set; }

    /// <summary>Still seen, but on its way out.</summary>
    protected bool IsLeaving => _isHiding;

    public event Action? OnViewWillBecomeVisible, OnViewWillBecomeInvisible, OnViewDidBecomeVisible, OnViewDidBecomeInvisible;

    private static UIManager Manager => Global.Instance.uiManager;

    protected override void OnCreated() => Setup();

    /// <summary>Takes up its parts and hides. Subclasses call it first.</summary>
    protected virtual void Setup()
    {
        _uiDocument = Node.Get<UiDocument>();
        if (_uiDocument is not null) TakeUpDocument(_uiDocument);
        else TakeUpCanvas();
        surface.SetVisible(false);
    }

    public void Show() => Show(true, null);

    public void Hide() => Show(false, null);

    /// <summary>What the way back does.</summary>
    public virtual void GoBack() => Hide();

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
            if (_uiDocument is not null) surface.Wake();
            OnViewWillBecomeVisible.Raise();
            (_view ?? Node).Active = true;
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

    public virtual bool IsScrolling() => _uiDocument is null ? scrollRect is { } scroll && scroll.Velocity.Length() > 0 : _scrollViewScrolling;

    private void TakeUpCanvas()
    {
        _view = Node;
        _viewCanvasGroup = Node.GetOrAdd<CanvasGroup>();
        scrollRect = Node.Find<ScrollView>(includeInactive: true);
        surface = new CanvasSurface(_viewCanvasGroup);
    }

    private void TakeUpDocument(UiDocument document)
    {
        document.Enabled = true;
        surface = new DocumentSurface(document.Root);
        if (document.Scroller is { } scroller) scroller.Scrolled += _ => WatchScrolling();
    }

    private void WatchScrolling()
    {
        _lastScrollValueChangedTime = Clock.Time;
        if (!_scrollViewScrolling) StartRoutine(WaitForRest());
    }

    private IEnumerator WaitForRest()
    {
        _scrollViewScrolling = true;
        yield return Wait.While(() => Clock.Time - _lastScrollValueChangedTime < Seconds);
        _scrollViewScrolling = false;
    }

    private void Animate(bool show, Action done)
    {
        motion?.Kill();
        if (animationMethod == ViewAnimationMethod.Instant)
        {
            done();
            return;
        }
        motion = (animationMethod == ViewAnimationMethod.SlideFromBottom ? Slide(show) : surface.Fade(show, Seconds)).WhenDone(done).WhenKilled(done);
    }

    private Tween Slide(bool show)
    {
        float below = -Screen.Height;
        if (!show) return surface.SlideTo(below, Seconds);
        surface.PutAt(below);
        surface.SetVisible(true);
        return surface.SlideTo(0, Seconds);
    }

    private void FinishShow(Action? done)
    {
        surface.SetVisible(true);
        isVisible = true;
        done?.Invoke();
        OnViewDidBecomeVisible.Raise();
        _isShowing = false;
        if (!disableViewNameLogging) Global.Instance.firebaseHandler.ScreenNameAnalytics(GetType().FullName!);
    }

    private void FinishHide(UIManager manager, Action? done)
    {
        surface.SetVisible(false);
        if (_view is not null) _view.Active = false;
        isVisible = false;
        done?.Invoke();
        OnViewDidBecomeInvisible.Raise();
        _isHiding = false;
        // Whoever heard of it may have shown the view again.
        if (_isShowing || isVisible) manager.openViewControllers.Remove(this);
        else manager.openViewControllers.RemoveAll(view => view == this);
    }
}

/// <summary>A view without behaviour of its own that hands its notices on to what the layout wires.</summary>
public class GenericViewController : AbstractViewController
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
