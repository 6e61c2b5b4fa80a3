using Lumavo.Network;
using PlayState = Lumavo.AR.SceneObjects.SyncedVideoPlayerHandler.PlayState;

namespace Lumavo.AR;

// What a guide watches in full screen, the guests see there too.
public sealed partial class VideoPrefabBehaviour
{
    private const double BetweenStarts = 0.1;

    public void EnterFullscreenMode()
    {
        if (isFullScreen || !IsActiveAndEnabled || Viewer is not { } viewer || _syncedVideoPlayerHandler == null) return;
        isFullScreen = true;
        if (UserManager.CurrentPersona is not Guest) viewer.OnViewWillBecomeInvisible += ResumeARVideo;
        viewer.Show();
        HandToViewer(viewer, _syncedVideoPlayerHandler.IsPlaying()).Forget();
        TellGuests(isOpen: true);
    }

    private async Task HandToViewer(FullscreenMediaController viewer, bool wasPlaying)
    {
        while (!Player.IsPrepared)
        {
            Player.Play();
            await Clock.Delay(BetweenStarts, token: Alive);
        }
        if (!wasPlaying) Player.Pause();
        viewer.SetMedia(_syncedVideoPlayerHandler);
    }

    private void ResumeARVideo()
    {
        TellGuests(isOpen: false);
        isFullScreen = false;
        if (IsAway) PauseSyncedVideo();
        if (Viewer is { } viewer) viewer.OnViewWillBecomeInvisible -= ResumeARVideo;
        OnPlayStateChanged(Player.IsPlaying ? PlayState.Playing : Player.IsPaused ? PlayState.Paused : PlayState.Stopped);
    }

    private void TellGuests(bool isOpen)
    {
        if (UserManager.CurrentPersona is Guide)
            MultipeerManager.Instance?.SendSyncedCommand(TourCommandType.showFullscreenARVideo, new(ObjectRecord!.objectID, 0, isOpen ? 1 : 0));
    }

    private void OnShowFullscreenARVideo(TourCommandData command)
    {
        if (command.param.stringParam != ObjectRecord?.objectID || UserManager.CurrentPersona is not Guest) return;
        if (command.param.numParam == 1)
        {
            EnterFullscreenMode();
            return;
        }
        Viewer?.Hide();
        isFullScreen = false;
    }
}
