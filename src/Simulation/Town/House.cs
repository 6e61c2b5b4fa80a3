/*
 * Turns an outline and its plan into walls, openings and a roof. The constructor settles the look
 * for good: colours, front, eaves and roof follow from the plan and from draws on the seed. Build
 * may then run for different shapes and levels of detail; it sets shape and fine, which the other
 * methods read, so one house must not be built twice at the same time. Sides come first, split
 * into storeys and bays, then the roof and what stands on it.
 */
using System.Numerics;
using Lumavo.Simulation.Places;

namespace Lumavo.Simulation.Town;

/// <summary>How an edge of a building meets its surroundings.</summary>
public enum Side { Street, Yard, Neighbour }

/// <summary>Raises one building from its outline: walls with windows and doors, a plinth, a roof.</summary>
public sealed partial class House
{
    private const float Depth = 0.14f;
    private const float Plinth = 0.5f;

    private readonly PlanFeature plan;
    private readonly Vector2[] corners;
    private readonly Side[] sides;
    private readonly float ground;
    private readonly int seed;
    private readonly Rgb wall;
    private readonly Rgb trim;
    private readonly Rgb tiles;
    private readonly Rgb accent;
    private readonly int front;
    private readonly bool[] eaves;
    private readonly Roof roof;
    private readonly bool shop;
    private readonly bool shutters;

    /// <summary>
    /// Both are replaced at the start of Build and hold only for that call.
    /// </summary>
    private Shape shape = new();
    private bool fine;

    /// <param name="corners">The outline, anticlockwise on the map and without a dent.</param>
    public House(PlanFeature plan, Vector2[] corners, Side[] sides, float ground)
    {
        (this.plan, this.corners, this.sides, this.ground) = (plan, corners, sides, ground);
        // The seed comes from the first corner, so the look depends on where the outline starts.
        // It must be set before the draws below, each of which has its own key.
        seed = Chance.Seed(corners[0]);
        wall = plan.WallColour ?? Chance.Pick(seed, 1, Palette.Walls);
        tiles = plan.RoofColour ?? Palette.RedTiles;
        tiles *= Chance.Between(seed, 2, 0.93f, 1.06f);
        trim = Palette.Frame.Mix(wall, 0.25f);
        accent = Chance.Pick(seed, 3, Palette.Doors);
        // The order matters from here: FindEaves and shop read front, and the roof reads eaves.
        front = FindFront();
        eaves = FindEaves();
        shutters = plan.Style == null && Chance.Of(seed, 5) < 0.22f;
        shop = plan.Style == null && sides[front] == Side.Street && plan.Height > 6 && Chance.Of(seed, 4) < 0.3f;
        roof = new Roof(corners, eaves, [.. sides.Select(s => s == Side.Neighbour)], plan.Height, Pitch());
    }

    /// <summary>
    /// Rise of the roof per unit inwards. The drawn case uses a fixed key, so the roof and the
    /// dormers work with the same slope.
    /// </summary>
    private float Pitch() => plan.Roof switch
    {
        RoofKind.Spire => 4.2f,
        RoofKind.Hip => 0.85f,
        RoofKind.Flat => 0,
        _ => Chance.Between(seed, 6, 0.88f, 1.12f),
    };

    /// <param name="fine">With reveals, bars, sills and steps; without them it is meant to be seen from afar.</param>
    public void Build(Shape into, bool fine)
    {
        (shape, this.fine) = (into, fine);
        for (var i = 0; i < corners.Length; i++) BuildSide(i);

        // Marks where the walls end. They already include the ground through their facades; what
        // follows is built from 0 and lifted, while earlier contents of the shape stay put.
        var top = shape.Vertices.Length;
        roof.Build(shape, tiles, trim * 0.96f);
        if (plan.Roof != RoofKind.Spire && plan.Style is not ("church" or "shed")) BuildChimney();
        if (plan.Roof == RoofKind.Gable && plan.Style == null) BuildDormers();
        if (plan.Roof == RoofKind.Spire) BuildWeathercock();
        shape.Lift(top.., ground);
    }

    private int FindFront()
    {
        var best = 0;
        for (var i = 1; i < corners.Length; i++)
        {
            if (Score(i) > Score(best)) best = i;
        }
        return best;

        // The steps of 500 rank street before yard before neighbour, and length decides within a
        // kind: a street side of 6 scores 1006, a yard side of 20 only 520. This holds for lengths
        // under 500, and a tie keeps the earlier side.
        float Score(int i) => (sides[i] == Side.Street ? 1000 : sides[i] == Side.Yard ? 500 : 0) + Length(i);
    }

    private bool[] FindEaves()
    {
        var all = corners.Select(_ => true).ToArray();
        if (plan.Roof != RoofKind.Gable || corners.Length != 4) return all;
        // Opposite sides share parity. With front 1, sides 1 and 3 get eaves and 0 and 2 gables;
        // GableToStreet swaps them.
        var along = front % 2;
        if (plan.GableToStreet) along = 1 - along;
        return [.. corners.Select((_, i) => i % 2 == along)];
    }

    private float Length(int edge) => (corners[(edge + 1) % corners.Length] - corners[edge]).Length();

    private void BuildSide(int edge)
    {
        var facade = new Facade(shape, corners[edge], corners[(edge + 1) % corners.Length], ground);
        if (sides[edge] == Side.Neighbour) facade.Panel(0, 0, facade.Length, plan.Height, wall * 0.94f);
        else BuildOpenSide(facade, edge);
        // This also applies to neighbour sides, because the gable may rise above the house next
        // door.
        if (!eaves[edge]) BuildGable(facade, edge);
    }

    private void BuildOpenSide(Facade facade, int edge)
    {
        if (plan.Style == "tower")
        {
            BuildTowerSide(facade);
            return;
        }
        // A height of 9.5 gives 9.2 / 3, rounded to 3 storeys of about 3.08. The 0.25 left over
        // becomes the trim strip at the top.
        var storeys = plan.Style is "church" or "shed" ? 1 : Math.Max(1, (int)MathF.Round((plan.Height - 0.3f) / 3f));
        var storey = (plan.Height - 0.25f) / storeys;
        var spacing = plan.Style == "church" ? 4.2f : sides[edge] == Side.Street ? Chance.Between(seed, 7, 2.25f, 2.75f) : 3.2f;
        // A facade 10 long with spacing 2.5 gives 9.3 / 2.5, cut to 3 bays; a short one still gets
        // one.
        var bays = Math.Max(1, (int)((facade.Length - 0.7f) / spacing));
        // The draw picks a bay on the front; -1 matches no bay, so other sides and upper floors
        // get no door.
        var door = edge == front ? (int)(Chance.Of(seed, 8) * bays) : -1;
        for (var level = 0; level < storeys; level++)
        {
            var bottom = level * storey;
            if (level == 0 && shop && edge == front) BuildShop(facade, storey);
            else BuildStorey(facade, bottom, bottom + storey, bays, level == 0 ? door : -1, edge);
        }
        facade.Panel(0, storeys * storey, facade.Length, plan.Height, trim);
        if (!fine) return;
        facade.Block(0, plan.Height - 0.34f, facade.Length, plan.Height - 0.12f, 0.1f, trim);
        if (storeys > 1 && sides[edge] == Side.Street && Chance.Of(seed, 9) < 0.6f)
            facade.Block(0, storey - 0.08f, facade.Length, storey + 0.06f, 0.05f, trim.Mix(wall, 0.35f));
    }

    private void BuildStorey(Facade facade, float bottom, float top, int bays, int door, int edge)
    {
        var church = plan.Style == "church";
        var width = church ? 1.5f : plan.Style == "shed" ? 0.9f : Chance.Between(seed, 10, 0.98f, 1.16f);
        var sill = bottom + (church ? 2.2f : plan.Style == "shed" ? 1.7f : bottom == 0 ? 1.05f : 0.82f);
        // The head stays 0.42 below the ceiling when the storey is low. A church window instead
        // stretches with the wall, from 2.2 up to 1.6 below the top.
        var head = church ? top - 1.6f : Math.Min(top - 0.42f, sill + (plan.Style == "shed" ? 0.8f : 1.62f));
        var pitch = facade.Length / bays;
        var paint = bottom == 0 ? wall : wall.Mix(Palette.Frame, 0.04f);

        // On the ground floor the paint starts at the plinth, which covers the wall below.
        facade.Panel(0, Math.Max(bottom, bottom == 0 ? Plinth : 0), facade.Length, sill, paint, outwards: 0);
        facade.Panel(0, head, facade.Length, top, paint);
        if (bottom == 0) BuildPlinth(facade, door < 0 ? null : (door + 0.5f) * pitch);

        // Holds the end of the last opening, so the wall is filled from there to the next one and
        // finally to the corner.
        var at = 0f;
        for (var bay = 0; bay < bays; bay++)
        {
            var middle = (bay + 0.5f) * pitch;
            facade.Panel(at, sill, middle - width / 2, head, paint);
            if (bay == door) BuildDoor(facade, middle, width, sill, head, paint);
            else BuildWindow(facade, middle - width / 2, sill, middle + width / 2, head, sides[edge] == Side.Street);
            at = middle + width / 2;
        }
        facade.Panel(at, sill, facade.Length, head, paint);
    }

    private void BuildPlinth(Facade facade, float? door)
    {
        var stone = wall.Mix(Palette.DarkStone, 0.55f) * 0.9f;
        if (!fine)
        {
            // The plinth reaches 0.4 below the ground line, so that a dip in the terrain leaves no
            // gap under the wall.
            facade.Panel(0, -0.4f, facade.Length, Plinth, stone);
            return;
        }
        if (door is not { } middle)
        {
            facade.Block(0, -0.4f, facade.Length, Plinth, 0.05f, stone);
            return;
        }
        // The raised plinth stops 0.62 from the door's middle. The door posts reach 0.65 and stand
        // out further, so they hide the cut ends.
        facade.Block(0, -0.4f, middle - 0.62f, Plinth, 0.05f, stone);
        facade.Block(middle + 0.62f, -0.4f, facade.Length, Plinth, 0.05f, stone);
        facade.Panel(middle - 0.62f, -0.4f, middle + 0.62f, Plinth, stone);
    }
}
