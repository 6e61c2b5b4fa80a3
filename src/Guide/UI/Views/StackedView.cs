using System.Numerics;

namespace Lumavo.UI.Widgets;

/// <summary>A detail view that slides in over the one before and back out again, in the direction of reading.</summary>
public sealed class StackedView : Component, IUiComponent
{
    private const float InSeconds = 0.25f, OutSeconds = 0.3f;

    private bool isLeaving;

    /// <summary>The view that pushed this one; none for the first.</summary>
    public Node? previousView;

    public event Action? onPopView;

    public bool isVisible { get; set; }

    private static UIManager Manager => Global.Instance.uiManager;

    /// <summary>Just off the edge at which lines end, in the canvas's units.</summary>
    private float rightBorderX => Screen.Width / (Node.Above<Canvas>()?.ScaleFactor ?? 1);

    protected override void OnCreated() => Node.Rect.InReadingOrder();

    public void OpenStackedSubview(Template template) => PushView(template, deferAnimation: false);

    /// <summary>None when the template fails; then everything stays as it was.</summary>
    public Node? PushView(Template template, bool deferAnimation)
    {
        Node view;
        try
        {
            view = template.Create(Node.Parent);
        }
        catch (Exception problem)
        {
            Log.Exception(problem);
            return null;
        }
        view.GetOrAdd<StackedView>().previousView = Node;
        if (deferAnimation) view.Rect.Anchored = view.Rect.Anchored with { X = rightBorderX };
        else StartPushViewAnimation(view);
        return view;
    }

    public void StartPushViewAnimation(Node newView)
    {
        Manager.ViewControllersAnimating++;
        newView.Rect.Anchored = newView.Rect.Anchored with { X = rightBorderX };
        newView.AnchoredTo(newView.Rect.Anchored with { X = 0 }, InSeconds).Eased(Ease.OutSine);
        newView.Active = true;
        Node.AnchoredTo(Node.Rect.Anchored with { X = -Node.Rect.Width }, OutSeconds).Eased(Ease.OutSine).WhenDone(() =>
        {
            Manager.ViewControllersAnimating--;
            isVisible = false;
            Uncover(newView);
        });
    }

    /// <summary>The new view takes the place of this one without a move.</summary>
    public void CoverWith(Node newView)
    {
        newView.Rect.Anchored = newView.Rect.Anchored with { X = 0 };
        Node.Rect.Anchored = Node.Rect.Anchored with { X = -Node.Rect.Width };
        isVisible = false;
        Uncover(newView);
    }

    public void PopView() => PopView(animate: true, null);

    public void PopView(bool animate, Action? onComplete)
    {
        if (!previousView.Exists())
        {
            Log.Info("StackedView has no previous view set, can't close start of stack");
            Manager.CurrentStackedView = null;
            return;
        }
        if (isLeaving) return;
        isLeaving = true;
        var previous = previousView;
        if (!animate)
        {
            previous.Rect.Anchored = previous.Rect.Anchored with { X = 0 };
            Finish();
            return;
        }
        Manager.ViewControllersAnimating++;
        // The device may have been turned since it was covered.
        previous.Rect.Anchored = previous.Rect.Anchored with { X = -previous.Rect.Width };
        previous.AnchoredTo(previous.Rect.Anchored with { X = 0 }, InSeconds).Eased(Ease.OutSine);
        Node.AnchoredTo(Node.Rect.Anchored with { X = rightBorderX }, OutSeconds).Eased(Ease.InSine).WhenDone(() =>
        {
            Manager.ViewControllersAnimating--;
            Finish();
        });

        void Finish()
        {
            Uncover(previous);
            Node.Destroy();
            isVisible = false;
            onPopView.Raise();
            onComplete?.Invoke();
        }
    }

    /// <summary>Takes away all that was opened from here, at once.</summary>
    public void DropDetails()
    {
        foreach (var view in Node.Parent!.Children.ToArray())
        {
            if (view == Node) continue;
            if (view.Get<StackedView>() is { } detail) detail.isVisible = false;
            view.Destroy();
        }
        Node.Rect.Anchored = default;
        isVisible = true;
        Manager.CurrentStackedView = null;
    }

    private static void Uncover(Node view)
    {
        var stacked = view.Get<StackedView>();
        if (stacked is not null) stacked.isVisible = true;
        Manager.CurrentStackedView = stacked;
    }
}
