using System.Numerics;

namespace Lumavo.Map;

/// <summary>Puts together what lies near each other: whoever comes first gathers those round it, and neighbouring groups join.</summary>
internal static class MarkerGrouping
{
    private const int MostRounds = 4;

    private struct Gathering
    {
        public MapPoint Sum;
        public int Count;

        public readonly MapPoint Middle => Sum * (1.0 / Count);
    }

    /// <summary>Answers for each place the number of its group, counted from 0.</summary>
    public static int[] Group(IReadOnlyList<MapPoint> places, double distance, out int groups)
    {
        var groupOf = new int[places.Count];
        var all = new Gathering[places.Count];
        for (int i = 0; i < all.Length; i++)
        {
            groupOf[i] = i;
            all[i] = new() { Sum = places[i], Count = 1 };
        }
        groups = all.Length;
        for (int round = 0; round < MostRounds && distance > 0; round++)
        {
            var joined = Join(all, groups, distance, out int left);
            if (left == groups) break;
            for (int i = 0; i < groupOf.Length; i++) groupOf[i] = joined[groupOf[i]];
            groups = left;
        }
        return groupOf;
    }

    /// <summary>One round; the joined groups take the first places of the array.</summary>
    private static int[] Join(Gathering[] all, int count, double distance, out int left)
    {
        // Cells that share a bucket do no harm: distances decide.
        var first = new int[BitOperations.RoundUpToPowerOf2((uint)count * 2)];
        Array.Fill(first, -1);
        var next = new int[count];
        for (int i = count - 1; i >= 0; i--)
        {
            var (column, row) = CellOf(all[i].Middle, distance);
            ref int bucket = ref first[Bucket(column, row, first.Length)];
            (next[i], bucket) = (bucket, i);
        }
        var target = new int[count];
        Array.Fill(target, -1);
        left = 0;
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
        return target;
    }

    private static bool IsNear(MapPoint away, double distance) => away.X * away.X + away.Y * away.Y < distance * distance;

    private static int Bucket(long column, long row, int count) => (int)((column * 73856093 ^ row * 19349663) & (count - 1));

    private static (long, long) CellOf(MapPoint place, double size) => ((long)Math.Floor(place.X / size), (long)Math.Floor(place.Y / size));
}
