using System.Numerics;
using Lumavo.Simulation.Places;
using NetTopologySuite.Geometries;
using NetTopologySuite.Triangulate.Polygon;

namespace Lumavo.Simulation.Town;

/// <summary>A building with dents in its outline: plain walls with windows under a flat roof with a parapet.</summary>
public static class FlatHouse
{
    public static Shape Build(PlanFeature plan, Vector2[] corners, float ground)
    {
        var shape = new Shape();
        var wall = Rgb.ParseOr(plan.WallColour, Chance.Pick(Chance.Seed(corners[0]), 1, Palette.Walls));
        for (var i = 0; i < corners.Length; i++)
        {
            var facade = new Facade(shape, corners[i], corners[(i + 1) % corners.Length], ground);
            facade.Panel(0, -0.4f, facade.Length, 0.5f, wall.Mix(Palette.DarkStone, 0.5f));
            facade.Panel(0, 0.5f, facade.Length, plan.Height + 0.4f, wall);
            for (var level = 0.9f; level + 2 < plan.Height; level += 3)
            {
                for (var s = 1.2f; s + 1 < facade.Length; s += 2.6f)
                {
                    facade.Block(s - 0.55f, level - 0.06f, s + 0.55f, level + 1.56f, 0.03f, Palette.Frame);
                    facade.Panel(s - 0.45f, level + 0.04f, s + 0.45f, level + 1.46f, Palette.Pane, Stuff.Glass, 0.04f);
                }
            }
        }
        foreach (var triangle in new ConstrainedDelaunayTriangulator((Polygon)plan.Shape).GetTriangles())
        {
            Vector2[] part = [.. Enumerable.Range(0, 3).Select(i => new Vector2((float)triangle.GetCoordinate(i).X, (float)triangle.GetCoordinate(i).Y))];
            if (Planar.Cross(part[1] - part[0], part[2] - part[0]) > 0) Array.Reverse(part);
            shape.Fan([.. part.Select(p => p.Up(ground + plan.Height))], Vector3.UnitY, Palette.Slate);
        }
        return shape;
    }
}
