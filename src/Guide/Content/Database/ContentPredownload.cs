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
        bool isComplete = false;
        try { isComplete = await LoadAll(); }
        finally { Finish(isComplete); }
    }

    /// <summary>Place by place, so that the first ones can be visited soon. A tour that comes meanwhile begins anew.</summary>
    private async Task<bool> LoadAll()
    {
        var tour = database.dataRoot;
        var media = tour.stations.SelectMany(static station => station.Media).Concat(tour.scenes.SelectMany(static scene => scene.Media));
        SceneObjectRecord[] objects = [.. media.Where(static medium => medium.GetPathFromAssetType() != "").DistinctBy(static medium => medium.GetPathFromAssetType())];
        bool isComplete = true, areAllThere = true;
        for (int done = 0; done < objects.Length; done++)
        {
            bool isLast = done == objects.Length - 1;
            bool isLoaded = await Load(objects[done]);
            if (database.dataRoot != tour) return await LoadAll();
            if (isLoaded && !isLast) onProgress.Raise((done + 1f) / objects.Length);
            if (!isLoaded && isLast) isComplete = Global.TestNetworkConnectivity(null);
            areAllThere &= isLoaded;
            await Task.Yield();
        }
        Log.Info(!isComplete ? "Download of all assets failed: no network"
            : areAllThere ? "Download of all assets completed"
            : "Download of all (most) assets completed");
        return isComplete;
    }

    private void Finish(bool isComplete)
    {
        var (answer, listeners) = (running!, onProgress);
        (running, onProgress) = (null, null);
        listeners.Raise(1);
        answer.SetResult(isComplete);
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
