using Lumavo.Desktop.Script;
using Lumavo.Engine;
using Lumavo.Engine.Platform;
using Lumavo.General;
using Lumavo.Network;
using Lumavo.Simulation.Places;

namespace Lumavo.Desktop;

/// <summary>Starts the program as the command line says: in a window, or without one and played by a script.</summary>
public static class Launcher
{
    private const string AlbumName = "RE Ruvoza";

    /// <summary>Answers the exit status.</summary>
    /// <param name="open">Defines the scenes.</param>
    /// <param name="show">The script that shows the program where there is no display.</param>
    public static int Run(string[] arguments, Func<Options, Tour?> open, string show)
    {
        try
        {
            var options = Options.Parse(arguments);
            if (!options.Help) return Run(options, open, show);
            Console.WriteLine(Options.HelpText);
            return 0;
        }
        catch (Exception mistake) when (mistake is UsageException or SettingsException or PlaceException)
        {
            Terminal.Remark($"{mistake.Message} --help tells more.");
            return 1;
        }
    }

    private static int Run(Options options, Func<Options, Tour?> open, string show)
    {
        try
        {
            return RunWithFolder(options, open);
        }
        catch (WindowException reason) when (options.Showing == Showing.Window)
        {
            Terminal.Remark($"There is no display here ({reason.Message}). Playing {options.Script ?? show}; its pictures go to out/.");
            // What the window's start has left behind would lie before the pictures.
            Host.Reset();
            return RunWithFolder(options with { Showing = Showing.Pictures, Script = options.Script ?? show }, open);
        }
    }

    /// <summary>A person's device remembers; a script begins with a new one unless it names a folder.</summary>
    private static int RunWithFolder(Options options, Func<Options, Tour?> open)
    {
        if (options.Data is { } named) return RunOnDevice(named, Path.Combine(named, Album.FolderName), options, open);
        if (options is { Script: null, Showing: Showing.Window }) return RunOnDevice(OwnFolder, OwnAlbum, options, open);
        var folder = Directory.CreateTempSubdirectory("lumavo-").FullName;
        try
        {
            return RunOnce(options with { Data = Path.Combine(folder, "device") }, open);
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }

    /// <summary>Each edition is an app of its own there, with a folder that no other one sees; pictures and the place are the same for all.</summary>
    private static int RunOnDevice(string device, string album, Options options, Func<Options, Tour?> open) =>
        RunOnce(options with { Data = Path.Combine(device, Edition.NameOnDevice(options.Edition)), Album = album, Anchors = SharedAnchors }, open);

    private static int RunOnce(Options options, Func<Options, Tour?> open)
    {
        using var only = TakeFolder(options);
        if (only is null && options.Script is { } waiting) throw new UsageException($"{waiting} wasn't played: this edition runs already with this data folder.");
        if (only is null)
        {
            Terminal.Remark("This edition runs already with this data folder; it has been told.");
            return 0;
        }
        using var session = new Session(options, open);
        if (options.Script is { } script) return ScriptRun.Play(script, session) ? 0 : 1;
        if (Host.IsStepped) throw new UsageException("Without a window only a script can play: add --script.");
        Host.Play();
        return 0;
    }

    private static OnlyCopy? TakeFolder(Options options)
    {
        try
        {
            TellOfEarlierThings(options.Data!);
            return OnlyCopy.Start(options.Data!, options.Link);
        }
        catch (Exception refusal) when (refusal is IOException or UnauthorizedAccessException)
        {
            throw new UsageException($"The data folder {options.Data} can't be written to: {refusal.Message}");
        }
    }

    /// <summary>
    /// All editions once used the device's folder itself, and only the person knows whose things these are. Told until the
    /// first edition has a folder there.
    /// </summary>
    private static void TellOfEarlierThings(string folder)
    {
        string device = Path.GetDirectoryName(folder)!;
        if (!OnlyCopy.HasRunIn(device) || Directory.EnumerateDirectories(device).Any(OnlyCopy.HasRunIn)) return;
        Terminal.Remark($"""
            From now on each edition has a folder of its own in {device}, such as {folder}.
            What lay there before stays, and belongs to an edition as soon as you move it into that one's folder: all of it but "{Album.FolderName}",
            in place of what is there, while the program is closed.
            """);
        if (ContentServer.StandInFor(device) is var standIn && Directory.Exists(standIn))
            Terminal.Remark($"{standIn} goes along, e.g. as {ContentServer.StandInFor(folder)}.");
    }

    /// <summary>Where a person would look for pictures.</summary>
    private static string OwnAlbum =>
        Environment.GetFolderPath(Environment.SpecialFolder.MyPictures, Environment.SpecialFolderOption.DoNotVerify) is { Length: > 0 } pictures
            ? Path.Combine(pictures, AlbumName)
            : Path.Combine(OwnFolder, Album.FolderName);

    private static string OwnFolder => Path.Combine(UsersData, "lumavo");

    /// <summary>What one copy leaves in a place, the user's others find.</summary>
    private static string SharedAnchors => Path.Combine(UsersData, "lumavo-anchors");

    /// <summary>It may not be there yet. Whoever writes there makes it, and says so where they can't.</summary>
    internal static string UsersData => Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify);
}
