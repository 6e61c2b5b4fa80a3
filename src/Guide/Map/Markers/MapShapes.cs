/*
 * Builds the flat meshes for the map's markers and hands out one mesh for each kind and set of
 * measures. Each maker collects points, normals, colours and triangles in a Shape, joins
 * neighbouring rows of points, and ends with Finish, which turns them into a Mesh. Shared keeps
 * the result in Known until the host resets, so a caller must not alter a mesh it gets from there.
 * Soft edges come from the points' colours, whose alpha falls to 0 at the rim. FillWithDots stands
 * apart: it overwrites a mesh that the caller passes in.
 */
using System.Numerics;

namespace Lumavo.Map;

/// <summary>Flat round shapes for the map, seen from -z like sprites.</summary>
internal static class MapShapes
{
    /// <summary>
    /// Steps of 7.5 degrees; a ring has one point more than this, since its last point lies on its
    /// first.
    /// </summary>
    private const int Segments = 48;
    private const float GrowTime = 0.18f, SmallestSize = 0.7f;

    /// <summary>All markers share their shapes.</summary>
    private static readonly Dictionary<(string, float, float, float), Mesh> Known = [];

    /// <summary>
    /// Field initialisers run before this body, so Known exists here. The delegate is bound to that
    /// one dictionary.
    /// </summary>
    static MapShapes() => Host.OnReset(Known.Clear);

    /// <summary>One of the circles that make a disc; <paramref name="Facing"/> below a half lies in the outline.</summary>
    private readonly record struct Ring(float Radius, float Alpha = 1, float Facing = 1);

    /// <summary>A full disc with soft edges; the outer part of it, as wide as said, can take an outline.</summary>
    public static Mesh Badge(float radius, float outline) => Shared("Badge", radius, outline, 0, () => MakeBadge(radius, outline));

    /// <summary>The same as a card with round corners, half as wide as said.</summary>
    public static Mesh Card(float half, float outline) => Shared("Card", half, outline, 0, () => MakeBadge(half, outline, isCard: true));

    /// <summary>
    /// Opaque up to radius - softness and clear at radius + softness, so the edge is half
    /// see-through at the radius itself.
    /// </summary>
    public static Mesh Dot(float radius, float softness = 0.012f) =>
        Shared("Dot", radius, softness, 0, () => Disc(new(radius - softness), new(radius + softness, 0)));

    /// <summary>Strongest in the middle, nothing at its edge.</summary>
    public static Mesh Shade(float radius, float strength) => Shared("Shade", radius, strength, 0, () =>
        Disc(new(radius * 0.55f, strength), new(radius * 0.7f, strength * 0.62f), new(radius * 0.85f, strength * 0.2f), new(radius, 0)));

    /// <summary>Opens from the node along +y and fades out.</summary>
    public static Mesh Cone(float length, float degrees, float strength) => Shared("Cone", length, degrees, strength, () => MakeCone(length, degrees, strength));

    /// <summary>One unit long, from the node along +y.</summary>
    public static Mesh Line(float width) => Shared("Line", width, 0, 0, () => MakeLine(width));

    /// <summary>Four walls' worth of a gable, as wide as two sizes.</summary>
    public static Mesh House(float size) => Shared("House", size, 0, 0, () =>
    {
        Vector2[] corners = [new(0, 1.05f), new(1, 0.15f), new(0.78f, 0.15f), new(0.78f, -0.8f), new(-0.78f, -0.8f), new(-0.78f, 0.15f), new(-1, 0.15f)];
        var shape = new Shape();
        shape.Add(Vector2.Zero, 1, 1);
        // The outline is laid down twice, opaque at 0.94 and clear at 1.06 of the size. Each round
        // has eight points for seven corners, because Join doesn't wrap and needs the first corner
        // again at the end. With the middle at 0, the rounds take the indices 1 to 8 and 9 to 16.
        foreach (var (share, alpha) in ((float, float)[])[(0.94f, 1), (1.06f, 0)])
            for (int i = 0; i <= corners.Length; i++) shape.Add(corners[i % corners.Length] * (size * share), alpha, 1);
        for (int i = 1; i <= corners.Length; i++) shape.Triangles.AddRange([0, i, i + 1]);
        shape.Join(1, corners.Length + 1);
        return shape.Finish("House");
    });

    /// <summary>Gives a mesh one small disc at each place, level on the map's ground.</summary>
    public static void FillWithDots(Mesh mesh, IReadOnlyList<Vector2> places, float radius)
    {
        const int corners = 12;
        const float soft = 0.012f;
        // Each place takes 25 points: its middle and 12 pairs of an opaque and a clear one. Each
        // corner adds three triangles, so two places make 50 points and 216 indices, and no places
        // make empty arrays.
        int count = places.Count * (2 * corners + 1);
        var (points, colours, triangles) = (new Vector3[count], new Colour[count], new List<int>(places.Count * corners * 9));
        for (int i = 0, at = 0; i < places.Count; i++)
        {
            int middle = at;
            Add(places[i], 1);
            for (int corner = 0; corner < corners; corner++)
            {
                var outward = Direction(corner * MathF.Tau / corners);
                Add(places[i] + outward * (radius - soft), 1);
                Add(places[i] + outward * (radius + soft), 0);
                // Here the ring closes by wrapping instead of by a repeated point: at corner 11,
                // next is middle + 1 again. The clear partner of an opaque point is the index
                // after it.
                int inner = middle + 1 + corner * 2, next = middle + 1 + (corner + 1) % corners * 2;
                triangles.AddRange([middle, inner, next, inner, inner + 1, next + 1, inner, next + 1, next]);
            }

            // Both writes use the same index, because at rises only once the second target is
            // looked up. The place's Y becomes Z.
            void Add(Vector2 place, float alpha) => (points[at], colours[at++]) = (new(place.X, 0, place.Y), new(1, 1, 1, alpha));
        }
        (mesh.Positions, mesh.Colours, mesh.Parts) = (points, colours, [[.. triangles]]);
        (mesh.Normals, mesh.Uvs) = ([.. points.Select(_ => Vector3.UnitY)], new Vector2[points.Length]);
        mesh.Apply();
    }

    /// <summary>Lets a marker come in with a short movement.</summary>
    public static void Grow(Node marker)
    {
        // The scale ends at one whatever it was before, so a size that must last belongs on a
        // child, as with the disc of a station's marker.
        marker.LocalScale = new Vector3(SmallestSize);
        marker.ScaleTo(Vector3.One, GrowTime);
    }

    /// <summary>
    /// The key must hold each number that make depends on, or two different shapes would share a
    /// mesh. Floats are compared exactly.
    /// </summary>
    private static Mesh Shared(string kind, float a, float b, float c, Func<Mesh> make) =>
        Known.TryGetValue((kind, a, b, c), out var mesh) ? mesh : Known[(kind, a, b, c)] = make();

    private static Mesh MakeBadge(float radius, float outline, bool isCard = false)
    {
        const float soft = 0.015f;
        // Facing falls from 1 to 0 across this radius and passes a half right on it, which is
        // where the outline starts. For radius 0.52 and outline 0.06 the rings lie at 0.4225,
        // 0.4975, 0.505 and 0.535. They stay in order only while the outline is wider than 3.5
        // times soft, 0.0525.
        float inner = radius - outline;
        return Rounded(
            isCard ? ToCard : static _ => 1,
            new(inner - soft * 2.5f), new(inner + soft * 2.5f, Facing: 0), new(radius - soft, Facing: 0), new(radius + soft, 0, 0));
    }

    /// <summary>How much further than a circle a square with round corners reaches in that direction.</summary>
    private static float ToCard(float turn)
    {
        const float roundness = 5;
        var way = Vector2.Abs(Direction(turn));
        // Solves |x|^5 + |y|^5 = 1 along the direction. Straight up this gives 1, and at 45
        // degrees about 1.23, where a sharp corner would give 1.41.
        return MathF.Pow(MathF.Pow(way.X, roundness) + MathF.Pow(way.Y, roundness), -1 / roundness);
    }

    private static Mesh Disc(params Ring[] rings) => Rounded(static _ => 1, rings);

    /// <summary>
    /// Lays the rings round one middle point, from the inside out; reach stretches all of them
    /// alike. At least one ring is needed, as the middle takes its alpha and facing from the first,
    /// which keeps the inner area even.
    /// </summary>
    private static Mesh Rounded(Func<float, float> reach, params Ring[] rings)
    {
        var shape = new Shape();
        shape.Add(Vector2.Zero, rings[0].Alpha, rings[0].Facing);
        foreach (var ring in rings)
            for (int i = 0; i <= Segments; i++)
            {
                float turn = i * MathF.Tau / Segments;
                shape.Add(Direction(turn) * (ring.Radius * reach(turn)), ring.Alpha, ring.Facing);
            }
        for (int i = 1; i <= Segments; i++) shape.Triangles.AddRange([0, i, i + 1]);
        // Ring 0 starts at index 1, after the middle, and each ring takes 49 points, so the second
        // Join starts at 50.
        for (int ring = 1; ring < rings.Length; ring++) shape.Join(1 + (ring - 1) * (Segments + 1), Segments + 1);
        return shape.Finish("Disc");
    }

    private static Mesh MakeCone(float length, float degrees, float strength)
    {
        const int steps = 16;
        var shape = new Shape();
        foreach (float share in (float[])[0, 0.45f, 1])
            for (int i = 0; i <= steps; i++)
            {
                // Spreads the rays evenly about +y: for 60 degrees they run from -30 at step 0
                // through 0 at step 8 to 30 at step 16.
                float turn = (i / (float)steps - 0.5f) * float.DegreesToRadians(degrees);
                // The two outermost rays are clear, which softens the sides. That is why the tip
                // is a whole row of points on one spot and not a single one: each ray needs its
                // own alpha there too.
                float edge = i == 0 || i == steps ? 0 : 1;
                shape.Add(Direction(turn) * length * share, strength * (1 - share) * edge, 1);
            }
        for (int ring = 0; ring < 2; ring++) shape.Join(ring * (steps + 1), steps + 1);
        return shape.Finish("Cone");
    }

    private static Mesh MakeLine(float width)
    {
        const float soft = 0.012f;
        float half = width / 2;
        var shape = new Shape();
        // Only the long sides are soft; the ends are cut off hard. For width 0.1 the points lie at
        // x -0.062, -0.038, 0.038 and 0.062. A width below 0.024 would make the two inner ones
        // cross.
        foreach (float y in (float[])[0, 1])
            foreach (var (x, alpha) in ((float, float)[])[(-half - soft, 0), (soft - half, 1), (half - soft, 1), (half + soft, 0)]) shape.Add(new(x, y), alpha, 1);
        shape.Join(0, 4);
        return shape.Finish("Line");
    }

    /// <summary>Clockwise from +y.</summary>
    private static Vector2 Direction(float turn) => new(MathF.Sin(turn), MathF.Cos(turn));

    private sealed class Shape
    {
        private readonly List<Vector3> points = [], normals = [];
        private readonly List<Colour> colours = [];

        public List<int> Triangles { get; } = [];

        public void Add(Vector2 at, float alpha, float facing)
        {
            points.Add(new(at, 0));
            var outward = at.LengthSquared() > 0 ? Vector2.Normalize(at) : Vector2.Zero;
            // Has length one for a facing from 0 to 1: 0.6 gives 0.8 outward and -0.6 in z. At the
            // middle there is no outward direction, so only a facing of 1 gives a full normal
            // there.
            normals.Add(new(outward * MathF.Sqrt(1 - facing * facing), -facing));
            colours.Add(new(1, 1, 1, alpha));
        }

        /// <summary>Fills the space between one circle of points and the next.</summary>
        public void Join(int inner, int count)
        {
            // The outer row must follow the inner one directly and have as many points. Join(1,
            // 49) begins with the triangles 1, 50, 51 and 1, 51, 2 and fills 48 gaps.
            for (int i = 0; i < count - 1; i++)
            {
                int outer = inner + count;
                Triangles.AddRange([inner + i, outer + i, outer + i + 1, inner + i, outer + i + 1, inner + i + 1]);
            }
        }

        /// <summary>
        /// Copies the lists, so points added later don't reach the mesh. The texture coordinates
        /// are all zero.
        /// </summary>
        public Mesh Finish(string name)
        {
            var mesh = new Mesh
            {
                Name = name, Positions = [.. points], Normals = [.. normals], Uvs = new Vector2[points.Count],
                Colours = [.. colours], Parts = [[.. Triangles]],
            };
            mesh.Apply();
            return mesh;
        }
    }
}
