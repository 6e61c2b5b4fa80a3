/*
 * Checks which colliders a ray meets, in what order and at what distance. Nearly all tests place
 * boxes on the z axis, or a mesh wall, and send the same ray along it from zero. No time passes
 * between a change to a collider or node and the next question, so the answers must fit the scene
 * as it is at that moment.
 */
using System.Numerics;

namespace Lumavo.Engine.Tests;

public sealed class ColliderTests : HostTest
{
    /// <summary>
    /// The direction is 3 long on purpose to the checks: distances are still expected in units of
    /// the scene, not in multiples of it.
    /// </summary>
    private static readonly Ray Ahead = new(Vector3.Zero, Vector3.UnitZ * 3);

    private static BoxCollider Box(string name, float z, Vector3? size = null)
    {
        var node = new Node(name) { LocalPosition = new(0, 0, z) };
        return node.Add(new BoxCollider { Size = size ?? Vector3.One });
    }

    [Fact]
    public void Hits_come_nearest_first_or_farthest_first()
    {
        Box("Far", 8);
        Box("Near", 3);
        Box("Behind", -3);
        // Two units to the side, a box of size 1 begins at x = 1.5 and is missed.
        Box("Aside", 5).Node.LocalPosition = new(2, 0, 5);

        Assert.Equal(["Near", "Far"], Collisions.All(Ahead).Select(hit => hit.Node.Name));
        Assert.Equal(["Far", "Near"], Collisions.All(Ahead, farthestFirst: true).Select(hit => hit.Node.Name));
        var nearest = Collisions.Nearest(Ahead)!.Value;
        Assert.Equal(("Near", 2.5f, new Vector3(0, 0, 2.5f)), (nearest.Node.Name, nearest.Distance, nearest.Point));
        // The near box is centred on 3 and begins at 2.5, just beyond the longest distance
        // allowed.
        Assert.Null(Collisions.Nearest(Ahead, longest: 2.4f));
    }

    [Fact]
    public void Switched_off_moved_and_layered_colliders_count_at_once()
    {
        var box = Box("Box", 3);
        bool IsHit(int mask = Layers.Everything) => Collisions.Nearest(Ahead, layerMask: mask) != null;

        Assert.True(IsHit());
        box.Enabled = false;
        Assert.False(IsHit());
        box.Enabled = true;
        box.Node.Active = false;
        Assert.False(IsHit());
        box.Node.Active = true;
        Assert.True(IsHit());
        box.Node.LocalPosition = new(0, 5, 3);
        Assert.False(IsHit());
        box.Node.LocalPosition = new(0, 0, 3);
        box.Node.Layer = 5;
        // The mask has a bit for each layer: 1 << 5 takes in layer 5, while 1 takes in layer 0
        // only.
        Assert.True(IsHit(1 << 5));
        Assert.False(IsHit(1));
    }

    [Fact]
    public void A_ray_from_inside_misses_and_flat_boxes_have_a_thickness()
    {
        // The room reaches from -2 to 2 and so holds the start of the ray; it stays in place for
        // the checks below without being hit.
        Box("Room", 0, new(4));
        Assert.Null(Collisions.Nearest(Ahead));

        var sheet = Box("Sheet", 5, new(1, 1, 0));
        // A size of 0 counts as 0.001, so the front lies half of that before 5. Turned by 90
        // degrees, the sheet is still met at x = 0.0004, within its half thickness of 0.0005.
        Assert.Equal(4.9995f, Collisions.Nearest(Ahead)!.Value.Distance, 1e-4f);
        sheet.Node.LocalAngles = new(0, 90, 0);
        Assert.Equal("Sheet", Collisions.Nearest(new Ray(new(0.0004f, 0, 0), Vector3.UnitZ))?.Node.Name);
    }

    [Fact]
    public void Boxes_turn_and_grow_with_their_nodes()
    {
        var box = Box("Box", 5);
        box.Node.LocalScale = new(2);
        box.Node.LocalAngles = new(0, 45, 0);
        // The box is now 2 wide and turns an edge to the ray; from its centre to that edge is half
        // the diagonal, the root of 2.
        Assert.Equal(5 - MathF.Sqrt(2), Collisions.Nearest(Ahead)!.Value.Distance, 1e-4f);
    }

    [Fact]
    public void A_mesh_is_hit_on_its_front_where_its_node_stands()
    {
        // Two triangles make the square, and the ray meets it right on the diagonal they share,
        // where it must not slip through.
        var mesh = new Mesh { Positions = [new(-1, -1, 0), new(-1, 1, 0), new(1, 1, 0), new(1, -1, 0)], Parts = [[0, 1, 2, 0, 2, 3]] };
        mesh.Apply();
        var node = new Node("Wall") { LocalPosition = new(0, 0, 4) };
        node.Add(new MeshCollider { Mesh = mesh });

        Assert.Equal(4, Collisions.Nearest(Ahead)!.Value.Distance, 1e-4f);
        Assert.Null(Collisions.Nearest(new Ray(new(0, 0, 9), -Vector3.UnitZ)));
        // Turned half round, the wall shows its back to the ray that hit it before.
        node.LocalAngles = new(0, 180, 0);
        Assert.Null(Collisions.Nearest(Ahead));
    }
}
