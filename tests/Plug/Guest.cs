/*
 * Plays a visitor who walks to the camera and then takes a photo and a film in turn without end,
 * by feeding script lines to the session's player. Before that it counts what an earlier run left
 * in the album, and "ready" says that those counts are out. Each "taken" is a promise that the
 * parent checks against album and server after the kill.
 */
using Lumavo.Desktop;
using Lumavo.Engine;
using Lumavo.General;

namespace Lumavo.Plug;

/// <summary>A guest of the photo corner who can't get enough: takes pictures and films until somebody ends the program.</summary>
internal static class Guest
{
    public const string Edition = "quay";

    /// <summary>
    /// The order matters: the steps with wait-for hold the script until what the next one acts on
    /// is there.
    /// </summary>
    private static readonly string[] ToThePlace =
    [
        "wait-for quay.station", "walk-to station 101", "tap Station.OpenCamera", "wait 2.2", "look 150 35", "walk -61 -114.5", "wait 3", "walk -62 -115.8",
        "look-at 101", "wait-for state ar directingToScene 20", "key G", "wait-for state ar sceneVisible 20", "tap Button.camera", "wait 1",
    ];

    public static int Work(string data, string server)
    {
        using var session = new Session(new() { Edition = Edition, Data = data, Server = server, Showing = Showing.Nothing }, options =>
        {
            Network.ContentServer.TryUse(options.Server!);
            return new Tour(General.Edition.Load(options.Edition));
        });
        // Set before the script runs, as it has no step that would answer a permission question or
        // close an introduction.
        foreach (var right in Enum.GetValues<DevicePermission>()) Permissions.Set(right, PermissionState.Granted);
        Preferences.Set(AppStatus.camOnboardingShownKey, 1);
        Do(ToThePlace);
        // Counted before the first new capture, so both numbers speak of earlier runs on the same
        // data folder.
        Console.WriteLine($"damaged {Album.Entries.Count(IsDamaged)}");
        Console.WriteLine($"album {Album.Entries.Count}");
        Console.WriteLine("ready");
        for (int taken = 0; ;)
        {
            Do("tap Button.Capture", "wait-for VedirUI.Another 15", "wait 0.2");
            Console.WriteLine($"taken {++taken}");
            // The film is counted after the 14 seconds, before the button is tapped again, so a
            // kill from then on must still find it.
            Do("wait-for VedirUI.Code.Title", "tap VedirUI.Another", "wait 2.5", "tap VedirUI.Video", "wait 0.5", "tap Button.Capture", "wait 14");
            Console.WriteLine($"taken {++taken}");
            Do("tap Button.Capture", "wait-for VedirUI.Code.Title 30", "tap VedirUI.Another", "wait 2.5", "tap VedirUI.Photo", "wait 0.5");
        }

        void Do(params string[] lines)
        {
            foreach (string line in lines) session.Player.Do(line);
        }
    }

    /// <summary>Whoever opens it sees nothing.</summary>
    private static bool IsDamaged(string path)
    {
        var picture = Album.SmallPicture(path, 64);
        // A picture that is still loading when this gives up counts as damaged, like one that
        // failed.
        Host.RunUntil(() => picture.IsCompleted, 60);
        return !picture.IsCompletedSuccessfully;
    }
}
