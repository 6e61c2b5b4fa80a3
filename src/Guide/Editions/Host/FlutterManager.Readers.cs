using System.Collections;

namespace Lumavo.General;

// The host is read by the device's reader, the camera view by the guide's own. Whoever goes from one to the other is asked to change.
public sealed partial class FlutterManager
{
    private enum PopupStatus
    {
        Hidden = 0,

        /// <summary>On the way out the device's reader shall be turned on.</summary>
        EnableTalkBack = 1,

        /// <summary>On the way in it shall be turned off.</summary>
        DisableTalkBack = 2,
    }

    /// <summary>How often the bridge looks whether the device's reader was turned off, before it gives up.</summary>
    private const int Looks = 10;

    private PopupStatus popupStatus;
    private Routine? waitingForReader;

    /// <summary>Both readers would speak at once.</summary>
    public static bool IsTalkBackEnabled() => ScreenReader.IsEnabled && ScreenReader.IsSystemReaderOn;

    /// <summary>Whoever is held back here goes on by themselves.</summary>
    private bool MayEnter(StationRecord station)
    {
        if (!IsTalkBackEnabled()) return true;
        EnterInSilence(() => Visit.Enter(station).Forget());
        return false;
    }

    private void EnterInSilence(Action enter)
    {
        Warn(PopupStatus.DisableTalkBack, "Memoriva.TalkbackWarning");
        Await(WaitToGoToMemoriva(enter));
    }

    private IEnumerator WaitToGoToMemoriva(Action enter)
    {
        for (int look = 1; look <= Looks; look++)
        {
            yield return Wait.Seconds(1);
            if (look == Looks || IsTalkBackEnabled()) continue;
            HideWarning();
            enter();
            yield break;
        }
        HideWarning();
        CloseAR();
    }

    private bool MayLeave()
    {
        if (!ScreenReader.IsEnabled || ScreenReader.IsSystemReaderOn) return true;
        if (popupStatus != PopupStatus.EnableTalkBack)
        {
            Warn(PopupStatus.EnableTalkBack, "Memoriva.TalkbackReminder");
            ScreenReader.Focused.OrNull()?.Select(repeat: true);
        }
        Await(WaitToCloseAR());
        return false;
    }

    private IEnumerator WaitToCloseAR()
    {
        yield return Wait.Until(() => ScreenReader.IsSystemReaderOn || !ScreenReader.IsEnabled);
        HideWarning();
        CloseAR();
    }

    private void Warn(PopupStatus status, string terms)
    {
        HideWarning();
        popupStatus = status;
        Global.CreatePopup(terms + ".title", terms + ".description", new UI.Widgets.PromptButton("Button.Okay"), Icon.Warning);
    }

    private void HideWarning()
    {
        if (popupStatus == PopupStatus.Hidden) return;
        popupStatus = PopupStatus.Hidden;
        Global.genericPopup.ResetPrompt();
    }

    private void Await(IEnumerator steps)
    {
        waitingForReader?.Stop();
        waitingForReader = StartRoutine(steps);
    }

    /// <summary>Only who was kept from leaving still has the camera open after a while in the background; the device stands elsewhere by now.</summary>
    protected override void OnFocus(bool hasFocus)
    {
        if (hasFocus && Calibration.IsAREnabled) Calibration.ResetARCalibration(focusLost: false, deleteScenes: false, hideScene: true);
    }
}
