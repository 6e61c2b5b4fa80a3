/*
 * Runs the packer's helper scripts on a folder of point bundles and checks what they make, keep or
 * change. Run starts afresh, loads the helpers with any further bundles and makes one call, whose
 * results pair a path with whether it was written. The models folder outlives these restarts, so a
 * later call meets what an earlier one left there.
 */
using Lumavo.Packer;

namespace Lumavo.Tests.Interactive;

/// <summary>The packer's helpers, as authors call them to make the cabinet's points.</summary>
public sealed class WorkshopTests : HostTest
{
    private static readonly string Helpers = Path.Combine(Edition.Shared, "../cabinet/helpers/points.bundle");

    /// <summary>
    /// A folder for each test, since xUnit creates a new instance per test; Dispose deletes it.
    /// </summary>
    private readonly string models = Directory.CreateTempSubdirectory("lumavo-models-").FullName;

    public override void Dispose()
    {
        base.Dispose();
        Directory.Delete(models, recursive: true);
    }

    [Fact]
    public void Points_that_were_changed_by_hand_are_dressed_but_never_made_anew()
    {
        const string byHand = "Skarvholm by hand";
        string changed = Path.Combine(models, "K13_Skarvholm.bundle"), description = Path.Combine(changed, "bundle.json"), other = Path.Combine(models, "K13_Oettersund.bundle");
        Assert.Equal([new(changed, true), new(other, true)], Run("lists.CreateTextPrefabs"));
        File.WriteAllText(description, File.ReadAllText(description).Replace("<size=30>Skarvholm</size>", byHand, StringComparison.Ordinal));
        // With one point edited and the other gone, the next run must make the missing one and
        // leave the edited one, reported as false.
        Directory.Delete(other, recursive: true);
        Assert.Equal([new(changed, false), new(other, true)], Run("lists.CreateTextPrefabs"));
        Assert.Contains(byHand, File.ReadAllText(description));

        string before = File.ReadAllText(description);
        Assert.Contains(new(changed, true), Run("looks.DoIt", changed));
        Assert.Contains(byHand, File.ReadAllText(description));
        // The description did change, so the point was dressed, while the text put in by hand
        // survived.
        Assert.NotEqual(before, File.ReadAllText(description));
    }

    /// <summary>Each time in a program of its own.</summary>
    private IReadOnlyList<Workshop.Result> Run(string call, params string[] things)
    {
        // Restart comes first, so layers and words have to be defined again before the workshop
        // runs.
        Restart();
        SceneRoom.DefineLayers();
        InteractiveRoom.DefineWords();
        return Workshop.Run([Helpers, .. things], [call], models);
    }
}
