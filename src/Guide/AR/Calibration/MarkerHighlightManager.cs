using System.Numerics;

namespace Lumavo.AR;

/// <summary>Frames the print that was found for a moment, and says how far the story is.</summary>
public sealed class MarkerHighlightManager : Component
{
    private const float Margin = 0.025f, Lift = 0.02f, LineWidth = 0.012f;
    private const float TextSize = 0.07f, TextAbove = 0.24f;
    private const float SecondsToGrow = 0.4f, SecondsToGo = 0.3f;
    private const double SecondsToStay = 4;

    private Timer? farewell;

    public WorldText? highlightTextComponent;

    /// <summary>Stands on the print: +y out of it, +z to its top.</summary>
    public static readonly Template Template = Template.Of("Print", root =>
    {
        root.Add(new ArTrackedImage());
        var frame = root.Child("Highlight");
        frame.Add(new LineRenderer { InWorldSpace = false, Closed = true, Width = LineWidth });
        var label = frame.Child("Distance");
        label.LocalRotation = Angles.Look(-Vector3.UnitY, Vector3.UnitZ);
        frame.Active = false;
        frame.Add(new MarkerHighlightManager { highlightTextComponent = label.Add(new WorldText { Size = TextSize }) });
    });

    private static CurrentLocationManager? Location => Global.Instance?.currentLocationManager;

    protected override void OnEnabled()
    {
        Appear();
        if (Location is not { } location) return;
        location.OnNavigationTargetDistanceChanged += Show;
        Show(location.lastDistance);
    }

    protected override void OnDisabled()
    {
        farewell?.Abort();
        if (Location is { } location) location.OnNavigationTargetDistanceChanged -= Show;
    }

    private void Appear()
    {
        float reach = (Node.Above<ArTrackedImage>()?.Reference.Width ?? 0) / 2 + Margin;
        Node.Get<LineRenderer>()!.Points = [new(-reach, Lift, -reach), new(-reach, Lift, reach), new(reach, Lift, reach), new(reach, Lift, -reach)];
        if (highlightTextComponent is { } label) label.Node.LocalPosition = new(0, Lift, reach + TextAbove);
        Node.LocalScale = new(0.8f);
        Node.ScaleTo(1, SecondsToGrow).Eased(Ease.OutBack);
        farewell = Timers.After(SecondsToStay, () => Node.ScaleTo(0, SecondsToGo).Eased(Ease.InQuad).WhenDone(() => Node.Active = false));
    }

    private void Show(float metres)
    {
        if (highlightTextComponent is { } label) label.Text = metres > 0 ? CurrentLocationManager.FormatDistance(metres) : "";
    }
}
