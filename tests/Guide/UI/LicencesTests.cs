/*
 * Compares the licences page and the readme with the packages that the build lists, so that a new
 * dependency without a licence entry makes the test fail.
 */
using Newtonsoft.Json.Linq;

namespace Lumavo.Tests.UI;

public sealed class LicencesTests
{
    [Fact]
    public void Page_and_readme_name_each_library_that_is_shipped()
    {
        string[] shipped = [.. LibrariesOf("Lumavo.Guide")];
        Assert.Contains("SkiaSharp", shipped);
        // An entry in Works counts if it is part of the package name, so one entry can cover
        // several packages.
        Assert.DoesNotContain(shipped, package => !LicencesPage.Works.Any(package.Contains));

        string readme = File.ReadAllText(Path.Combine(Edition.Shared, "../../licences/README.md"));
        Assert.DoesNotContain(LicencesPage.Works, work => !readme.Contains(work));
    }

    /// <summary>The packages on which one of our projects stands, as the build has written them beside this test.</summary>
    private static IEnumerable<string> LibrariesOf(string project)
    {
        var built = JObject.Parse(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, $"{typeof(LicencesTests).Assembly.GetName().Name}.deps.json")));
        // Maps each library to its dependencies; keys read "name/version", and the version is cut
        // off. A library without dependencies gets an empty list.
        var needs = built["targets"]!.Last!.First!.Children<JProperty>().ToDictionary(
            static library => library.Name.Split('/')[0],
            static library => library.Value["dependencies"]?.Children<JProperty>().Select(static need => need.Name) ?? []);
        HashSet<string> found = [];
        Queue<string> open = new([project]);
        while (open.TryDequeue(out string? name))
            if (needs.TryGetValue(name, out var its) && found.Add(name))
                foreach (string need in its) open.Enqueue(need);
        return found.Where(static name => !name.StartsWith("Lumavo"));
    }
}
