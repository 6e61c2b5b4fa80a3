namespace Lumavo.General;

/// <summary>The root of models and ready-made objects: lets their videos be heard once the scene is there, and shows them large.</summary>
[Content("ObjectPrefabBehaviour")]
public class ObjectPrefabBehaviour : AbstractSceneObjectBehaviour
{
    private IReadOnlyList<VideoPlayer> videoPlayers = [];

    private static ARSceneManager SceneManager => Global.Instance.arSceneManager;

    protected override void OnCreated()
    {
        SceneManager.OnARScenesInitialized += RaiseVolume;
        RaiseVolumeInTime();
    }

    protected override void OnDestroyed()
    {
        SceneManager.OnARScenesInitialized -= RaiseVolume;
    }

    public override Task<Results> DownloadContent(Action<float>? onProgress)
    {
        videoPlayers = Node.FindAll<VideoPlayer>(includeInactive: true);
        RaiseVolumeInTime();
        // Only for objects whose makers gave taps no meaning of their own.
        if (ObjectRecord is { allowFullscreenPlayback: true } && Node.Find<Collider>(includeInactive: true) == null)
            foreach (var shape in Node.FindAll<MeshRenderer>(includeInactive: true)) CloseUps.Offer(shape);
        onProgress?.Invoke(1);
        return Task.FromResult(Results.Success);
    }

    internal void ShowFullscreen()
    {
        if (ObjectRecord is not { allowFullscreenPlayback: true } record || EditToolbar.IsShown()) return;
        var viewer = Global.Instance.fullscreenMediaViewController;
        viewer.Show();
        viewer.SetMedia(record).Forget();
    }

    /// <summary>What arrives below a hidden scene is created only when that is shown, after the event; what an author adds, too.</summary>
    private void RaiseVolumeInTime()
    {
        if (SceneManager.areARscenesInitialized) RaiseVolume();
    }

    private void RaiseVolume()
    {
        if (videoPlayers.Count == 0) return;
        foreach (var player in videoPlayers)
            if (player.Exists() && player.SoundSource.OrNull() is { } source) source.Volume = 1;
        SceneManager.OnARScenesInitialized -= RaiseVolume;
    }
}
