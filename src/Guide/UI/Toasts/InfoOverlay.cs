using System.Collections;

namespace Lumavo.UI;

/// <summary>
/// Stacks short messages; the newest is the clearest. A term is never there twice. While another view covers the one that a message
/// belongs to, it hides; its time goes on.
/// </summary>
public sealed partial class InfoOverlay : Component, IUiComponent
{
    private const float RetryWhileClearing = 0.25f;
    private const int FirstPooled = 10, MostPooled = 10_000;

    private readonly List<Toast> _toasts = [];
    private readonly Stack<Toast> _toastPool = new(FirstPooled);
    private bool _isClearingToasts;

    private static Colour Background => Theme.Colour(ColorName.InfoOverlayHighlightColorBackground);

    private static Colour Foreground => Theme.Colour(ColorName.InfoOverlayHighlightColorForeground);

    /// <summary>The canvas order of what lies in front. Cards and sheets share the screen with the map and the camera, and cover nothing.</summary>
    private int Front => Math.Max((int)CanvasOrder.Panel, front());

    /// <summary>All whose time isn't up, oldest first.</summary>
    public IReadOnlyList<Toast> Toasts => _toasts;

    protected override void OnEnabled() => Fingers.Swiped += SweepAway;

    protected override void OnDisabled() => Fingers.Swiped -= SweepAway;

    protected override void OnUpdate()
    {
        if (_toasts.Count == 0) return;
        HideCovered();
        FollowShelf(atOnce: false);
    }

    /// <summary>A time-out of 0 keeps it until somebody removes it; the callback gets its id.</summary>
    public void ShowTerm(
        string term, Icon icon = Icon.None, Action<string>? onShowComplete = null, float timeout = 0,
        Colour? customBackgroundColor = null, Colour? customContentColor = null, bool instantly = false)
    {
        if (_toasts.Find(known => known.currentTerm == term) is { } known)
        {
            if (known.home < Front) Bring(known, timeout);
            return;
        }
        if (_isClearingToasts)
        {
            Timers.After(RetryWhileClearing, () => ShowTerm(term, icon, onShowComplete, timeout, customBackgroundColor, customContentColor));
            return;
        }
        var toast = Take();
        toast.SetTerm(term);
        toast.SetIcon(icon);
        toast.SetColours(customBackgroundColor ?? Background, customContentColor ?? Foreground);
        toast.Node.SiblingIndex = int.MaxValue;
        toast.home = Front;
        toast.Arrive();
        _toasts.Add(toast);
        Restack();
        SetTimeout(toast, timeout);
        onShowComplete?.Invoke(toast.id!);
        if (_toasts.Count > 1) return;
        Layout.Now(stack.Rect);
        FollowShelf(atOnce: true);
    }

    /// <summary>Changes a toast's text; a time-out above 0 starts anew. False when it is gone.</summary>
    public bool UpdateToastIfExisting(string id, string newTerm, float timeout = 0)
    {
        if (string.IsNullOrEmpty(newTerm) || _toasts.Find(toast => toast.id == id) is not { } found) return false;
        found.SetTerm(newTerm);
        if (timeout <= 0) return true;
        SetTimeout(found, timeout);
        Restack();
        return true;
    }

    /// <summary>A tap on the toast does this; it keeps that when its text changes.</summary>
    public void LeadTo(string? id, Action tapped) => _toasts.Find(toast => toast.id == id)?.LeadTo(tapped);

    /// <summary>The toast speaks of what is there on the screen: it never lies over it.</summary>
    public void PointTo(string? id, Func<Rectangle?> place) => _toasts.Find(toast => toast.id == id)?.PointTo(place);

    public void RemoveToast(string? id, bool instantly = false)
    {
        if (_toasts.Find(toast => toast.id == id) is { } found) RemoveToast(found, instantly, null);
    }

    public void RemoveToast(Toast toast, bool instantly, Action? onComplete)
    {
        if (_isClearingToasts) return;
        string? id = toast.id;
        _toasts.Remove(toast);
        if (instantly) Release();
        else toast.SetAlpha(0, 0, Release);

        void Release()
        {
            // Removed twice at the same time it may be somebody else's by now.
            if (id is not null && toast.id == id) GiveBack(toast);
            Restack();
            onComplete?.Invoke();
        }
    }

    /// <summary>One after another.</summary>
    public void RemoveAllToasts()
    {
        if (!_isClearingToasts && _toasts.Count > 0) StartRoutine(ClearAll());
    }

    public void RemoveAllToastsInstantly()
    {
        foreach (var toast in _toasts.ToArray().Reverse()) RemoveToast(toast, instantly: true, null);
    }

    /// <summary>Whoever has read a message may push it aside.</summary>
    private void SweepAway(Swipe swipe)
    {
        if (!swipe.IsSwipe) return;
        var read = _toasts.Find(toast => toast.Node.Active && UIPushAway.AreaOf(toast.Node.Rect).Contains(swipe.Start));
        if (read is not null) RemoveToast(read, instantly: false, null);
    }

    private IEnumerator ClearAll()
    {
        _isClearingToasts = true;
        foreach (var toast in _toasts)
        {
            bool isFaded = false;
            toast.SetAlpha(0, 0, () => isFaded = true);
            yield return Wait.Until(() => isFaded);
        }
        foreach (var toast in _toasts) GiveBack(toast);
        _toasts.Clear();
        _isClearingToasts = false;
    }

    /// <summary>Somebody has the same to say in the view that covers it.</summary>
    private void Bring(Toast toast, float timeout)
    {
        toast.home = Front;
        SetTimeout(toast, timeout);
    }

    private void HideCovered()
    {
        int front = Front;
        bool isOther = false;
        foreach (var toast in _toasts)
        {
            bool isSeen = toast.home >= front;
            isOther |= toast.Node.Active != isSeen;
            toast.Node.Active = isSeen;
        }
        if (isOther) Restack();
    }

    private void Restack()
    {
        if (_isClearingToasts) return;
        int seen = _toasts.Count(static toast => toast.Node.Active), place = 0;
        foreach (var toast in _toasts)
            if (toast.Node.Active) toast.SetAlpha(++place / (float)seen, 0);
    }

    private void SetTimeout(Toast toast, float seconds)
    {
        if (seconds <= 0) return;
        toast.fadeTimeout?.Abort();
        toast.fadeTimeout = Timers.After(seconds, () => RemoveToast(toast, instantly: false, null));
    }

    private Toast Take()
    {
        var toast = _toastPool.TryPop(out var used) ? used : toastTemplate.Create<Toast>(stack);
        toast.id = Guid.NewGuid().ToString();
        toast.Node.Active = true;
        return toast;
    }

    private void GiveBack(Toast toast)
    {
        toast.fadeTimeout?.Abort();
        toast.fadeTimeout = null;
        toast.Node.Active = false;
        toast.SetIcon(Icon.None);
        toast.SetTerm(null);
        toast.LeadTo(null);
        toast.PointTo(null);
        toast.SetColours(Background, Foreground);
        toast.id = null;
        if (_toastPool.Count < MostPooled) _toastPool.Push(toast);
        else toast.Node.Destroy();
    }
}
