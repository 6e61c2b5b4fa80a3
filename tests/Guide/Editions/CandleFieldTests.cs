/*
 * Lays candles with a CandleDistribution and compares the places it leaves in candlePositions. Lay
 * switches displacement and bend off before a test changes a setting, so each effect is seen alone
 * against the bare grid, and the fixed seed makes runs repeatable.
 */
using System.Numerics;

namespace Lumavo.Tests.Editions;

/// <summary>Where the candles of a memorial stand.</summary>
public sealed class CandleFieldTests : HostTest
{
    private static List<Vector3> Lay(int count, Action<CandleDistribution>? change = null)
    {
        var field = new CandleDistribution { displacement = 0, bend = 0 };
        change?.Invoke(field);
        // Not active, so that no camera view is asked for.
        var node = new Node("Field") { Active = false };
        node.Add(field);
        field.Lay(count, new Random(1));
        return field.candlePositions;
    }

    [Fact]
    public void Rows_begin_in_the_middle_and_each_has_two_more()
    {
        Assert.Empty(Lay(0));
        Assert.Empty(Lay(-2));
        Assert.Equal(2000, Lay(int.MaxValue).Count);
        Assert.Equal(new(0, 0, 0.3f), Assert.Single(Lay(1)));
        var places = Lay(21);
        // X is counted in steps of 0.25. Neighbours are two steps apart, so the row of five fills
        // as 0, 2, -2, 4, -4, while the row of seven is shifted by one step: 1, -1, 3 and so on.
        Assert.Equal([0, 2, -2, 4, -4, 1, -1, 3, -3, 5, -5, 7, 0, 2, -2, 4, -4, 6, -6, 8, -8], places.Select(place => MathF.Round(place.X / 0.25f)));
        Assert.Equal([5, 7, 9], places.GroupBy(place => MathF.Round((place.Z - 0.3f) / 0.25f)).Select(row => row.Count()));
    }

    [Fact]
    public void The_ends_of_a_row_stay_behind_and_nobody_stands_far_from_his_place()
    {
        var straight = Lay(5);
        var bent = Lay(5, field => field.bend = 0.05f);
        Assert.Equal(straight[0], bent[0]);
        Assert.True(bent[4].Z < bent[2].Z && bent[2].Z < bent[0].Z);
        Assert.All(Lay(300, field => field.displacement = 0.1f).Zip(Lay(300)), pair =>
        {
            var away = pair.First - pair.Second;
            Assert.True(MathF.Abs(away.X) <= 0.1f && MathF.Abs(away.Z) <= 0.1f && away.Y == 0);
        });
    }

    [Fact]
    public void An_even_first_row_stands_to_the_left() =>
        Assert.Equal(-0.25f, Lay(1, field => field.initialRowWidth = 4)[0].X, 0.001f);
}
