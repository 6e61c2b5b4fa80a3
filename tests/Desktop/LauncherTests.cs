using Lumavo.Engine;

namespace Lumavo.Desktop.Tests;

public sealed class LauncherTests : HostTest
{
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
