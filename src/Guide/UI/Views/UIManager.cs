using Lumavo.UI.Widgets;

namespace Lumavo.UI;

/// <summary>Knows which views are open and whether any is moving.</summary>
public sealed partial class UIManager : Component
{
    public readonly List<AbstractViewController> openViewControllers = [];

    public StackedView? CurrentStackedView { get; set; }

    /// <summary>Views and cards on their way in or out.</summary>
    public int ViewControllersAnimating { get; set => field = Math.Max(0, value); }
}
