namespace Lumavo.General.Database;

/// <summary>Loads every medium of the tour once, one after the other, so that the sources keep it on the device.</summary>
internal sealed class ContentPredownload(DatabaseManager database)
{
    private TaskCompletionSource<bool>? running;
    private Action<float>? onProgress;

    public bool IsRunning => running != null;

    /// <summary>Whoever asks during a run hears of its progress and gets its answer.</summary>
    public Task<bool> Run(Action<float>? onProgress)
    {
        this.onProgress += onProgress;
        if (running is { } present) return present.Task;
        var answer = running = new TaskCompletionSource<bool>();
        Load().Forget();
        return answer.Task;
    }

    /// <summary>Whatever breaks off the run, those who wait for it get their answer.</summary>
    private async Task Load()
    {
        bool isWhole = false;
        try { isWhole = await LoadAll(); }
        finally { Finish(isWhole); }
    }

    /// <summary>Place by place, so that the first ones can be visited soon. A tour that comes meanwhile begins anew.</summary>
    private async Task<bool> LoadAll()
    {
        var tour = database.dataRoot;
        var media = tour.stations.SelectMany(static station => station.Media).Concat(tour.scenes.SelectMany(static scene => scene.Media));
        SceneObjectRecord[] objects = [.. media.Where(static medium => medium.GetPathFromAssetType() != "").DistinctBy(static medium => medium.GetPathFromAssetType())];
        for (int done = 0; done < objects.Length; done++)
        {
            bool isLoaded = await Load(objects[done]);
            if (database.dataRoot != tour) return await LoadAll();
            if (isLoaded && done < objects.Length - 1) onProgress.Raise((done + 1f) / objects.Length);
            await Task.Yield();
        }
        bool isWhole = true;
        foreach (var station in tour.stations.ToArray()) isWhole &= await UploadDownloadManager.HasAllOf(station);
        Log.Info(isWhole ? "Download of all assets completed" : "Download of all assets ended, and some are missing");
        return isWhole;
    }

    private void Finish(bool isWhole)
    {
        var (answer, listeners) = (running!, onProgress);
        (running, onProgress) = (null, null);
        listeners.Raise(1);
        answer.SetResult(isWhole);
    }

    private static async Task<bool> Load(SceneObjectRecord item)
    {
        var kind = ObjectKind.Of(item);
        string address = item.GetPathFromAssetType();
        Log.Info($"Downloading {kind.Type.ToString().ToLowerInvariant()}: {address}");
        var loaded = await kind.Load(address, null);
        loaded.Result?.GiveBack();
        Log.Info(loaded.IsSuccess ? $"Download of asset completed: {address}" : $"Download of asset failed: {loaded.Status} {loaded.Message}");
        return loaded.IsSuccess;
    }
}
