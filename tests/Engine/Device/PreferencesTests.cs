/*
 * Checks that preferences and secrets outlive a restart, and what the files in the data folder
 * hold. Values are set, the host is restarted or run on for a while, and then they are read back
 * through the stores or straight from the disk.
 */
namespace Lumavo.Engine.Tests.Device;

public sealed class PreferencesTests : HostTest
{
    [Fact]
    public void Values_of_all_kinds_outlive_the_program_and_a_wrong_kind_reads_as_the_default()
    {
        Preferences.Set("visits", 3);
        Preferences.Set("volume", 1f);
        Preferences.Set("opened", "2026-06-01T09:00:00Z");
        Restart();
        Assert.Equal((3, 1f, "2026-06-01T09:00:00Z"), (Preferences.GetInt("visits"), Preferences.GetFloat("volume"), Preferences.GetText("opened")));
        // The kind counts, not the value: 1f is a whole number, yet GetInt answers its default 7.
        Assert.Equal((7, 0.5f, "none"), (Preferences.GetInt("volume", 7), Preferences.GetFloat("opened", 0.5f), Preferences.GetText("visits", "none")));
    }

    /// <summary>Nobody says goodbye to a program that is killed.</summary>
    [Fact]
    public void What_was_chosen_is_on_the_disk_moments_later()
    {
        for (int volume = 0; volume < 100; volume++)
        {
            Preferences.Set("volume", volume);
            Host.Run(0.02);
        }
        // Nothing calls Save here, so the last of the hundred values has to reach the disk by
        // itself within this second.
        Host.Run(1);
        Assert.Contains("\"volume\": 99", File.ReadAllText(Path.Combine(Files.DataFolder, "preferences.json")));
    }

    [Fact]
    public void A_damaged_file_is_kept_aside_and_the_program_goes_on()
    {
        var file = Path.Combine(Files.DataFolder, "preferences.json");
        File.WriteAllText(file, "{ \"visits\": 3, ");
        Preferences.DeleteAll();
        Restart();
        Assert.Equal(0, Preferences.GetInt("visits"));
        // The broken text is kept letter for letter under a new name, and the 3 in it is not
        // salvaged.
        Assert.Equal("{ \"visits\": 3, ", File.ReadAllText(file + ".damaged-1"));
    }

    [Fact]
    public void Secrets_are_in_a_file_for_the_owner_alone_and_not_in_the_preferences()
    {
        ProtectedStore.Set("login", "open sesame");
        Preferences.Set("user", "somebody");
        Restart();
        Assert.Equal("open sesame", ProtectedStore.Get("login"));
        Assert.DoesNotContain("sesame", File.ReadAllText(Path.Combine(Files.DataFolder, "preferences.json")));
        // The owner may read and write, nobody else anything. Windows has no such modes, and
        // asking for them there throws.
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(Path.Combine(Files.DataFolder, "protected.json")));
    }
}
