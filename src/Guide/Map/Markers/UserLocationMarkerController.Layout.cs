/*
 * Builds the visitor's marker as one node with flat parts under it, and hands ring, cone, dot and
 * two materials to the controller, whose OnLateUpdate moves, turns and recolours them.
 */
namespace Lumavo.Map;

// A blue dot with a white rim. The parts lie above each other, the dot above the markers of stations, its ring and cone below them.
public sealed partial class UserLocationMarkerController
{
    private const float Height = 0.42f, LeastRing = 0.5f, Pale = 0.55f;

    /// <summary>
    /// Set only in Build; OnLateUpdate uses it without a null check.
    /// </summary>
    private MeshRenderer dot = null!;
    private Material clear = null!, pale = null!;

    public static Node Build(Node parent, MapRenderer map, ThemeConfiguration theme)
    {
        var colour = theme.GetColor("PositionColor");
        var root = parent.Child("UserLocation");
        // Tips local z downwards, so that Turn can swing the cone about it.
        root.LocalAngles = new(90, 0, 0);
        var (ring, cone) = (root.Child("Accuracy"), root.Child("Heading"));
        // Made with size 1, so that the scale from ShowAccuracy is the radius.
        Lay(ring, MapShapes.Dot(1, 0.02f), colour.WithAlpha(0.14f), 0.3f);
        Lay(cone, MapShapes.Cone(1.7f, 58, 0.5f), colour, 0.29f);
        Lay(root.Child("Shade"), MapShapes.Shade(0.46f, 0.35f), theme.GetColor("ViewForegroundColor"), 0.01f);
        Lay(root.Child("Rim"), MapShapes.Dot(0.33f), theme.GetColor("SurfaceColor"), 0);
        var dot = Lay(root.Child("Dot"), MapShapes.Dot(0.235f), colour, -0.01f);
        root.Add(new UserLocationMarkerController(map)
        {
            rotateParent = cone, userLocationAccuracyParent = ring, dot = dot, clear = MapMaterials.Flat(colour),
            pale = MapMaterials.Flat(Colour.Mix(colour, theme.GetColor("SurfaceColor"), Pale)),
        });
        MapMaterials.PutOnMap(root);
        return root;
    }

    /// <summary>
    /// Depth counts from Height: at scale 1 the ring lies at 0.42 - 0.3 = 0.12, the dot at 0.43.
    /// </summary>
    private static MeshRenderer Lay(Node node, Mesh shape, Colour colour, float below)
    {
        node.LocalPosition = new(0, 0, below);
        return node.Add(new MeshRenderer { Mesh = shape, SharedMaterial = MapMaterials.Flat(colour), CastsShadow = false });
    }
}
