using System.Collections;

namespace Lumavo.Audio;

// The tour's introduction, heard once on the map before the first station is entered.
public sealed partial class AudioManager
{
    private const float FadeSeconds = 0.5f;

    private AudioSource? introAudioSource;
    private string introLanguage = "";

    public void PlayIntroAudio() => Introduce().Forget();

    private async Task Introduce()
    {
        if (!Global.settings.playIntroAudio) return;
        var first = Global.databaseManager.stations.Find(station => station.IsOpen());
        if (first is null || !first.Equals(Global.contentManager.currentStation)) return;
        if (first.introAudio.GetAssetPath(Localisation.CurrentCode) is not { Length: > 0 } address) return;

        var answer = await UploadDownloadManager.LoadAsset<AudioClip>(address);
        // Whoever looks through the camera by now has been greeted enough.
        if (!this.Exists() || !Global.settings.playIntroAudio) return;
        if (answer.Result?.audioClip is not { } clip || introAudioSource.OrNull() is { IsPlaying: true }) return;
        // The pages before the map may still be speaking.
        if (Source is { IsPlaying: true }) StopAllAudio();
        introLanguage = Localisation.CurrentCode;
        introAudioSource = Node.Child("IntroAudioSource").Add(new AudioSource { Clip = clip });
        StartRoutine(PlayIntroAudioSource(introAudioSource));
        Logger.LogToUI(Logger.LogType.Scenes, $"Playing {Localisation.CurrentLanguage} intro audio");
    }

    public void StopIntroAudio()
    {
        if (introAudioSource.OrNull() is { IsPlaying: true } intro) intro.VolumeTo(0, FadeSeconds).WhenDone(intro.Stop);
    }

    /// <summary>The scene's own audio takes over softly.</summary>
    private IEnumerator PlayIntroAudioSource(AudioSource source)
    {
        Play(source);
        yield return Wait.While(() => source.IsPlaying && Source is not { IsPlaying: true });
        source.VolumeTo(0, FadeSeconds).WhenDone(() => source.Node.Destroy());
    }

    /// <summary>Begins again in another language; new texts alone don't interrupt it.</summary>
    private void RestartIntro()
    {
        if (introLanguage == Localisation.CurrentCode || introAudioSource.OrNull() is not { IsPlaying: true } intro) return;
        intro.Stop();
        PlayIntroAudio();
    }
}
