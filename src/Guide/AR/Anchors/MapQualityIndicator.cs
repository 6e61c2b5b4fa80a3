/*
 * Guides somebody round a fresh anchor until the camera knows its surroundings well enough. Build
 * hangs a hidden node below the anchor, and DrawIndicator fills it with bars and an arc and shows
 * it. From then on UpdateQualityState only stores the latest quality, and OnUpdate gives it to the
 * bars on whose side the camera stands. Looking steeply down fades the fan and halts the marking;
 * once the average weight reaches the threshold, the fan shrinks and switches itself off.
 */
using System.Numerics;

namespace Lumavo.AR.CloudAnchors;

/// <summary>A fan of strokes round an anchor shows from which sides the camera knows the place already.</summary>
public sealed class MapQualityIndicator : Component
{
    private const string RangeKey = "cloud_anchors_angle_range";
    private const float VerticalRange = 150, HorizontalRange = 180, Spacing = 10, Overhang = 20;
    private const float QualityThreshold = 0.85f, TopViewThreshold = 15, SideThreshold = 10;
    private const float FadingDuration = 3, DisappearDuration = 0.5f;

    /// <summary>Degrees that the fan covers, and metres from the anchor to its strokes.</summary>
    public float Range = VerticalRange, Radius = 0.4f;

    private readonly List<MapQualityBar> _mapQualityBars = [];
    private CircleRenderer ring = null!;
    private Camera _mainCamera = null!;
    private int _currentQualityState;
    /// <summary>
    /// Both count seconds, and a negative value means not begun.
    /// </summary>
    private float _fadingTimer = -1, _disappearTimer = -1;

    /// <summary>Enough is known to keep the anchor.</summary>
    public bool ReachQualityThreshold => GetCurrentQuality() >= QualityThreshold;

    /// <summary>Who looks straight down learns nothing about the surroundings.</summary>
    public bool ReachTopviewAngle => AngleBetween(_mainCamera.Node.Position - Node.Position, Vector3.UnitY) < TopViewThreshold;

    /// <summary>Nobody has looked from there yet.</summary>
    public int SidesMissing
    {
        get
        {
            int missing = 0;
            foreach (var bar in _mapQualityBars) missing += bar.IsVisited ? 0 : 1;
            return missing;
        }
    }

    public static MapQualityIndicator Build(Node anchor)
    {
        var node = anchor.Child("Directions");
        node.Active = false;
        return node.Add(new MapQualityIndicator { ring = CircleRenderer.Build(node) });
    }

    /// <summary>Lays out the fan, its middle towards whoever put the anchor down.</summary>
    public void DrawIndicator(ArPlaneAlignment alignment, Camera camera)
    {
        bool isOnWall = alignment == ArPlaneAlignment.Vertical;
        // Has to be set before the node is shown, as OnUpdate asks for the camera's angle first.
        // Call this method once for each indicator: it only adds bars and doesn't clear earlier
        // ones.
        _mainCamera = camera;
        Range = isOnWall ? VerticalRange : StoredRange();
        var _centerDir = isOnWall ? Node.Up : -Node.Forward;
        Add(0);
        // The ends are left out: a range of 180 gives 0 and ±10 to ±80, which is 17 bars, and one
        // of 150 gives 15. Even a range of 0 keeps the middle bar.
        for (float angle = Spacing; angle < Range / 2; angle += Spacing)
        {
            Add(angle);
            Add(-angle);
        }
        ring.DrawArc(_centerDir, Radius, Range + Overhang);
        Node.Active = true;

        void Add(float degrees)
        {
            var turn = Angles.ToRotation(0, degrees, 0);
            var bar = MapQualityBar.Build(Node, Node.Position + Vector3.Transform(_centerDir, turn) * Radius);
            bar.Node.Rotation = turn;
            _mapQualityBars.Add(bar);
        }
    }

    public void UpdateQualityState(int state) => _currentQualityState = state;

    /// <summary>0 when nothing is known, 1 when all sides are known well.</summary>
    public float GetCurrentQuality()
    {
        float sum = 0;
        foreach (var bar in _mapQualityBars) sum += bar.Weight;
        // With 17 bars, 15 good ones and two unseen give 0.88 and pass the threshold of 0.85,
        // while 14 give 0.82 and don't. All at sufficient give just 0.5. Before DrawIndicator
        // there are no bars and 0/0 is NaN, which fails the comparison.
        return sum / _mapQualityBars.Count;
    }

    protected override void OnUpdate()
    {
        if (ReachTopviewAngle)
        {
            // Counting starts from 0 and not from the negative rest value, or the fan would wait
            // before it fades. After 1.5 of the 3 seconds the alpha is 0.5; looking up again
            // counts back at the same pace.
            if (_fadingTimer < FadingDuration) Fade(MathF.Max(0, _fadingTimer) + Clock.Delta);
            return;
        }
        if (_fadingTimer > 0) Fade(_fadingTimer - Clock.Delta);
        foreach (var bar in _mapQualityBars)
        {
            if (!IsLookingAtBar(bar)) continue;
            bar.IsVisited = true;
            // The latest quality replaces the earlier one, so a second look from the same side can
            // also lower a bar.
            bar.QualityState = _currentQualityState;
        }
        Disappear();
    }

    private static float StoredRange() =>
        Preferences.GetFloat(RangeKey, HorizontalRange) is var range && !float.IsNaN(range) ? Math.Clamp(range, 0, 360) : HorizontalRange;

    private void Fade(float timer)
    {
        _fadingTimer = timer;
        float alpha = Math.Clamp(1 - timer / FadingDuration, 0, 1);
        ring.SetAlpha(alpha);
        foreach (var bar in _mapQualityBars) bar.SetAlpha(alpha);
    }

    private void Disappear()
    {
        // Once begun, the shrinking runs to its end even if the quality drops again. It only
        // pauses while somebody looks down, as OnUpdate returns before it.
        if (_disappearTimer < 0 && ReachQualityThreshold) _disappearTimer = 0;
        if (_disappearTimer < 0) return;
        _disappearTimer += Clock.Delta;
        Node.LocalScale = new(MathF.Max(0, DisappearDuration - _disappearTimer) / DisappearDuration);
        if (_disappearTimer >= DisappearDuration) Node.Active = false;
    }

    private bool IsLookingAtBar(MapQualityBar bar)
    {
        Vector3 at = Node.Position, toCamera = _mainCamera.Node.Position - at;
        var seen = _mainCamera.WorldToViewport(bar.Node.Position);
        // The bar must be in the picture and the camera farther from the anchor than the bars are.
        // Heights are left out of the angle. Bars stand 10 degrees apart, so a camera at 4 degrees
        // counts for those at 0 and 10, but not for the one at -10.
        return seen is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 }
            && toCamera.Length() > Radius
            && AngleBetween(toCamera with { Y = 0 }, (bar.Node.Position - at) with { Y = 0 }) < SideThreshold;
    }

    /// <summary>In degrees; 0 without a direction.</summary>
    private static float AngleBetween(Vector3 a, Vector3 b)
    {
        float lengths = MathF.Sqrt(a.LengthSquared() * b.LengthSquared());
        // Rounding may push the cosine slightly past 1, where Acos gives NaN, hence the clamp.
        return lengths < 1e-9f ? 0 : MathF.Acos(Math.Clamp(Vector3.Dot(a, b) / lengths, -1, 1)) * 180 / MathF.PI;
    }
}
