/*
 * Draws a closed line round a tracked print, and a sign with the distance left to the current
 * navigation target. Enabling the node starts a whole showing: Appear fits the line to the print,
 * lets it grow and sets a timer that shrinks it and switches the node off again. Meanwhile the
 * late update passes the distance to Show, which touches the sign just when the rounded value
 * changes.
 */
using System.Numerics;

namespace Lumavo.AR;

/// <summary>Frames the print that was found for a moment, and says how far the story is.</summary>
public sealed class MarkerHighlightManager : Component
{
    private const float Margin = 0.025f, Lift = 0.02f, LineWidth = 0.012f;
    private const float SignWidth = 0.2f, SignAbove = 0.24f;
    private const float SecondsToGrow = 0.4f, SecondsToGo = 0.3f;
    private const double SecondsToStay = 4;

    private Timer? farewell;
    private int shownDecimetres = -1;

    public TextGraphic? highlightTextComponent;

    /// <summary>Stands on the print: +y out of it, +z to its top.</summary>
    public static readonly Template Template = Template.Of("Print", root =>
    {
        root.Add(new ArTrackedImage());
        var hint = root.Child("Hint");
        root.Add(new OutOfPictures(hint));
        var frame = hint.Child("Highlight");
        frame.Add(new LineRenderer { InWorldSpace = false, Closed = true, Width = LineWidth });
        var label = frame.Child("Distance");
        label.LocalRotation = Angles.Look(-Vector3.UnitY, Vector3.UnitZ);
        frame.Active = false;
        frame.Add(new MarkerHighlightManager { highlightTextComponent = DistanceSign.Build(label, SignWidth) });
    });

    protected override void OnEnabled() => Appear();

    /// <summary>
    /// A farewell still pending would otherwise shrink the frame in the middle of a later showing.
    /// </summary>
    protected override void OnDisabled() => farewell?.Abort();

    protected override void OnLateUpdate() => Show(Global.Instance.currentLocationManager.currentNavigationTargetDist);

    private void Appear()
    {
        // Half the print's width plus the margin: a print 0.2 wide gives 0.125, and the sign then
        // lies at 0.365. Without a tracked image above, the margin alone remains.
        float reach = (Node.Above<ArTrackedImage>()?.Reference.Width ?? 0) / 2 + Margin;
        Node.Get<LineRenderer>()!.Points = [new(-reach, Lift, -reach), new(-reach, Lift, reach), new(reach, Lift, reach), new(reach, Lift, -reach)];
        if (highlightTextComponent is { } label) label.Node.Parent!.LocalPosition = new(0, Lift, reach + SignAbove);
        Node.LocalScale = new(0.8f);
        Node.ScaleTo(1, SecondsToGrow).Eased(Ease.OutBack);
        farewell = Timers.After(SecondsToStay, () => Node.ScaleTo(0, SecondsToGo).Eased(Ease.InQuad).WhenDone(() => Node.Active = false));
    }

    private void Show(float metres)
    {
        // Compared in tenths, so 12.31 and 12.34 both give 123 and leave the text alone; the start
        // value -1 lets even a distance of 0 through the first time.
        int decimetres = (int)MathF.Round(metres * 10);
        if (decimetres == shownDecimetres || highlightTextComponent is not { } label) return;
        shownDecimetres = decimetres;
        label.Node.Parent!.Active = metres > 0;
        label.Text = CurrentLocationManager.FormatDistance(metres);
    }
}
