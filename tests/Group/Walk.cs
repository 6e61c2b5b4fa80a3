/*
 * Opens one guide and the wanted number of guests, then drives each of them in a task of its own.
 * Lead plays the guide's script, waits until every guest has seen a scene, steps through the tour
 * and compares; Follow keeps looking at its guest until Lead sets isOver. Go waits for the tasks
 * and gives back what Lead left in compared.
 */
using System.Globalization;

namespace Lumavo.Group;

/// <summary>Plays a whole visit on all devices at once and compares what they saw.</summary>
internal sealed class Walk(Desk desk, GroupOptions options)
{
    private const double BetweenSteps = 1.5;

    private readonly List<Copy> guests = [];
    private readonly List<Task> walks = [];
    private readonly Dictionary<Copy, RoughLink> links = [];
    /// <summary>
    /// Written by the guide's task and read by the guests' tasks, hence volatile. It is set only
    /// after Trouble, which relies on Follow to keep each guest's Latest fresh.
    /// </summary>
    private volatile bool isOver;
    private bool compared;

    /// <summary>Whether all saw the same.</summary>
    public bool Go()
    {
        var guide = Open("guide");
        for (int number = 1; number <= options.Guests; number++) guests.Add(Open($"guest-{number}"));
        walks.AddRange([Task.Run(() => Lead(guide)), .. guests.Select(guest => Task.Run(() => Follow(guest)))]);
        while (walks.Count > 0)
        {
            // Taking the tasks as they end shows a failure at once. Waiting for all would hang,
            // since the guests never stop if Lead fails before it sets isOver.
            var ended = Task.WhenAny(walks).GetAwaiter().GetResult();
            walks.Remove(ended);
            if (ended.Exception is not { } failure) continue;
            Console.WriteLine(failure.InnerException!.Message);
            return false;
        }
        return compared;
    }

    private Copy Open(string name)
    {
        var copy = desk.Open(name, out var link);
        links[copy] = link;
        return copy;
    }

    private void Lead(Copy guide)
    {
        string script = Path.GetTempFileName();
        // The script is copied with the number of guests filled in, and the copy can go as soon as
        // Play returns.
        File.WriteAllText(script, File.ReadAllText(Desk.Script("guide.txt"))
            .Replace("$GUESTS", options.Guests.ToString(CultureInfo.InvariantCulture), StringComparison.Ordinal));
        guide.Play(script);
        File.Delete(script);
        while (guests.Exists(guest => guest.Scenes.Count == 0)) guide.Do("wait 0.2");
        guide.Look();
        for (int step = 0; step < options.Steps; step++)
        {
            guide.Do("wait-for state ar sceneVisible 20");
            guide.Do("tap Button.NextScene");
            guide.Do(string.Create(CultureInfo.InvariantCulture, $"wait {BetweenSteps}"));
            guide.Look();
        }
        compared = new Comparison(guide, guests).Tell();
        if (options.HasTrouble) compared &= new Trouble(desk, guide, guests, links, options).Go();
        isOver = true;
    }

    private void Follow(Copy guest)
    {
        guest.Play(Desk.Script("guest.txt"));
        while (!isOver)
        {
            guest.Look();
            guest.Do("wait 0.2");
        }
    }
}
