/*
 * Builds the floor path once: a row of nodes, one skinned ribbon that hangs on them, the marker
 * for the target and the distance sign. Build makes the nodes before the renderer that takes them
 * as its bones, and adds the component only when its fields are filled. The mesh then stays as it
 * is; moving and turning the nodes is what lays the ribbon out.
 */
using System.Numerics;

namespace Lumavo.AR;

public sealed partial class GuidingSplineManager
{
    private const int NodeCount = 12, PiecesPerNode = 6;
    private const float Width = 0.24f, SpotMetres = 0.62f, StripeSpeed = 0.35f;
    private const float LabelMetres = 0.3f;

    /// <summary>Who looks down at it from a step away sees it straight.</summary>
    private const float LabelLean = 42;

    private readonly Material material = new("Spline") { MainColour = Colour.White };
    private readonly Node[] nodes = new Node[NodeCount];
    private Node body = null!, distanceLabel = null!;
    private MeshRenderer marker = null!;
    private CanvasGroup distanceTextCanvasGroup = null!;
    private TextGraphic distanceText = null!;
    private ReaderGroup distanceReaderGroup = null!;

    public static GuidingSplineManager Build(Node root)
    {
        var seen = root.Child("Seen");
        var way = new GuidingSplineManager { body = seen.Child("GuidingSpline") };
        for (int i = 0; i < NodeCount; i++) way.nodes[i] = way.body.Child($"Node {i}");
        way.material.Set("_StripeLength", SpotMetres);
        way.body.Add(new SkinnedRenderer
        {
            Mesh = Ribbon(), Bones = way.nodes, BindPoses = [.. way.nodes.Select(_ => Matrix4x4.Identity)], SharedMaterial = way.material, CastsShadow = false,
        });
        way.marker = SceneTemplates.NavigationTarget.Create(way.body).Get<MeshRenderer>()!;
        way.BuildLabel(way.body.Child("Distance"));
        root.Add(new OutOfPictures(seen));
        return root.Add(way);
    }

    /// <summary>A ribbon without length of its own: four nodes at a time pull each piece to its place, so that it bends smoothly.</summary>
    private static Mesh Ribbon()
    {
        // (12 + 1) * 6 + 1 = 79 rows, so that at runs from -1 to 12 in sixths. The extra stretch
        // beyond the end nodes lets the clamped joints draw the ribbon's ends right onto them.
        int rows = (NodeCount + 1) * PiecesPerNode + 1;
        var mesh = new Mesh
        {
            Name = "Ribbon", Positions = new Vector3[rows * 2], Normals = new Vector3[rows * 2], Uvs = new Vector2[rows * 2],
            Joints = new (int, int, int, int)[rows * 2], Weights = new Vector4[rows * 2],
        };
        var corners = new List<int>();
        for (int row = 0; row < rows; row++)
        {
            float at = (float)row / PiecesPerNode - 1;
            int node = (int)MathF.Floor(at);
            float t = at - node, t2 = t * t, t3 = t2 * t;
            for (int side = 0; side < 2; side++)
            {
                int corner = row * 2 + side;
                // Only 0.12 m to either side and nothing along z. With identity bind poses the
                // offset counts in each node's own space, so a node's yaw turns the ribbon's
                // width.
                mesh.Positions[corner] = new((side - 0.5f) * Width, 0, 0);
                mesh.Normals[corner] = Vector3.UnitY;
                mesh.Uvs[corner] = new(at / NodeCount, side);
                // At row 0, at is -1 and t is 0: the three joints that have weight all clamp to
                // node 0, so the ribbon starts exactly there. Row 78 ends on node 11 in the same
                // way.
                mesh.Joints[corner] = (Known(node - 1), Known(node), Known(node + 1), Known(node + 2));
                // Uniform cubic B-spline weights, which sum to 1 for any t. At t = 0 they are 1/6,
                // 4/6, 1/6 and 0, so the ribbon passes near an inner node but not always through
                // it.
                mesh.Weights[corner] = new Vector4(1 - 3 * t + 3 * t2 - t3, 4 - 6 * t2 + 3 * t3, 1 + 3 * t + 3 * t2 - 3 * t3, t3) / 6;
            }
            if (row > 0) corners.AddRange([row * 2 - 2, row * 2 - 1, row * 2, row * 2, row * 2 - 1, row * 2 + 1]);
        }
        mesh.Parts = [corners.ToArray()];
        mesh.Apply();
        return mesh;

        static int Known(int node) => Math.Clamp(node, 0, NodeCount - 1);
    }

    /// <summary>Its front looks along +z, towards the visitor, where flat things have their back.</summary>
    private void BuildLabel(Node label)
    {
        distanceLabel = label;
        var sign = label.Child("Sign");
        // The lean sits on the child, so that distanceLabel itself can be moved and turned without
        // losing it.
        sign.LocalAngles = new(LabelLean, 180, 0);
        distanceText = DistanceSign.Build(sign, LabelMetres);
        distanceTextCanvasGroup = sign.Add(new CanvasGroup());
        distanceReaderGroup = sign.Add(new ReaderGroup());
        sign.Add(new ReaderElement());
        sign.Add(new CustomPrioritySetter());
    }
}
