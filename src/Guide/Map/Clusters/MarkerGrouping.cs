using System.Numerics;

namespace Lumavo.Map;

/// <summary>
/// Puts together what lies near each other: whoever comes first gathers those round it, and neighbouring groups join.
/// It keeps its tables, for a finger that zooms asks for many groupings of the same markers.
/// </summary>
internal sealed class MarkerGrouping
{
    private const int MostRounds = 4;

    private struct Gathering
    {
        public MapPoint Sum;
        public int Count;

        public readonly MapPoint Middle => Sum * (1.0 / Count);
    }

    private int[] groupOf = [], next = [], target = [], first = [];
    private Gathering[] all = [];

    /// <summary>Answers for each place the number of its group, counted from 0; the answer holds until the next question.</summary>
    public int[] Group(IReadOnlyList<MapPoint> places, double distance, out int groups)
    {
        if (all.Length != places.Count)
        {
            (groupOf, next, target, all) = (new int[places.Count], new int[places.Count], new int[places.Count], new Gathering[places.Count]);
            first = new int[BitOperations.RoundUpToPowerOf2((uint)places.Count * 2)];
        }
        for (int i = 0; i < all.Length; i++)
        {
            groupOf[i] = i;
            all[i] = new() { Sum = places[i], Count = 1 };
        }
        groups = all.Length;
        for (int round = 0; round < MostRounds && distance > 0; round++)
        {
            int left = Join(groups, distance);
            if (left == groups) break;
            for (int i = 0; i < groupOf.Length; i++) groupOf[i] = target[groupOf[i]];
            groups = left;
        }
        return groupOf;
    }

    /// <summary>One round; the joined groups take the first places of the table. Answers how many are left.</summary>
    private int Join(int count, double distance)
    {
        // Cells that share a bucket do no harm: distances decide.
        Array.Fill(first, -1);
        for (int i = count - 1; i >= 0; i--)
        {
            var (column, row) = CellOf(all[i].Middle, distance);
            ref int bucket = ref first[Bucket(column, row, first.Length)];
            (next[i], bucket) = (bucket, i);
        }
        Array.Fill(target, -1, 0, count);
        int left = 0;
        for (int i = 0; i < count; i++)
        {
            if (target[i] >= 0) continue;
            var middle = all[i].Middle;
            var sum = new Gathering();
            var (x, y) = CellOf(middle, distance);
            for (long column = x - 1; column <= x + 1; column++)
                for (long row = y - 1; row <= y + 1; row++)
                    for (int other = first[Bucket(column, row, first.Length)]; other >= 0; other = next[other])
                    {
                        if (target[other] >= 0 || !IsNear(all[other].Middle - middle, distance)) continue;
                        target[other] = left;
                        sum.Sum += all[other].Sum;
                        sum.Count += all[other].Count;
                    }
            // Places before i are all taken already, so nothing unread is overwritten.
            all[left++] = sum;
        }
        return left;
    }

    private static bool IsNear(MapPoint away, double distance) => away.X * away.X + away.Y * away.Y < distance * distance;

    private static int Bucket(long column, long row, int count) => (int)((column * 73856093 ^ row * 19349663) & (count - 1));

    private static (long, long) CellOf(MapPoint place, double size) => ((long)Math.Floor(place.X / size), (long)Math.Floor(place.Y / size));
}
