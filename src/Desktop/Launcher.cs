using Lumavo.Desktop.Script;
using Lumavo.Engine;
using Lumavo.Engine.Platform;
using Lumavo.General;
using Lumavo.Simulation.Places;

namespace Lumavo.Desktop;

/// <summary>Starts the program as the command line says: in a window, or without one and played by a script.</summary>
public static class Launcher
{
    private const string PictureFolder = "out";
    private const double LongestStart = 10;

    /// <summary>Seconds after the start at which a run without window and script takes its pictures.</summary>
    private static readonly double[] PictureTimes = [0.5, 2, 5, 10];

    /// <summary>Answers the exit status. What is opened defines the scenes; the first one is shown.</summary>
    public static int Run(string[] arguments, Func<Options, Tour?> open)
    {
        try
        {
            var options = Options.Parse(arguments);
            if (!options.Help) return options.Data is null ? RunWithFolder(options, open) : Run(options, open);
            Console.WriteLine(Options.HelpText);
            return 0;
        }
        catch (Exception mistake) when (mistake is UsageException or SettingsException or PlaceException)
        {
            Console.Error.WriteLine($"{mistake.Message} --help tells more.");
            return 1;
        }
    }

    /// <summary>A person's device remembers; a script begins with a new one unless it names a folder.</summary>
    private static int RunWithFolder(Options options, Func<Options, Tour?> open)
    {
        if (options is { Script: null, Showing: Showing.Window }) return Run(options with { Data = OwnFolder }, open);
        var folder = Directory.CreateTempSubdirectory("lumavo-").FullName;
        try
        {
            return Run(options with { Data = Path.Combine(folder, "device") }, open);
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    private static int Run(Options options, Func<Options, Tour?> open)
    {
        using var only = OnlyCopy.Start(options.Data!, options.Link);
        if (only is null)
        {
            Console.Error.WriteLine("Lumavo runs already with this data folder; it has been told.");
            return 0;
        }
        try
        {
            Start(options);
            using var tour = open(options);
            Scenes.Load(0);
            return Play(options, tour) ? 0 : 1;
        }
        finally
        {
            Host.Quit();
        }
    }

    private static void Start(Options options)
    {
        try
        {
            Start(options, options.Showing);
        }
        catch (WindowException reason) when (options.Showing == Showing.Window)
        {
            Console.Error.WriteLine($"There is no display here ({reason.Message}). Playing offscreen; pictures go to {PictureFolder}/.");
            Host.Quit();
            Start(options, Showing.Pictures);
        }
    }

    private static void Start(Options options, Showing showing) => Host.Start(new()
    {
        Mode = showing switch
        {
            Showing.Nothing => HostMode.Headless,
            Showing.Pictures => HostMode.Offscreen,
            _ => HostMode.Window,
        },
        Device = options.Device == "phone" ? DeviceProfile.Phone : DeviceProfile.Tablet,
        DataFolder = options.Data!,
        LaunchLink = options.Link,
        IsDevelopment = options.Developer,
    });

    private static bool Play(Options options, Tour? tour)
    {
        var pace = new Pace(options.RealPace);
        if (options.Script is { } script)
        {
            pace.Until(() => Scenes.Loaded.Count > 0, LongestStart);
            pace.Step();
            using var player = new ScriptPlayer(pace);
            tour?.AddCommands(player);
            return ScriptRun.Play(script, player);
        }
        if (Host.IsStepped) TakePictures(pace);
        else Host.Play();
        return true;
    }

    private static void TakePictures(Pace pace)
    {
        foreach (var time in PictureTimes)
        {
            pace.Pass(time - Clock.RealTime);
            if (Host.Screenshot() is { } picture) Files.Write(Path.Combine(PictureFolder, $"after-{time}-s.png"), picture);
        }
    }

    private static string OwnFolder =>
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), "lumavo");
}
