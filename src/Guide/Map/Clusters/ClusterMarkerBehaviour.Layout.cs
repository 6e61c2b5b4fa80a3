/*
 * Builds the node of a cluster marker: a shade, three cards, the number, a touch box and the
 * behaviour itself. The template's callback takes renderer and theme from Global.Instance, so both
 * must be there when it runs. It also joins the parts, giving the behaviour the text that
 * ChangeDisplay fills and sending touches to OnClick.
 */
namespace Lumavo.Map;

// A pile of cards, for single stations are discs: the uppermost says how many there are.
public sealed partial class ClusterMarkerBehaviour
{
    private const float Height = 0.3f, Radius = 0.48f, Outline = 0.05f, TouchSize = 1.4f, Step = 0.07f, Fan = 13;

    public static Template Template { get; } = Template.Of("ClusterMarker", root =>
    {
        var global = Global.Instance;
        var theme = global.settings.theme!;
        var behaviour = new ClusterMarkerBehaviour(global.mapRenderer);
        var shade = root.Child("Shade");
        shade.LocalPosition = new(0.05f, -0.07f, 0.06f);
        shade.Add(new MeshRenderer { Mesh = MapShapes.Shade(Radius * 1.55f, 0.3f), SharedMaterial = MapMaterials.Flat(theme.GetColor("ViewForegroundColor")) });
        foreach (int behind in (int[])[2, 1, 0]) AddCard(root, behind, theme.GetColor("WayColor"));

        var number = root.Child("Number");
        number.LocalPosition = new(0, 0, -0.02f);
        behaviour.clusterText = number.Add(new WorldText { Size = 0.56f, Weight = 700, SharedMaterial = MapMaterials.Text, Colour = theme.GetColor("SurfaceColor") });
        root.Add(new BoxCollider { Size = new(TouchSize, TouchSize, 0.01f) });
        root.Add(new MapTouchable()).Touched.Wire(behaviour.OnClick);
        root.Add(behaviour);
        MapMaterials.PutOnMap(root);
    });

    /// <summary>
    /// The radius takes in the sideways shift of the cards behind: 0.48 + 0.07 = 0.55.
    /// </summary>
    internal MarkedPlace Covered => MarkedPlace.Round(Place, Beside, Radius + Step);

    /// <summary>Those behind the first lie fanned out to both sides.</summary>
    private static void AddCard(Node root, int behind, Colour colour)
    {
        var card = root.Child("Card");
        // Card 1 gives 1 * 2 - 1 = 1 and card 2 gives 0 * 2 - 1 = -1, so they shift by 0.07 and
        // -0.07 and turn by -13 and 13 degrees.
        float side = behind == 0 ? 0 : behind % 2 * 2 - 1;
        card.LocalPosition = new(side * Step, behind == 0 ? 0 : Step, behind * 0.01f);
        card.LocalAngles = new(0, 0, -side * Fan);
        var look = new Material("MapMarker");
        look.Set("_BaseColor", colour);
        look.Set("_OutlineColor", Colour.White);
        look.Set("_OutlineStrength", 1f);
        card.Add(new MeshRenderer { Mesh = MapShapes.Card(Radius, Outline), SharedMaterial = MapMaterials.Marker, Overrides = look });
    }
}
