/*
 * Hands the synced video to a full screen made on first use, and settles its state on return.
 */
using PlayState = Lumavo.AR.SceneObjects.SyncedVideoPlayerHandler.PlayState;

namespace Lumavo.AR;

// The same video over the whole screen.
public sealed partial class VideoPrefabBehaviour
{
    private SharedFullscreen? fullscreen;

    private SharedFullscreen Fullscreen => fullscreen ??= new(this, EnterFullscreenMode, ResumeARVideo);

    public void EnterFullscreenMode() => Fullscreen.Open(_syncedVideoPlayerHandler);

    private void ResumeARVideo()
    {
        // ShowSurface lets a hidden film run on while full screen is open, so the pause is made up
        // here.
        if (IsAway) PauseSyncedVideo();
        OnPlayStateChanged(Player.IsPlaying ? PlayState.Playing : Player.IsPaused ? PlayState.Paused : PlayState.Stopped);
    }
}
