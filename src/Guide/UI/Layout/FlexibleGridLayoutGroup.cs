using System.Collections;
using System.Numerics;

namespace Lumavo.Scripts.UI.Widgets;

/// <summary>Lays the entries made from templates in rows, as many in each as fit; without any it hides until it is marked again. Nothing here creates it.</summary>
public sealed class FlexibleGridLayoutGroup : Component, IUiComponent
{
    private const string Entry = "Clone";

    private bool isDirty;

    public Padding padding;
    public float spacing;

    protected override void OnCreated() => SetDirty();

    protected override void OnChildrenChanged() => SetDirty();

    protected override void OnRectChanged() => SetDirty();

    /// <summary>Asks for a new layout within this frame, also while hidden.</summary>
    public void SetDirty()
    {
        if (isDirty) return;
        isDirty = true;
        Timers.Run(ArrangeAfterLayout());
    }

    private IEnumerator ArrangeAfterLayout()
    {
        yield return Wait.Layout;
        isDirty = false;
        if (this.Exists()) Arrange();
    }

    private void Arrange()
    {
        UiRect[] shown = [.. Node.Children.Where(static child => child.Active && child.Name.Contains(Entry, StringComparison.Ordinal)).Select(static child => child.Rect)];
        Node.Active = shown.Length > 0;
        if (shown.Length == 0) return;
        float x = padding.Left, y = padding.Top, end = Node.Rect.Width - padding.Right;
        foreach (var child in shown)
        {
            var size = child.Size;
            if (x + size.X > end) (x, y) = (padding.Left, y + size.Y + spacing);
            child.InReadingOrder().Pivot = child.AnchorMin = child.AnchorMax = Vector2.UnitY;
            child.SetSize(size);
            child.Anchored = new(x, -y);
            x += size.X + spacing;
        }
        float height = y + shown[0].Height + padding.Bottom;
        if (height == Node.Rect.Height) return;
        Node.Rect.SetSize(Axis.Vertical, height);
        Node.GetOrAdd<LayoutElement>().PreferredHeight = height;
    }
}
