using Lumavo.Engine.Platform;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>Lets the visitor choose one file, by MIME types such as "image/*" or "model/gltf-binary". The answer is its path, or none.</summary>
public static class Picker
{
    private static PickerPage? page;
    private static string? prepared;

    static Picker() => Host.OnReset(() => (page, prepared, IsOpen) = (null, null, false));

    /// <summary>One question at a time: while it is open, others are answered with none.</summary>
    public static bool IsOpen { get; private set; }

    /// <summary>From the device's album, pictures and films together unless told otherwise.</summary>
    public static Task<string?> FromAlbum(params string[] types) =>
        Ask(() => ShowPage(new AlbumShelf(types.Length > 0 ? types : ["image/*", "video/*"])));

    /// <summary>From all of a person's files, with the desktop's own window or, where there is none, a page on their home folder.</summary>
    public static Task<string?> FromFiles(params string[] types) => Ask(async () =>
    {
        if (Drawing.Window is { IsOffscreen: false } window && await FileDialog.Ask(window, types) is { } answer) return answer.Path;
        return await ShowPage(new FolderShelf(types));
    });

    /// <summary>Somebody's choice without a hand: of the page that is open, or else of the next question.</summary>
    public static void Choose(string path)
    {
        if (page is { } open) open.Choose(path);
        else prepared = path;
    }

    private static async Task<string?> Ask(Func<Task<string?>> question)
    {
        if (IsOpen) return null;
        if (prepared is { } path)
        {
            prepared = null;
            return path;
        }
        IsOpen = true;
        try
        {
            return await question();
        }
        finally
        {
            IsOpen = false;
            page = null;
        }
    }

    private static Task<string?> ShowPage(IShelf shelf)
    {
        page = DeviceLayer.AddCanvas("Picker").Add(new PickerPage(shelf));
        return page.Choice;
    }
}
