using Lumavo.Desktop.Script;
using Lumavo.Engine;
using Lumavo.Engine.Platform;
using Lumavo.General;

namespace Lumavo.Desktop;

/// <summary>Starts the program as the command line says: in a window, or without one and played by a script.</summary>
public static class Launcher
{
    private const string PictureFolder = "out";

    /// <summary>Seconds after the start at which a run without window and script takes its pictures.</summary>
    private static readonly double[] PictureTimes = [0.5, 2, 5, 10];

    /// <summary>Answers the exit status.</summary>
    public static int Run(string[] arguments, Action<Options> defineScenes, Action<ScriptPlayer>? addCommands = null)
    {
        try
        {
            var options = Options.Parse(arguments);
            if (options.Help)
            {
                Console.WriteLine(Options.HelpText);
                return 0;
            }
            Start(options);
            defineScenes(options);
            Scenes.Load(0);
            return Play(options, addCommands) ? 0 : 1;
        }
        catch (UsageException mistake)
        {
            Console.Error.WriteLine($"{mistake.Message} --help tells more.");
            return 2;
        }
        catch (SettingsException mistake)
        {
            Console.Error.WriteLine(mistake.Message);
            return 2;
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
        DataFolder = options.Data ?? DefaultDataFolder,
        LaunchLink = options.Link,
    });

    private static bool Play(Options options, Action<ScriptPlayer>? addCommands)
    {
        var pace = new Pace(options.RealPace);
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

    private static string DefaultDataFolder =>
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.Create), "lumavo");
}
