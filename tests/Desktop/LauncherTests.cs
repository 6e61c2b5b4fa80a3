using Lumavo.Engine;

namespace Lumavo.Desktop.Tests;

public sealed class LauncherTests : HostTest
{
    [Fact]
    public void The_desktop_starts_the_program_as_it_was_started_by_hand()
    {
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

    [Fact]
    public void A_script_that_is_not_played_is_a_failure()
    {
        string folder = Directory.CreateTempSubdirectory("lumavo-test-").FullName, file = Path.Combine(folder, "wait.txt");
        File.WriteAllText(file, "wait 1");
        using (OnlyCopy.Start(folder, null)) Assert.Equal((1, "runs already"), Play(folder, "runs already"));
        Assert.Equal((1, "can't be written to"), Play(Path.Combine(file, "device"), "can't be written to"));
        Directory.Delete(folder, recursive: true);

        (int, string?) Play(string data, string reason)
        {
            var before = Console.Error;
            using var said = new StringWriter();
            Console.SetError(said);
            try
            {
                int status = Launcher.Run(["--headless", "--script", file, "--data", data], _ => throw new InvalidOperationException("It began."), "");
                return (status, said.ToString().Contains(reason, StringComparison.Ordinal) ? reason : said.ToString());
            }
            finally
            {
                Console.SetError(before);
            }
        }
    }
}
