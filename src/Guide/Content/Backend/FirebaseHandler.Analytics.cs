/*
 * Turns what happens in the guide into named events for the backend. Callers use one method per
 * occasion; it picks the event name, adds a value where there is one, and hands both to
 * SendAnalyticsEvent, which passes them to the Backend property of the other part of this class.
 * Nothing is stored, counted or filtered here, so two calls are two events, and whether an
 * occasion really took place is for the caller to decide. With DeviceBackend the events are
 * dropped.
 */
namespace Lumavo.Network;

/// <summary>What visitors do, by the names under which it is counted.</summary>
public sealed partial class FirebaseHandler
{
    public void FinishedOnboardingAnalytics(int timeSpent) => SendAnalyticsEvent("finished_onboarding_in", timeSpent);
    /// <summary>
    /// The clip is part of the event name and the percentage is its value: clip "intro" at 80 is
    /// sent as "onboarding_video_intro" with 80. A renamed clip is therefore counted as a new
    /// event.
    /// </summary>
    public void OnboardingVideoCompletionAnalytics(string videoClipName, int completionPercentage) =>
        SendAnalyticsEvent("onboarding_video_" + videoClipName, completionPercentage);
    /// <summary>
    /// Here too the name is put together: "camera" answered with "denied" becomes
    /// "permission_camera" with the value "denied".
    /// </summary>
    public void PermissionAnswerAnalytics(string permission, string userResponse) => SendAnalyticsEvent("permission_" + permission, userResponse);
    /// <summary>
    /// Sends the number as text through the overload below, so that both kinds of screen share one
    /// event and one type of value. The invariant format keeps that text the same in whatever
    /// language the device runs.
    /// </summary>
    public void OnboardingProgressOnQuitAnalytics(int screen) => OnboardingProgressOnQuitAnalytics(FormattableString.Invariant($"{screen}"));
    public void OnboardingProgressOnQuitAnalytics(string screen) => SendAnalyticsEvent("onboarding_quitted_at", screen);

    public void StationFinishedAnalytics(string stationID) => SendAnalyticsEvent("station_finished", stationID);
    /// <summary>
    /// Doesn't send "station_finished" as well. A caller who wants the station in both counts has
    /// to call both methods.
    /// </summary>
    public void UnvisitedStationFinishedAnalytics(string stationID) => SendAnalyticsEvent("unvisited_station_finished", stationID);
    /// <summary>
    /// The number goes on as a float, not as text, so no decimal comma of the device's language
    /// gets into it here.
    /// </summary>
    public void AverageFPSAnalytics(float fps) => SendAnalyticsEvent("average_fps", fps);
    public void TimeSpentNavigatingAnalytics(float time) => SendAnalyticsEvent("time_spent_navigating", time);

    /// <summary>
    /// The station is looked up at the moment of the call, so it must be current by then. Without
    /// one the value is blank text, not null, and the event is still sent.
    /// </summary>
    public void GeofenceNotificationOpenedAnalytics() =>
        SendAnalyticsEvent("geofence_notification_opened_at", Global.Instance.contentManager.currentStation?.stationID ?? "");

    public void VedirModeButtonAnalytics() => SendAnalyticsEvent("vedir_mode_button_pressed");
    public void VedirVideoCaptureAnalytics() => SendAnalyticsEvent("vedir_video_captured");
    public void VedirPhotoCaptureAnalytics() => SendAnalyticsEvent("vedir_photo_captured");
    public void VedirShareButtonAnalytics() => SendAnalyticsEvent("vedir_share_button_pressed");
    public void EnterHomeModeAnalytics() => SendAnalyticsEvent("enter_home_mode");
    public void OpenHomeModeWebsiteAnalytics() => SendAnalyticsEvent("home_mode_website_opened");
    public void SelectStationFromNearbyListAnalytics() => SendAnalyticsEvent("map_poi_nearby_station_selected");
    public void OtherStationMarkerPressedAnalytics() => SendAnalyticsEvent("other_station_marker_selected");
    public void NextSceneAnalytics() => SendAnalyticsEvent("next_scene_pressed");
    public void PrevSceneAnalytics() => SendAnalyticsEvent("prev_scene_pressed");
    public void CheckmarkPressedFinishedStationAnalytics() => SendAnalyticsEvent("pressed_checkmark_on_finished_station");
    public void POIPanelCloseStationButtonAnalytics() => SendAnalyticsEvent("poi_close_button_pressed");
    public void TourFinishedAnalytics() => SendAnalyticsEvent("tour_finished");
    public void OpenedSettingsAnalytics() => SendAnalyticsEvent("opened_settings");
    /// <summary>
    /// Says only that the language was changed; which one was chosen isn't passed on.
    /// </summary>
    public void ChangeLanguageAnalytics() => SendAnalyticsEvent("changed_language");
    public void EnableAccessibilityAnalytics() => SendAnalyticsEvent("enabled_accessibility_mode");
    public void TooFarAwayEventAnalytics() => SendAnalyticsEvent("too_far_away_shown");
    public void AudioSeekForwardAnalytics() => SendAnalyticsEvent("audio_seek_forward");
    public void AudioSeekBackwardAnalytics() => SendAnalyticsEvent("audio_seek_backward");

    public void GetECAAuthTokenErrorAnalytics() => SendAnalyticsEvent("eca_auth_token_error");
    public void StartECAResolvingAnalytics() => SendAnalyticsEvent("eca_resolving_started");
    public void FailedECAResolvingAnalytics() => SendAnalyticsEvent("eca_resolving_failed");
    public void CancelECAResolvingAnalytics() => SendAnalyticsEvent("eca_resolving_cancelled");
    public void ResolveLocalAnchorSuccessAnalytics() => SendAnalyticsEvent("eca_resolve_local_anchor");
    public void ResolveEarthAnchorSuccessAnalytics() => SendAnalyticsEvent("eca_resolve_earth_anchor");
    /// <summary>
    /// An event of its own, not the sum of the two above. If a caller sent all three for one
    /// success, it would be counted three times.
    /// </summary>
    public void ResolveLocalAndEarthAnchorSuccessAnalytics() => SendAnalyticsEvent("eca_resolve_local_and_earth_anchor");
    public void CalibrationCanceledAnalytics() => SendAnalyticsEvent("calibration_canceled");
    public void CalibrateHelpECAOpenedAnalytics() => SendAnalyticsEvent("calibrate_help_cloud_anchors_opened");
    public void CalibrateHelpMarkersOpenedAnalytics() => SendAnalyticsEvent("calibrate_help_markers_opened");

    public void MapLocateUserButtonPressedAnalytics() => SendAnalyticsEvent("map_locate_user_button_pressed");
    public void ARNavigationAbortedAnalytics() => SendAnalyticsEvent("ar_navigation_aborted");
    public void ExitedWhileDownloadingAnalytics() => SendAnalyticsEvent("exited_while_downloading_content");
    public void MinimizedWhileDownloadingAnalytics() => SendAnalyticsEvent("minimized_while_downloading_content");
    public void CPUThrottledSeriousIOSAnalytics() => SendAnalyticsEvent("cpu_throttled_serious_ios");
    public void CPUThrottledCriticalIOSAnalytics() => SendAnalyticsEvent("cpu_throttled_critical_ios");

    // Known to callers, but counted by nobody.
    public void StationMarkerPressedAnalytics(string stationID) { }
    /// <summary>
    /// The arguments are dropped and the backend isn't even created for them, so a call has no
    /// effect.
    /// </summary>
    public void EnteredARForStationAnalytics(string stationID) { }
    public void TimeSpentInStationAnalytics(string stationID, float time) { }
    public void ScreenNameAnalytics(string screenName) { }
    public void LocationAnalytics() { }

    /// <summary>
    /// Events without a value arrive with null. Backend is made on first use, so an event may be
    /// what creates it. Nothing is returned or awaited, and callers don't learn whether the event
    /// was counted.
    /// </summary>
    private void SendAnalyticsEvent(string name, object? value = null) => Backend.SendEvent(name, value);
}
