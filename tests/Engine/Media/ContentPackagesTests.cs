/*
 * Loads assets through ContentPackages from a catalogue and sound files that lie in a local folder
 * and are reached by a file address. The constructor writes the sounds, publishes version 1 of the
 * catalogue and initialises the packages, so a test starts with a catalogue already read. Nothing
 * finishes unless the host runs: Wait drives it until a task is complete and hands back its error,
 * and the tests await results only after that.
 */
using System.Security.Cryptography;

namespace Lumavo.Engine.Tests;

public sealed class ContentPackagesTests : HostTest
{
    private readonly string host;

    public ContentPackagesTests()
    {
        host = Directory.CreateDirectory(Path.Combine(Files.DataFolder, "host")).FullName;
        var sound = File.ReadAllBytes(Path.Combine(AppContext.BaseDirectory, "Files", "tone.ogg"));
        // The upper-case extension is kept on purpose of the address check, which expects
        // "/Bell.OGG" unchanged.
        File.WriteAllBytes(Path.Combine(host, "Bell.OGG"), sound);
        File.WriteAllBytes(Path.Combine(host, "forged.ogg"), sound);
        Publish("1");
        ContentPackages.CatalogueAddress = new Uri(Path.Combine(host, "catalogue.json")).AbsoluteUri;
        Assert.Null(Wait(ContentPackages.Initialise()));
    }

    /// <summary>
    /// Read from the file each time, so Bell.OGG must be written before Publish is called.
    /// </summary>
    private string BellHash => Convert.ToHexString(SHA256.HashData(File.ReadAllBytes(Path.Combine(host, "Bell.OGG"))));

    /// <summary>
    /// Only "bell" can be loaded: "forged" has the same bytes but a hash of "00", which no SHA-256
    /// of 64 digits equals, and "gone" names a file that is never written.
    /// </summary>
    private void Publish(string version) => File.WriteAllText(Path.Combine(host, "catalogue.json"), $$"""
        {"version":"{{version}}","assets":[
         {"key":"bell","file":"Bell.OGG","size":4334,"labels":["objects"],"hash":"{{BellHash}}"},
         {"key":"forged","file":"forged.ogg","size":4334,"hash":"00"},
         {"key":"gone","file":"gone.ogg","size":9}]}
        """);

    /// <summary>
    /// A task wraps its error in an AggregateException, so the inner one is returned. Null means
    /// success, but a cancelled task gives null too.
    /// </summary>
    private static Exception? Wait(Task task)
    {
        Assert.True(Host.RunUntil(() => task.IsCompleted));
        return task.Exception?.InnerException;
    }

    [Fact]
    public async Task An_asset_is_fetched_once_and_shared_until_its_last_use_ends()
    {
        var size = ContentPackages.DownloadSize("bell");
        Wait(size);
        var (one, two) = (ContentPackages.Load<AudioClip>("bell"), ContentPackages.Load<AudioClip>("bell"));
        Assert.False(one.IsDone);
        Assert.Null(Wait(Task.WhenAll(one.Task, two.Task)));
        // Asked again once the file has been fetched, so 0 bytes are left of the 4334 asked for
        // before.
        var after = ContentPackages.DownloadSize("bell");
        Wait(after);
        Assert.Equal((4334, 0), (await size, await after));
        Assert.Equal((OperationStatus.Succeeded, 1, 4334), (one.Status, one.Progress, one.DownloadedBytes));
        Assert.Same(one.Result, two.Result);

        // Two loads count as two uses. The first ends through its operation and the second through
        // the clip itself, and only then does the clip cease to exist.
        ContentPackages.Release(one);
        Host.Run(0.1);
        Assert.True(two.Result.Exists());
        ContentPackages.Release(two.Result!);
        Host.Run(0.1);
        Assert.False(two.Result.Exists());
    }

    [Theory]
    [InlineData("gone", typeof(IOException))]
    [InlineData("forged", typeof(IOException))]
    [InlineData("unknown", typeof(KeyNotFoundException))]
    public void Failures_have_a_reason(string key, Type kind)
    {
        var operation = ContentPackages.Load<AudioClip>(key);
        Assert.IsType(kind, Wait(operation.Task));
        Assert.Equal(OperationStatus.Failed, operation.Status);
        if (kind == typeof(IOException)) Assert.NotEmpty(operation.Error!.InnerException!.InnerException!.Message);
    }

    [Fact]
    public async Task Catalogues_tell_what_has_changed_and_labels_lead_to_addresses()
    {
        var updated = ContentPackages.UpdateCatalogues();
        Wait(updated);
        Assert.Empty(await updated);
        // The same version yields an empty list; only the changed number makes the catalogue count
        // as updated.
        Publish("2");
        updated = ContentPackages.UpdateCatalogues();
        Wait(updated);
        Assert.Single(await updated);

        var location = Assert.Single(await ContentPackages.Locations("objects"));
        Assert.Equal("bell", location.Key);
        Assert.EndsWith("/Bell.OGG", location.Address);
        Assert.IsType<KeyNotFoundException>(Wait(ContentPackages.Locations("people")));
        Assert.IsType<KeyNotFoundException>(Wait(ContentPackages.DownloadSize("unknown")));
    }
}
