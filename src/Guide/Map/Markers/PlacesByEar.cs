/*
 * Keeps one invisible entry for each station marker, with a text for the screen reader and a
 * button that chooses the station. Entries and map.stationMarkers are matched by index alone. Fill
 * writes the texts when markers are made, when the language changes and at least every two
 * seconds, while OnLateUpdate moves the entries after their markers in each frame.
 */
namespace Lumavo.Map;

/// <summary>All places of the tour as a list that only the screen reader finds: nobody hears a map. Each entry lies where its marker is.</summary>
internal sealed class PlacesByEar(MapController map, MapRenderer renderer) : Component, IUiComponent
{
    private const float EntrySize = 150;
    private const double MeasureEvery = 2;

    /// <summary>Then the place's card is there, and tells of it.</summary>
    private const float CardSeconds = 0.6f;

    /// <summary>
    /// Only grows. Entries beyond the number of markers are switched off and used again later, so
    /// an entry's index never changes.
    /// </summary>
    private readonly List<ReaderElement> entries = [];
    private ReaderGroup offer = null!;
    private double nextMeasure;

    public static void Build(Node view, MapController map, MapRenderer renderer)
    {
        var list = view.Child("Places by ear");
        list.Rect.Fill();
        list.SiblingIndex = 0;
        list.Add(new PlacesByEar(map, renderer));
        list.Add(new UIAccessibilityOnly());
    }

    protected override void OnCreated() => offer = Node.Add(new ReaderGroup());

    /// <summary>
    /// Fills at once, since markers may have been made or the language changed while nothing was
    /// listening.
    /// </summary>
    protected override void OnEnabled()
    {
        map.OnStationMarkersCreated += Fill;
        Localisation.Localised += Fill;
        Fill();
    }

    protected override void OnDisabled()
    {
        map.OnStationMarkersCreated -= Fill;
        Localisation.Localised -= Fill;
    }

    protected override void OnLateUpdate()
    {
        offer.Enabled = StationMarkerBehaviour.CanBeChosen;
        if (Clock.RealTime >= nextMeasure) Fill();
        // Both counts are checked, because the markers can change in number between two fills.
        for (int i = 0; i < entries.Count && i < map.stationMarkers.Count; i++)
        {
            var seen = renderer.Camera.WorldToScreen(map.stationMarkers[i].Node.Position);
            var local = Node.ToLocal(seen);
            // Entries are pinned to the list's middle, so that is taken off: with the centre at
            // (100, 50), a marker at (130, 70) gives (30, 20).
            entries[i].Node.Rect.Anchored = new System.Numerics.Vector2(local.X, local.Y) - Node.Rect.Local.Centre;
        }
    }

    private void Fill()
    {
        // Any fill puts off the next: one at 10.0 by a change of language moves it to 12.0.
        nextMeasure = Clock.RealTime + MeasureEvery;
        while (entries.Count < map.stationMarkers.Count) entries.Add(AddEntry(entries.Count));
        for (int i = 0; i < entries.Count; i++)
        {
            entries[i].Node.Active = i < map.stationMarkers.Count;
            if (!entries[i].Node.Active) continue;
            var station = map.stationMarkers[i].station;
            string[] facts = [Station(station), station.GetTitle(), Seen(station), WayThere.To(station, WayThere.Describe)];
            // Facts that are empty, such as the visit to a place not yet seen, leave no stray
            // comma.
            entries[i].Text = string.Join(", ", facts.Where(fact => fact != ""));
            entries[i].IsChosen = station.Equals(Global.Instance.contentManager.currentStation);
        }
    }

    private ReaderElement AddEntry(int index)
    {
        var node = Node.Child("Place");
        node.Rect.Pin(0.5f, 0.5f, EntrySize, EntrySize);
        node.Add(new Button()).Click += () =>
        {
            // The marker is looked up at the click, not when the entry is made, so a reused entry
            // leads to the station it now names. A marker hidden in a cluster can be chosen too.
            map.stationMarkers[index].OnStationMarkerTouch(selectEvenIfMarkerNotVisible: true);
            Timers.After(CardSeconds, ScreenReader.ReadFromStart, real: true);
        };
        return node.Add(new ReaderElement { ReachedOn = Node });
    }

    private static string Seen(StationRecord station) =>
        Global.Instance.contentManager.IsVisited(station) ? Global.Instance.GetTermTranslationOrEmpty("stationPreview.visited") : "";

    /// <summary>
    /// Without a translation this stays empty, and Fill leaves it out.
    /// </summary>
    private static string Station(StationRecord station) =>
        Global.Instance.GetTermTranslationOrEmpty("Reader.Place").Replace("{number}", station.GetNumber(), StringComparison.Ordinal);
}
