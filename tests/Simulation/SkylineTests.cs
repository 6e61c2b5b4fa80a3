/*
 * Holds Skyline against Sight: from eye height at each spawn of the town, no vertex tried of a
 * part that Skyline hides may have an open line to the eye.
 */
using System.Numerics;
using Lumavo.Simulation.Town;
using Lumavo.Simulation.View;

namespace Lumavo.Simulation.Tests;

public class SkylineTests : PlaceTest
{
    [Fact]
    public void Only_what_nobody_could_see_is_left_out()
    {
        var parts = Place.Town.Build().Parts;
        var skyline = new Skyline([.. Place.Town.Walls()]);
        var sight = new Visit.Sight(Place.Town);
        var hidden = 0;
        foreach (var spawn in Place.Data.Spawns)
        {
            var eye = spawn.At.Up(Place.Town.Terrain.Height(spawn.At) + Visit.Visitor.EyeHeight);
            skyline.Look(eye);
            // Nearest first, measured along the ground to the closest point of the part's box; an
            // eye above or inside the box gives 0.
            foreach (var part in parts.OrderBy(part => (Vector3.Clamp(eye, part.Min, part.Max) - eye).Flat().Length()))
            {
                if (!skyline.Hides(part.Min, part.Max)) continue;
                hidden++;
                var vertices = part.Far.Vertices;
                for (var i = 0; i < vertices.Length; i += 97)
                    Assert.False(sight.IsOpen(eye, vertices[i].Position), $"{vertices[i].Position} can be seen from {spawn.Name}.");
            }
        }
        // The sum runs over the spawns, so it can exceed the number of parts. Without it, a
        // Skyline that hides nothing would pass.
        Assert.True(hidden > parts.Count, "From the streets most of the town is hidden.");
    }
}
