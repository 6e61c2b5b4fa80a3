using System.Numerics;

namespace Lumavo.General;

/// <summary>Stone, candle and night: bodies whose colours lie in their corners, for they shine by themselves or stand in the dark.</summary>
internal static class MemorialShapes
{
    public const float FlameHeight = 0.62f;

    private const int Sides = 9;

    private static readonly Colour Wax = Colour.Hex("#E9DABD"), WarmWax = Colour.Hex("#F4DDB0"), LitWax = Colour.Hex("#F3B564"),
        FlameFoot = Colour.Hex("#F08A24"), FlameBelly = Colour.Hex("#FFE08A"), FlameTip = Colour.Hex("#FFF8E0"), Night = Colour.Hex("#0B1524");

    private static Mesh? candle, glow, pool, night, stone;

    static MemorialShapes() => Host.OnReset(() => candle = glow = pool = night = stone = null);

    /// <summary>Half a metre of wax with its flame; one for all.</summary>
    public static Mesh Candle => candle ??= new Body()
        .Turn([(0.075f, 0, Wax), (0.075f, 0.26f, WarmWax), (0.072f, 0.5f, LitWax), (0, 0.49f, LitWax)])
        .Turn([(0, 0.52f, FlameFoot), (0.048f, 0.59f, FlameBelly), (0.03f, 0.69f, FlameTip), (0, 0.8f, FlameTip)])
        .Finish("Candle");

    /// <summary>What the air round a flame takes of its light.</summary>
    public static Mesh Glow => glow ??= Shine("Glow", new(0.42f, 0, 0), new(0, 0.42f, 0), FlameHeight);

    /// <summary>What the ground round a candle takes of it.</summary>
    public static Mesh Pool => pool ??= Shine("Pool", new(0.85f, 0, 0), new(0, 0, 0.85f), 0.005f);

    /// <summary>Seen from inside, however far one walks away: darkest above, where the light doesn't reach.</summary>
    public static Mesh Sky => night ??= Darken(Mesh.Sphere(60, 32));

    /// <summary>A block whose face leans back a little, on a dark plinth. Its foot lies in the origin, its face looks to -z.</summary>
    public static Mesh Stone => stone ??= new Body()
        .Block(new(-0.52f, 0, -0.2f), new(0.52f, 0.035f, 0.3f), 0, Colour.Hex("#2E3843"), Colour.Hex("#1E2731"), Colour.Hex("#161E28"))
        .Block(new(-0.42f, 0.035f, -0.13f), new(0.42f, 0.5f, 0.2f), 0.05f, Colour.Hex("#A3ABB1"), Colour.Hex("#737D86"), Colour.Hex("#56606A"))
        .Finish("Stone");

    private static Mesh Shine(string name, Vector3 right, Vector3 up, float height)
    {
        var middle = new Vector3(0, height, 0);
        var mesh = new Mesh
        {
            Name = name, Positions = [middle - right - up, middle - right + up, middle + right + up, middle + right - up],
            Uvs = [new(0, 0), new(0, 1), new(1, 1), new(1, 0)], Parts = [[0, 1, 2, 0, 2, 3]],
        };
        mesh.Apply();
        return mesh;
    }

    private static Mesh Darken(Mesh sphere)
    {
        sphere.Colours = Array.ConvertAll(sphere.Normals, way => Night.WithAlpha(0.335f + 0.05f * way.Y));
        sphere.Apply();
        return sphere;
    }

    private sealed class Body
    {
        private readonly List<Vector3> positions = [];
        private readonly List<Colour> colours = [];
        private readonly List<int> triangles = [];

        /// <summary>Rings of a radius, height and colour, from below to above.</summary>
        public Body Turn((float Radius, float Height, Colour Colour)[] rings)
        {
            int first = positions.Count;
            foreach (var (radius, height, colour) in rings)
                for (int i = 0; i < Sides; i++)
                {
                    var (sine, cosine) = MathF.SinCos(MathF.Tau * i / Sides);
                    positions.Add(new(cosine * radius, height, sine * radius));
                    colours.Add(colour);
                }
            for (int ring = 0; ring + 1 < rings.Length; ring++)
                for (int i = 0; i < Sides; i++)
                {
                    int a = first + ring * Sides + i, b = first + ring * Sides + (i + 1) % Sides;
                    triangles.AddRange([a, a + Sides, b + Sides, a, b + Sides, b]);
                }
            return this;
        }

        /// <param name="lean">How far the upper edges stand behind the lower ones.</param>
        public Body Block(Vector3 low, Vector3 high, float lean, Colour top, Colour front, Colour side)
        {
            Vector3 a = low, b = low with { X = high.X }, c = b with { Z = high.Z }, d = a with { Z = high.Z };
            Vector3 e = new(low.X + lean / 3, high.Y, low.Z + lean), f = new(high.X - lean / 3, high.Y, low.Z + lean),
                g = new(f.X, high.Y, high.Z), h = new(e.X, high.Y, high.Z);
            return Face(top, e, h, g, f).Face(front, a, e, f, b).Face(side, b, f, g, c).Face(side, d, h, e, a).Face(side, c, g, h, d);
        }

        public Mesh Finish(string name)
        {
            var mesh = new Mesh { Name = name, Positions = [.. positions], Colours = [.. colours], Parts = [[.. triangles]] };
            mesh.MakeNormals();
            mesh.Apply();
            return mesh;
        }

        /// <summary>Corners run clockwise.</summary>
        private Body Face(Colour colour, params ReadOnlySpan<Vector3> corners)
        {
            int first = positions.Count;
            foreach (var corner in corners)
            {
                positions.Add(corner);
                colours.Add(colour);
            }
            triangles.AddRange([first, first + 1, first + 2, first, first + 2, first + 3]);
            return this;
        }
    }
}
