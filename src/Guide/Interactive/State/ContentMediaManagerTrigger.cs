/*
 * Listens to a shared pause event from the activation of its scene until the scene is deactivated
 * or the component disabled. Each call carries the sender's Id, so a trigger can pause the others
 * and leave its own media running.
 */
namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Pauses its sounds and films when another medium starts, and the others when it is asked to.</summary>
[Content("ContentMediaManagerTrigger")]
public sealed class ContentMediaManagerTrigger : ContentSceneBehaviour
{
    [Setting] public List<AudioSource> audioSources = [];
    [Setting] public List<VideoPlayer> videoPlayers = [];

    [Operation]
    public void TriggerGlobalPause() => MediaManager.Instance?.OnPauseTriggered.Raise(Id);

    public override void OnSceneActivated()
    {
        // Dropped first, so that repeated activation doesn't subscribe twice.
        StopListening();
        if (MediaManager.Instance is { } media) media.OnPauseTriggered += PauseForOthers;
    }

    public override void OnSceneDeactivated() => StopListening();

    protected override void OnDisabled() => StopListening();

    private void StopListening()
    {
        if (MediaManager.isInstantiated && MediaManager.Instance is { } media) media.OnPauseTriggered -= PauseForOthers;
    }

    private void PauseForOthers(int id)
    {
        if (id == Id) return;
        // Destroyed players and sources leave the lists before the rest are paused.
        videoPlayers.RemoveAll(player => !player.Exists());
        audioSources.RemoveAll(source => !source.Exists());
        foreach (var player in videoPlayers) player.Pause();
        foreach (var source in audioSources) source.Pause();
    }
}
