/*
 * Writes a small place of somebody's own into a temporary folder, starts a visit there, and reads
 * in the log what the program says is lacking. The cases differ in latitude and in the name of the
 * printed picture, and the last one must bring no advice. The folder is deleted after each case.
 */
using Lumavo.Engine;
using Edition = Lumavo.General.Edition;

namespace Lumavo.Desktop.Tests;

/// <summary>Somebody has drawn a square of their own and walks there with a tour that wasn't made for it.</summary>
public sealed class OwnPlaceTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("lumavo-square-").FullName;
    private readonly List<string> told = [];

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Theory]
    [InlineData(52.5, "ship", "No place of this tour lies in")]
    [InlineData(54.612, "ship", "{\"name\": \"ship\", \"width\": 0.42}")]
    [InlineData(54.612, "first-ship", null)]
    public void What_a_place_and_its_tour_lack_is_said_with_a_way_out(double latitude, string print, string? advice)
    {
        // The picture is the same in all cases; only its file name changes, and with it what the
        // place's boards refer to.
        File.Copy(Path.Combine(Edition.Shared, "../demo/pictures/eleven.png"), Path.Combine(folder, print + ".png"));
        File.WriteAllText(Path.Combine(folder, "plan.geojson"), """{"type": "FeatureCollection", "features": []}""");
        // The invariant culture writes 54.612 with a point on any machine; a comma would break the
        // JSON.
        File.WriteAllText(Path.Combine(folder, "place.json"), FormattableString.Invariant($$"""
            {"name": "My square", "origin": {"latitude": {{latitude}}, "longitude": 10.956}, "spawns": [{"name": "Gate", "at": [0, 0]}],
             "boards": [{"id": "1", "at": [3, 5], "print": "{{print}}.png", "code": "https://example.org/s#101"}, {"id": "2", "at": [6, 5], "print": "{{print}}.png"}]}
            """));
        using var visit = Visit.Start(new Options { Place = folder });
        Log.Written += line => told.Add(line.Text);
        visit.WaitFor("Onboarding.Skip");
        visit.Tap("Onboarding.Skip");
        visit.Tap("Allow");
        visit.Wait(3);
        // Other log lines are passed over: only those that name the place or markers.json count as
        // advice, and a null in the data means there must be none.
        string[] advices = [.. told.Where(text => text.Contains("My square") || text.Contains("markers.json"))];
        if (advice == null) Assert.Empty(advices);
        else Assert.Contains(advices, text => text.Contains(advice));
    }
}
