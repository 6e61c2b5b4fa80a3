/*
 * Checks how files are named, written, cleaned up after a broken run and cleared. The naming tests
 * compare answers only. The others lay out files in the host's data folder, let a restart, a
 * clearing or a failed write act on them, and then compare everything that is left, so a file too
 * many fails them as well as one too few.
 */
namespace Lumavo.Engine.Tests.Device;

public sealed class FilesTests : HostTest
{
    [Theory]
    [InlineData("harbour.jpg", true)]
    [InlineData("Übergang =+ (2).glb", true)]
    [InlineData(".hidden", true)]
    [InlineData("nulls.txt", true)]
    [InlineData("", false)]
    [InlineData("..", false)]
    [InlineData("a/b", false)]
    [InlineData("a\\b", false)]
    [InlineData("what?", false)]
    [InlineData("line\nbreak", false)]
    [InlineData("nul.txt", false)]
    [InlineData("LPT1", false)]
    [InlineData("ends with a dot.", false)]
    public void The_same_names_are_refused_on_every_system_and_can_be_made_plain(string name, bool plain)
    {
        Assert.Equal(plain, Files.IsPlainName(name));
        // A plain name must come back unchanged and any other must change; the next check feeds
        // the result back in.
        Assert.Equal(plain, Files.ToPlainName(name) == name);
        Assert.True(Files.IsPlainName(Files.ToPlainName(name)));
    }

    [Fact]
    public void Long_names_are_shortened_and_stay_apart()
    {
        // In UTF-8 each ä takes two bytes, so the 150 make 300, more than the 255 many file
        // systems allow. The names differ only behind them, so plain cutting would make both the
        // same.
        var start = new string('ä', 150);
        var (first, second) = (Files.ToPlainName(start + "1.jpg"), Files.ToPlainName(start + "2.jpg"));
        Assert.True(Files.IsPlainName(first));
        Assert.EndsWith(".jpg", first);
        Assert.NotEqual(first, second);
    }

    [Theory]
    [InlineData("models/door.glb", true)]
    [InlineData("../../etc/passwd", false)]
    [InlineData("models/../../secret", false)]
    [InlineData("/etc/passwd", false)]
    [InlineData("C:/windows", false)]
    public void A_path_from_outside_stays_in_its_folder(string relative, bool allowed) =>
        Assert.Equal(allowed ? Path.Combine("/data", relative) : null, Files.Inside("/data", relative));

    [Fact]
    public void What_an_ended_run_was_writing_is_removed_at_the_next_start()
    {
        string folder = Path.Combine(Files.DataFolder, "deep"), rest = $"tour.json.{Guid.NewGuid():N}.part", written = $"film.mp4.{Guid.NewGuid():N}.part";
        Directory.CreateDirectory(folder);
        foreach (string name in (string[])["tour.json", "somebody's download.part", rest]) File.WriteAllText(Path.Combine(folder, name), "x");
        // Its name is built like that of the leftover, but it is still open for writing during the
        // restart, and it has to stay. The sharing mode permits deletion, so the system itself
        // would not protect it.
        using var another = new FileStream(Path.Combine(folder, written), FileMode.CreateNew, FileAccess.Write, FileShare.ReadWrite | FileShare.Delete);
        Restart();
        Assert.Equal([written, "somebody's download.part", "tour.json"], Directory.GetFiles(folder).Select(Path.GetFileName).Order(StringComparer.Ordinal));
    }

    [Fact]
    public void Clearing_spares_what_is_named_and_the_devices_own_and_follows_no_link()
    {
        string folder = Files.DataFolder, outside = Path.Combine(folder, "..", "outside");
        // Written in ordinal order, because the sorted list of what is left is compared with it
        // directly.
        string[] kept = ["album/quay.jpg", "device.json", "packages/new.bin.7.part", "running", "unsent/deep/tour.json"];
        foreach (string name in (string[])[.. kept, "tour.json", "unsent/old.json", "cache/deep/hall.png"]) Files.Write(Path.Combine(folder, name), "x");
        Files.Write(Path.Combine(outside, "theirs.txt"), "x");
        // The link lies in a folder that is cleared: the link has to go, and the file behind it
        // has to stay.
        Directory.CreateSymbolicLink(Path.Combine(folder, "cache", "link"), outside);

        // Only "unsent/deep" is named, so "unsent/old.json" beside it goes.
        Assert.True(DataFolder.Clear(Path.Combine(folder, "unsent", "deep")));
        Assert.Equal(kept, Directory.GetFiles(folder, "*", SearchOption.AllDirectories).Select(path => Path.GetRelativePath(folder, path)).Order(StringComparer.Ordinal));
        Assert.False(Directory.Exists(Path.Combine(folder, "cache")));
        Assert.True(File.Exists(Path.Combine(outside, "theirs.txt")));
    }

    [Fact]
    public void A_failed_write_leaves_the_old_file_and_no_rest()
    {
        var folder = Path.Combine(Files.DataFolder, "album");
        Directory.CreateDirectory(Path.Combine(folder, "taken"));
        // A folder already has this name, so the write must fail, and no partly written file may
        // lie beside it.
        Assert.ThrowsAny<Exception>(() => Files.Write(Path.Combine(folder, "taken"), "new"));
        Assert.Equal(["taken"], Directory.EnumerateFileSystemEntries(folder).Select(Path.GetFileName));
    }
}
