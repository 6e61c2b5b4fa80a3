/*
 * Makes meshes of rectangles and spheres from a few measures. Flat and Box put rectangles into a
 * Builder with Side and turn them into a mesh with Finish, while Sphere computes a grid of rings
 * by itself and sets no tangents. Both ways end with Mesh.Apply, which has to come after the
 * positions are set because it takes the bounds from them. Triangles run clockwise seen from
 * outside.
 */
using System.Numerics;

namespace Lumavo.Engine.Rendering;

/// <summary>Builds the plain bodies.</summary>
internal static class MeshShapes
{
    /// <summary>A rectangle round the origin, seen from where its normal points.</summary>
    public static Mesh Flat(string name, Vector3 right, Vector3 up, Vector3 normal)
    {
        var shape = new Builder();
        shape.Side(Vector3.Zero, right, up, normal);
        return shape.Finish(name);
    }

    public static Mesh Box(Vector3 size)
    {
        var (x, y, z) = (Vector3.UnitX * size, Vector3.UnitY * size, Vector3.UnitZ * size);
        var shape = new Builder();
        // Side doesn't check the normal against the edges: up cross right must point along it, or
        // the face turns its back outwards. Here y cross x gives -z. Sides share no corners, so
        // the box has 24 and its edges stay sharp.
        shape.Side(-z / 2, x, y, -Vector3.UnitZ);
        shape.Side(z / 2, -x, y, Vector3.UnitZ);
        shape.Side(-x / 2, -z, y, -Vector3.UnitX);
        shape.Side(x / 2, z, y, Vector3.UnitX);
        shape.Side(y / 2, x, z, Vector3.UnitY);
        shape.Side(-y / 2, x, -z, -Vector3.UnitY);
        return shape.Finish("Box");
    }

    public static Mesh Sphere(float radius, int segments)
    {
        // Fewer than four segments would give a single ring, and the tests for the poles below
        // would then leave no triangle at all.
        segments = Math.Max(segments, 4);
        // Each row repeats its first corner at the end, so that u can reach 1 at the seam. With 24
        // segments there are 12 rings and 13 * 25 = 325 corners.
        int rings = segments / 2, row = segments + 1;
        var normals = new Vector3[(rings + 1) * row];
        var uvs = new Vector2[normals.Length];
        for (int ring = 0; ring <= rings; ring++)
            for (int i = 0; i <= segments; i++)
            {
                var (sine, cosine) = MathF.SinCos(MathF.PI * ring / rings);
                var (across, ahead) = MathF.SinCos(MathF.Tau * i / segments);
                // Ring 0 is the lower pole and the last ring the upper one. These have length 1,
                // so multiplying by the radius gives the positions.
                normals[ring * row + i] = new(-across * sine, -cosine, -ahead * sine);
                uvs[ring * row + i] = new(i / (float)segments, ring / (float)rings);
            }

        var triangles = new List<int>();
        for (int ring = 0; ring < rings; ring++)
            for (int i = 0; i < segments; i++)
            {
                int below = ring * row + i, above = below + row;
                // At a pole a whole row lies in one point, so one triangle of each pair would have
                // no area and is left out.
                if (ring > 0) triangles.AddRange([below, below + 1, above + 1]);
                if (ring < rings - 1) triangles.AddRange([below, above + 1, above]);
            }
        var mesh = new Mesh
        {
            Name = "Sphere", Normals = normals, Uvs = uvs, Parts = [[.. triangles]],
            Positions = Array.ConvertAll(normals, normal => normal * radius),
        };
        mesh.Apply();
        return mesh;
    }

    private sealed class Builder
    {
        private readonly List<Vector3> positions = [], normals = [];
        private readonly List<Vector2> uvs = [];
        private readonly List<Vector4> tangents = [];
        private readonly List<int> triangles = [];

        public void Side(Vector3 centre, Vector3 right, Vector3 up, Vector3 normal)
        {
            // Indices count through all sides: the second side starts at 4 and adds 4, 5, 6 and 4,
            // 6, 7.
            int first = positions.Count;
            positions.AddRange([centre - (right + up) / 2, centre + (up - right) / 2, centre + (right + up) / 2, centre + (right - up) / 2]);
            normals.AddRange([normal, normal, normal, normal]);
            uvs.AddRange([new(0, 0), new(0, 1), new(1, 1), new(1, 0)]);
            // Normalizing a side without width would give NaN, so the x axis stands in.
            var tangent = new Vector4(right.LengthSquared() > 0 ? Vector3.Normalize(right) : Vector3.UnitX, 1);
            tangents.AddRange([tangent, tangent, tangent, tangent]);
            triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
        }

        public Mesh Finish(string name)
        {
            var mesh = new Mesh { Name = name, Positions = [.. positions], Normals = [.. normals], Uvs = [.. uvs], Tangents = [.. tangents], Parts = [[.. triangles]] };
            mesh.Apply();
            return mesh;
        }
    }
}
