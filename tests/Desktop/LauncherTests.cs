/*
 * Checks how the program is started: the desktop entry, the options, the data folders and what is
 * said when it can't go on. Most tests go through Play, which runs the launcher with a one-line
 * script and returns what it wrote to the error output. Unless a test passes its own opening
 * function, Begin records the options and stops the run, so the list of beginnings shows who got
 * that far. Each test has its own temporary folder.
 */
using Lumavo.Engine;

namespace Lumavo.Desktop.Tests;

public sealed class LauncherTests : HostTest
{
    private readonly string folder = Directory.CreateTempSubdirectory("lumavo-test-").FullName;
    private readonly List<Options> began = [];

    /// <summary>
    /// Some tests also use this file as if it were a folder. Nothing can be created beneath a file,
    /// so a path through it can't be written to, whoever runs the test.
    /// </summary>
    private string Script => Path.Combine(folder, "wait.txt");

    public LauncherTests() => File.WriteAllText(Script, "wait 1");

    public override void Dispose()
    {
        Directory.Delete(folder, recursive: true);
        base.Dispose();
    }

    [Fact]
    public void The_desktop_starts_the_program_as_it_was_started_by_hand()
    {
        // A percent sign is doubled because a single one starts a field code in a desktop entry.
        // In the last value, the quote, the dollar and the backslash each get a backslash for the
        // quoting, and then each backslash is doubled for the entry's own string format, which
        // makes a"$\b into a\\"\\$\\\\b. The link given by hand is dropped for %u, where the
        // desktop puts the one being opened.
        string entry = DesktopLinks.EntryFor("Harbour", "/opt/my tours/lumavo", ["--edition", "50%", "--link", "harbour://join?a", "--data", """a"$\b"""], "/home");
        Assert.Contains("""
            Exec="/opt/my tours/lumavo" --edition 50%% --data "a\\"\\$\\\\b" --link %u
            """, entry);
        Assert.Contains("MimeType=x-scheme-handler/harbour;\n", entry);
    }

    /// <summary>Files in it also go by web addresses, which know no folder to start from.</summary>
    [Fact]
    public void A_data_folder_may_be_named_from_where_one_is() =>
        Assert.Equal(Path.Combine(Environment.CurrentDirectory, "device"), Options.Parse(["--data", "device"]).Data);

    /// <summary>A shell puts it there for a variable that isn't set.</summary>
    [Theory, InlineData("--data"), InlineData("--edition"), InlineData("--place")]
    public void A_folder_without_a_name_is_refused_in_words(string option) =>
        Assert.Contains(option, Assert.Throws<UsageException>(() => Options.Parse([option, ""])).Message);

    [Fact]
    public void A_script_that_is_not_played_is_a_failure()
    {
        // Holds the folder that the demo edition gets inside the data folder, so the launcher
        // finds it taken.
        using var running = OnlyCopy.Start(Path.Combine(folder, "demo"), null);
        Assert.Contains("runs already", Play("demo", folder));
        Assert.Contains("can't be written to", Play("demo", Path.Combine(Script, "device")));
        // Both runs must have been turned away before the edition was opened.
        Assert.Empty(began);
    }

    [Fact]
    public void A_script_is_a_failure_when_nobody_can_read_its_answers()
    {
        var before = Console.Out;
        // Each write to /dev/full fails as if the disk were full. AutoFlush makes that happen at
        // the write itself instead of leaving the text in a buffer.
        Console.SetOut(new StreamWriter("/dev/full") { AutoFlush = true });
        try
        {
            // Begin would end the run before the script is played, so this test opens an empty
            // scene instead.
            Assert.Contains("answers can't be written", Play("demo", folder, static _ =>
            {
                Scenes.Define("Nothing", static _ => { });
                return null;
            }));
        }
        finally
        {
            Console.SetOut(before);
        }
    }

    [Fact]
    public void Each_edition_is_an_app_of_its_own_on_the_device()
    {
        // The running demo holds only its own subfolder, so cabinet still begins. Its data lies in
        // a folder of its own, while the album lies beside the editions' folders.
        using var running = OnlyCopy.Start(Path.Combine(folder, "demo"), null);
        Play("cabinet", folder);
        Assert.Equal((Path.Combine(folder, "cabinet"), Path.Combine(folder, "album")), (began.Single().Data, began[0].Album));
    }

    [Fact]
    public void A_home_that_cant_be_written_to_keeps_nobody_from_a_data_folder_elsewhere()
    {
        string? before = Environment.GetEnvironmentVariable("XDG_DATA_HOME");
        // The variable belongs to the whole process, so it is put back even when the check fails.
        Environment.SetEnvironmentVariable("XDG_DATA_HOME", Path.Combine(Script, "home"));
        try
        {
            Assert.Contains("It began", Play("demo", folder));
        }
        finally
        {
            Environment.SetEnvironmentVariable("XDG_DATA_HOME", before);
        }
    }

    [Fact]
    public void What_lies_in_a_data_folder_from_before_stays_and_is_spoken_of_once()
    {
        // The copy is held only while the old file is written, and released before Play wants the
        // same folder.
        using (OnlyCopy.Start(folder, null)) File.WriteAllText(Path.Combine(folder, "preferences.json"), "old");
        Assert.Contains("lay there before", Play("demo", folder));
        // The first run has spoken of the old file, so neither the same edition nor another may
        // mention it again.
        Assert.DoesNotContain("lay there before", Play("demo", folder) + Play("cabinet", folder));
        Assert.Equal("old", File.ReadAllText(Path.Combine(folder, "preferences.json")));
    }

    /// <summary>What the program says when it can't go on; by itself, it ends as soon as it would show the edition.</summary>
    private string Play(string edition, string data, Func<Options, Tour?>? open = null)
    {
        // A test may play several times in one process, so each run starts from a reset host.
        Host.Reset();
        var before = Console.Error;
        using var said = new StringWriter();
        Console.SetError(said);
        try
        {
            // The exit code is 1 in each of these cases, also when the edition would have begun,
            // because Begin throws. Tests therefore tell the cases apart by the returned text and
            // by the recorded options.
            Assert.Equal(1, Launcher.Run(["--headless", "--script", Script, "--data", data, "--edition", edition], open ?? Begin, ""));
            return said.ToString();
        }
        finally
        {
            Console.SetError(before);
        }

        Tour? Begin(Options options)
        {
            began.Add(options);
            throw new UsageException("It began.");
        }
    }
}
