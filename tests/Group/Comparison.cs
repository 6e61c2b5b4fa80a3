/*
 * Sets what each guest saw against what the guide saw, prints the misses and delays, and answers
 * whether the scenes agree. Delays never change that answer.
 */
using System.Globalization;

namespace Lumavo.Group;

/// <summary>Whether each guest had all the scenes that the guide chose, and how soon. On a busy machine the copies' clocks stumble, so times are only told.</summary>
internal sealed class Comparison(Copy guide, List<Copy> guests)
{
    public bool Tell()
    {
        bool isSame = true;
        var all = new List<long>();
        foreach (var guest in guests)
        {
            var delays = new List<long>();
            // The guide's first scene is left out, hence the Count - 1 further down.
            foreach (var (scene, time) in guide.Scenes.Skip(1))
            {
                // A scene may come more than once, so the nearest time counts: for the guide's
                // 5000, a guest's 900 and 5120 give a delay of 120.
                long[] came = [.. guest.Scenes.Where(entry => entry.Scene == scene).Select(entry => Math.Abs(entry.Time - time))];
                if (came.Length > 0) delays.Add(came.Min());
                else Console.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{guest.Name} missed scene {scene}"));
            }
            isSame &= delays.Count == guide.Scenes.Count - 1 && guest.Scenes[^1].Scene == guide.Scenes[^1].Scene;
            all.AddRange(delays);
            Console.WriteLine($"{guest.Name}: {delays.Count} of {guide.Scenes.Count - 1} scenes; {Spread(delays)}");
        }
        Console.WriteLine($"all: {Spread(all)}");
        return isSame;
    }

    private static string Spread(List<long> delays)
    {
        if (delays.Count == 0) return "none in time";
        delays.Sort();
        // Of 20 sorted delays these are the entries 10, 18 and 19.
        return string.Create(CultureInfo.InvariantCulture,
            $"half within {delays[delays.Count / 2]} ms, nine of ten within {delays[delays.Count * 9 / 10]} ms, the last after {delays[^1]} ms");
    }
}
