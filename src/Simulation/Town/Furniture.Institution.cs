/*
 * Puts together furnishings from simple solids in the kit's own coordinates: x across, y up from
 * the floor, z towards the front. Each method adds one piece around the origin and keeps no state.
 * Parts are stacked by giving one the height at which the one below ends, so a changed height has
 * to be carried through all that rests on it. A box starts at its y and has a height, whereas a
 * post is given the y at which it ends.
 */
using System.Numerics;

namespace Lumavo.Simulation.Town;

// What stands in large old houses: laundry, kitchen, dormitory, and the exhibition that has moved in since.
public static partial class Furniture
{
    private static readonly Rgb Copper = Rgb.Parse("#B5713F"), Enamel = Rgb.Parse("#E4E8E6"), Linen = Rgb.Parse("#EFEBE0"), Blanket = Rgb.Parse("#7C8B93");

    /// <summary>A bench to sit down before a picture: a thick plank on two dark legs.</summary>
    private static void Seat(Kit kit)
    {
        foreach (var x in new[] { -0.55f, 0.55f }) kit.Box(x, 0, 0, 0.14f, 0.4f, 0.34f, Palette.Iron);
        kit.Box(0, 0.4f, 0, 1.6f, 0.07f, 0.46f, Rgb.Parse("#A0693F"));
    }

    /// <summary>A white plinth with something small under glass; only the edges of the glass are seen.</summary>
    private static void Showcase(Kit kit, Rgb colour)
    {
        // The heights build on each other: 0.06 and 0.9 make 0.96, where the cushion and the glass
        // case begin, and the cushion's 0.05 puts the small thing at 1.01.
        kit.Box(0, 0, 0, 0.56f, 0.06f, 0.56f, Palette.Stone);
        kit.Box(0, 0.06f, 0, 0.6f, 0.9f, 0.6f, White);
        kit.Box(0, 0.96f, 0, 0.3f, 0.05f, 0.3f, Palette.DarkTimber);
        kit.Post(0, 1.01f, 0, 1.13f, 0.1f, 0.07f, colour, 16);
        kit.Ball(0, 1.18f, 0, 0.06f, 0.06f, 0.06f, Palette.Lamplight, Palette.Lamplight);
        // Half the width of the case; at 0.28 its edges stay just inside the plinth, which reaches
        // 0.3.
        const float half = 0.28f, thin = 0.012f;
        foreach (var x in new[] { -half, half })
            foreach (var z in new[] { -half, half }) kit.Box(x, 0.96f, z, thin, 0.46f, thin, Palette.Pane);
        // Each pass lays two rods, one along z and one along x, so two passes close the square on
        // top of the uprights.
        foreach (var side in new[] { -half, half })
        {
            kit.Box(side, 1.42f, 0, thin, thin, 2 * half, Palette.Pane);
            kit.Box(0, 1.42f, side, 2 * half, thin, thin, Palette.Pane);
        }
    }

    /// <summary>An iron bed, made so straight that a ruler was used; its head at the back.</summary>
    private static void Bed(Kit kit, Rgb colour)
    {
        foreach (var (z, height) in new[] { (-0.95f, 1.02f), (0.95f, 0.76f) })
        {
            foreach (var x in new[] { -0.42f, 0.42f }) kit.Post(x, 0, z, height, 0.022f, 0.022f, Palette.Iron, 8);
            // The bars end 0.03 m below the post tops, inside the rail, which spans 0.04 to 0.01 m
            // below them.
            foreach (var x in new[] { -0.21f, 0, 0.21f }) kit.Post(x, 0.35f, z, height - 0.03f, 0.01f, 0.01f, Palette.Iron, 6);
            kit.Box(0, height - 0.04f, z, 0.86f, 0.03f, 0.03f, Palette.Iron);
        }
        kit.Box(0, 0.32f, 0, 0.86f, 0.05f, 1.88f, Palette.Iron);
        kit.Box(0, 0.37f, 0, 0.84f, 0.15f, 1.84f, Linen);
        // Begins inside the mattress, which ends at 0.52, and comes out 0.025 m above it. It is
        // 0.04 m wider, so it also shows at the sides.
        kit.Box(0, 0.4f, 0.25f, 0.88f, 0.145f, 1.36f, colour.Mix(Blanket, 0.55f));
        kit.Box(0, 0.545f, -0.36f, 0.88f, 0.012f, 0.2f, Linen);
        kit.Box(0, 0.52f, -0.7f, 0.62f, 0.1f, 0.36f, White);
    }

    /// <summary>Three basins in a row, each with a tap and a towel.</summary>
    private static void Washbasins(Kit kit)
    {
        kit.Box(0, 1.02f, -0.24f, 2.1f, 0.42f, 0.02f, Palette.Tiles * 1.05f);
        kit.Box(0, 0.74f, 0, 2.1f, 0.05f, 0.5f, Enamel);
        foreach (var x in new[] { -0.7f, 0, 0.7f })
        {
            kit.Post(x, 0.6f, 0.02f, 0.8f, 0.14f, 0.22f, Enamel, 16);
            // A disc 3 mm thick on the bowl's upper end; with radius 0.18 against 0.22 it leaves a
            // rim of enamel.
            kit.Post(x, 0.8f, 0.02f, 0.803f, 0.18f, 0.18f, Palette.Pane, 16);
            kit.Post(x, 0, -0.1f, 0.6f, 0.03f, 0.03f, Palette.Iron, 8);
            kit.Beam(new(x, 1.06f, -0.22f), new(x, 1.02f, -0.06f), 0.014f, Copper);
            kit.Box(x + 0.3f, 0.46f, 0.25f, 0.2f, 0.34f, 0.015f, Linen);
        }
    }

    private static void Tub(Kit kit)
    {
        kit.Post(0, 0.12f, 0, 0.66f, 0.36f, 0.46f, Palette.Timber, 18);
        // The hoops widen with the tub and stay outside it: at y 0.2 their radius is about 0.409
        // against the tub's 0.375, at 0.54 about 0.450 against 0.438.
        foreach (var y in new[] { 0.2f, 0.54f }) kit.Post(0, y, 0, y + 0.04f, 0.385f + y * 0.12f, 0.39f + y * 0.12f, Palette.Iron, 18);
        kit.Post(0, 0.66f, 0, 0.665f, 0.42f, 0.42f, Palette.Water, 18, Stuff.Water);
        kit.Beam(new(0.3f, 0.3f, 0.2f), new(0.12f, 1.06f, -0.1f), 0.016f, Palette.Timber);
        kit.Box(-0.1f, 0.5f, 0.1f, 0.34f, 0.34f, 0.03f, Palette.Pane);
        foreach (var x in new[] { -0.26f, 0.26f }) kit.Box(x, 0, 0, 0.1f, 0.14f, 0.6f, Palette.DarkTimber);
    }

    /// <summary>Sheets on two lines, 3 m long.</summary>
    private static void Washing(Kit kit, int seed)
    {
        foreach (var z in new[] { -0.3f, 0.3f })
        {
            kit.Beam(new(-1.6f, 2.25f, z), new(1.6f, 2.25f, z), 0.008f, Palette.Iron);
            var x = -1.45f;
            // The position ends the loop, not the count. With widths of 0.35 to 0.8 and the gap of
            // 0.08, three to six sheets hang on each line.
            for (var i = 0; x < 1.1f; i++)
            {
                // Keeps the draws apart: the second line starts at 50, and height and shade add
                // 100 and 200. With so few sheets no two numbers meet, so the sizes do not repeat
                // each other.
                var salt = i + (z > 0 ? 50 : 0);
                var width = Chance.Between(seed, salt, 0.35f, 0.8f);
                var height = Chance.Between(seed, salt + 100, 0.6f, 1.15f);
                // Here x is the sheet's left edge, while the box wants its middle. Taking the
                // height off 2.25 keeps the upper edge on the line, however long the sheet is.
                kit.Box(x + width / 2, 2.25f - height, z, width, height, 0.012f, Linen * Chance.Between(seed, salt + 200, 0.92f, 1.02f));
                x += width + 0.08f;
            }
        }
        foreach (var x in new[] { -1.6f, 1.6f })
        {
            kit.Post(x, 0, 0, 2.3f, 0.03f, 0.03f, Palette.DarkTimber, 8);
            // Spans 2.22 to 2.27 and so holds the lines at 2.25; at 0.8 long it reaches past both
            // of them.
            kit.Box(x, 2.22f, 0, 0.05f, 0.05f, 0.8f, Palette.DarkTimber);
            kit.Box(x, 0, 0, 0.07f, 0.05f, 0.7f, Palette.DarkTimber);
        }
    }

    /// <summary>Two rollers, a wheel, and a great deal of strength.</summary>
    private static void Mangle(Kit kit, Rgb colour)
    {
        foreach (var x in new[] { -0.7f, 0.7f })
        {
            kit.Box(x, 0, 0, 0.08f, 1.25f, 0.5f, colour.Mix(Palette.Iron, 0.5f));
            kit.Box(x, 0, 0, 0.12f, 0.08f, 0.8f, Palette.Iron);
        }
        // These lie along x, so they go straight to the shape between two points. At converts the
        // points, but the radii must be scaled by Size here. Centres 0.24 m apart with radii of
        // 0.11 leave 0.02 m between the rollers.
        foreach (var y in new[] { 0.84f, 1.08f }) kit.Shape.Post(kit.At(-0.66f, y, 0), kit.At(0.66f, y, 0), 0.11f * kit.Size, 0.11f * kit.Size, 16, Palette.Timber);
        kit.Box(0, 0.7f, 0.42f, 1.3f, 0.03f, 0.42f, Palette.Timber);
        kit.Box(0, 0.73f, 0.34f, 0.9f, 0.02f, 0.5f, Linen);
        kit.Wheel(0.82f, 0.94f, 0, 0.36f, Palette.Iron);
        kit.Beam(new(0.86f, 1.18f, 0.16f), new(1.02f, 1.18f, 0.16f), 0.018f, Palette.Timber);
    }

    /// <summary>A padded table with a heavy iron, and what is done already.</summary>
    private static void Ironing(Kit kit)
    {
        foreach (var x in new[] { -0.6f, 0.6f })
            foreach (var z in new[] { -0.26f, 0.26f }) kit.Post(x, 0, z, 0.82f, 0.03f, 0.03f, Palette.DarkTimber, 8);
        kit.Box(0, 0.8f, 0, 1.5f, 0.07f, 0.72f, Linen);
        kit.Box(0.2f, 0.87f, 0.05f, 0.13f, 0.07f, 0.24f, Palette.Iron);
        kit.Beam(new(0.2f, 1.0f, -0.05f), new(0.2f, 1.0f, 0.14f), 0.018f, Palette.DarkTimber);
        // The two holders start 0.01 m inside the iron, which ends at 0.94, and reach up to the
        // handle at 1.0.
        foreach (var z in new[] { -0.04f, 0.13f }) kit.Post(0.2f, 0.93f, z, 1.0f, 0.008f, 0.008f, Palette.Iron, 6);
        // Layers of 0.03 m at steps of 0.035 leave a thin gap, and the alternating shade helps to
        // tell them apart.
        for (var i = 0; i < 6; i++) kit.Box(-0.5f, 0.87f + i * 0.035f, 0, 0.34f, 0.03f, 0.28f, Linen * (i % 2 == 0 ? 1 : 0.93f));
    }

    /// <summary>Soup for a hundred and twenty, in copper.</summary>
    private static void Cauldron(Kit kit)
    {
        kit.Post(0, 0, 0, 0.5f, 0.46f, 0.46f, Palette.DarkStone, 18);
        kit.Post(0, 0.5f, 0, 0.92f, 0.5f, 0.54f, Copper, 20);
        kit.Post(0, 0.92f, 0, 0.96f, 0.57f, 0.57f, Copper * 0.85f, 20);
        // Centred on the rim's upper edge, so only the upper half shows as a lid. It peaks at
        // 1.13, and the knob starts at 1.1 to leave no gap.
        kit.Ball(0, 0.96f, 0, 0.54f, 0.17f, 0.54f, Copper, Copper * 1.15f);
        kit.Post(0, 1.1f, 0, 1.18f, 0.03f, 0.05f, Palette.DarkTimber, 10);
        kit.Post(0.4f, 0.2f, 0.42f, 0.3f, 0.03f, 0.03f, Palette.Iron, 8);
    }

    private static void Stove(Kit kit)
    {
        kit.Box(0, 0, 0, 1.7f, 0.1f, 0.8f, Palette.DarkStone);
        kit.Box(0, 0.1f, 0, 1.8f, 0.72f, 0.86f, Palette.Iron * 1.25f);
        kit.Box(0, 0.82f, 0, 1.9f, 0.05f, 0.94f, Palette.Iron);
        foreach (var x in new[] { -0.55f, 0, 0.55f })
        {
            // The body's front is at 0.43, so the door stands out 0.015 m; the handle in the next
            // line lies further forward still.
            kit.Box(x, 0.24f, 0.435f, 0.44f, 0.36f, 0.02f, Enamel);
            kit.Box(x, 0.52f, 0.46f, 0.24f, 0.025f, 0.025f, Copper);
            kit.Post(x, 0.87f, 0, 0.88f, 0.17f, 0.17f, Palette.Iron * 1.3f, 14);
        }
        // The pots stand on the outer plates, which end at 0.88; the middle one stays empty.
        kit.Post(-0.55f, 0.88f, 0, 1.14f, 0.17f, 0.17f, Copper, 16);
        kit.Post(0.55f, 0.88f, 0, 1.04f, 0.15f, 0.15f, Enamel, 16);
        kit.Post(0.7f, 0.87f, -0.34f, 3.3f, 0.08f, 0.08f, Palette.Iron, 10);
    }

    /// <summary>A scrubbed table with bowls, and a knife for each place.</summary>
    private static void Worktop(Kit kit)
    {
        foreach (var x in new[] { -0.95f, 0.95f })
            foreach (var z in new[] { -0.32f, 0.32f }) kit.Box(x, 0, z, 0.08f, 0.8f, 0.08f, Palette.Timber * 0.8f);
        kit.Box(0, 0.8f, 0, 2.1f, 0.06f, 0.82f, Palette.Timber * 1.05f);
        foreach (var x in new[] { -0.65f, 0.05f, 0.7f })
        {
            kit.Post(x, 0.86f, 0, 0.97f, 0.1f, 0.17f, Enamel, 16);
            // Centred at the bowl's rim, so its upper half shows as a heap.
            kit.Ball(x, 0.97f, 0, 0.14f, 0.06f, 0.14f, Rgb.Parse("#C9A25C"), Rgb.Parse("#DDBE7C"));
            // Lifted 2 mm off the table top at 0.86, so that no two faces share a plane.
            kit.Box(x + 0.26f, 0.862f, 0.18f, 0.02f, 0.008f, 0.2f, Palette.Iron);
        }
    }

    /// <summary>Narrow doors with a number each, its back to the wall.</summary>
    private static void Cupboard(Kit kit, Rgb colour)
    {
        var paint = colour.Mix(Palette.Slate, 0.35f);
        kit.Box(0, 0, 0, 1.6f, 1.95f, 0.42f, paint);
        for (var i = 0; i < 4; i++)
        {
            // Four doors at steps of 0.4 fill the width of 1.6, with centres from -0.6 to 0.6; at
            // 0.37 wide they leave gaps of 0.03.
            var x = -0.6f + i * 0.4f;
            kit.Box(x, 0.1f, 0.215f, 0.37f, 1.76f, 0.015f, paint * 1.12f);
            // Each layer lies further forward, or the one behind would hide it: body to 0.21, door
            // to 0.2225, plate to 0.228, handle to 0.245.
            kit.Box(x, 1.55f, 0.225f, 0.09f, 0.06f, 0.006f, White);
            kit.Box(x + 0.13f, 0.98f, 0.235f, 0.018f, 0.1f, 0.02f, Palette.Iron);
        }
    }

    private static void Radiator(Kit kit)
    {
        for (var i = 0; i < 12; i++) kit.Box(-0.55f + i * 0.1f, 0.1f, 0, 0.07f, 0.56f, 0.12f, White);
        // Thinner than the ribs, so the pipes show only in the gaps of 0.03 m and at the ends.
        foreach (var y in new[] { 0.14f, 0.58f }) kit.Box(0, y, 0, 1.2f, 0.04f, 0.05f, White * 0.96f);
    }

    /// <summary>Hangs from the ceiling of a high room.</summary>
    private static void Pendant(Kit kit, Rgb colour)
    {
        // The heights count from the floor, not from the ceiling: the cord ends at 3.6, so a room
        // of another height needs another number here.
        kit.Post(0, 2.72f, 0, 3.6f, 0.008f, 0.008f, Palette.Iron, 6);
        kit.Post(0, 2.5f, 0, 2.72f, 0.27f, 0.05f, colour, 20);
        // Centred just below the shade's edge at 2.5, so that the lower half looks out.
        kit.Ball(0, 2.49f, 0, 0.11f, 0.09f, 0.11f, Palette.Lamplight, Palette.Lamplight, Stuff.Light);
    }
}
