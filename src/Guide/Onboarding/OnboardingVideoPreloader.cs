/*
 * Keeps a table from film address to local file and fills it by fetching what the device lacks.
 * DownloadVideos first enters the files that are there, without a connection, then fetches the
 * other http addresses in turn. With downloadVideosOnStart set, the list of pages must be filled
 * before OnStarted. GetPathFromUrl answers with an empty string until a film is there.
 */
namespace Lumavo.UI.Onboarding;

/// <summary>Fetches the films of the introduction before they are needed.</summary>
public sealed class OnboardingVideoPreloader : Component
{
    private readonly FetchedFiles files = new(".mp4");

    public bool downloadVideosOnStart = true;

    public List<OnboardingScreenMedia> videoScreensToPreload = [];

    /// <summary>Address → file on the device.</summary>
    public Dictionary<string, string> downloadedVideosList = [];

    protected override void OnStarted()
    {
        if (downloadVideosOnStart) DownloadVideos();
    }

    public string GetPathFromUrl(string url) => downloadedVideosList.GetValueOrDefault(url, "");

    /// <summary>One after another; the first that fails ends it.</summary>
    public async void DownloadVideos()
    {
        var missing = new List<(OnboardingScreenMedia Media, string Address)>();
        foreach (var media in videoScreensToPreload)
        {
            string address = media.VideoUrl;
            if (files.Has(media, address)) downloadedVideosList.TryAdd(address, files.PathOf(media));
            else if (address.StartsWith("http", StringComparison.Ordinal)) missing.Add((media, address));
        }
        if (missing.Count == 0) return;
        await InternetChecker.CheckInternetHTTP();
        foreach (var (media, address) in missing)
        {
            if (!this.Exists()) return;
            string path = files.PathOf(media);
            // The path comes from the page's media, not from the address. A second address for the
            // same media uses the same file, so entries of the former address must go before the
            // file changes.
            foreach (string old in downloadedVideosList.Where(pair => pair.Value == path).Select(pair => pair.Key).ToArray()) downloadedVideosList.Remove(old);
            if (!await files.Fetch(media, address, Alive)) return;
            await Task.Yield();
            downloadedVideosList.TryAdd(address, path);
        }
    }
}
