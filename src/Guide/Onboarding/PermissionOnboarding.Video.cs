/*
 * Plays the films on a single player and reports start, progress, end and loss of connection to
 * the hub. SetUpVideo must run first, as nearly all other methods rely on the player. Clips and
 * stored files play at once, while an address waits in the player until InternetResult lets
 * PlayStream begin. A failed check, a slow opening, a standstill or a player error on an address
 * ends in InternetNotAvailable, which stops the player before it tells the hub.
 */
using System.Collections;

namespace Lumavo.UI;

// One player for the films of all pages. A film from an address that stands still counts as a lost connection.
public sealed partial class PermissionOnboarding
{
    private const float StartedDelay = 0.2f, OpeningPatience = 12;
    private const int FramesUntilLost = 500;

    private Routine? _isVideoPlayingRoutine;
    private Timer? opening;
    private bool playsAddress;

    /// <summary>Counts what was asked for, so that a check that ends late finds out that nobody waits for it any more.</summary>
    private int asked;

    /// <summary>The pages show its picture.</summary>
    public VideoPlayer? videoPlayer { get; private set; }

    public void PlayVideo(VideoClip clip, bool loop)
    {
        playsAddress = false;
        Play(clip.Path, loop);
    }

    public void PlayVideo(string url, bool loop)
    {
        SetAddress(url, loop);
        RetryStreaming();
    }

    /// <summary>Files on the device need no connection.</summary>
    public void PlayVideoFromStorage(string url, bool loop)
    {
        SetAddress(url, loop);
        videoPlayer!.Play();
    }

    public async void RetryStreaming()
    {
        // If this is request 4 and StopVideoPlayer raises the count to 5 during the check, the
        // answer is dropped.
        int mine = ++asked;
        bool isConnected = await InternetChecker.CheckInternetHTTP();
        if (mine == asked && this.Exists() && Node.ActiveInTree) InternetResult(isConnected);
    }

    public void InternetResult(bool ok)
    {
        if (!ok) InternetNotAvailable();
        else if (playsAddress && !string.IsNullOrEmpty(videoPlayer!.Url)) PlayStream();
    }

    public void ReplayVideo() => videoPlayer!.Play();

    public void StopVideoPlayer()
    {
        // Makes a running check void; together with the aborted timer this keeps a stopped film
        // from being reported as lost later.
        asked++;
        opening?.Abort();
        StopWatching();
        hub.VideoStopped();
        videoPlayer!.Stop();
    }

    public void ToggleVideoAudio()
    {
        if (videoPlayer is null) return;
        bool mutes = Preferences.GetInt(MuteKey) == 0;
        Preferences.Set(MuteKey, mutes ? 1 : 0);
        videoPlayer.DirectVolume = mutes ? 0 : 1;
        hub.SetMuteButtonStatus();
    }

    private void SetUpVideo()
    {
        videoPlayer = Node.Add(new VideoPlayer { Sound = VideoSound.Direct, DirectVolume = Preferences.GetInt(MuteKey) == 1 ? 0 : 1 });
        videoPlayer.Started += _ => Timers.After(StartedDelay, VideoStarted);
        videoPlayer.EndReached += LoopPointReached;
        videoPlayer.Failed += VideoError;
    }

    private void SetAddress(string url, bool loop)
    {
        playsAddress = true;
        bool isFile = !url.StartsWith("http", StringComparison.Ordinal);
        videoPlayer!.Url = isFile && Uri.TryCreate(url, UriKind.Absolute, out var file) ? file.LocalPath : url;
        videoPlayer.Loops = loop;
    }

    private void Play(string path, bool loop)
    {
        videoPlayer!.Url = path;
        videoPlayer.Loops = loop;
        videoPlayer.Play();
    }

    /// <summary>A server that takes the call and then says nothing counts as a lost connection, too.</summary>
    private void PlayStream()
    {
        videoPlayer!.Play();
        // A new attempt gets its full 12 seconds, not the rest of the former one.
        opening?.Abort();
        opening = Timers.After(OpeningPatience, () =>
        {
            if (videoPlayer.Exists() && !videoPlayer.IsPrepared) InternetNotAvailable();
        });
    }

    private void InternetNotAvailable()
    {
        StopVideoPlayer();
        hub.NoInternetAvailable();
    }

    private void VideoStarted()
    {
        // Comes with a delay and may call itself again, so page and player may have stopped
        // meanwhile; this also ends the repetition.
        if (!this.Exists() || !Node.ActiveInTree || videoPlayer is not { IsPlaying: true }) return;
        // A poor connection may take longer for the first picture; meanwhile it is watched already.
        if (videoPlayer.Texture is { } texture) hub.VideoStarted(texture);
        else Timers.After(StartedDelay, VideoStarted);
        // Started may come again for the same film, but one watcher is enough.
        _isVideoPlayingRoutine ??= StartRoutine(WatchProgress());
    }

    private IEnumerator WatchProgress()
    {
        double lastTimePlayed = 0;
        int framesNotPlayed = 0;
        while (videoPlayer.Exists())
        {
            if (videoPlayer.IsPlaying)
            {
                double time = videoPlayer.Time;
                // Time may also run backwards: a loop that jumps from 30 to 0 has progressed,
                // though the hub hears only of forward steps. Resting at the very end is no
                // standstill either.
                bool hasProgressed = time != lastTimePlayed || time == videoPlayer.Length;
                if (hasProgressed && time > lastTimePlayed) hub.VideoIsPlaying(videoPlayer);
                if (!hasProgressed) hub.VideoIsNotPlaying(framesNotPlayed);
                framesNotPlayed = hasProgressed ? 0 : framesNotPlayed + 1;
                lastTimePlayed = time;
                // 500 frames are about 8 seconds at 60 frames a second. Frames in which the player
                // is not playing neither add to the count nor reset it, and clips are never given
                // up.
                if (framesNotPlayed == FramesUntilLost && playsAddress) break;
            }
            yield return null;
        }
        // Cleared first, because InternetNotAvailable leads to StopWatching, which would otherwise
        // stop this routine from within itself.
        _isVideoPlayingRoutine = null;
        if (videoPlayer.Exists()) InternetNotAvailable();
    }

    private void StopWatching()
    {
        _isVideoPlayingRoutine?.Stop();
        _isVideoPlayingRoutine = null;
    }

    private void LoopPointReached(VideoPlayer player)
    {
        // A looping film goes on and so keeps its watcher.
        if (!player.Loops) StopWatching();
        hub.LoopPointReached(player.Loops);
    }

    private void VideoError(VideoPlayer player, string message)
    {
        if (playsAddress) InternetNotAvailable();
        else Log.Error("Video error: " + message);
    }
}
