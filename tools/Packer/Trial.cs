/*
 * Runs the engine on a temporary data folder and judges work by what is logged meanwhile. Each
 * public check passes its work to Try, which succeeds only if Tell has counted no line above plain
 * information. The count is never reset, so one complaint fails all later checks of the same
 * trial.
 */
using Lumavo.Engine;
using Lumavo.General;

namespace Lumavo.Packer;

/// <summary>Loads bundles as the program does, without a window, and tells every complaint.</summary>
internal sealed class Trial : IDisposable
{
    private readonly string data = Directory.CreateTempSubdirectory("lumavo-pack-").FullName;
    private int faults;

    public Trial()
    {
        Host.Start(new HostOptions { DataFolder = data });
        SceneRoom.DefineLayers();
        InteractiveRoom.DefineWords();
        Log.Written += Tell;
    }

    public bool Passes(string folder) => Try(folder, () =>
    {
        foreach (var template in ContentBundle.OpenNow(folder).Templates) template.Create(active: false).DestroyNow();
    });

    /// <inheritdoc cref="Workshop.Run"/>
    public bool Runs(string[] folders, string[] calls, string into) => Try(folders[0], () =>
    {
        foreach (var (made, isWritten) in Workshop.Run(folders, calls, into))
            Console.WriteLine(isWritten ? made : $"{made} is there already and stays as it is. Delete it to have it made anew.");
    });

    private bool Try(string folder, Action act)
    {
        try
        {
            act();
        }
        catch (InvalidDataException error)
        {
            // Logged rather than thrown on, so that Tell prints and counts it. The trailing
            // separator goes first, as "door/" would otherwise give an empty name.
            Log.Error($"{Path.GetFileName(Path.TrimEndingDirectorySeparator(folder))}: {error.Message}");
        }
        return faults == 0;
    }

    public void Dispose()
    {
        // The engine stops before its data folder is deleted.
        Host.Quit();
        Directory.Delete(data, recursive: true);
    }

    private void Tell(LogLine line)
    {
        if (line.Kind == LogKind.Info) return;
        faults++;
        Console.Error.WriteLine(line.Text);
    }
}
