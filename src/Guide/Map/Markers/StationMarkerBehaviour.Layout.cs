using System.Numerics;

namespace Lumavo.Map;

// A white disc with its number; the next station is larger and in the accent colour, a visited one dark with a tick.
public sealed partial class StationMarkerBehaviour
{
    private const float Radius = 0.52f, Outline = 0.06f, NextSize = 1.36f, NoARSize = 0.84f, TouchSize = 1.3f;

    /// <summary>Where the texts below the disc begin, how far they are apart, and the width at which a long name breaks.</summary>
    private const float TextsAt = -0.77f, BetweenTexts = 0.02f, TitleWidth = 5.6f, TitleSize = 0.5f, DistanceSize = 0.44f;

    /// <summary>A line's box reaches so far below its letters.</summary>
    private const float BelowLetters = 0.22f;

    private const float ShadeBelow = 0.06f, TextAbove = 0.02f;

    /// <summary>The next station's marker lies over all others and over clusters.</summary>
    private const float NextAbove = 0.1f;

    /// <summary>Of the small badge at the upper right that tells a station for the visitor's home.</summary>
    private const float BadgeSize = 0.23f, BadgeAt = 0.42f;

    private WorldText? visitedMark;
    private Node? disc, homeBadge;

    /// <summary>What an edition without a marker of its own uses. A tour may have thousands of them, of which a map shows few at a time.</summary>
    public static Template Template { get; } = Template.Of("StationMarker", root =>
    {
        var theme = Settings.theme!;
        root.Add(new StationMarkerBehaviour
        {
            markerNeutralColor = theme.GetColor("SurfaceColor"),
            markerNextColor = theme.GetColor("AccentColor"),
            markerVisitedColor = theme.GetColor("ViewForegroundColor"),
            useMarkerOutline = true,
            markerIsVisible = false,
        });
    });

    private void Build()
    {
        parent = Node.Child("Marker");
        disc = parent.Child("Disc");
        var shade = parent.Child("Shade");
        shade.LocalPosition = new(0, -0.07f, ShadeBelow);
        shade.Add(new MeshRenderer { Mesh = MapShapes.Shade(Radius * 1.5f, 0.3f), SharedMaterial = MapMaterials.Flat(markerVisitedColor) });
        markerRenderer = disc.Add(new MeshRenderer { Mesh = MapShapes.Badge(Radius, Outline), SharedMaterial = MapMaterials.Marker });

        homeBadge = disc.Child("At home");
        homeBadge.LocalPosition = new(BadgeAt, BadgeAt, -TextAbove * 2);
        homeBadge.Add(new MeshRenderer { Mesh = MapShapes.Dot(BadgeSize), SharedMaterial = MapMaterials.Flat(Settings.theme!.GetColor("WayColor")) });
        var house = homeBadge.Child("House");
        house.LocalPosition = new(0, 0, -TextAbove);
        house.Add(new MeshRenderer { Mesh = MapShapes.House(BadgeSize * 0.58f), SharedMaterial = MapMaterials.Flat(markerNeutralColor) });
        numberLabelText = AddText(disc, "Number", 0.56f, 0, 700);
        visitedMark = AddText(disc, "Visited", 0.6f, 0, 700);
        visitedMark.Text = "✓";
        stationTitleText = AddText(parent, "Title", TitleSize, 0, 600, haloed: true);
        stationTitleText.Colour = markerVisitedColor;
        stationTitleTerm = stationTitleText.Node.Add(new Localise { Enabled = false });
        distanceLabelText = AddText(parent, "Distance", DistanceSize, 0, 500, haloed: true);
        distanceLabelText.Colour = Settings.theme!.GetColor("SecondInkColor");
        distanceLabelParent = distanceLabelText.Node;

        parent.Add(new BoxCollider { Size = new(TouchSize, TouchSize, 0.01f) });
        parent.Add(new MapTouchable()).Touched.Wire(OnStationMarkerTouch);
        MapMaterials.PutOnMap(Node);
        FindParts();
        SetStationNumber();
        ShowTitle();
        SetState(markerState);
        parent.Add(new LetterWatch(SizeTexts));
    }

    /// <summary>Large letters break a name into more lines before they make it wider.</summary>
    private void SizeTexts(float letters)
    {
        if (stationTitleText is null || distanceLabelText is null) return;
        (stationTitleText.Size, distanceLabelText.Size) = (TitleSize * letters, DistanceSize * letters);
        (stationTitleText.Width, stationTitleText.MostLines) = (TitleWidth * MathF.Sqrt(letters), letters > 1 ? 3 : 2);
        PlaceTexts();
    }

    private static WorldText AddText(Node parent, string name, float size, float y, int weight, bool haloed = false)
    {
        var node = parent.Child(name);
        node.LocalPosition = new(0, y, -TextAbove);
        return node.Add(new WorldText { Size = size, Weight = weight, SharedMaterial = haloed ? MapMaterials.HaloedText : MapMaterials.Text });
    }

    /// <summary>Says where in the tour the station stands, in the place of its title; none for the title itself.</summary>
    internal string? ProgressTerm { get; set { field = value; ShowTitle(); } }

    private void ShowTitle()
    {
        if (stationTitleText is null) return;
        bool hasTitle = Settings.showStationTitlesOnMarkers
            && (!Settings.onlyShowTitlesOnCurrentlySelected || station.Equals(Global.contentManager.currentStation));
        if (hasTitle) SetStationTitle();
        else if (ProgressTerm is not null) stationTitleText.Text = Global.GetTermTranslationOrTerm(ProgressTerm);
        stationTitleText.Node.Active = hasTitle || ProgressTerm is not null;
        PlaceTexts();
    }

    /// <summary>Below each other, however many lines the title takes.</summary>
    private void PlaceTexts()
    {
        float top = TextsAt;
        foreach (var text in (WorldText?[])[stationTitleText, distanceLabelText])
        {
            if (text is not { Node.Active: true }) continue;
            float half = text.LocalBounds.Extents.Y;
            text.Node.LocalPosition = new(0, top - half, -TextAbove);
            top -= half * 2 + BetweenTexts;
        }
        TextsEnd = -top - BelowLetters;
    }

    /// <summary>World units from the disc's middle down to where its texts end, also while they are left out.</summary>
    internal float TextsEnd { get; private set; } = -TextsAt;

    /// <summary>The room that the disc and the texts below it take.</summary>
    internal IEnumerable<MarkedPlace> Covered() =>
        (ShowsTexts ? CoveredByTexts() : []).Prepend(MarkedPlace.Round(Place, Beside, Radius * (markerState == StationMarkerState.Next ? NextSize : 1)));

    private IEnumerable<MarkedPlace> CoveredByTexts()
    {
        foreach (var text in (WorldText?[])[stationTitleText, distanceLabelText])
            if (text is { Node.ActiveInTree: true }) yield return MarkedPlace.Text(Place, Beside, text);
    }

    /// <summary>Whether its texts would lie over a marker that stands so far from it.</summary>
    internal bool WritesOver(Vector2 other)
    {
        foreach (var text in CoveredByTexts())
            if (text.Covers(other, Radius)) return true;
        return false;
    }

    internal bool ShowsTexts { get; private set; } = true;

    /// <summary>What is written below it now.</summary>
    internal (string?, string?) Written => ShowsTexts ? (TextOf(stationTitleText), TextOf(distanceLabelText)) : default;

    private static string? TextOf(WorldText? label) => label is { Node.Active: true } ? label.Text : null;

    /// <summary>Texts that would lie over other markers are left out.</summary>
    internal void ShowTexts(bool show)
    {
        ShowsTexts = show;
        if (stationTitleText is not null) stationTitleText.Enabled = show;
        if (distanceLabelText is not null) distanceLabelText.Enabled = show;
    }

    /// <summary>Ink, outline and size that go with the state's colour.</summary>
    private void Dress()
    {
        bool isPlain = markerState == StationMarkerState.Neutral, isVisited = markerState == StationMarkerState.Visited;
        if (numberLabelText is not null)
        {
            numberLabelText.Colour = isPlain ? markerVisitedColor : markerNeutralColor;
            numberLabelText.Enabled = !isVisited;
        }
        if (visitedMark is not null)
        {
            visitedMark.Colour = markerNeutralColor;
            visitedMark.Enabled = isVisited;
        }
        _materialPropertyBlock.Set(OutlineColour, isPlain ? markerVisitedColor : markerOutlineColor);
        bool isNext = markerState == StationMarkerState.Next;
        if (homeBadge is not null) homeBadge.Active = station.isHomeStation;
        if (disc is not null) disc.LocalScale = new Vector3(isNext ? NextSize : markerStyle == StationMarkerStyle.NoAR ? NoARSize : 1);
        if (parent is not null) parent.LocalPosition = new(0, 0, isNext ? -NextAbove : 0);
    }
}
