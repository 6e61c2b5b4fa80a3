/*
 * Makes the sheet as a fan: a point in the middle, a ring of 36 points, nine to a corner, and a
 * triangle from the middle to each pair of neighbours. The uvs follow from the positions and the
 * picture's shape.
 */
using System.Numerics;

namespace Lumavo.General;

/// <summary>A flat sheet with round corners that faces -z; a picture on it is cut to its shape, not stretched.</summary>
internal static class RoundedSheet
{
    private const int StepsPerCorner = 8;

    public static Mesh Make(Vector2 size, float radius, Texture? picture = null)
    {
        const int count = 4 * (StepsPerCorner + 1);
        var positions = new Vector3[count + 1];
        for (int i = 0; i < count; i++)
        {
            int corner = i / (StepsPerCorner + 1), step = i % (StepsPerCorner + 1);
            // Angles run from +y towards +x. For i = 13, corner 1 and step 4 give 1.5 quarter
            // turns, 135 degrees, at the lower right.
            var (sine, cosine) = MathF.SinCos((corner + step / (float)StepsPerCorner) * MathF.PI / 2);
            var middle = (size / 2 - new Vector2(radius)) * new Vector2(corner is 0 or 1 ? 1 : -1, corner is 0 or 3 ? 1 : -1);
            positions[i + 1] = new(middle + new Vector2(sine, cosine) * radius, 0);
        }
        var mesh = new Mesh
        {
            Name = "Sheet",
            Positions = positions,
            Normals = [.. Enumerable.Repeat(-Vector3.UnitZ, count + 1)],
            Uvs = [.. positions.Select(place => new Vector2(0.5f) + new Vector2(place.X, place.Y) / Cover(size, picture))],
            Parts = [[.. Enumerable.Range(0, count).SelectMany(i => new[] { 0, i + 1, (i + 1) % count + 1 })]],
        };
        mesh.Apply();
        return mesh;
    }

    /// <summary>How large the whole picture is when it covers the sheet.</summary>
    private static Vector2 Cover(Vector2 size, Texture? picture)
    {
        if (picture is null) return size;
        float shape = (float)picture.Width / picture.Height;
        // A picture of 400 by 200 on a sheet of 1 by 1 counts as 2 by 1, so its uvs run from 0.25
        // to 0.75 across and the sides are cut off.
        return shape > size.X / size.Y ? new(size.Y * shape, size.Y) : new(size.X, size.X / shape);
    }
}
