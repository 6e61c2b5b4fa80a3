/*
 * Dresses one side of a tower in place of the usual storeys, with the same detail near and far.
 * Windows, clock and two of the bands sit at fixed heights, while the belfry openings and the top
 * band hang from plan.Height. The clock reaches 16.95, so the openings clear it only on towers
 * higher than 20.55; side by side they need a facade 3 long.
 */
using System.Numerics;

namespace Lumavo.Simulation.Town;

public sealed partial class House
{
    private void BuildTowerSide(Facade facade)
    {
        facade.Panel(0, -0.4f, facade.Length, 1, wall.Mix(Palette.DarkStone, 0.5f));
        facade.Panel(0, 1, facade.Length, plan.Height, wall);
        var middle = facade.Length / 2;
        foreach (var level in new[] { 5.2f, 10.4f }) facade.Panel(middle - 0.45f, level, middle + 0.45f, level + 1.9f, Palette.Pane * 0.8f, Stuff.Glass, 0.02f);
        foreach (var s in new[] { middle - 0.95f, middle + 0.95f })
            facade.Panel(s - 0.55f, plan.Height - 3.6f, s + 0.55f, plan.Height - 1.1f, Palette.Iron, outwards: 0.02f);
        foreach (var level in new[] { 8.6f, 14.2f, plan.Height - 0.5f }) facade.Block(0, level, facade.Length, level + 0.3f, 0.14f, trim);
        BuildClock(facade, middle, 15.9f);
    }

    private void BuildClock(Facade facade, float middle, float height)
    {
        var (rim, dial) = (new Vector3[24], new Vector3[24]);
        for (var i = 0; i < 24; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 24);
            // Starting at the top, sin runs along the wall and cos up it. Rim, dial and hands lie
            // at 0.06, 0.09 and 0.11, so each covers the one before.
            rim[i] = facade.At(middle + sin * 1.05f, height + cos * 1.05f, 0.06f);
            dial[i] = facade.At(middle + sin * 0.92f, height + cos * 0.92f, 0.09f);
        }
        shape.Fan(rim, Palette.Iron);
        shape.Fan(dial, Palette.Frame);
        facade.Panel(middle - 0.04f, height - 0.1f, middle + 0.04f, height + 0.72f, Palette.Iron, outwards: 0.11f);
        facade.Panel(middle - 0.05f, height - 0.05f, middle + 0.5f, height + 0.05f, Palette.Iron, outwards: 0.11f);
    }
}
