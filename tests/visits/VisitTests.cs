/*
 * Plays each text script of the visits folder, line by line, against a freshly started visit, and
 * checks apart from that how far a walk to a station goes. Every script is a test case of its own,
 * named by its file without the extension.
 */
using System.Numerics;

namespace Lumavo.Desktop.Tests;

public sealed class VisitTests
{
    public static TheoryData<string> Scripts =>
        new(Directory.EnumerateFiles(Folder, "*.txt").Select(file => Path.GetFileNameWithoutExtension(file)).Order());

    private static string Folder => Path.Combine(Tour.Root, "tests", "visits");

    /// <summary>Each script says in its second line how it is played; that holds here too.</summary>
    [Theory, MemberData(nameof(Scripts))]
    public void A_whole_visit_works(string script)
    {
        var lines = File.ReadAllLines(Path.Combine(Folder, $"{script}.txt"));
        // The first two words of the second line are dropped and the rest become the options, so a
        // script needs at least two words there.
        var arguments = lines[1].Split(' ', StringSplitOptions.RemoveEmptyEntries)[2..];
        using var visit = Visit.Start(Options.Parse(arguments));
        for (var i = 0; i < lines.Length; i++)
        {
            var failure = Record.Exception(() => visit.Do(lines[i]));
            Assert.True(failure is null, $"Line {i + 1}, {lines[i]}: {failure?.Message}\nOn the screen: {string.Join(" | ", visit.Texts)}");
        }
    }

    [Fact]
    public void The_visitor_walks_to_a_station_and_stops_in_front_of_it()
    {
        using var visit = Visit.Start(edition: "demo");
        visit.Wait(8);
        visit.WalkTo(station: "Rope and knot", stopAt: 30);
        Assert.Equal(30, Vector2.Distance(new(-241.5f, -78), visit.Position), 5.0);
    }
}
