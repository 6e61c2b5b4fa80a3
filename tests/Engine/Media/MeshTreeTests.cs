/*
 * Shoots rays at a MeshTree built from a flat wall or a ball and checks whether and how far away
 * they hit. Both shapes are lists of points with three indices per triangle, and the order of
 * those three decides which side is the front. Only fronts count as hit, so the tests rely on the
 * winding as much as on the positions.
 */
using System.Numerics;

namespace Lumavo.Engine.Tests;

public class MeshTreeTests
{
    /// <summary>A wall of n × n squares in the plane z = 0, its front towards −z.</summary>
    private static MeshTree Wall(int n)
    {
        var points = new List<Vector3>();
        var triangles = new List<int>();
        for (var y = 0; y <= n; y++)
            for (var x = 0; x <= n; x++) points.Add(new Vector3(x / (float)n, y / (float)n, 0));
        for (var y = 0; y < n; y++)
        {
            for (var x = 0; x < n; x++)
            {
                // Each row has n + 1 points. With n = 8, the square at x 2, y 1 starts at point
                // 11, has 12 to its right and 20 and 21 above. Both triangles share the diagonal
                // from 11 to 21.
                var i = y * (n + 1) + x;
                triangles.AddRange([i, i + n + 1, i + n + 2, i, i + n + 2, i + 1]);
            }
        }
        return new MeshTree(points.ToArray(), triangles.ToArray());
    }

    [Fact]
    public void No_ray_slips_through_an_edge_or_a_corner()
    {
        var wall = Wall(8);
        for (var i = 0; i <= 64; i++)
        {
            for (var k = 0; k <= 64; k++)
            {
                // With 8 squares a side, every eighth step falls on an edge, and equal i and k
                // fall on diagonals; the wall's outer border is included. Sixty-fourths are exact
                // in a float, so the rays do strike the edges themselves.
                var target = new Vector3(i / 64f, k / 64f, 0);
                Assert.True(wall.Hit(target - Vector3.UnitZ, Vector3.UnitZ, 2, out var distance), $"{target}");
                Assert.Equal(1, distance, 1e-5f);
            }
        }
    }

    [Fact]
    public void Backs_distant_and_missed_triangles_are_not_hit()
    {
        var wall = Wall(4);
        // In turn: from behind, with a reach of 2.9 for a wall 3 away, 0.01 beside the border, and
        // against a tree without triangles.
        Assert.False(wall.Hit(new(0.3f, 0.3f, 1), -Vector3.UnitZ, 5, out _));
        Assert.False(wall.Hit(new(0.3f, 0.3f, -3), Vector3.UnitZ, 2.9f, out _));
        Assert.False(wall.Hit(new(1.01f, 0.3f, -1), Vector3.UnitZ, 5, out _));
        Assert.False(new MeshTree([], []).Hit(Vector3.Zero, Vector3.UnitZ, 5, out _));
    }

    [Fact]
    public void A_ball_is_hit_from_all_sides_where_its_surface_is()
    {
        var points = new List<Vector3>();
        var triangles = new List<int>();
        for (var ring = 0; ring <= 32; ring++)
        {
            for (var step = 0; step <= 64; step++)
            {
                var (up, round) = (MathF.PI * ring / 32, 2 * MathF.PI * step / 64);
                points.Add(new(MathF.Sin(up) * MathF.Cos(round), MathF.Cos(up), MathF.Sin(up) * MathF.Sin(round)));
                // The last ring and the last step only add points; the squares before them use
                // these. Each ring has 65 points, since step 64 repeats the place of step 0 to
                // close the round.
                if (ring == 32 || step == 64) continue;
                var i = ring * 65 + step;
                triangles.AddRange([i, i + 1, i + 66, i, i + 66, i + 65]);
            }
        }
        var ball = new MeshTree(points.ToArray(), triangles.ToArray());
        var random = new Random(3);
        for (var i = 0; i < 500; i++)
        {
            // Starts 4 from the centre and flies straight at it with a direction of length 1, so a
            // ball of radius 1 is met after 3. The flat triangles lie slightly inside the true
            // ball, hence the tolerance.
            var from = Vector3.Normalize(new(random.NextSingle() - 0.5f, random.NextSingle() - 0.5f, random.NextSingle() - 0.5f)) * 4;
            Assert.True(ball.Hit(from, -from / 4, 10, out var distance), $"{from}");
            Assert.Equal(3, distance, 0.02f);
            // From the centre only the backs of the triangles can be seen.
            Assert.False(ball.Hit(Vector3.Zero, from, 10, out _));
        }
    }
}
