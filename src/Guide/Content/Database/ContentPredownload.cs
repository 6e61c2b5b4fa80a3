namespace Lumavo.General.Database;

/// <summary>Loads the asset of every scene object once, one after the other, so that the sources keep it on the device.</summary>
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
        _ = LoadAll([.. database.scenes.SelectMany(scene => scene.objects)]);
        return answer.Task;
    }

    private async Task LoadAll(List<SceneObjectRecord> objects)
    {
        bool isComplete = true, areAllThere = true;
        for (int done = 0; done < objects.Count; done++)
        {
            bool isLast = done == objects.Count - 1;
            bool isLoaded = await Load(objects[done]);
            if (isLoaded && !isLast) onProgress.Raise((done + 1f) / objects.Count);
            if (!isLoaded && isLast) isComplete = Global.TestNetworkConnectivity(null);
            areAllThere &= isLoaded;
            await Task.Yield();
        }
        Log.Info(!isComplete ? "Download of all assets failed: no network" : areAllThere ? "Download of all assets completed" : "Download of all (most) assets completed");
        Finish(isComplete);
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
