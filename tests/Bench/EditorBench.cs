/*
 * Measures the author's list of media once with a hundred entries and once with thousands, and
 * compares the cost of scrolling them. Measure starts a guide for each size, puts a Shelf of that
 * many pictures among the download handlers and opens the editor. Its local function Tell prints
 * the dearest frame of opening, searching and throwing; the scrolling that follows is the Cost it
 * returns to Run. The shelf must be registered before the objects screen is opened, for the list
 * is filled from it.
 */
using Lumavo.Engine;
using Lumavo.General;
using Lumavo.Network;
using Lumavo.UI.GuideMode;
using Lumavo.Users;
using Lumavo.Users.Persona.Personas;

namespace Lumavo.Bench;

/// <summary>The author's list of media, with thousands in it: opened, searched letter by letter, and thrown to its end, in a window.</summary>
public static class EditorBench
{
    private const int Many = 5000, Few = 100, Frames = 300, Longest = 240, Times = 3;
    private const double MostMilliseconds = 16;
    private const float Throw = 60_000, Way = 40;

    public static void Run()
    {
        // Measured ahead of the comparison; written as an argument there, it would run only after
        // the long list.
        var few = Measure(Few);
        Report.Compare($"scrolling a list of {Many} media", limit: 1.2, Measure(Many), $"one of {Few}", few);
    }

    private static Cost Measure(int count)
    {
        using var guide = new DemoGuide(HostMode.Window);
        Cost.Play(300);
        UploadDownloadManager.handlers.Add(new Shelf(guide.Folder, count));
        UserManager.CurrentPersona = new Creator();
        var editor = Global.Instance.timebaseManager;
        editor.Show(true);
        Cost.Play(60);

        var page = Global.Instance.objectOrganizer;
        var list = page.scrollList;
        Tell("opened", () =>
        {
            // Each repetition leaves the objects screen first and lets that settle, so that only
            // the way back is measured. The page is marked dirty so that it is not simply shown as
            // the last repetition left it.
            editor.GoToStationsScreen();
            Cost.Play(30);
            page.isDirty = true;
            return Cost.Dearest(editor.GoToObjectsScreen);
        });
        // Types nine beginnings, from "p" to "picture 4", and answers the dearest frame among
        // them. Of 5000 names 1111 begin with the full text (4, 40 to 49, 400 to 499, 4000 to
        // 4999), of 100 names 11. The filter is emptied afterwards, so that the throw has the
        // whole list before it.
        Tell("searched letter by letter", () =>
            "picture 4".Select((_, letter) => Cost.Dearest(() => page.filterListInput.Text = "picture 4"[..(letter + 1)], frames: 10)).Max());
        page.filterListInput.Text = "";
        Tell("thrown to its end", () =>
        {
            // Without this, a repetition would begin where the last throw ended and have no way
            // left.
            list.ScrollPosition = 0;
            return Cost.Dearest(() => list.Scroll.Velocity = new(0, Throw), Longest);
        });
        float way = Way;
        return Cost.OfFrames(() =>
        {
            if (list.ScrollPosition + way is < 0 or > 4000) way = -way;
            list.ScrollPosition += way;
            Host.PlayFrame();
        }, Frames);

        // The first time, the program is still being compiled.
        void Tell(string what, Func<double> worst)
        {
            // The first run is told apart and left out of the median; of the three others the
            // middle one counts, so a single disturbed run doesn't decide.
            double first = worst();
            double[] others = [.. Enumerable.Range(0, Times).Select(_ => worst())];
            Console.WriteLine($"{count} media, {what}: {Cost.Percentile(others, 0.5):0.0} ms in the dearest frame (at most {MostMilliseconds}); "
                + $"{first:0.0} ms the first time");
        }
    }

    /// <summary>So many pictures; the files are one and the same.</summary>
    private sealed class Shelf : IUploadDownloadHandler
    {
        private const string Folder = "_Vista Images/";

        private readonly AssetListDownloadResult list;

        public Shelf(string root, int count)
        {
            string folder = Path.Combine(root, Folder);
            Directory.CreateDirectory(folder);
            string first = Path.Combine(folder, "0.png");
            // One real file and links to it give thousands of paths without thousands of copies.
            // File.Copy throws if the target exists, so each shelf needs a root without a "0.png"
            // of an earlier one.
            File.Copy(Resources.FindFile("pictures/fountain")!, first);
            for (int i = 1; i < count; i++) File.CreateSymbolicLink(Path.Combine(folder, $"{i}.png"), first);
            // The root is added, not the folder in it, because the entries' addresses already
            // begin with the folder: entry 7 has the address "_Vista Images/7" and lies there as
            // 7.png.
            Resources.Folders.Add(root);
            list = new() { assets = [.. Enumerable.Range(0, count).Select(Entry)] };
        }

        public IUploadDownloadHandler.SupportedFeatures GetSupportedFeatures() => default;

        /// <summary>
        /// The shelf lists assets but hands none out; their pictures can only come from the
        /// resource folder added above.
        /// </summary>
        public Task<Outcome<AssetDownloadResult>> DownloadAsset<T>(string path, Action<float>? onProgress) =>
            Task.FromResult(Outcome<AssetDownloadResult>.Failure(UploadDownloadHandlerStatus.NotFound, ""));

        public Task<Outcome> UploadAsset(string pathOnDisk, string? toSubDirectory, Action<float>? onProgress) => Task.FromResult(Outcome.Success);

        public Task<Outcome<AssetListDownloadResult>> ListAllAssets() => Task.FromResult<Outcome<AssetListDownloadResult>>(list);

        public Task ReloadFileList() => Task.CompletedTask;

        private static AssetListEntry Entry(int number) =>
            new() { address = Folder + number, name = $"picture {number}", extension = "png", path = $"{Folder}picture {number}.png" };
    }
}
