using System.Numerics;

namespace Lumavo.AR;

/// <summary>The arrow at the screen's edge that points to what is out of view.</summary>
public sealed partial class DirectionIndicator : Component
{
    private const float FadeSeconds = 0.3f;

    public Node? target;

    private Landmark landmark = null!;
    private Landmark[] company = [];
    private bool _isOutOfView;
    private Tween? fade;

    /// <summary>Whether the arrow is seen; told in every frame in which there is a target.</summary>
    public static event Action<bool>? OnDirectionIndicatorVisibilityChanged;

    static DirectionIndicator() => Host.OnReset(() => OnDirectionIndicatorVisibilityChanged = null);

    private static DirectionIndicator? Arrow => Global.isInstantiated ? Global.Instance.directionIndicator.OrNull() : null;

    /// <summary>
    /// Answers whether there is an arrow and something to point to. The icon says what waits there. Who looks at one of the
    /// others is not called away.
    /// </summary>
    public static bool ShowDirectionIndicator(Node? target, Texture? icon = null, IEnumerable<Node>? others = null)
    {
        if (Arrow is not { } arrow || !target.Exists())
        {
            Log.Warning(Arrow == null ? "No DirectionIndicator found in scene!" : "The direction indicator's target is missing.");
            return false;
        }
        if (Global.Instance.contentManager.isCurrentStationUsingFreePlacement) return true;
        Logger.LogToConsole($"Showing Indicator for target ({target.Name})");
        arrow.PointTo(target, icon, others ?? []);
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
        bool isOutOfView = !landmark.IsInView(camera) && !IsInCompany(camera);
        if (isOutOfView) Place(camera);
        if (isOutOfView != _isOutOfView) Show(isOutOfView);
        OnDirectionIndicatorVisibilityChanged.Raise(isOutOfView);
    }

    /// <summary>How far somebody would have to turn to the right and upwards for a point before their eyes, in radians.</summary>
    public static Vector2 TurnTo(Vector3 seen) => new(MathF.Atan2(seen.X, seen.Z), MathF.Atan2(seen.Y, new Vector2(seen.X, seen.Z).Length()));

    /// <summary>
    /// Where the rectangle's edge is nearest to what one would turn to: at its side for all that lies beyond so many radians
    /// sideways, however wide the screen is; else above or below.
    /// </summary>
    public static Vector2 EdgeTowards(Vector2 turn, float sideways, Vector2 half) => MathF.Abs(turn.X) > sideways
        ? new(MathF.CopySign(half.X, turn.X), Math.Clamp(turn.Y / MathF.Abs(turn.X) * half.X, -half.Y, half.Y))
        : new(turn.X / sideways * half.X, MathF.CopySign(half.Y, turn.Y));

    private bool IsInCompany(Camera camera)
    {
        foreach (var other in company)
            if (other.IsInView(camera)) return true;
        return false;
    }

    private void PointTo(Node node, Texture? icon, IEnumerable<Node> others)
    {
        target = node;
        landmark = new(node);
        company = [.. others.Select(other => new Landmark(other))];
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
