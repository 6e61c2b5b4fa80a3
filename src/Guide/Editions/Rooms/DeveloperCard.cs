/*
 * Builds a panel, in development only, that shows a VisionMLManager's results and changes its
 * filter and three thresholds while the app runs. Build stores the labels it creates in the
 * manager's own fields, and the switch, sliders and button call back into the manager. Say makes
 * the texts, and AddMeasure joins an empty label to a slider.
 */
namespace Lumavo.General;

/// <summary>For developers: what the camera's results were, what becomes of them, and by which measure.</summary>
internal static class DeveloperCard
{
    private const float Width = 720, SliderHeight = 60;

    public static void Build(Node canvas, VisionMLManager manager)
    {
        if (!App.IsDevelopment) return;
        var card = canvas.Safe().Child("Room results");
        card.Rect.Pin(0, 1, Width, 0, 48, -240);
        card.Add(new RoundedImage { Colour = Colour.Hex("#16232E").WithAlpha(0.88f), Radii = new(42) });
        card.Add(new VerticalLayout { Padding = new(36), Spacing = 18, ExpandsWidth = true });
        card.Add(new SizeFitter { Vertical = Fit.Preferred });
        manager.m_result = Say(card, "No results yet", 33);
        // Made here, though hidden at first, so that it has its place between the results and the
        // filter row.
        manager.beforeFiltering = Say(card, "", 33);
        manager.beforeFiltering.Node.Active = false;

        var filter = card.Row("Filter", 24);
        Say(filter, "Filter results", 33).Node.Add(new LayoutElement { FlexibleWidth = 1 });
        var toggle = filter.ToggleSlider();
        toggle.onEnable += () => manager.SetFilter(true);
        toggle.onDisable += () => manager.SetFilter(false);

        manager.confidenceThresholdLabel = AddMeasure(card, 1, manager.confidenceThreshold, manager.UpdateConfidenceThreshold);
        manager.secondsAboveThresholdLabel = AddMeasure(card, 5, manager.secondsAboveThreshold, manager.UpdateSecondsAboveThreshold);
        manager.lastSeenThresholdLabel = AddMeasure(card, 30, manager.lastSeenThreshold, manager.UpdateLastSeenThreshold);
        DeveloperTools.AddButton(card, "Start again", manager.Reset);
        // Building the sliders calls none of these handlers, so each runs once with the value
        // already in force. They come after the assignments above, when the manager has its
        // labels.
        manager.UpdateConfidenceThreshold(manager.confidenceThreshold);
        manager.UpdateSecondsAboveThreshold(manager.secondsAboveThreshold);
        manager.UpdateLastSeenThreshold(manager.lastSeenThreshold);
    }

    private static Label Say(Node under, string text, float size) =>
        under.Child(text.Length > 0 ? text : "Text").Add(new Label { Text = text, Size = size, Colour = Colour.White, TakesTouches = false });

    private static Label AddMeasure(Node card, float most, float value, Action<float> change)
    {
        var label = Say(card, "", 30);
        var track = card.Sized("Slider", float.NaN, SliderHeight);
        // Touches are taken by the whole track, 60 high, because the line is only 12 high and its
        // images let them through.
        track.Add(new TouchSurface());
        var line = track.Child("Line");
        line.Rect.Anchor(new(0, 0.5f), new(1, 0.5f));
        line.Rect.SizeDelta = new(0, 12);
        line.Add(new RoundedImage { Colour = Colour.White.WithAlpha(0.25f), Radii = new(6), TakesTouches = false });
        var fill = line.Child("Fill");
        fill.Rect.Fill();
        fill.Add(new RoundedImage { Colour = Colour.White, Radii = new(6), TakesTouches = false });
        var handle = line.Child("Handle");
        handle.Rect.Pin(0, 0.5f, 48, 48);
        handle.Add(new RoundedImage { Colour = Colour.White, Radii = new(24), TakesTouches = false });
        var slider = track.Add(new Slider { Maximum = most, FillArea = fill.Rect, Handle = handle.Rect });
        // Set quietly and before the handler is attached: change must not run yet, as the manager
        // gets this label only when the method returns.
        slider.SetQuietly(value);
        slider.Changed += change;
        return label;
    }
}
