/*
 * Replaces the ground floor of the front with a shop: a door at one end, a wide window beside it
 * and a sign board above. BuildShop works out the layout once and hands the window's ends to
 * BuildDisplay and BuildAwning, which run only in the fine form. It brings its own door, so
 * BuildDoor is not used on that floor.
 */
using System.Numerics;

namespace Lumavo.Simulation.Town;

public sealed partial class House
{
    private void BuildShop(Facade facade, float top)
    {
        var colour = Chance.Pick(seed, 11, Palette.Awnings);
        var board = accent.Mix(wall, 0.15f);
        // On a facade 8 long, a door at the left takes 0.45 to 1.55 and the window 1.9 to 7.55; at
        // the right the door takes 6.45 to 7.55 and the window 0.45 to 6.1.
        var doorLeft = Chance.Of(seed, 12) < 0.5f ? 0.45f : facade.Length - 1.55f;
        float left = doorLeft < 1 ? doorLeft + 1.45f : 0.45f, right = doorLeft < 1 ? facade.Length - 0.45f : doorLeft - 0.35f;
        var glassTop = Math.Min(2.45f, top - 0.75f);

        facade.Panel(0, glassTop, facade.Length, top, wall);
        facade.Panel(0, 0, facade.Length, 0.6f, board * 0.8f);
        facade.Panel(0, 0.6f, Math.Min(left, doorLeft), glassTop, board);
        facade.Panel(Math.Max(right, doorLeft + 1.1f), 0.6f, facade.Length, glassTop, board);
        // Min and Max let the same three board panels serve both layouts. This one closes the pier
        // between door and window, 1.55 to 1.9 with the door at the left.
        facade.Panel(Math.Min(right, doorLeft + 1.1f), 0.6f, Math.Max(left, doorLeft), glassTop, board);

        // The glass is set back only in the fine form, because only that form builds the reveal
        // closing the gap around it.
        facade.Panel(left, 0.6f, right, glassTop, Palette.Pane * 1.1f, Stuff.Glass, fine ? -0.08f : 0);
        facade.Panel(doorLeft, 0.05f, doorLeft + 1.1f, glassTop, accent, outwards: 0.02f);
        facade.Panel(doorLeft + 0.18f, 0.85f, doorLeft + 0.92f, glassTop - 0.2f, Palette.Pane, Stuff.Glass, 0.03f);
        if (!fine)
        {
            facade.Panel(0.2f, glassTop + 0.1f, facade.Length - 0.2f, top - 0.2f, board, outwards: 0.05f);
            return;
        }
        facade.Reveal(left, 0.6f, right, glassTop, 0.08f, board);
        // A window 5.65 wide gets four panes and so three bars; the loop starts at 1 because the
        // outer sides need none.
        var panes = Math.Max(2, (int)((right - left) / 1.3f));
        for (var i = 1; i < panes; i++)
        {
            var s = left + (right - left) * i / panes;
            facade.Block(s - 0.035f, 0.6f, s + 0.035f, glassTop, 0.01f, board, -0.08f);
        }
        BuildDisplay(facade, left, right);
        facade.Block(0.15f, glassTop + 0.06f, facade.Length - 0.15f, top - 0.2f, 0.09f, board);
        facade.Block(0.15f, top - 0.2f, facade.Length - 0.15f, top - 0.12f, 0.16f, trim);
        BuildAwning(facade, left - 0.15f, right + 0.15f, glassTop + 0.1f, colour);
    }

    /// <summary>A few goods in the shop window.</summary>
    private void BuildDisplay(Facade facade, float left, float right)
    {
        facade.Block(left, 0.6f, right, 0.72f, -0.01f, Palette.Timber, -0.075f);
        for (var s = left + 0.18f; s < right - 0.3f; s += Chance.Between(seed, (int)(s * 10), 0.34f, 0.62f))
        {
            var height = Chance.Between(seed, (int)(s * 17), 0.16f, 0.52f);
            // The depths -0.03 and -0.075 keep the goods just in front of the pane, which lies at
            // -0.08.
            facade.Block(
                s, 0.72f, s + Chance.Between(seed, (int)(s * 23), 0.14f, 0.3f), 0.72f + height,
                -0.03f, Chance.Pick(seed, (int)(s * 29), Palette.Coats), -0.075f);
        }
    }

    private void BuildAwning(Facade facade, float left, float right, float top, Rgb colour)
    {
        const float reach = 0.95f, drop = 0.34f;
        var stripes = Math.Max(2, (int)((right - left) / 0.42f));
        for (var i = 0; i < stripes; i++)
        {
            float a = left + (right - left) * i / stripes, b = left + (right - left) * (i + 1) / stripes;
            var cloth = i % 2 == 0 ? colour : Palette.Frame;
            shape.Quad(facade.At(a, top - drop, reach), facade.At(a, top, 0.1f), facade.At(b, top, 0.1f), facade.At(b, top - drop, reach), cloth);
            // The same cloth with its corners in the opposite order and darker, so that the awning
            // also shows from below.
            shape.Quad(facade.At(a, top, 0.1f), facade.At(a, top - drop, reach), facade.At(b, top - drop, reach), facade.At(b, top, 0.1f), cloth * 0.8f);
            facade.Panel(a, top - drop - 0.17f, b, top - drop, cloth * 0.95f, outwards: reach);
        }
    }
}
