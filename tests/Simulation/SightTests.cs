/*
 * Casts single rays through a small house and checks the height, normal and surface of what they
 * hit. The tests share one Sight and only ask it questions. Look normalises the direction and
 * fails the test if the ray hits nothing.
 */
using System.Numerics;
using Lumavo.Simulation.Town;
using Lumavo.Simulation.Visit;

namespace Lumavo.Simulation.Tests;

/// <summary>Lines of sight through the house by the sea: its rooms meet at x = ±5, a table stands in the parlour.</summary>
public class SightTests
{
    /// <summary>
    /// Whatever the loader reports counts as a failure.
    /// </summary>
    private static readonly Sight Sight = new(new TownModel(Places.PlaceFile.Load(Path.Combine(PlaceTest.Town, "../house"), message => Assert.Fail(message))));

    private static Glimpse Look(Vector3 from, Vector3 towards) => Assert.NotNull(Sight.Look(new(from, Vector3.Normalize(towards)), 20));

    [Fact]
    public void Things_can_lie_on_a_table_and_below_it_is_the_floor()
    {
        // Both rays fall at the same spot: one from above the table top at 0.75, one from 0.5,
        // beneath it.
        Glimpse table = Look(new(13, 1.4f, -2.9f), -Vector3.UnitY), below = Look(new(13, 0.5f, -2.9f), -Vector3.UnitY);
        Assert.Equal((0.75f, Vector3.UnitY, false), (table.At.Y, table.Normal, table.IsWall));
        Assert.Equal(0, below.At.Y, 2);
        Assert.NotEqual(table.Surface, below.Surface);
    }

    [Fact]
    public void Each_room_has_its_own_side_of_the_wall_between_them()
    {
        foreach (float z in new[] { -3f, 2, 3.3f })
        {
            Glimpse hall = Look(new(0, 1.4f, z), Vector3.UnitX), parlour = Look(new(8, 1.4f, z), -Vector3.UnitX);
            Assert.Equal((-Vector3.UnitX, Vector3.UnitX), (hall.Normal, parlour.Normal));
            Assert.NotEqual(hall.Surface, parlour.Surface);
            // Another start and a slight slant must give the same surface: from x = -2 to 5 the
            // ray drifts 7 * 0.05 = 0.35 sideways.
            Assert.Equal((hall.Surface, parlour.Surface), (Look(new(-2, 1, z), new(1, 0, -0.05f)).Surface, Look(new(9, 1, z), new(-1, 0, -0.05f)).Surface));
        }
    }

    [Fact]
    public void An_outer_wall_hides_the_room_from_outside() => Assert.Equal(-4.5f, Look(new(1, 1.4f, -8), Vector3.UnitZ).At.Z, 1);
}
