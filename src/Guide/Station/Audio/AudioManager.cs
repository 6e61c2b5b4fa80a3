namespace Lumavo.Audio;

/// <summary>Plays the audio guide of scenes and stations.</summary>
public sealed partial class AudioManager : Component
{
    public bool isAudioStarted;

    public event Action<bool>? OnPlayStateChanged;

    public void PlayAudio()
    {
        isAudioStarted = true;
        OnPlayStateChanged.Raise(true);
    }

    public void SeekAudio(float seekTo) { }

    /// <summary>A positive time goes back.</summary>
    public void SkipSeconds(float skipTime) { }

    public void PlayIntroAudio() { }

    public void StopAllAudio() { }

    public void OnAudioPlayButton() { }
}
