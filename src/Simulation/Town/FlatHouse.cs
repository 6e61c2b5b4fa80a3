/*
 * Raises a wall with rows of windows on each edge of an outline, then lays the roof over it. The
 * corners must run so that the outside lies on the Outward side of each Facade.
 */
using System.Numerics;
using Lumavo.Simulation.Places;

namespace Lumavo.Simulation.Town;

/// <summary>A building with dents in its outline: plain walls with windows under a flat roof with a parapet.</summary>
public static class FlatHouse
{
    public static Shape Build(PlanFeature plan, Vector2[] corners, float ground)
    {
        var shape = new Shape();
        var wall = plan.WallColour ?? Chance.Pick(Chance.Seed(corners[0]), 1, Palette.Walls);
        for (var i = 0; i < corners.Length; i++)
        {
            // The remainder leads the last corner back to the first and closes the outline.
            var facade = new Facade(shape, corners[i], corners[(i + 1) % corners.Length], ground);
            facade.Panel(0, -0.4f, facade.Length, 0.5f, wall.Mix(Palette.DarkStone, 0.5f));
            // Rises 0.4 m above the roof, which makes the parapet.
            facade.Panel(0, 0.5f, facade.Length, plan.Height + 0.4f, wall);
            // A height of 7 gives rows at 0.9 and 3.9; 6.9 no longer fits.
            for (var level = 0.9f; level + 2 < plan.Height; level += 3)
            {
                for (var s = 1.2f; s + 1 < facade.Length; s += 2.6f)
                {
                    facade.Block(s - 0.55f, level - 0.06f, s + 0.55f, level + 1.56f, 0.03f, Palette.Frame);
                    // Lies 0.01 m before the frame's front, which would otherwise cover it.
                    facade.Panel(s - 0.45f, level + 0.04f, s + 0.45f, level + 1.46f, Palette.Pane, Stuff.Glass, 0.04f);
                }
            }
        }
        // Triangles, because a single fan across a dented outline would spill over the dents.
        foreach (var part in Ground.Triangles(plan.Shape))
            shape.Fan([.. part.Select(p => p.Up(ground + plan.Height))], Vector3.UnitY, Palette.Slate);
        return shape;
    }
}
