namespace Lumavo.Network;

/// <summary>
/// Requests for the same asset that come while it is being loaded share the transfer and the asset. Everybody gives it
/// back for themselves; it ends with the last.
/// </summary>
internal sealed class SharedLoads
{
    private readonly Dictionary<string, Load> running = [];

    public async Task<Outcome<AssetDownloadResult>> Join(string key, Action<float>? onProgress, Func<Action<float>, Task<Outcome<AssetDownloadResult>>> start)
    {
        bool isFirst = !running.TryGetValue(key, out var load);
        if (isFirst) load = running[key] = new Load();
        load!.OnProgress += onProgress;
        load.Users++;
        if (isFirst) _ = Run(key, load, start);

        var outcome = await load.Answer.Task;
        if (outcome.Result is not { } asset) return outcome;
        return asset.Share(() => load.GiveBack(asset));
    }

    private async Task Run(string key, Load load, Func<Action<float>, Task<Outcome<AssetDownloadResult>>> start)
    {
        Outcome<AssetDownloadResult> outcome;
        try { outcome = await start(progress => load.OnProgress.Raise(progress)); }
        catch (Exception error) { outcome = Outcome<AssetDownloadResult>.Failure(Outcome.Of(error)); }

        // Whoever asks from here on starts anew, also from within an answer.
        running.Remove(key);
        if (outcome.IsSuccess) load.OnProgress.Raise(1);
        load.Answer.SetResult(outcome);
    }

    private sealed class Load
    {
        public readonly TaskCompletionSource<Outcome<AssetDownloadResult>> Answer = new();
        public Action<float>? OnProgress;
        public int Users;

        public void GiveBack(AssetDownloadResult asset)
        {
            if (--Users == 0) asset.GiveBack();
        }
    }
}
