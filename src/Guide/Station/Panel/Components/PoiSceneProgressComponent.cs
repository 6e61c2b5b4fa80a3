/*
 * Keeps a row of marks in step with the station's scenes and shows the finish buttons at the last
 * one. Fills names the row to use; after that, scene changes recolour the marks and, where the
 * number of scenes differs, rebuild them. Changes of the AR state touch only the finish buttons.
 * CloseAR is the way out: it marks the station finished, leaves it and advances the progress.
 */
namespace Lumavo.UI.Panels.POIPanel.Components;

/// <summary>One mark per scene of the station, filled up to the current one; at the last scene the way out.</summary>
public sealed class PoiSceneProgressComponent : PoiComponentBase
{
    /// <summary>Between two marks, and between all of them together: many scenes leave room for the marks themselves.</summary>
    private const float Gap = 12, AllGaps = 300;

    private readonly List<(SceneRecord Scene, Graphic Mark)> marks = [];
    private Node? origin;

    /// <summary>
    /// Filled from outside; a button added later gets its right visibility at the next change of
    /// scene or state, or at a refresh.
    /// </summary>
    public readonly List<Node> FinishButtons = [];

    private static List<SceneRecord> Scenes => Content.ActiveScenes;

    /// <summary>
    /// Doesn't draw by itself. Until a row is given Build leaves the marks empty, so the next
    /// update with scenes tries again.
    /// </summary>
    public void Fills(Node row) => origin = row;

    protected override void OnCreated()
    {
        base.OnCreated();
        AppStatus.Instance!.OnARStateUpdated += OnARStateUpdated;
        Content.OnCurrentSceneChanged += UpdateProgressState;
        UpdateProgressState();
    }

    protected override void OnDestroyed()
    {
        if (AppStatus.Instance is { } status) status.OnARStateUpdated -= OnARStateUpdated;
        Global.Instance.contentManager.OnCurrentSceneChanged -= UpdateProgressState;
    }

    public void UpdateProgressState()
    {
        var scenes = Scenes;
        if (scenes.Count != marks.Count) Build(scenes);
        // Without a current scene this is -1 and no mark is filled; at the third of five scenes it
        // is 2 and marks 0 to 2 are.
        int current = Content.currentScene is { } scene ? scenes.IndexOf(scene) : -1;
        for (int i = 0; i < marks.Count; i++) marks[i].Mark.Colour = Theme.Colour(i <= current ? "AccentColor" : "LineColor");
        ShowFinish(AppStatus.Instance!.arState);
    }

    /// <summary>The visitor has finished the station: back to the map, and on.</summary>
    public static void CloseAR()
    {
        Content.currentStationFinished = true;
        Global.firebaseHandler.CheckmarkPressedFinishedStationAnalytics();
        Global.stationVisit.Leave();
        Content.AdvanceStationProgress();
    }

    protected override void Refresh() => UpdateProgressState();

    private void Build(List<SceneRecord> scenes)
    {
        marks.Clear();
        if (origin is null) return;
        origin.Active = scenes.Count > 1;
        // Up to 25 scenes the gap stays 12; 60 scenes get 300 / 60 = 5. The maximum keeps an empty
        // list from dividing by zero.
        origin.Get<HorizontalLayout>()!.Spacing = MathF.Min(Gap, AllGaps / Math.Max(1, scenes.Count));
        // Goes through a copy, because destroying a child changes the list.
        foreach (var child in origin.Children.ToArray()) child.DestroyNow();
        foreach (var scene in scenes)
        {
            var mark = origin.Sized("Scene", float.NaN, 9);
            // Equal shares, so the marks divide the row's width evenly.
            mark.Get<LayoutElement>()!.FlexibleWidth = 1;
            marks.Add((scene, mark.Add(new RoundedImage { Radii = new(5), TakesTouches = false })));
        }
    }

    private void OnARStateUpdated(AppStatus.ARState old, AppStatus.ARState now) => ShowFinish(now);

    private void ShowFinish(AppStatus.ARState state)
    {
        // False without a current scene or with an empty list, so the buttons stay hidden then.
        bool isLast = Content.currentScene is { } scene && scene.Equals(Scenes.LastOrDefault());
        // Those who are led don't get the way out, even at the last scene.
        foreach (var button in FinishButtons) button.Active = isLast && state == AppStatus.ARState.sceneVisible && !Network.GroupRole.IsLed;
    }
}
