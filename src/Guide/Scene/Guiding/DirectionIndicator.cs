using System.Numerics;

namespace Lumavo.AR;

/// <summary>The arrow at the screen's edge that points to what is out of view.</summary>
public sealed partial class DirectionIndicator : Component
{
    private const float FadeSeconds = 0.3f;

    /// <summary>A thing counts as in view once this share of it, about its middle, begins to show.</summary>
    private const float Heart = 0.5f;

    public Node? target;

    private readonly List<Renderer> shape = [];

    private bool _isOutOfView;
    private Tween? fade;

    /// <summary>Whether the arrow is seen; told in every frame in which there is a target.</summary>
    public static event Action<bool>? OnDirectionIndicatorVisibilityChanged;

    static DirectionIndicator() => Host.OnReset(() => OnDirectionIndicatorVisibilityChanged = null);

    private static DirectionIndicator? Arrow => Global.isInstantiated ? Global.Instance?.directionIndicator.OrNull() : null;

    /// <summary>Answers whether there is an arrow and something to point to. The icon says what waits there.</summary>
    public static bool ShowDirectionIndicator(Node? target, Texture? icon = null)
    {
        if (Arrow is not { } arrow || !target.Exists())
        {
            Log.Warning(Arrow == null ? "No DirectionIndicator found in scene!" : "The direction indicator's target is missing.");
            return false;
        }
        if (Global.Instance!.contentManager is { isCurrentStationUsingFreePlacement: true }) return true;
        Logger.LogToConsole($"Showing Indicator for target ({target.Name})");
        arrow.PointTo(target, icon);
        return true;
    }

    public static bool HideDirectionIndicator()
    {
        if (Arrow is not { } arrow)
        {
            Log.Warning("No DirectionIndicator found in scene!");
            return false;
        }
        arrow.Rest();
        return true;
    }

    public Node? GetCurrentTarget() => target.OrNull();

    protected override void OnLateUpdate()
    {
        if (!target.Exists() || PlaceCamera.Current is not { } camera) return;
        var heart = FindHeart(target);
        var (size, point) = (Screen.Size, camera.WorldToScreen(heart.Centre));
        bool isOutOfView = (point.Z <= 0 || point.X <= 0 || point.X >= size.X || point.Y <= 0 || point.Y >= size.Y) && (shape.Count == 0 || !camera.Sees(heart));
        if (isOutOfView) Place(point, size);
        if (isOutOfView != _isOutOfView) Show(isOutOfView);
        OnDirectionIndicatorVisibilityChanged.Raise(isOutOfView);
    }

    /// <summary>Behind the camera a point appears mirrored.</summary>
    public static Vector2 DirectionOf(Vector3 screenPoint, Vector2 screen)
    {
        var way = new Vector2(screenPoint.X, screenPoint.Y) - screen / 2;
        if (screenPoint.Z < 0) way = -way;
        return way.LengthSquared() > 1e-6f ? Vector2.Normalize(way) : -Vector2.UnitY;
    }

    /// <summary>Where a ray from the middle meets the rectangle's edge.</summary>
    public static Vector2 EdgeOf(Vector2 direction, Vector2 half) =>
        direction * Math.Min(half.X / Math.Max(MathF.Abs(direction.X), 1e-6f), half.Y / Math.Max(MathF.Abs(direction.Y), 1e-6f));

    /// <summary>Where to look for it: the middle of what is drawn of it, for a ship's node may lie far below her sails.</summary>
    private Bounds FindHeart(Node node)
    {
        Bounds? all = null;
        foreach (var part in shape)
            if (part.Exists()) all = all?.Union(part.WorldBounds) ?? part.WorldBounds;
        return all is { } whole ? new(whole.Centre, whole.Extents * Heart) : new(node.Position, Vector3.Zero);
    }

    private void PointTo(Node node, Texture? icon)
    {
        target = node;
        shape.Clear();
        shape.AddRange(node.FindAll<Renderer>().Where(part => part.CastsShadow));
        _isOutOfView = false;
        ShowIcon(icon);
    }

    private void Rest()
    {
        target = null;
        if (_isOutOfView) Show(false);
    }

    private void Show(bool show)
    {
        _isOutOfView = show;
        fade?.Kill();
        fade = group.FadeTo(show ? 1 : 0, FadeSeconds);
    }
}
