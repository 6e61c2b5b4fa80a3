using System.Numerics;

namespace Lumavo.UI;

/// <summary>Toasts rise above this node while it is seen, so that they never lie on its buttons.</summary>
public sealed class KeepsToastsAbove : Component, IUiComponent
{
    private static readonly List<KeepsToastsAbove> All = [];

    static KeepsToastsAbove() => Host.OnReset(All.Clear);

    protected override void OnEnabled() => All.Add(this);

    protected override void OnDisabled() => All.Remove(this);

    /// <summary>The screen pixels taken at the foot between these two places.</summary>
    public static float HeightBetween(float left, float right)
    {
        float height = 0;
        int front = 0;
        foreach (var view in Global.Instance.uiManager.openViewControllers) front = Math.Max(front, OrderOf(view));
        Span<Vector3> corners = stackalloc Vector3[4];
        foreach (var shelf in All)
        {
            shelf.Node.Rect.GetWorldCorners(corners);
            if (corners[0].X < right && corners[2].X > left && OrderOf(shelf) >= front && shelf.IsSeen) height = MathF.Max(height, corners[2].Y);
        }
        return height;
    }

    private static int OrderOf(Component part) => part.Node.Above<Canvas>()?.SortOrder ?? 0;

    private bool IsSeen
    {
        get
        {
            for (var node = Node; node is not null; node = node.Parent)
                if (node.Get<CanvasGroup>() is { Alpha: <= 0 }) return false;
            return true;
        }
    }
}
