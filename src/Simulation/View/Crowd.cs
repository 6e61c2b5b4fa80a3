/*
 * Moves walkers to and fro along fixed paths and gives the body and legs of each as placed shapes.
 * The constructor measures the paths and draws each person's start, coat and size from a seed.
 * Place works out the movers for a given time from nothing but that time and the visitor's
 * position: Spot finds the point on the path, StepAside makes room, and matrices set the limbs.
 * The movers refer to Shapes by index, so the order of that list and the numbers in Place must
 * change together.
 */
using System.Numerics;
using Lumavo.Simulation.Places;
using Lumavo.Simulation.Town;

namespace Lumavo.Simulation.View;

/// <summary>The people who walk to and fro, as an architect's model shows them: plain coats, a calm step.</summary>
internal sealed class Crowd
{
    private const int Coats = 8;
    private const float Turn = 0.9f;

    /// <summary>Metres that everybody leaves free around the visitor.</summary>
    private const float Room = 0.95f;

    private readonly Terrain terrain;
    private readonly List<Person> people = [];
    private readonly List<Mover> movers = [];

    /// <summary>
    /// Lengths holds the way from the first point to each point of the path, so its last entry is
    /// the whole length. Start is a lead in metres on the way there and back.
    /// </summary>
    private sealed record Person(Vector2[] Path, float[] Lengths, float Speed, float Start, int Coat, float Size);

    public Crowd(TownModel town)
    {
        terrain = town.Terrain;
        foreach (var walker in town.Place.Walkers)
        {
            var path = walker.Path.ToArray();
            var lengths = new float[path.Length];
            for (var i = 1; i < path.Length; i++) lengths[i] = lengths[i - 1] + (path[i] - path[i - 1]).Length();
            // The count sets apart people whose paths begin at the same point.
            var seed = Chance.Seed(path[0]) + people.Count;
            people.Add(new Person(
                path, lengths, walker.Speed, Chance.Of(seed, 1) * lengths[^1] * 2,
                (int)(Chance.Of(seed, 2) * Coats), Chance.Between(seed, 3, 0.92f, 1.06f)));
        }
    }

    /// <summary>For each coat a body, then a leg; at the end the disc of a shadow.</summary>
    public static IReadOnlyList<Shape> Shapes { get; } = [.. Enumerable.Range(0, Coats).SelectMany(i => new[] { Body(Palette.Coats[i], i), Leg(i) }), Disc()];

    public static bool IsBody(int shape) => shape % 2 == 0;

    /// <summary>
    /// A view into the list itself: it must not be held across the next call of Place, which clears
    /// and refills that list.
    /// </summary>
    public ReadOnlySpan<Mover> Movers => System.Runtime.InteropServices.CollectionsMarshal.AsSpan(movers);

    /// <summary>Where everybody is at this time; nobody remembers anything, so every run is the same.</summary>
    /// <param name="visitor">Whom they walk round.</param>
    public void Place(double time, Vector2 visitor)
    {
        movers.Clear();
        foreach (var person in people)
        {
            var (at, ahead, gone) = Spot(person, time);
            at = StepAside(at, visitor);
            var heading = MathF.Atan2(ahead.X, ahead.Y);
            // Half a wave is one step of 0.68 m, so the feet keep pace with the ground covered at
            // any speed.
            var stride = MathF.Sin(gone * MathF.PI / 0.68f);
            // The body is 2 cm higher when the legs pass each other and lowest at full stride.
            var lift = MathF.Abs(MathF.Cos(gone * MathF.PI / 0.68f)) * 0.02f;
            var place = Matrix4x4.CreateScale(person.Size) * Matrix4x4.CreateRotationY(heading) * Matrix4x4.CreateTranslation(at.Up(terrain.Height(at) + lift));
            movers.Add(new Mover(person.Coat * 2, place));
            for (var side = -1; side <= 1; side += 2)
            {
                // The leg swings about its own origin, the hip, before it is moved to hip height;
                // the two sides swing in opposite ways. Multiplying by place last carries it along
                // with the body.
                var leg = Matrix4x4.CreateRotationX(stride * side * 0.42f) * Matrix4x4.CreateTranslation(side * 0.085f, 0.86f, 0);
                movers.Add(new Mover(person.Coat * 2 + 1, leg * place));
            }
        }
    }

    private static Vector2 StepAside(Vector2 at, Vector2 visitor)
    {
        var away = at - visitor;
        var distance = away.Length();
        // Squeezes distances from 0 to 1.9 m into 0.95 to 1.9 m: someone at 1 m is moved to 1.45
        // m. At 1.9 m both cases agree, so nobody jumps. Right on top of the visitor there is no
        // direction to step in, and the point stays.
        return distance is >= Room * 2 or < 0.001f ? at : visitor + away / distance * (Room + distance / 2);
    }

    /// <summary>
    /// Needs a path of at least two points and some length.
    /// </summary>
    private static (Vector2 At, Vector2 Ahead, float Gone) Spot(Person person, double time)
    {
        var length = person.Lengths[^1];
        // The remainder is taken in double, before the cast, so late times keep their precision.
        // On a path of 10 m, 13 m gone means the way back, at 7 m along.
        var gone = (float)((person.Start + time * person.Speed) % (length * 2));
        var back = gone > length;
        var along = back ? length * 2 - gone : gone;
        var corner = 1;
        while (corner < person.Path.Length - 1 && person.Lengths[corner] < along) corner++;
        var (a, b) = (person.Path[corner - 1], person.Path[corner]);
        var ahead = Vector2.Normalize(b - a);
        var left = person.Lengths[corner] - along;
        if (left < Turn && corner + 1 < person.Path.Length)
            ahead = Vector2.Normalize(Vector2.Lerp(Vector2.Normalize(person.Path[corner + 1] - b), ahead, 0.5f + 0.5f * left / Turn));
        var at = a + Vector2.Normalize(b - a) * (along - person.Lengths[corner - 1]);
        return (at, back ? -ahead : ahead, gone);
    }

    private static Shape Disc()
    {
        var shape = new Shape();
        shape.Fan([new(-1, 0, -1), new(-1, 0, 1), new(1, 0, 1), new(1, 0, -1)], Vector3.UnitY, Palette.Iron);
        return shape;
    }

    private static Shape Body(Rgb coat, int kind)
    {
        var shape = new Shape();
        var skin = new[] { "#E3B48F", "#C98E66", "#8A5A3C", "#F0C9A6" }[kind % 4];
        // Halving the kind lets hair change at another pace than skin, so the eight kinds get
        // eight different pairs: kind 5 has skin 1 and hair 2.
        var hair = new[] { "#4A3728", "#2B2320", "#B98A4E", "#D8D2C8" }[kind / 2 % 4];
        shape.Post(new(0, 0.62f, 0), new(0, 1.12f, 0), 0.21f, 0.17f, 10, coat);
        shape.Post(new(0, 1.12f, 0), new(0, 1.42f, 0), 0.17f, 0.2f, 10, coat);
        shape.Post(new(0, 1.42f, 0), new(0, 1.5f, 0), 0.2f, 0.07f, 10, coat);
        foreach (var side in new[] { -1, 1 })
            shape.Post(new(side * 0.22f, 1.42f, 0), new(side * 0.27f, 0.84f, 0.05f), 0.06f, 0.045f, 6, coat * 0.93f);
        shape.Post(new(0, 1.46f, 0), new(0, 1.56f, 0), 0.05f, 0.05f, 6, Rgb.Parse(skin));
        shape.Ball(new(0, 1.65f, 0), new(0.095f, 0.12f, 0.105f), 6, Rgb.Parse(skin), Rgb.Parse(skin));
        // A little larger than the head but set back, so the face stays free in front.
        shape.Ball(new(0, 1.685f, -0.018f), new(0.105f, 0.105f, 0.112f), 6, Rgb.Parse(hair), Rgb.Parse(hair));
        return shape;
    }

    /// <summary>
    /// The origin is the hip and the sole lies at -0.86, which matches the hip height in Place.
    /// </summary>
    private static Shape Leg(int kind)
    {
        var shape = new Shape();
        var cloth = Rgb.Parse(new[] { "#33475B", "#4A3F38", "#5B6873", "#2B3A42" }[kind % 4]);
        shape.Post(new(0, -0.82f, 0), new(0, 0.02f, 0), 0.055f, 0.085f, 7, cloth);
        shape.Box(new(0, -0.86f, 0.04f), new(0.1f, 0.08f, 0.25f), 0, Palette.Iron);
        return shape;
    }
}
