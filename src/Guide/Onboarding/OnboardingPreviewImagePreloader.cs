/*
 * Gives each listed page the path of its still picture, taking stored files at once and fetching
 * the others one after another when the internet check has returned.
 */
namespace Lumavo.UI;

/// <summary>Fetches the still pictures that stand in for the introduction's films, once per device.</summary>
public sealed class OnboardingPreviewImagePreloader : Component
{
    private readonly FetchedFiles files = new(".jpg");

    public List<OnboardingScreenMedia> imagesToDownload = [];
    public Dictionary<OnboardingScreenMedia, string> downloadedImagesList = [];

    public string GetPathFromMedia(OnboardingScreenMedia media) => downloadedImagesList.GetValueOrDefault(media, "");

    protected override async void OnStarted()
    {
        var missing = new List<OnboardingScreenMedia>();
        foreach (var media in imagesToDownload)
        {
            if (files.Has(media, media.screenshotURL)) Put(media);
            else missing.Add(media);
        }
        if (missing.Count == 0) return;
        await InternetChecker.CheckInternetHTTP();
        foreach (var media in missing)
        {
            // A fetch that fails ends the whole loop, so the pictures after it get no path in this
            // run.
            if (!this.Exists() || !await files.Fetch(media, media.screenshotURL, Alive)) return;
            await Task.Yield();
            Put(media);
        }
    }

    private void Put(OnboardingScreenMedia media)
    {
        downloadedImagesList[media] = files.PathOf(media);
        // A visible page may have asked already and got an empty path, so it is handed the
        // picture; others ask when they open.
        if (media.Node.ActiveInTree) media.SetImageFromPath(downloadedImagesList[media]);
    }
}
