using System.Numerics;

namespace Lumavo.UI;

/// <summary>Stands at the foot of the screen. While it is seen, toasts, signs and floating buttons rise above it.</summary>
public sealed class UIPushAway : Component, IUiComponent
{
    static UIPushAway() => Host.OnReset(ActivePushAways.Clear);

    public static List<UIPushAway> ActivePushAways { get; } = [];

    protected override void OnEnabled() => ActivePushAways.Add(this);

    protected override void OnDisabled() => ActivePushAways.Remove(this);

    /// <summary>The screen pixels taken at the foot between these two places.</summary>
    public static float HeightBetween(float left, float right) => TopWithin(new(left, float.MinValue / 2, right - left, float.MaxValue));

    /// <summary>The highest edge of all that reaches into this part of the screen, in pixels; 0 when nothing does.</summary>
    public static float TopWithin(Rectangle part) => ActivePushAways.Count == 0 ? 0 : TopWithin(part, Global.Instance.uiManager.Front, int.MaxValue, without: null);

    /// <summary>The same among those that lie as deep as this one, whatever opens before them.</summary>
    internal float TopOfOthers(Rectangle part)
    {
        int order = OrderOf(this);
        return TopWithin(part, order, order, without: this);
    }

    private static float TopWithin(Rectangle part, int fromOrder, int toOrder, UIPushAway? without)
    {
        float top = 0;
        foreach (var one in ActivePushAways)
        {
            var area = AreaOf(one.Node.Rect);
            if (one == without || !area.Overlaps(part)) continue;
            int order = OrderOf(one);
            if (order >= fromOrder && order <= toOrder && one.IsSeen) top = MathF.Max(top, area.Top);
        }
        return top;
    }

    /// <summary>What an upright rectangle covers of the screen, in pixels.</summary>
    internal static Rectangle AreaOf(UiRect rect)
    {
        Span<Vector3> corners = stackalloc Vector3[4];
        rect.GetWorldCorners(corners);
        return new(corners[0].X, corners[0].Y, corners[2].X - corners[0].X, corners[2].Y - corners[0].Y);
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
