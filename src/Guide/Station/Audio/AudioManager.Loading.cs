namespace Lumavo.Audio;

/// <summary>How the scene's voice is doing.</summary>
public enum VoiceState { Loading, Missing, Paused, Playing }

// Every clip goes on where the visitor left it earlier in the visit.
public sealed partial class AudioManager
{
    private const float Retry = 1, AtHand = 0.2f;

    private readonly Dictionary<string, float> audioPausePositions = [];
    private string? previousAudioResourcePath;

    /// <summary>The clip that could not be had when it was last asked for.</summary>
    private string? missing;

    /// <summary>Grows with every load; an older answer no longer counts.</summary>
    private int loads;

    private Timer? nextTry;

    public VoiceState State
    {
        get
        {
            if (isAudioForCurrentSceneLoaded) return isAudioStarted || wasPlaying ? VoiceState.Playing : VoiceState.Paused;
            return missing is not null && missing == previousAudioResourcePath ? VoiceState.Missing : VoiceState.Loading;
        }
    }

    /// <summary>Loads a scene's clip, paused; one that plays already goes on.</summary>
    public void LoadAudioFromAddress(string assetAddress, Action<bool>? didSucceedCallback = null) => Load(assetAddress, didSucceedCallback).Forget();

    /// <summary>The scene's voice for guests, who have no player that would go on asking. One that comes late joins in where the guide's is.</summary>
    public void LoadForGuest() => LoadForGuest(Clock.RealTime);

    private void LoadForGuest(double since)
    {
        nextTry?.Abort();
        if (Global.contentManager.currentScene?.GetVoice() is not { } address) return;
        LoadAudioFromAddress(address, hasClip =>
        {
            if (!hasClip) nextTry = Timers.After(Retry, () => LoadForGuest(since));
            else if (Clock.RealTime - since > AtHand) MultipeerManager.Instance!.AskForMedia();
        });
    }

    private async Task Load(string assetAddress, Action<bool>? didSucceedCallback)
    {
        int load = ++loads;
        if (string.IsNullOrEmpty(assetAddress))
        {
            Fail("Error: Audio Asset Address is null or empty.");
            return;
        }
        bool plays = isAudioStarted && assetAddress == previousAudioResourcePath && Source is { IsPlaying: true };
        if (!plays) PutAway(assetAddress);
        isAudioForCurrentSceneLoaded = false;

        var answer = await UploadDownloadManager.LoadAsset<AudioClip>(assetAddress);
        if (!this.Exists() || load != loads || Source is not { } source) return;
        if (answer.Result?.audioClip is not { } clip)
        {
            missing = assetAddress;
            Fail(Logger.Missing($"Couldn't open audio file at {assetAddress}!", assetAddress));
            UploadDownloadManager.TellIfMissing(assetAddress).Forget();
            return;
        }
        if (plays && source is { IsPlaying: true, Clip: not null }) OnPlayStateChanged.Raise(true);
        else Take(source, clip, assetAddress);
        missing = null;
        isAudioForCurrentSceneLoaded = true;
        OnAudioForCurrentSceneHasLoaded.Raise();
        didSucceedCallback?.Invoke(true);

        void Fail(string reason)
        {
            if (Source is { } silent) silent.Clip = null;
            isAudioStarted = false;
            Logger.LogToUI(Logger.LogType.Scenes, reason);
            didSucceedCallback?.Invoke(false);
        }
    }

    /// <summary>Remembers where the present clip stands, before another takes its place.</summary>
    public void SaveCurrentAudioPosition(string? audioFileAddress)
    {
        if (previousAudioResourcePath is { } address && Source is { Time: > 0 } source) audioPausePositions[address] = source.Time;
        previousAudioResourcePath = audioFileAddress;
    }

    /// <summary>The player is gone: silence, but the clip's position stays known.</summary>
    public void ReleaseClip()
    {
        loads++;
        SaveCurrentAudioPosition(previousAudioResourcePath);
        if (Source is { } source) source.Clip = null;
        isAudioStarted = isAudioForCurrentSceneLoaded = false;
    }

    private void PutAway(string next)
    {
        SaveCurrentAudioPosition(next);
        if (Source is { } source) source.Clip = null;
    }

    private void Take(AudioSource source, AudioClip clip, string address)
    {
        source.Pause();
        isAudioStarted = false;
        OnPlayStateChanged.Raise(false);
        source.Clip = clip;
        source.Time = audioPausePositions.Remove(address, out float position) ? position : 0;
        OnAudioTimeChanged.Raise(source.Time);
    }
}
