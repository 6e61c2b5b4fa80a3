namespace Lumavo.UI;

/// <summary>The guide's button that starts the tour for all. It says why it waits; with nobody expected it presses itself.</summary>
public sealed partial class StartStationButtonLogic(GuideIndicatorController guideIndicatorController) : Component
{
    private const float LeavingSeconds = 0.5f, LeavingSize = 1.25f;

    /// <summary>Played on every device when the tour starts.</summary>
    public AudioClip? audioEffect;

    private bool isListening, isLeaving, isReady, isAllowed = true;
    private string reason = "";
    private Colour colour;

    private static Global Global => Global.Instance;

    protected override void OnEnabled()
    {
        if (guideIndicatorController.expectedGuestsCount > 0)
        {
            isListening = true;
            guideIndicatorController.guestStatusEvent += UpdateButton;
            guideIndicatorController.UpdateGuestCounter();
        }
        else if (Global.arCalibrationManager.IsAREnabled) OnStartButtonClicked();
    }

    protected override void OnDisabled()
    {
        if (isListening) guideIndicatorController.guestStatusEvent -= UpdateButton;
        isListening = false;
    }

    public void OnStartButtonClicked()
    {
        if (isLeaving) return;
        isLeaving = true;
        canvasGroup.Interactable = canvasGroup.BlocksInput = false;
        Node.ScaleTo(LeavingSize, LeavingSeconds);
        canvasGroup.FadeTo(0, LeavingSeconds).WhenDone(OnStartButtonFadeOutComplete);
        Global.guideModeController.SyncedStartTour();
    }

    public void OnStartButtonFadeOutComplete()
    {
        isLeaving = false;
        canvasGroup.Alpha = 1;
        canvasGroup.Interactable = canvasGroup.BlocksInput = true;
        Node.LocalScale = System.Numerics.Vector3.One;
        Node.Active = false;
    }

    public void UpdateButton(ConnectionStatus status)
    {
        (colour, reason, isReady) = status switch
        {
            ConnectionStatus.missingGuests => (GuideIndicatorController.lumavoRed, "StartButton.NotAllGuestsConnected", false),
            ConnectionStatus.guestsNotScanned => (GuideIndicatorController.lumavoBlue, "StartButton.NotAllGuestsScanned", false),
            ConnectionStatus.notAllContentDownloaded => (GuideIndicatorController.lumavoOrange, "StartButton.NotAllContentDownloaded", true),
            ConnectionStatus.incorrectGuestNumber => (GuideIndicatorController.lumavoOrange, "StartButton.TooManyGuests", false),
            _ => (GuideIndicatorController.lumavoBlue, "", true),
        };
        // Both say the same at every moment.
        Allow(guideIndicatorController.calibratedPeerCount >= guideIndicatorController.connectedPeerCount);
    }

    /// <summary>The count of those who have caught up has a say too: the button is there only when both allow it.</summary>
    public void Allow(bool isAllowed)
    {
        this.isAllowed = isAllowed;
        Show();
    }
}
