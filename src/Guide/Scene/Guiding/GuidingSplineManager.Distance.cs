using System.Numerics;

namespace Lumavo.AR;

// How far it still is, beside the path and facing the visitor.
public sealed partial class GuidingSplineManager
{
    private const float LabelNear = 0.25f, LabelFurther = 1.05f, LabelAbove = 0.05f, Readable = 0.9f;

    /// <summary>From the number that was said last. Who stands half way between two would hear both of them without end.</summary>
    private const float MetresToNextNumber = 0.7f;

    private int _shownDecimetres = -1, _readMetres = -1;

    public Node GetDistanceIndicatorTransform() => distanceLabel;

    private void UpdateDistanceLabel()
    {
        PlaceDistanceLabel();
        float metres = MetresLeft;
        int decimetres = (int)MathF.Round(metres * 10);
        bool isReadable = distanceTextCanvasGroup.Alpha >= Readable;
        if (distanceReaderGroup.Enabled != isReadable) distanceReaderGroup.Enabled = isReadable;
        if (decimetres != _shownDecimetres) distanceText.Text = CurrentLocationManager.FormatDistance(metres);
        _shownDecimetres = decimetres;
        // Read out with every metre: each decimetre would cut the one before it short.
        // The focus stays where it is, or nobody would get to a button while walking.
        if (!ScreenReader.IsActive || !isReadable || MathF.Abs(metres - _readMetres) < MetresToNextNumber || Speech.IsSpeaking) return;
        _readMetres = (int)MathF.Round(metres);
        ScreenReader.Announce(UI.Panels.WayThere.Metres(_readMetres));
    }

    private void PlaceDistanceLabel()
    {
        var state = AppStatus.Instance?.arState;
        if (state == AppStatus.ARState.sceneVisible)
        {
            distanceTextCanvasGroup.Alpha = 0;
            return;
        }
        Vector3 first = nodes[0].Position, second = nodes[1].Position, end = marker.Node.Position;
        float metres = Vector3.Distance(first, end), far = Math.Clamp(metres - 2, 0, 1);
        float near = Math.Clamp((10 - metres) / 9, 0, 1);
        var back = Vector3.Lerp(Unit(first - second), MeanForward(), near);
        var goal = first + new Vector3(0, LabelAbove, 0) - back * (LabelNear + LabelFurther * far);

        var label = distanceLabel;
        var moved = Vector3.Lerp(label.Position, goal, Math.Clamp((near + 1) * 50 * Clock.Delta, 0, 1));
        label.Position = Vector3.Lerp(goal, moved, Math.Clamp(distanceTextCanvasGroup.Alpha, 0, 1));

        var facing = Vector3.Lerp(Unit((cachedCameraPosition - end) with { Y = 0 }), Unit(cachedCameraPosition with { Y = end.Y } - second), far);
        if (facing.LengthSquared() > 0) label.Rotation = Angles.Look(facing, Vector3.UnitY);
        distanceTextCanvasGroup.Alpha = LabelOpacity(state);
    }

    /// <summary>With the path; gone before the last steps, where nobody needs a number.</summary>
    private float LabelOpacity(AppStatus.ARState? state)
    {
        float share = 1, span = Vector3.Distance(nodes[0].Position, nodes[^1].Position);
        if (state == AppStatus.ARState.directingToScene && span < 3) share = Math.Clamp(span - 2, 0, 1);
        return Math.Clamp(share * material.GetFloat(FadeIn) - material.GetFloat(FadeOut), 0, 1);
    }

    private Vector3 MeanForward()
    {
        var sum = Vector3.Zero;
        foreach (var node in nodes) sum += node.Forward;
        return sum / nodes.Length;
    }
}
