namespace Lumavo.General;

/// <summary>Finds out whether the internet can be reached, and tells everybody who asks for it.</summary>
public sealed class InternetChecker : Singleton<InternetChecker>
{
    private const float pingTimeout = 5;

    private bool isChecking;
    private string? noInternetToastId;

    public event Action? OnNoInternetAvailable;
    public event Action? OnInternetAvailable;

    /// <summary>While a check runs, it goes on to its end and further calls do nothing.</summary>
    public async void InternetCheck()
    {
        if (Engine.Network.Connection == Connection.None)
        {
            InternetIsNotAvailable();
            return;
        }
        if (isChecking) return;

        isChecking = true;
        bool answered = await Engine.Network.Ping(Global.Instance.settings.pingAddress, pingTimeout);
        isChecking = false;
        if (!this.Exists()) return;
        if (answered) InternetAvailable();
        else InternetIsNotAvailable();
    }

    public void InternetAvailable()
    {
        if (AppStatus.Instance is not { } status) return;
        if (!status.internetAvailable) RemoveToast();
        status.internetAvailable = true;
        Messages.Get<InternetAvailableMsg>().Send();
        OnInternetAvailable.Raise();
    }

    public void InternetIsNotAvailable()
    {
        if (AppStatus.Instance is not { } status) return;
        status.internetAvailable = false;
        if (IsAROfOneAlone || !Global.Instance.settings.showNoInternetDetected) return;
        Global.Instance.infoOverlay.ShowTerm("Toast.NeedInternetConnection", Icon.NoInternet, id => noInternetToastId = id);
        OnNoInternetAvailable.Raise();
    }

    /// <summary>Whether a well-known web host answers within 5 s.</summary>
    public static async Task<bool> CheckInternetHTTP()
    {
        var answer = await Http.Send(new HttpCall("HEAD", Global.Instance.settings.internetCheckUrl) { Timeout = pingTimeout });
        return answer.IsSuccess;
    }

    /// <summary>Those who walk alone aren't disturbed while they look through the camera.</summary>
    private static bool IsAROfOneAlone =>
        Global.Instance.arCalibrationManager.IsAREnabled && Global.Instance.settings.IsSelfGuided;

    internal void ClearCameraView()
    {
        if (IsAROfOneAlone) RemoveToast();
    }

    private void RemoveToast()
    {
        Global.Instance.infoOverlay.RemoveToast(noInternetToastId);
        noInternetToastId = null;
    }
}
