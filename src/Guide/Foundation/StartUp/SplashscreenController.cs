using System.Collections;

namespace Lumavo.General;

/// <summary>Shows the splash while texts are refreshed and the main scene is made ready behind it.</summary>
public sealed partial class SplashscreenController : Component
{
    private const float FadeInSeconds = 0.25f;
    private const float FadeOutSeconds = 0.5f;
    private const float ReadyToActivate = 0.89f;

    /// <summary>Brings the lighthouse of the panorama to the middle of a narrow screen.</summary>
    private const float PictureShiftOnPhones = -0.8f;

    public CanvasGroup? canvasGroup;
    public RawImage? background;
    public float timeDelayInSeconds = 5;
    public bool fadeIn = true;
    public bool fadeOut = true;

    /// <summary>When set, the only source of texts.</summary>
    public TermSource? memorivaLanguageSource;

    protected override void OnCreated()
    {
        if (canvasGroup is not null) canvasGroup.Alpha = fadeIn ? 0 : 1;
        if (background is not null && MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Phone)
            background.Part = background.Part with { X = PictureShiftOnPhones };
    }

    protected override async void OnStarted()
    {
        if (fadeIn) canvasGroup?.FadeTo(1, FadeInSeconds);
        if (memorivaLanguageSource is not null)
        {
            Localisation.Sources.Clear();
            Localisation.Sources.Add(memorivaLanguageSource);
        }
        if (Localisation.Refresh())
        {
            // An error is no reason to wait: the texts on the device go on serving.
            await Localisation.Sources[0].ImportRemote();
            Localisation.Refresh();
        }
        if (this.Exists()) StartRoutine(LoadMainScene());
    }

    private IEnumerator LoadMainScene()
    {
        var load = Scenes.LoadInBackground(SceneLoadingHelpers.sceneNameMain, hold: true);
        yield return Wait.Until(() => load.Progress >= ReadyToActivate);
        yield return Wait.Seconds(timeDelayInSeconds);
        if (fadeOut && canvasGroup is not null)
        {
            canvasGroup.FadeTo(0, FadeOutSeconds).WhenDone(() => load.Hold = false);
            yield break;
        }
        load.Hold = false;
        canvasGroup?.Destroy();
    }
}
