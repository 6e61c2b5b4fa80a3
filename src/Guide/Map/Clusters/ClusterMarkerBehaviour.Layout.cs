using Lumavo.Map.Ground;

namespace Lumavo.Map;

// Two discs behind the counting one tell it from the marker of a single station.
public sealed partial class ClusterMarkerBehaviour
{
    private const float Height = 0.3f, Radius = 0.58f, Outline = 0.06f, TouchSize = 1.4f, Step = 0.13f;

    public static Template Template { get; } = Template.Of("ClusterMarker", root =>
    {
        var global = Global.Instance!;
        var theme = global.settings!.theme!;
        var behaviour = new ClusterMarkerBehaviour(global.mapRenderer!);
        var shade = root.Child("Shade");
        shade.LocalPosition = new(0.05f, -0.07f, 0.06f);
        shade.Add(new MeshRenderer { Mesh = MapShapes.Shade(Radius * 1.55f, 0.3f), SharedMaterial = MapMaterials.Flat(theme.GetColor("ViewForegroundColor")) });
        for (int i = 2; i >= 0; i--) AddDisc(root, i, theme.GetColor("WayColor"));

        var number = root.Child("Number");
        number.LocalPosition = new(0, 0, -0.02f);
        behaviour.clusterText = number.Add(new WorldText { Size = 0.62f, Weight = 700, SharedMaterial = MapMaterials.Text, Colour = theme.GetColor("SurfaceColor") });
        root.Add(new BoxCollider { Size = new(TouchSize, TouchSize, 0.01f) });
        root.Add(new MapTouchable()).Touched.Wire(behaviour.OnClick);
        root.Add(behaviour);
        MapMaterials.PutOnMap(root);
    });

    internal MarkedPlace Covered => MarkedPlace.Round(Place, Beside, Radius + Step);

    private static void AddDisc(Node root, int behind, Colour colour)
    {
        var disc = root.Child("Disc");
        disc.LocalPosition = new(behind * Step, behind * Step * 0.6f, behind * 0.01f);
        var look = new Material("MapMarker");
        look.Set("_BaseColor", colour);
        look.Set("_OutlineColor", Colour.White);
        look.Set("_OutlineStrength", 1f);
        disc.Add(new MeshRenderer { Mesh = MapShapes.Badge(Radius, Outline), SharedMaterial = MapMaterials.Marker, Overrides = look });
    }
}
