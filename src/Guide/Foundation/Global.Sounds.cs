/*
 * Fills the nullable clip fields one by one from the sounds resources, and plays the click through
 * the main source once its clip is there.
 */
namespace Lumavo.General;

/// <summary>The program's own sounds, and where they come from.</summary>
public sealed partial class Global
{
    public AudioListener uiAudioListener { get => Given(field); set; } = null!;
    public AudioSource mainAudioSource { get => Given(field); set; } = null!;
    public AudioSource oneshotAudioSource { get => Given(field); set; } = null!;

    // None until they have been read, or where an edition leaves one out.
    public AudioClip? clickAudio;
    public AudioClip? calibrationAudio;
    public AudioClip? localAnchorFoundAudio;
    public AudioClip? anchorQualityReachedSound;
    public AudioClip? earthLocalizationFoundSound;
    public AudioClip? earthLocalizationLostSound;

    /// <summary>
    /// Stays silent while the click is unread or missing; the main source is asked for only when
    /// there is a clip.
    /// </summary>
    public void PlayClick()
    {
        if (clickAudio is not null) mainAudioSource.PlayOnce(clickAudio);
    }

    private async Task LoadSounds()
    {
        // Each load is awaited before the next begins, so a clip can be played while later ones
        // are still being read. A load that throws ends the method before the later fields are
        // set.
        clickAudio = await Load("click");
        calibrationAudio = await Load("calibrated");
        localAnchorFoundAudio = await Load("anchor-found");
        anchorQualityReachedSound = await Load("anchor-ready");
        earthLocalizationFoundSound = await Load("place-found");
        earthLocalizationLostSound = await Load("place-lost");

        Task<AudioClip?> Load(string name) => Resources.LoadLater<AudioClip>($"sounds/{name}", token: Alive);
    }
}
