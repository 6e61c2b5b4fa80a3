/*
 * Fills the openings that the storey code leaves in a wall, with a window or with the front door.
 * Both forms branch on fine: the coarse one is a few flat panels and returns early, the fine one
 * adds depth, frames and trim. Chance details take the house's seed and a key made from the
 * position, so windows of one house can differ.
 */
using System.Numerics;

namespace Lumavo.Simulation.Town;

public sealed partial class House
{
    private void BuildWindow(Facade facade, float left, float bottom, float right, float top, bool street)
    {
        var glass = Palette.Pane * Chance.Between(seed, (int)(left * 17 + bottom * 31), 0.86f, 1.1f);
        if (!fine)
        {
            facade.Ring(left, bottom, right, top, 0.1f, trim);
            facade.Panel(left + 0.1f, bottom + 0.1f, right - 0.1f, top - 0.1f, glass, Stuff.Glass);
            return;
        }
        facade.Reveal(left, bottom, right, top, Depth, trim);
        facade.Ring(left, bottom, right, top, 0.075f, Palette.Frame, -Depth);
        // Its edges lie behind the frame, so that nobody looks through between them from below.
        facade.Panel(left + 0.03f, bottom + 0.03f, right - 0.03f, top - 0.03f, glass, Stuff.Glass, -Depth - 0.02f);
        var middle = (left + right) / 2;
        var bar = bottom + (top - bottom) * 0.64f;
        // The bars lie 0.01 in front of the frame and 0.03 in front of the glass, so that no two
        // layers share a plane.
        facade.Panel(middle - 0.025f, bottom + 0.07f, middle + 0.025f, top - 0.07f, Palette.Frame, outwards: -Depth + 0.01f);
        facade.Panel(left + 0.07f, bar - 0.022f, right - 0.07f, bar + 0.022f, Palette.Frame, outwards: -Depth + 0.01f);
        // Windows away from the street end here, without sill, lintel, shutters or flowers.
        if (!street) return;
        facade.Block(left - 0.08f, bottom - 0.09f, right + 0.08f, bottom, 0.1f, trim);
        facade.Block(left - 0.07f, top, right + 0.07f, top + 0.13f, 0.035f, trim);
        if (shutters)
        {
            facade.Block(left - 0.5f, bottom, left - 0.08f, top, 0.04f, accent);
            facade.Block(right + 0.08f, bottom, right + 0.5f, top, 0.04f, accent);
        }
        else if (bottom > 2 && Chance.Of(seed, (int)(left * 7 + bottom * 3)) < 0.1f)
        {
            BuildFlowers(facade, left, right, bottom);
        }
    }

    private void BuildFlowers(Facade facade, float left, float right, float bottom)
    {
        facade.Block(left, bottom, right, bottom + 0.16f, 0.22f, Palette.DarkTimber);
        // Plants stand 0.2 apart: a window 1.1 wide gets five, from 0.12 to 0.92. Times 50,
        // neighbouring positions give keys about 10 apart, so each plant draws its own bloom.
        for (var s = left + 0.12f; s < right - 0.05f; s += 0.2f)
        {
            var bloom = Chance.Pick(seed, (int)(s * 50), Palette.Awnings);
            shape.Ball(facade.At(s, bottom + 0.24f, 0.14f), new Vector3(0.13f, 0.12f, 0.12f), 3, Palette.Crowns[0], bloom);
        }
    }

    private void BuildDoor(Facade facade, float middle, float width, float sill, float head, Rgb paint)
    {
        const float half = 0.52f;
        // At least 2.4, so that the pane above the crossbar, which ends at 2.12, keeps some height
        // under a low head.
        var top = Math.Max(head, 2.4f);
        facade.Panel(middle - width / 2, sill, middle - half, head, paint);
        facade.Panel(middle + half, sill, middle + width / 2, head, paint);
        if (!fine)
        {
            facade.Panel(middle - half, 0, middle + half, head, accent, outwards: 0.06f);
            return;
        }
        facade.Block(middle - half - 0.13f, 0, middle - half, top + 0.04f, 0.09f, trim);
        facade.Block(middle + half, 0, middle + half + 0.13f, top + 0.04f, 0.09f, trim);
        facade.Block(middle - half - 0.2f, top, middle + half + 0.2f, top + 0.17f, 0.16f, trim);
        // Leaf, coffers and handle use depths of 0.055, 0.06 and 0.11, each in front of the one
        // before. The leaf starts at 0.14, where the doorstep ends.
        facade.Panel(middle - half, 0.14f, middle + half, 2.05f, accent, outwards: 0.055f);
        facade.Panel(middle - half, 2.05f, middle + half, 2.12f, trim, outwards: 0.07f);
        facade.Panel(middle - half, 2.12f, middle + half, top, Palette.Pane, Stuff.Glass, 0.055f);
        foreach (var (bottom, upper) in new[] { (0.3f, 0.95f), (1.08f, 1.9f) })
        {
            facade.Panel(middle - half + 0.12f, bottom, middle - 0.05f, upper, accent * 0.82f, outwards: 0.06f);
            facade.Panel(middle + 0.05f, bottom, middle + half - 0.12f, upper, accent * 0.82f, outwards: 0.06f);
        }
        facade.Block(middle + half - 0.1f, 1.0f, middle + half - 0.05f, 1.12f, 0.11f, Rgb.Parse("#D9B866"));
        facade.Block(middle - half - 0.2f, -0.2f, middle + half + 0.2f, 0.14f, 0.42f, Palette.Stone);
    }
}
