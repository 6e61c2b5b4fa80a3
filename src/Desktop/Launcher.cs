using Lumavo.Desktop.Script;
using Lumavo.Engine;
using Lumavo.Engine.Platform;
using Lumavo.General;

namespace Lumavo.Desktop;

/// <summary>Starts the program as the command line says: in a window, or without one and played by a script.</summary>
public static class Launcher
{
    private const string PictureFolder = "out";
    private const double LongestStart = 10;

    /// <summary>Seconds after the start at which a run without window and script takes its pictures.</summary>
    private static readonly double[] PictureTimes = [0.5, 2, 5, 10];

    /// <summary>Answers the exit status.</summary>
    public static int Run(string[] arguments, Action<Options> defineScenes, Action<ScriptPlayer>? addCommands = null)
    {
        try
        {
            var options = Options.Parse(arguments);
            if (!options.Help) return Run(WithDataFolder(options), defineScenes, addCommands);
            Console.WriteLine(Options.HelpText);
            return 0;
        }
        catch (Exception mistake) when (mistake is UsageException or SettingsException)
        {
            Console.Error.WriteLine($"{mistake.Message} --help tells more.");
            return 2;
        }
    }

    private static int Run(Options options, Action<Options> defineScenes, Action<ScriptPlayer>? addCommands)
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
            defineScenes(options);
            Scenes.Load(0);
            return Play(options, addCommands) ? 0 : 1;
        }
        finally
        {
            Host.Quit();
        }
    }

    /// <summary>A person's device remembers; a script begins with a new one unless it names a folder.</summary>
    private static Options WithDataFolder(Options options)
    {
        if (options.Data is not null) return options;
        var isNew = options.Script is not null || options.Showing != Showing.Window;
        return options with { Data = isNew ? Directory.CreateTempSubdirectory("lumavo-").FullName : OwnFolder };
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
    });

    private static bool Play(Options options, Action<ScriptPlayer>? addCommands)
    {
        var pace = new Pace(options.RealPace);
        pace.Until(() => Scenes.Loaded.Count > 0, LongestStart);
        pace.Step();
        if (options.Script is { } script)
        {
            using var player = new ScriptPlayer(pace);
            addCommands?.Invoke(player);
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
