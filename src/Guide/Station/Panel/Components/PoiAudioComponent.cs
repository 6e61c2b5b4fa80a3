/*
 * Plays one scene's voice through the app's shared audio manager and source, and shows where it
 * is. OnCreated subscribes and starts loading; OnLoaded hands the clip to the waveform, unlocks
 * the controls and may start the voice by itself. Presses pass through MayPress, which in a group
 * refuses followers and sends the host's press to the others. Time is read from the source each
 * frame and also drives the timeline's actions. As the source is shared, LetGo has to end this
 * player's use of it before another takes over.
 */
namespace Lumavo.UI.Panels.POIPanel.Components;

/// <summary>The player of the scene's audio guide: its waveform to seek in, steps, speed and times.</summary>
public sealed partial class PoiAudioComponent : NetworkedComponent, IPoiComponent, IUiComponent
{
    private const float Retry = 1, BeforeAutoplay = 1, Patience = 0.5f, FadeSeconds = 0.25f, Skip = 10, HostSkipDelay = 0.1f;

    private readonly AudioTimeline timeline = new();

    /// <summary>The times change once a second, not once a frame.</summary>
    private int toldSecond = -1;

    /// <summary>
    /// hasLetGo is never taken back: loads, retries and autostarts that come in afterwards see it
    /// and do nothing.
    /// </summary>
    private bool hasAppeared, hasVoice, hasLetGo, hasGuests;

    public string audioPath = "";

    private static AudioManager Audio => Global.Instance.audioManager;

    private static AudioSource? Source => Global.Instance.mainAudioSource.OrNull();

    protected override void OnCreated()
    {
        Audio.OnAudioTimeChanged += ShowTime;
        AppStatus.Instance!.OnARStateUpdated += BuildTimeline;
        waveform.Sought += Seek;
        waveform.LetGo += Resume;
        timeline.SetKeyframes();
        LoadAudio();
        // Shows the player after half a second even if the voice is still loading.
        Timers.After(Patience, Appear);
    }

    protected override void OnDestroyed()
    {
        Audio.OnAudioTimeChanged -= ShowTime;
        if (AppStatus.Instance is { } status) status.OnARStateUpdated -= BuildTimeline;
        // Does nothing if the successor has already made this one let go.
        LetGo();
    }

    /// <summary>
    /// Leaves the source to the player that takes this one's place, which may come before this one is gone. If that one has the
    /// same voice, it speaks on.
    /// </summary>
    public void LetGo(string? nextVoice = null)
    {
        // The first call decides. With the same path the clip stays loaded, and the later call
        // from OnDestroyed can't release it under the new player. Without an argument it is
        // released.
        if (!hasLetGo && nextVoice != audioPath) Audio.ReleaseClip();
        hasLetGo = true;
    }

    protected override void OnUpdate()
    {
        if (!hasLetGo && Source is { IsPlaying: true }) ShowTime(0);
    }

    public string AddTimelineAction(IKeyframeEvent keyframeEvent) => timeline.Add(keyframeEvent);

    public void RemoveTimelineAction(string id) => timeline.Remove(id);

    public void OnPlayButton()
    {
        // MayPress also sends the message, so it is asked once per press and the action follows
        // only if it agrees.
        if (MayPress(AudioNetTypes.OnPlayButton)) Audio.OnAudioPlayButton();
    }

    public void OnForwardButton()
    {
        if (!MayPress(AudioNetTypes.SkipForward)) return;
        // The message is already on its way when the host's own skip follows a tenth of a second
        // later.
        if (GroupRole.IsInLobby) Timers.After(HostSkipDelay, () => Audio.SkipSeconds(-Skip));
        else Audio.OnAudioSeekForwardButton();
    }

    public void OnBackwardsButton()
    {
        if (!MayPress(AudioNetTypes.SkipBackwards)) return;
        if (GroupRole.IsInLobby) Audio.SkipSeconds(Skip);
        else Audio.OnAudioSeekBackButton();
    }

    public void OnPlayspeedDropdownChanged(int value)
    {
        if (MayPress(AudioNetTypes.PlaybackSpeed, value)) TakeSpeed(value);
    }

    public void UpdatePlaySpeedButton(int mode) => speed.Show(mode);

    public void RefreshData() => ShowTime(0);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        LetSteer();
    }

    /// <summary>
    /// Sets the speed without asking or telling the group; received messages and resets come here
    /// directly, so they are not sent on again.
    /// </summary>
    internal void TakeSpeed(int mode)
    {
        Audio.SetPlaybackSpeed(mode);
        UpdatePlaySpeedButton(mode);
    }

    private void LoadAudio()
    {
        if (!hasLetGo) Audio.LoadAudioFromAddress(audioPath, OnLoaded);
    }

    private void OnLoaded(bool hasClip)
    {
        if (hasLetGo) return;
        Logger.LogToUI(Logger.LogType.Scenes, hasClip ? "Loaded scene audio." : "Failed to load scene audio.. Retrying");
        // Tells why there is no voice, shows the player anyway and tries again each second until
        // it loads or the player lets go.
        if (!hasClip)
        {
            passed.SetTerm(AppStatus.Instance!.internetAvailable ? "Audio.Missing" : "Audio.Offline");
            Appear();
            Timers.After(Retry, LoadAudio);
            return;
        }
        // Takes the error's term off the label before ShowTime writes the time there.
        passed.SetTerm(null);
        waveform.SetAudio(Source?.Clip);
        hasVoice = true;
        LetSteer();
        // No real second is -1, so the times are surely written now, even at 0:00 where they stood
        // before.
        toldSecond = -1;
        ShowTime(0);
        Appear();
        if (AudioManager.MayAutoplay) Timers.After(BeforeAutoplay, StartByItself);
    }

    /// <summary>With its voice, or after a while without.</summary>
    private void Appear()
    {
        // Both the timer and OnLoaded come here, the timer perhaps after the player is gone; only
        // the first call fades.
        if (hasAppeared || !this.Exists()) return;
        hasAppeared = true;
        group.FadeTo(1, FadeSeconds);
    }

    private void StartByItself()
    {
        bool isSeen = AppStatus.Instance is { arState: AppStatus.ARState.sceneVisible } or { appUIState: AppStatus.AppUIState.onboarding };
        // Looks again at everything, since a second has passed. The press goes through MayPress,
        // so followers don't start by themselves, and a voice already started is left alone
        // because a press would stop it for the others.
        if (!hasLetGo && isSeen && !TimebaseManager.IsShown() && !Audio.isAudioStarted) OnPlayButton();
    }

    /// <summary>
    /// The argument only fits the event's signature; the position always comes from the source,
    /// hence the calls with 0.
    /// </summary>
    private void ShowTime(float time)
    {
        if (Source is not { Clip: { } clip } source) return;
        waveform.SetProgressAmount(clip.Length > 0 ? source.Time / clip.Length : 0);
        // Both texts change together: at 61.01 of 247 seconds they become 1:01 and 3:05 and stay
        // until second 62.
        if ((int)source.Time != toldSecond)
        {
            toldSecond = (int)source.Time;
            passed.Text = TimeText.Of(source.Time);
            remaining.Text = TimeText.Of(clip.Length - source.Time);
        }
        // Outside the check above, so that actions aren't held back to whole seconds.
        timeline.Check(source.Time, clip.Length);
    }

    /// <summary>Silent under the finger, here at once and in a group everywhere; on from there afterwards.</summary>
    private void Seek(float share)
    {
        if (Source is not { Clip: { } clip } source) return;
        if (Audio.isAudioStarted)
        {
            Audio.PauseAtOnce();
            // Kept through the drag, so that Resume knows whether to start again; a voice that was
            // paused stays paused.
            Audio.wasPlaying = true;
        }
        source.Time = share * clip.Length;
        ShowTime(source.Time);
    }

    private void Resume()
    {
        // Straight to the audio manager, without a press message: the others follow through the
        // state that the host keeps sending while it speaks.
        if (Audio.wasPlaying && !Audio.isAudioStarted) Audio.OnAudioPlayButton();
        Audio.wasPlaying = false;
    }

    private void BuildTimeline(AppStatus.ARState old, AppStatus.ARState now)
    {
        // Emptied at each change of state and filled only while the scene is visible, so no
        // keyframes stay from the state before.
        timeline.Clear();
        if (now == AppStatus.ARState.sceneVisible) timeline.SetKeyframes();
    }
}
