namespace Lumavo.AR;

/// <summary>Tells that the place wasn't found and what helps. Without the camera view nobody asks any more.</summary>
public static class LostCard
{
    /// <param name="advice">A term.</param>
    public static void Show(string advice, Action tryAgain)
    {
        var (popup, calibration) = (Global.Instance.genericPopup, Global.Instance.arCalibrationManager);
        var request = new PromptRequest("Popup.Lost.Title", advice, Icon.NoLocation, closeOnLostFocus: false)
        {
            promptButtons = [new("Popup.Lost.TryAgain", tryAgain), new("Popup.Lost.Map", Messages.Get<CloseARMsg>().Send)],
        };
        calibration.OnARChanged += Withdraw;
        popup.Show(request);

        void Withdraw()
        {
            calibration.OnARChanged -= Withdraw;
            popup.Withdraw(request);
        }
    }
}
