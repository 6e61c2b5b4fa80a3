using System.Globalization;
using Lumavo.Desktop.Script;
using Lumavo.Engine;

namespace Lumavo.Desktop;

/// <summary>The running program. A script can end it and start it again, as a person would; the device remembers.</summary>
public sealed class Session : IDisposable
{
    private const double LongestStart = 10;

    private readonly Options options;
    private readonly Func<Options, Tour?> open;
    private Tour? tour;
    private ScriptPlayer? player;

    /// <summary>What is opened defines the scenes; the first one is shown.</summary>
    public Session(Options options, Func<Options, Tour?> open)
    {
        (this.options, this.open) = (options, open);
        Begin();
    }

    /// <summary>Carries out commands; made when the first is given.</summary>
    public ScriptPlayer Player => player ??= MakePlayer();

    public void Restart()
    {
        Dispose();
        Host.Reset();
        Begin();
    }

    public void Dispose()
    {
        player?.Dispose();
        player = null;
        tour?.Dispose();
        tour = null;
        Host.Quit();
    }

    private void Begin()
    {
        try
        {
            Host.Start(new()
            {
                Mode = options.Showing switch
                {
                    Showing.Nothing => HostMode.Headless,
                    Showing.Pictures => HostMode.Offscreen,
                    _ => HostMode.Window,
                },
                Device = options.Device switch { "phone" => DeviceProfile.Phone, "small-phone" => DeviceProfile.SmallPhone, _ => DeviceProfile.Tablet },
                DataFolder = options.Data!,
                AlbumFolder = options.Album,
                LaunchLink = options.Link,
                IsDevelopment = options.Developer,
                FitsDesktop = options.Script is null,
                WindowTitle = options.Title,
                Tile = options.Tile,
            });
            // Scripts name what they look for in English.
            if (options.Script is null) Localisation.SystemLanguage = CultureInfo.CurrentUICulture.TwoLetterISOLanguageName;
            tour = open(options);
            Scenes.Load(0);
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    private ScriptPlayer MakePlayer()
    {
        var pace = new Pace(options.RealPace);
        pace.Until(() => Scenes.Loaded.Count > 0, LongestStart);
        pace.Step();
        var made = new ScriptPlayer(pace);
        made.Add("restart", _ => Restart());
        tour?.AddCommands(made);
        return made;
    }
}
