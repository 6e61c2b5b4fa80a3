using System.Numerics;

namespace Lumavo.Map;

// A white disc with its number; the next station is larger and in the accent colour, a visited one dark with a tick.
public sealed partial class StationMarkerBehaviour
{
    private const float Radius = 0.52f, Outline = 0.06f, NextSize = 1.36f, TouchSize = 1.3f;

    private const float ShadeBelow = 0.06f, TextAbove = 0.02f;

    /// <summary>The next station's marker lies over all others and over clusters.</summary>
    private const float NextAbove = 0.1f;

    private WorldText? visitedMark;
    private Node? disc;

    /// <summary>The marker that an edition without one of its own uses.</summary>
    public static Template Template { get; } = Template.Of("StationMarker", root =>
    {
        var theme = Settings.theme!;
        var visible = root.Child("Marker");
        var (shade, disc) = (visible.Child("Shade"), visible.Child("Disc"));
        shade.LocalPosition = new(0, -0.07f, ShadeBelow);
        shade.Add(new MeshRenderer { Mesh = MapShapes.Shade(Radius * 1.5f, 0.3f), SharedMaterial = MapMaterials.Flat(theme.GetColor("ViewForegroundColor")) });

        var behaviour = new StationMarkerBehaviour
        {
            parent = visible,
            disc = disc,
            markerRenderer = disc.Add(new MeshRenderer { Mesh = MapShapes.Badge(Radius, Outline), SharedMaterial = MapMaterials.Marker }),
            markerNeutralColor = theme.GetColor("SurfaceColor"),
            markerNextColor = theme.GetColor("AccentColor"),
            markerVisitedColor = theme.GetColor("ViewForegroundColor"),
            numberLabelText = AddText(disc, "Number", 0.56f, 0, 700),
            visitedMark = AddText(disc, "Visited", 0.6f, 0, 700),
            stationTitleText = AddText(visible, "Title", 0.5f, -1.02f, 600, haloed: true),
            distanceLabelText = AddText(visible, "Distance", 0.44f, -1.5f, 500, haloed: true),
            useMarkerOutline = true,
        };
        behaviour.visitedMark.Text = "✓";
        behaviour.distanceLabelParent = behaviour.distanceLabelText.Node;
        behaviour.distanceLabelText.Colour = theme.GetColor("SecondInkColor");
        behaviour.stationTitleText.Colour = theme.GetColor("ViewForegroundColor");
        behaviour.stationTitleTerm = behaviour.stationTitleText.Node.Add(new Localise { Enabled = false });

        visible.Add(new BoxCollider { Size = new(TouchSize, TouchSize, 0.01f) });
        visible.Add(new MapTouchable()).Touched.Wire(behaviour.OnStationMarkerTouch);
        root.Add(behaviour);
        MapMaterials.PutOnMap(root);
    });

    private static WorldText AddText(Node parent, string name, float size, float y, int weight, bool haloed = false)
    {
        var node = parent.Child(name);
        node.LocalPosition = new(0, y, -TextAbove);
        return node.Add(new WorldText { Size = size, Weight = weight, SharedMaterial = haloed ? MapMaterials.HaloedText : MapMaterials.Text });
    }

    /// <summary>Says where in the tour the station stands, in the place of its title.</summary>
    internal void ShowProgressLabel(string term)
    {
        if (stationTitleTerm is null) return;
        ShowTitle(true);
        stationTitleTerm.Enabled = true;
        stationTitleTerm.Term = term;
    }

    private void ShowTitle(bool show)
    {
        if (stationTitleText is not null) stationTitleText.Node.Active = show;
        if (distanceLabelParent is not null) distanceLabelParent.LocalPosition = new(0, show ? -1.5f : -1.02f, -TextAbove);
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
        if (disc is not null) disc.LocalScale = new Vector3(isNext ? NextSize : 1);
        if (parent is not null) parent.LocalPosition = new(0, 0, isNext ? -NextAbove : 0);
    }
}
