/*
 * Puts a running group through one fault after another and prints how long each recovery takes. Go
 * cuts the first guest's link and stops the last guest's process once per pause, then kills the
 * relay, and finally replaces the guide. LeadOn moves the tour on during a fault, and Tell waits
 * until the group has caught up; both drive the guide, whose Latest state is the measure for the
 * guests. A failed check makes the result false but doesn't end the run.
 */
using System.Diagnostics;
using System.Globalization;
using Newtonsoft.Json.Linq;

namespace Lumavo.Group;

/// <summary>Cuts lines, stops devices, and kills relay and guide; tells how long it takes until the group is whole again.</summary>
internal sealed class Trouble(Desk desk, Copy guide, List<Copy> guests, Dictionary<Copy, RoughLink> links, GroupOptions options)
{
    private const double GuestLimit = 6, RelayLimit = 20, GuideLimit = 15;

    /// <summary>Scenes that the guide goes on meanwhile, and one to stand at in the end.</summary>
    public const int Steps = 8;

    /// <summary>
    /// Seconds per fault. Each entry costs two scene steps, one for the cut and one for the stop,
    /// and the relay costs one more: 3 × 2 + 1 = 7, and with the scene to stand at 8. A further
    /// entry here needs Steps raised by two.
    /// </summary>
    private static readonly int[] Pauses = [3, 8, 30];

    /// <summary>
    /// A field in place of the parameter, because Go puts a new copy here after the kill and
    /// IsInScene must compare with that one.
    /// </summary>
    private Copy guide = guide;

    /// <summary>Whether everybody came back in time.</summary>
    public bool Go()
    {
        bool isWell = true;
        foreach (int seconds in Pauses)
        {
            links[guests[0]].IsCut = true;
            LeadOn(seconds);
            links[guests[0]].IsCut = false;
            isWell &= Tell($"{guests[0].Name} without a line for {seconds} s", GuestLimit, () => IsInScene(guests[0]));

            Signal(guests[^1], "STOP");
            LeadOn(seconds);
            Signal(guests[^1], "CONT");
            isWell &= Tell($"{guests[^1].Name} stopped for {seconds} s", GuestLimit, () => IsInScene(guests[^1]));
        }
        desk.KillRelay();
        guide.Do("wait 3");
        desk.RestartRelay();
        // Who isn't back by now hears of the step when they are.
        guide.Do("tap Button.NextScene");
        guide.Do("wait 1");
        isWell &= Tell("the relay killed and started again", RelayLimit, () => IsWhole);

        // Read before the guide is killed, as the new copy can't tell where the old one stood.
        string station = (string)guide.Look()["scene"]!;
        guide.Dispose();
        guide = desk.Open("guide", out _);
        guide.Do("wait-for Popup.GoOn.Title 30");
        foreach (var guest in guests.Where(guest => (string?)guest.Latest["ar"] != "sceneVisible" || (string?)guest.Latest["scene"] != station))
        {
            Console.WriteLine($"{guest.Name} lost the scene with the guide");
            isWell = false;
        }
        guide.Do("tap Popup.GoOn.Yes");
        // A single & lets Tell run, and print its line, even when something failed before.
        return isWell & Tell("the guide killed, and gone on", GuideLimit, () => IsWhole);
    }

    private bool IsWhole => (int?)(guide.Latest["group"] as JObject)?["here"] == options.Guests && guests.TrueForAll(IsInScene);

    private bool IsInScene(Copy guest) =>
        guest.Latest["group"] is JObject && (string?)guest.Latest["scene"] == (string?)guide.Latest["scene"] && (string?)guest.Latest["ar"] == "sceneVisible";

    /// <summary>The tour goes on meanwhile.</summary>
    private void LeadOn(int seconds)
    {
        // Half the pause goes by before the step and half after it, so the step falls into the
        // middle of the fault: 3 s gives 1.5 and 1.5. The invariant culture keeps the decimal
        // point in the command.
        guide.Do(string.Create(CultureInfo.InvariantCulture, $"wait {seconds / 2.0}"));
        guide.Do("tap Button.NextScene");
        guide.Do(string.Create(CultureInfo.InvariantCulture, $"wait {seconds / 2.0}"));
        guide.Look();
    }

    private bool Tell(string what, double limit, Func<bool> isOver)
    {
        var waiting = Stopwatch.StartNew();
        // Waiting goes on to three times the limit, so that a late recovery is told with its time:
        // with a limit of 6 s, one after 10 s is printed as well but still fails.
        while (!isOver() && waiting.Elapsed.TotalSeconds < 3 * limit)
        {
            guide.Do("wait 0.1");
            guide.Look();
        }
        double seconds = waiting.Elapsed.TotalSeconds;
        Console.WriteLine(string.Create(CultureInfo.InvariantCulture,
            $"{what}: {(isOver() ? $"all well after {seconds:0.0} s" : "never well again")} (at most {limit} s)"));
        return isOver() && seconds <= limit;
    }

    private static void Signal(Copy copy, string signal) => Process.Start("kill", ["-" + signal, copy.Id.ToString(CultureInfo.InvariantCulture)]).WaitForExit();
}
