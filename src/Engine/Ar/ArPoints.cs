using System.Numerics;

namespace Lumavo.Engine;

/// <summary>Collects the spots by which the camera finds its way.</summary>
public sealed class ArPoints : Component, IArManager
{
    private readonly List<Vector3> points = [];

    static ArPoints() => Host.OnReset(() => Current = null);

    public static ArPoints? Current { get; private set; }

    /// <summary>In the world of the app.</summary>
    public IReadOnlyList<Vector3> Points => points;

    /// <summary>The spots that are new.</summary>
    public event Action<IReadOnlyList<Vector3>>? Added;

    void IArManager.Forget() => points.Clear();

    internal void Take(IReadOnlyList<Vector3> fresh)
    {
        if (fresh.Count == 0) return;
        Vector3[] inWorld = [.. fresh.Select(p => ArOrigin.Current?.ToWorld(new Pose(p, Quaternion.Identity)).Position ?? p)];
        points.AddRange(inWorld);
        Added.Raise(inWorld);
    }

    protected override void OnEnabled() => Current = this;

    protected override void OnDisabled()
    {
        if (Current == this) Current = null;
    }
}
