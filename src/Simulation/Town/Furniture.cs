/*
 * Draws props such as benches, boats and cranes as simple solids, added to a Shape that the caller
 * passes in. Build makes a Kit from the prop's place, heading and size and hands it to the method
 * that fits its kind. That method gives measures for size 1 in the prop's own axes, and the Kit
 * scales, turns and moves them into the world. Lamp works without a Kit, straight in world axes.
 * Girth and TopOf draw nothing but hold their own numbers for the same props, so a builder that
 * changes its measures may need them changed too.
 */
using System.Numerics;
using Lumavo.Simulation.Places;

namespace Lumavo.Simulation.Town;

/// <summary>The small things that stand about: lamps, benches, boats, barrels.</summary>
public static partial class Furniture
{
    private static readonly Rgb White = Palette.Frame;

    /// <summary>
    /// Four pieces stacked on one axis, each starting where the last one ends. With a height of 3
    /// the pole runs from 0.5 to 2.55, the light from there to 2.92 and the cap to 3.12, so the tip
    /// stands 0.12 above the height asked for. The height must exceed 0.95, or the pole would have
    /// no length left.
    /// </summary>
    public static void Lamp(Shape shape, Vector3 foot, float height)
    {
        shape.Post(foot, foot + new Vector3(0, 0.5f, 0), 0.11f, 0.075f, 8, Palette.Iron, closed: false);
        shape.Post(foot + new Vector3(0, 0.5f, 0), foot + new Vector3(0, height - 0.45f, 0), 0.05f, 0.04f, 6, Palette.Iron, closed: false);
        shape.Post(foot + new Vector3(0, height - 0.45f, 0), foot + new Vector3(0, height - 0.08f, 0), 0.11f, 0.18f, 6, Palette.Lamplight, Stuff.Light);
        shape.Post(foot + new Vector3(0, height - 0.08f, 0), foot + new Vector3(0, height + 0.12f, 0), 0.23f, 0.03f, 6, Palette.Iron);
    }

    public static void Build(Shape shape, Prop prop, float ground)
    {
        // The ground height goes into the foot here, so the builders below can count their heights
        // from 0.
        var kit = new Kit(shape, prop.At.Up(ground), prop.Heading, prop.Size);
        // Without a colour of its own the prop gets one picked by a seed from its place, so the
        // choice hangs on where it stands and not on the order of building. Kinds whose method
        // takes no colour ignore it.
        var colour = prop.Colour ?? Chance.Pick(Chance.Seed(prop.At), 1, Palette.Awnings);
        switch (prop.Kind)
        {
            case PropKind.Bench: Bench(kit); break;
            case PropKind.Boat: Boat(kit, colour); break;
            case PropKind.Ship: Ship(kit, colour); break;
            case PropKind.Bollard: Bollard(kit); break;
            case PropKind.Parasol: Parasol(kit, colour); break;
            case PropKind.Crane: Crane(kit); break;
            case PropKind.Fountain: Fountain(kit); break;
            case PropKind.Barrel: Barrel(kit); break;
            case PropKind.Crate: Crate(kit); break;
            case PropKind.Cart: Cart(kit, colour); break;
            case PropKind.Planter: Planter(kit, colour); break;
            case PropKind.Buoy: Buoy(kit, colour); break;
            case PropKind.Sign: Sign(kit, colour); break;
            case PropKind.Table: Table(kit); break;
            case PropKind.Rug: Rug(kit, colour); break;
            case PropKind.Desk: Desk(kit); break;
            case PropKind.Chair: Chair(kit, colour); break;
            case PropKind.Armchair: Armchair(kit, colour); break;
            // The seed from the place decides the books, so two shelves in different spots can
            // differ without the prop storing anything.
            case PropKind.Shelf: Shelf(kit, Chance.Seed(prop.At)); break;
            case PropKind.Plant: Plant(kit); break;
            case PropKind.Frame: Frame(kit, colour); break;
            case PropKind.Seat: Seat(kit); break;
            case PropKind.Showcase: Showcase(kit, colour); break;
            case PropKind.Bed: Bed(kit, colour); break;
            case PropKind.Washbasins: Washbasins(kit); break;
            case PropKind.Tub: Tub(kit); break;
            case PropKind.Washing: Washing(kit, Chance.Seed(prop.At)); break;
            case PropKind.Mangle: Mangle(kit, colour); break;
            case PropKind.Ironing: Ironing(kit); break;
            case PropKind.Cauldron: Cauldron(kit); break;
            case PropKind.Stove: Stove(kit); break;
            case PropKind.Worktop: Worktop(kit); break;
            case PropKind.Cupboard: Cupboard(kit, colour); break;
            case PropKind.Radiator: Radiator(kit); break;
            case PropKind.Pendant: Pendant(kit, colour); break;
        }
    }

    /// <summary>Radius that feet can't enter; 0 for what stands in the water or hangs high.</summary>
    public static float Girth(Prop prop) => prop.Size * prop.Kind switch
    {
        PropKind.Bench or PropKind.Cart => 0.75f,
        PropKind.Fountain => 2.3f,
        PropKind.Crane => 1.3f,
        PropKind.Parasol or PropKind.Table or PropKind.Desk => 0.6f,
        PropKind.Armchair or PropKind.Shelf => 0.45f,
        PropKind.Chair or PropKind.Plant => 0.25f,
        PropKind.Bed or PropKind.Mangle or PropKind.Seat => 0.65f,
        PropKind.Showcase or PropKind.Washbasins or PropKind.Tub or PropKind.Ironing
            or PropKind.Cauldron or PropKind.Stove or PropKind.Worktop or PropKind.Cupboard => 0.5f,
        PropKind.Barrel or PropKind.Crate or PropKind.Planter => 0.5f,
        PropKind.Bollard or PropKind.Sign => 0.2f,
        _ => 0,
    };

    /// <summary>Where something can be put down; none on what is no table.</summary>
    public static Tabletop? TopOf(Prop prop, float ground)
    {
        (float Height, Vector2 Size)? top = prop.Kind switch
        {
            PropKind.Table or PropKind.Parasol => (0.76f, new(0.84f)),
            PropKind.Desk => (0.75f, new(1.5f, 0.85f)),
            PropKind.Worktop => (0.86f, new(2.1f, 0.82f)),
            PropKind.Ironing => (0.87f, new(1.5f, 0.72f)),
            _ => null,
        };
        // Unpacks the pair and leaves early for kinds without a top.
        if (top is not var (height, size)) return null;
        // Height and extent grow with the prop, but the ground does not. The extent is handed over
        // as half sizes: a desk of size 1 gives 0.75 by 0.425, at 0.75 above the ground, which is
        // the upper face of the board in Desk. The last argument is true for the two kinds whose
        // top is the round disc from Table; its 0.84 is twice the radius of 0.42 there.
        return new Tabletop(prop.At.Up(ground + height * prop.Size), size * prop.Size / 2, prop.Heading, prop.Kind is PropKind.Table or PropKind.Parasol);
    }

    private static void Bench(Kit kit)
    {
        // Two iron ends, each a leg frame with an upright behind it. The uprights stand at
        // negative z, so whoever sits here looks along the heading.
        foreach (var x in new[] { -0.7f, 0.7f })
        {
            kit.Box(x, 0, 0, 0.07f, 0.42f, 0.42f, Palette.Iron);
            kit.Box(x, 0.42f, -0.22f, 0.06f, 0.42f, 0.06f, Palette.Iron);
        }
        for (var i = 0; i < 3; i++) kit.Box(0, 0.42f, -0.14f + i * 0.15f, 1.7f, 0.045f, 0.12f, Palette.Timber);
        // The upper back slat ends at 0.58 + 0.15 + 0.11 = 0.84, level with the top of the
        // uprights.
        for (var i = 0; i < 2; i++) kit.Box(0, 0.58f + i * 0.15f, -0.18f, 1.7f, 0.11f, 0.04f, Palette.Timber);
    }

    private static void Bollard(Kit kit)
    {
        kit.Post(0, 0, 0, 0.42f, 0.14f, 0.11f, Palette.Iron);
        // The head starts at the height where the shaft ends and is wider than it, which gives the
        // overhanging rim.
        kit.Post(0, 0.42f, 0, 0.56f, 0.17f, 0.15f, Palette.Iron);
    }

    private static void Barrel(Kit kit)
    {
        // Two cones meet at their wide ends, 0.33 at half height, to make the belly.
        kit.Post(0, 0, 0, 0.42f, 0.27f, 0.33f, Palette.Timber * 0.9f);
        kit.Post(0, 0.42f, 0, 0.84f, 0.33f, 0.27f, Palette.Timber * 0.9f);
        // The hoops must be wider than the staves at their own height, or they would vanish
        // inside: at 0.16 the cone has a radius of about 0.293, and the hoop 0.315. A change to
        // the cones calls for new hoop radii.
        kit.Post(0, 0.16f, 0, 0.22f, 0.315f, 0.325f, Palette.Iron);
        kit.Post(0, 0.62f, 0, 0.68f, 0.325f, 0.315f, Palette.Iron);
    }

    private static void Crate(Kit kit)
    {
        kit.Box(0, 0, 0, 0.8f, 0.62f, 0.62f, Palette.Timber);
        // The bands are 0.04 larger than the crate both ways, so they stand out 0.02 on each side
        // and do not share a face with it.
        foreach (var y in new[] { 0.04f, 0.48f }) kit.Box(0, y, 0, 0.84f, 0.1f, 0.66f, Palette.Timber * 0.85f);
    }

    private static void Table(Kit kit)
    {
        kit.Post(0, 0, 0, 0.72f, 0.04f, 0.04f, Palette.Iron);
        // This disc is what TopOf describes for tables and parasols: upper face at 0.76, radius
        // 0.42.
        kit.Post(0, 0.72f, 0, 0.76f, 0.42f, 0.42f, White);
        for (var i = 0; i < 3; i++)
        {
            // Three stools around the table. A step of 2.1 radians is close to a third of a turn,
            // and the 0.4 turns the whole set off the axes.
            var (sin, cos) = MathF.SinCos(i * 2.1f + 0.4f);
            kit.Post(sin * 0.75f, 0, cos * 0.75f, 0.44f, 0.03f, 0.03f, Palette.Iron);
            kit.Post(sin * 0.75f, 0.44f, cos * 0.75f, 0.48f, 0.2f, 0.2f, Palette.Timber);
            // The stool's back is a thin upright at 0.93, just outside the middle of the seat at
            // 0.75. Its section is square, so it gets by without being turned towards the table.
            kit.Box(sin * 0.93f, 0.48f, cos * 0.93f, 0.08f, 0.4f, 0.08f, Palette.Timber);
        }
    }

    /// <summary>2.4 by 1.6 m, with a border.</summary>
    private static void Rug(Kit kit, Rgb colour)
    {
        // Each sheet lies exactly on the one below, at 0.012, 0.014 and 0.016, because faces at
        // the same height would flicker through one another. The shrinking sizes leave a border of
        // 0.1 in the colour and a pale line of 0.05 inside it.
        kit.Box(0, 0, 0, 2.4f, 0.012f, 1.6f, colour);
        kit.Box(0, 0.012f, 0, 2.2f, 0.002f, 1.4f, White * 0.95f);
        kit.Box(0, 0.014f, 0, 2.1f, 0.002f, 1.3f, colour);
        foreach (var x in new[] { -0.6f, 0, 0.6f }) kit.Box(x, 0.016f, 0, 0.26f, 0.002f, 0.26f, White * 0.95f);
    }

    /// <summary>A dining table of 1.5 by 0.85 m.</summary>
    private static void Desk(Kit kit)
    {
        foreach (var x in new[] { -0.66f, 0.66f })
            foreach (var z in new[] { -0.34f, 0.34f }) kit.Post(x, 0, z, 0.71f, 0.028f, 0.04f, Palette.DarkTimber, 8);
        // The frame under the board fills 0.63 to 0.71, where the legs end too. The board on top
        // ends at 0.75, the height that TopOf reports.
        kit.Box(0, 0.63f, 0, 1.36f, 0.08f, 0.72f, Palette.Timber * 0.85f);
        kit.Box(0, 0.71f, 0, 1.5f, 0.04f, 0.85f, Palette.Timber);
    }

    private static void Chair(Kit kit, Rgb colour)
    {
        foreach (var x in new[] { -0.18f, 0.18f })
        {
            kit.Post(x, 0, 0.18f, 0.44f, 0.017f, 0.022f, Palette.DarkTimber, 6);
            // The rear legs run on past the seat to 0.92 and carry the two back slats, so the
            // chair faces ahead.
            kit.Post(x, 0, -0.18f, 0.92f, 0.02f, 0.018f, Palette.DarkTimber, 6);
        }
        kit.Box(0, 0.44f, 0, 0.42f, 0.05f, 0.42f, colour);
        foreach (var y in new[] { 0.62f, 0.8f }) kit.Box(0, y, -0.185f, 0.36f, 0.07f, 0.025f, Palette.Timber);
    }

    private static void Armchair(Kit kit, Rgb colour)
    {
        kit.Box(0, 0.1f, 0, 0.8f, 0.3f, 0.75f, colour * 0.92f);
        // The cushion is 0.54 wide because that is the space between the arms: they stand at 0.34
        // and are 0.14 wide, which puts their inner faces at 0.27.
        kit.Box(0, 0.4f, 0.06f, 0.54f, 0.1f, 0.6f, colour);
        kit.Box(0, 0.4f, -0.3f, 0.8f, 0.52f, 0.18f, colour);
        foreach (var x in new[] { -0.34f, 0.34f })
        {
            kit.Box(x, 0.4f, 0.05f, 0.14f, 0.2f, 0.66f, colour * 0.96f);
            foreach (var z in new[] { -0.3f, 0.3f }) kit.Post(x, 0, z, 0.1f, 0.02f, 0.03f, Palette.DarkTimber, 6);
        }
    }

    /// <summary>Books from the floor up, 1.1 m wide, its back to the wall.</summary>
    private static void Shelf(Kit kit, int seed)
    {
        var wood = Palette.Timber * 0.9f;
        foreach (var x in new[] { -0.55f, 0.55f }) kit.Box(x, 0, 0, 0.04f, 1.98f, 0.3f, wood);
        kit.Box(0, 0, -0.14f, 1.1f, 1.98f, 0.02f, wood * 0.85f);
        for (var board = 0; board < 6; board++)
        {
            // Boards lie 0.38 apart from 0.06 upwards, so the sixth one is at 1.96 and closes the
            // top of the case.
            var height = 0.06f + board * 0.38f;
            kit.Box(0, height, 0, 1.1f, 0.03f, 0.3f, wood);
            // The top board carries no books.
            if (board == 5) break;
            var x = -0.5f;
            // Fills the board from left to right until a book would start at 0.42 or beyond. With
            // the widest book of 0.055 the row ends before 0.475, clear of the side panel, whose
            // inner face is at 0.53.
            for (var book = 0; x < 0.42f; book++)
            {
                // Gives each book its own number for the draws. A row of 0.92 holds at most 37
                // books of the least width 0.025, fewer than the 40 numbers set aside per board,
                // so no two boards repeat the same row of draws.
                var salt = board * 40 + book;
                var width = Chance.Between(seed, salt, 0.025f, 0.055f);
                // A draw of 0.12 or less leaves the book out. The position still moves on by its
                // width, so a gap stays in the row.
                if (Chance.Of(seed, salt + 300) > 0.12f)
                {
                    // The x of a box is its middle, hence the half width. Taking 0.003 off the
                    // width keeps neighbours apart, and the height of at most 0.3 fits into the
                    // 0.35 between two boards.
                    kit.Box(
                        x + width / 2, height + 0.03f, 0,
                        width - 0.003f, Chance.Between(seed, salt + 100, 0.2f, 0.3f), 0.2f, Chance.Pick(seed, salt + 200, Palette.Coats));
                }
                x += width;
            }
        }
    }

    private static void Plant(Kit kit)
    {
        kit.Post(0, 0, 0, 0.32f, 0.13f, 0.18f, Palette.RedTiles);
        for (var i = 0; i < 9; i++)
        {
            // A turn of 2.4 radians, about 137.5 degrees, spreads the stems around the pot without
            // any two of the nine lining up.
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            // The reach runs through 0.12, 0.21 and 0.3. It is also taken off the height, so stems
            // that lean out further end lower: 0.83 for the shortest reach, 0.65 for the longest.
            var reach = 0.12f + i % 3 * 0.09f;
            kit.Beam(new(0, 0.3f, 0), new(cos * reach, 0.95f - reach, sin * reach), 0.008f, Palette.Crowns[1] * 0.7f);
            // The leaves sit 0.05 above the end of the stem and are 0.07 in half height, so they
            // hide its tip.
            kit.Ball(cos * reach, 1 - reach, sin * reach, 0.13f, 0.07f, 0.13f, Palette.Crowns[2] * 0.8f, Palette.Crowns[0], Stuff.Leaves);
        }
    }

    /// <summary>A picture of a calm sea, its middle 1.55 m up; it hangs on the wall behind it.</summary>
    private static void Frame(Kit kit, Rgb colour)
    {
        kit.Box(0, 1.2f, 0, 0.94f, 0.7f, 0.03f, Palette.DarkTimber);
        // Frame, mount, sky and sea are thin boxes one before the other. Their front faces lie at
        // 0.015, 0.018, 0.021 and 0.024, and these steps of 0.003 keep each layer visible over the
        // one behind it.
        kit.Box(0, 1.25f, 0.016f, 0.84f, 0.6f, 0.004f, White);
        kit.Box(0, 1.32f, 0.019f, 0.7f, 0.46f, 0.004f, Palette.Walls[4]);
        kit.Box(0, 1.32f, 0.022f, 0.7f, 0.17f, 0.004f, colour);
    }

    private static void Parasol(Kit kit, Rgb colour)
    {
        // A parasol is a table with its stools and a pole through the middle, which is why TopOf
        // treats both kinds alike.
        Table(kit);
        kit.Post(0, 0.7f, 0, 2.5f, 0.025f, 0.025f, White);
        const int sides = 8;
        for (var i = 0; i < sides; i++)
        {
            // The points from the kit are already in world measure, so the drop of the hem has to
            // be scaled here by hand. An even number of sides lets the two cloth colours alternate
            // right round the rim.
            Vector3 a = Rim(i), b = Rim(i + 1), top = kit.At(0, 2.72f, 0), drop = new(0, -0.16f * kit.Size, 0);
            var cloth = i % 2 == 0 ? colour : White;
            // The cloth has no thickness, so every piece is laid twice with its corners in
            // opposite order, once for each side. The underside of the roof is darker.
            kit.Shape.Fan([a, top, b], cloth);
            kit.Shape.Fan([b, top, a], cloth * 0.82f);
            kit.Shape.Quad(b + drop, b, a, a + drop, cloth * 0.95f);
            kit.Shape.Quad(a + drop, a, b, b + drop, cloth * 0.95f);
        }

        // Corner i of the canopy in world coordinates. Corner 8 is a full turn and falls on corner
        // 0, which closes the rim.
        Vector3 Rim(int i)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / sides);
            return kit.At(cos * 1.45f, 2.25f, sin * 1.45f);
        }
    }

    private static void Planter(Kit kit, Rgb colour)
    {
        kit.Post(0, 0, 0, 0.45f, 0.3f, 0.42f, Palette.RedTiles);
        kit.Ball(0, 0.78f, 0, 0.5f, 0.42f, 0.5f, Palette.Crowns[1] * 0.75f, Palette.Crowns[1], Stuff.Leaves);
        for (var i = 0; i < 7; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            kit.Ball(cos * 0.33f, 1 + i % 2 * 0.1f, sin * 0.33f, 0.09f, 0.09f, 0.09f, colour, colour);
        }
    }

    private static void Fountain(Kit kit)
    {
        // The lowest step has a radius of 2.3, the same number that Girth uses to keep feet out.
        kit.Post(0, 0, 0, 0.18f, 2.3f, 2.3f, Palette.Stone, 20);
        kit.Post(0, 0.18f, 0, 0.62f, 1.9f, 2, Palette.Stone * 1.04f, 20);
        // Water is a disc 0.01 thick laid on the solid stone below it. Its radius of 1.72 stays
        // within the 2 of the basin's upper edge, so a stone rim remains around it. The upper bowl
        // is done the same way.
        kit.Post(0, 0.62f, 0, 0.63f, 1.72f, 1.72f, Palette.Water, 20, Stuff.Water);
        kit.Post(0, 0.3f, 0, 1.5f, 0.24f, 0.17f, Palette.Stone, 10);
        kit.Post(0, 1.5f, 0, 1.72f, 0.2f, 0.72f, Palette.Stone, 16);
        kit.Post(0, 1.72f, 0, 1.73f, 0.62f, 0.62f, Palette.Water, 16, Stuff.Water);
        kit.Post(0, 1.72f, 0, 2.3f, 0.1f, 0.08f, Palette.Stone, 8);
        kit.Ball(0, 2.42f, 0, 0.2f, 0.2f, 0.2f, Palette.Iron, Palette.Stone);
    }

    private static void Cart(Kit kit, Rgb colour)
    {
        kit.Box(0, 0.55f, 0, 1.1f, 0.35f, 1.9f, colour);
        kit.Box(0, 0.48f, 0, 1.16f, 0.08f, 1.96f, Palette.DarkTimber);
        // Wheels are 0.08 thick and stand at 0.62, so their inner faces touch the frame, which is
        // 0.58 to each side. Height and radius are both 0.5, which sets them on the ground.
        foreach (var x in new[] { -0.62f, 0.62f }) kit.Wheel(x, 0.5f, 0.1f, 0.5f, Palette.DarkTimber);
        // The two shafts begin at 0.85, a little inside the body that ends at 0.95, and reach
        // forward to 2.15.
        foreach (var x in new[] { -0.4f, 0.4f }) kit.Box(x, 0.5f, 1.5f, 0.06f, 0.06f, 1.3f, Palette.DarkTimber);
    }

    private static void Sign(Kit kit, Rgb colour)
    {
        kit.Post(0, 0, 0, 2.6f, 0.04f, 0.04f, Palette.Iron);
        // The boards point to opposite sides at different heights. Each is set off by 0.42 and is
        // 0.85 wide, so it just reaches the middle of the post.
        kit.Box(0.42f, 2.15f, 0, 0.85f, 0.24f, 0.05f, colour);
        kit.Box(-0.42f, 1.85f, 0, 0.85f, 0.24f, 0.05f, White);
    }

    private static void Buoy(Kit kit, Rgb colour)
    {
        // Starts 0.3 below the foot, so the float dips under the surface when the foot is at water
        // level.
        kit.Post(0, -0.3f, 0, 0.5f, 0.7f, 0.6f, colour, 12);
        kit.Post(0, 0.5f, 0, 1.9f, 0.45f, 0.1f, colour, 8);
        kit.Ball(0, 2.05f, 0, 0.18f, 0.18f, 0.18f, White, White);
    }

    private static void Crane(Kit kit)
    {
        var timber = Palette.DarkTimber;
        kit.Box(0, 0, 0, 2.6f, 0.4f, 2.6f, Palette.DarkStone);
        kit.Box(0, 0.4f, 0, 1.9f, 3.6f, 1.9f, Palette.Timber * 0.9f);
        kit.Box(0, 4, 0, 2.3f, 0.2f, 2.3f, timber);
        kit.Roof(0, 4.2f, 0, 2.5f, 1.6f, 2.5f, Palette.Slate);
        // Jib and stay end in the same point, 7.4 up and 4.6 ahead; move one and the other must
        // follow. The rope hangs from just short of it down to 2.6, the upper face of the block
        // below.
        kit.Beam(new(0, 3.2f, 0.6f), new(0, 7.4f, 4.6f), 0.16f, timber);
        kit.Beam(new(0, 5, 0.2f), new(0, 7.4f, 4.6f), 0.07f, timber);
        kit.Beam(new(0, 7.3f, 4.5f), new(0, 2.6f, 4.5f), 0.02f, Palette.Iron);
        kit.Box(0, 2.3f, 4.5f, 0.3f, 0.3f, 0.3f, Palette.Iron);
    }

    /// <summary>A rowing or fishing boat of about five metres.</summary>
    private static void Boat(Kit kit, Rgb colour)
    {
        kit.Hull(5, 1.8f, 0.75f, colour, White, Palette.Timber);
        // The size also decides the type: below 1.15 it is an open boat with two thwarts, from
        // there on one with a cabin and a mast.
        if (kit.Size < 1.15f)
        {
            foreach (var z in new[] { -1f, 0.5f }) kit.Box(0, 0.36f, z, 1.5f, 0.06f, 0.3f, Palette.Timber);
            return;
        }
        kit.Box(0, 0.4f, -0.5f, 1, 1.2f, 1.3f, White);
        // The glass is wider than the cabin but shorter, so it shows along the sides while front
        // and back stay white.
        kit.Box(0, 1.15f, -0.5f, 1.03f, 0.3f, 1.2f, Palette.Pane, Stuff.Glass);
        kit.Box(0, 1.6f, -0.5f, 1.2f, 0.08f, 1.5f, colour);
        kit.Beam(new(0, 0.5f, 0.9f), new(0, 4, 0.8f), 0.045f, Palette.Timber);
        kit.Beam(new(0, 3.8f, 0.8f), new(0, 0.8f, 2.3f), 0.012f, Palette.Iron);
        kit.Beam(new(0, 3.8f, 0.8f), new(0, 0.8f, -2.2f), 0.012f, Palette.Iron);
    }

    /// <summary>A two-masted coaster of about eighteen metres, sails furled.</summary>
    private static void Ship(Kit kit, Rgb colour)
    {
        kit.Hull(18, 4.8f, 2.1f, colour, White, Palette.Timber);
        kit.Box(0, 1.1f, -5.6f, 2.8f, 1.5f, 3, White);
        kit.Box(0, 2.6f, -5.6f, 3.1f, 0.12f, 3.3f, Palette.DarkTimber);
        kit.Box(0, 1.1f, 0.6f, 2, 0.6f, 3, Palette.Timber);
        // The hull ends 9 ahead of the middle, so this spar juts out 3.4 beyond the bow. The stays
        // further down are fastened to it.
        kit.Beam(new(0, 1.7f, 8.2f), new(0, 3, 12.4f), 0.11f, Palette.Timber);
        // The fore mast and the lower one behind it. Spars, furled sail and shrouds are placed
        // from the mast's own z and height, so they move along with it.
        foreach (var (z, height) in new[] { (3.6f, 15.5f), (-3f, 13.5f) })
        {
            kit.Beam(new(0, 0.6f, z), new(0, height, z - 0.4f), 0.15f, Palette.Timber);
            kit.Beam(new(0, 3, z - 0.2f), new(0, 3.5f, z - 5.2f), 0.09f, Palette.Timber);
            kit.Beam(new(0, 3.2f, z - 0.4f), new(0, 3.66f, z - 4.9f), 0.2f, Rgb.Parse("#E8DCC0"));
            foreach (var x in new[] { -2.1f, 2.1f })
            {
                // Two shrouds a side run from the hull's edge to 82 percent of the mast's height,
                // 12.71 on the fore mast.
                foreach (var back in new[] { 0.3f, 1.1f }) kit.Beam(new(x, 1.9f, z - back), new(0, height * 0.82f, z - 0.3f), 0.018f, Palette.Iron);
            }
        }
        // These stays and the flag have fixed coordinates that fit the masts as given above; they
        // do not follow a change to the list of masts.
        kit.Beam(new(0, 15, 3.2f), new(0, 3, 12.3f), 0.018f, Palette.Iron);
        kit.Beam(new(0, 12, 3.3f), new(0, 2.6f, 10.6f), 0.018f, Palette.Iron);
        kit.Beam(new(0, 14.6f, 3.2f), new(0, 13, -3.3f), 0.016f, Palette.Iron);
        kit.Box(0, 15.5f, 2.85f, 0.02f, 0.5f, 0.8f, Rgb.Parse("#C8431F"));
    }

    /// <summary>Builds in the axes of one thing: x to its right, z ahead.</summary>
    private readonly struct Kit(Shape shape, Vector3 foot, float heading, float size)
    {
        /// <summary>
        /// The heading is in degrees. At 0 right is +X and ahead is +Z; at 90 ahead is +X and right
        /// is -Z. The thing turns about the upright only.
        /// </summary>
        private readonly Vector3 right = new(MathF.Cos(heading * MathF.PI / 180), 0, -MathF.Sin(heading * MathF.PI / 180));
        private readonly Vector3 ahead = new(MathF.Sin(heading * MathF.PI / 180), 0, MathF.Cos(heading * MathF.PI / 180));

        public Shape Shape { get; } = shape;
        public float Size { get; } = size;

        /// <summary>
        /// The one way from own axes to the world: turn, scale, then move to the foot. The foot
        /// itself is not scaled, so a prop grows from where it stands.
        /// </summary>
        public Vector3 At(float x, float y, float z) => foot + (right * x + Vector3.UnitY * y + ahead * z) * Size;

        public void Box(float x, float y, float z, float width, float height, float length, Rgb colour, Stuff stuff = Stuff.Matte) =>
            Shape.Box(At(x, y, z), new Vector3(width, height, length) * Size, heading, colour, stuff);

        /// <summary>
        /// Here top is a height above the foot and not a length: a post from 0.42 to 0.84 is 0.42
        /// tall. The radii below and above belong to its lower and upper ends.
        /// </summary>
        public void Post(float x, float y, float z, float top, float below, float above, Rgb colour, int sides = 10, Stuff stuff = Stuff.Matte) =>
            Shape.Post(At(x, y, z), At(x, top, z), below * Size, above * Size, sides, colour, stuff);

        public void Beam(Vector3 from, Vector3 to, float radius, Rgb colour) =>
            Shape.Post(At(from.X, from.Y, from.Z), At(to.X, to.Y, to.Z), radius * Size, radius * Size, 5, colour);

        public void Ball(float x, float y, float z, float rx, float ry, float rz, Rgb below, Rgb above, Stuff stuff = Stuff.Matte) =>
            Shape.Ball(At(x, y, z), new Vector3(rx, ry, rz) * Size, 4, below, above, stuff);

        /// <summary>
        /// A short post lying along x, 0.04 to either side of the given middle.
        /// </summary>
        public void Wheel(float x, float y, float z, float radius, Rgb colour) =>
            Shape.Post(At(x - 0.04f, y, z), At(x + 0.04f, y, z), radius * Size, radius * Size, 14, colour);

        public void Roof(float x, float y, float z, float width, float height, float length, Rgb colour)
        {
            var peak = At(x, y + height, z);
            Vector3[] rim =
            [
                At(x - width / 2, y, z - length / 2), At(x + width / 2, y, z - length / 2),
                At(x + width / 2, y, z + length / 2), At(x - width / 2, y, z + length / 2),
            ];
            // Four triangles from the eaves to the peak. The order corner, peak, next corner makes
            // them face outwards, and the remainder leads from the last corner back to the first.
            for (var i = 0; i < 4; i++) Shape.Fan([rim[i], peak, rim[(i + 1) % 4]], colour, Stuff.Tiles);
        }

        /// <summary>A hull with a pointed bow; its waterline lies at the foot.</summary>
        public void Hull(float length, float width, float side, Rgb colour, Rgb rail, Rgb deck)
        {
            // Local functions in a struct may not use its instance members, so Rib works on this
            // copy.
            var kit = this;
            const int parts = 12;
            var deckHeight = side * 0.5f;
            // Goes from stern to bow in slices, each between the shares a and b of the length.
            // Every slice gets outer side, rail and inner side for both hands, then a strip of
            // deck.
            for (var i = 0; i < parts; i++)
            {
                float a = i / (float)parts, b = (i + 1) / (float)parts;
                foreach (var hand in new[] { -1, 1 })
                {
                    Vector3 footA = Rib(a, hand, -side * 0.35f, 0.55f), footB = Rib(b, hand, -side * 0.35f, 0.55f);
                    Vector3 topA = Rib(a, hand, Sheer(a), 1), topB = Rib(b, hand, Sheer(b), 1);
                    Vector3 railA = Rib(a, hand, Sheer(a) + side * 0.12f, 1), railB = Rib(b, hand, Sheer(b) + side * 0.12f, 1);
                    // The inner wall starts at 0.94 of the width, while the deck reaches to 0.95,
                    // so the two overlap and no slit opens between them.
                    Vector3 floorA = Rib(a, hand, deckHeight, 0.94f), floorB = Rib(b, hand, deckHeight, 0.94f);
                    Side(hand, footA, topA, topB, footB, colour);
                    Side(hand, topA, railA, railB, topB, rail);
                    // The hand is turned round here so that the inner wall faces the deck.
                    Side(-hand, floorA, railA, railB, floorB, rail * 0.9f);
                }
                Shape.Quad(Rib(a, -1, deckHeight, 0.95f), Rib(b, -1, deckHeight, 0.95f), Rib(b, 1, deckHeight, 0.95f), Rib(a, 1, deckHeight, 0.95f), deck, Stuff.Planks);
            }
            // The stern is still 0.74 of the full width and needs this closing piece. The bow
            // needs none, as its width runs out to 0.
            Shape.Quad(
                Rib(0, -1, -side * 0.35f, 0.55f), Rib(0, -1, Sheer(0) + side * 0.12f, 1),
                Rib(0, 1, Sheer(0) + side * 0.12f, 1), Rib(0, 1, -side * 0.35f, 0.55f), colour);
            return;

            // Height of the upper edge, lowest at 0.4 of the length with 0.78 of the side. It
            // rises to 1.02 at the stern and 1.32 at the bow.
            float Sheer(float share) => side * (0.78f + 1.5f * (share - 0.4f) * (share - 0.4f));

            // A point on the hull at a share of its length. The width grows from 0.74 at the stern
            // to full at 0.45, then falls along a curve to 0: at 0.725, halfway to the bow, it is
            // still about 0.8.
            Vector3 Rib(float share, int hand, float height, float spread)
            {
                var towardsBow = Math.Max(0, (share - 0.45f) / 0.55f);
                var fullness = share < 0.45f ? 0.74f + 0.26f * (share / 0.45f) : 1 - MathF.Pow(towardsBow, 2.3f);
                return kit.At(hand * width / 2 * spread * fullness, height, (share - 0.5f) * length);
            }
        }

        /// <summary>
        /// Mirroring a piece to the other hand would turn its face inwards, so the corners are
        /// given in reverse order there.
        /// </summary>
        private void Side(int hand, Vector3 a, Vector3 b, Vector3 c, Vector3 d, Rgb colour)
        {
            if (hand > 0) Shape.Quad(a, b, c, d, colour);
            else Shape.Quad(d, c, b, a, colour);
        }
    }
}
