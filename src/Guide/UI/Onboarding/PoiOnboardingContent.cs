/*
 * Opens the panel of places on the pager's last page and hides it on the others. Follow reacts to
 * each page change and, after a short wait, lets Present fill and show the panel. Apart from that,
 * OnClosedOnboarding listens to the controller's OnOnboardingHide and, in one edition, stops the
 * audio and shows a toast.
 */
using Lumavo.UI.IconRepository;
using Lumavo.UI.Panels.POIPanel.Core;

namespace Lumavo.UI.Onboarding;

/// <summary>Introduces the sheet of places on the last page of the introduction, with its voice.</summary>
public sealed class PoiOnboardingContent(Pager _swipePager) : Component
{
    private const float Settling = 0.25f, PhoneOffset = 150, TabletOffset = 300, ToastDelay = 1, ToastSeconds = 7;

    /// <summary>The edition that plays music until the introduction closes.</summary>
    private const string EditionWithIntroMusic = "Tamlet";

    private static Global Global => Global.Instance!;

    /// <summary>
    /// The index counts from 0: of five pages, the one with index 4 is the last.
    /// </summary>
    private bool IsOnLastPage => _swipePager.Index + 1 == _swipePager.Pages.Count;

    protected override void OnCreated() => Global.onboardingController!.OnOnboardingHide += OnClosedOnboarding;

    protected override void OnStarted() => _swipePager.PageChanged += _ => Follow();

    private void Follow()
    {
        if (Global.poiPanel.OrNull() is not { } panel) return;
        if (!IsOnLastPage) panel.Hide(fully: true);
        else Timers.After(Settling, () =>
        {
            // The page may have been turned back, or the panel destroyed, during the wait.
            if (IsOnLastPage && panel.Exists()) Present(panel);
        });
    }

    /// <summary>
    /// Each step starts in the callback of the one before: fill, hide fully, fill again, show. The
    /// introduction may close meanwhile, so the voice starts only if it is still visible at the
    /// end.
    /// </summary>
    private static void Present(PoiBehaviourBase panel) =>
        panel.Populate(PoiBehaviourBase.Location.All, () => panel.Hide(fully: true, () => panel.Populate(PoiBehaviourBase.Location.All, () =>
        {
            bool isPhone = MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Phone;
            panel.Show(navBarContentOnly: true, navBarUpperPartOnly: false, isPhone ? PhoneOffset : TabletOffset, () =>
            {
                if (Global.onboardingController!.isVisible) Global.audioManager?.OnAudioPlayButton();
            });
        })));

    private static void OnClosedOnboarding()
    {
        if (Global.settings?.projectName != EditionWithIntroMusic) return;
        Global.audioManager?.StopAllAudio();
        Timers.After(ToastDelay, () =>
        {
            // The pattern also matches when there is no calibration manager, so the toast is left
            // out only while AR is enabled.
            if (Global.arCalibrationManager is not { IsAREnabled: true }) Global.infoOverlay?.ShowTerm("Toast.ClosedOnboardingIntroAudio", Icon.GoBack, timeout: ToastSeconds);
        });
    }
}
