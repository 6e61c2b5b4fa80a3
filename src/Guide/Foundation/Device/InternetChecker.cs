using Lumavo.UI.IconRepository;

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
        if (isChecking || Global.Instance?.settings is not { } settings) return;

        isChecking = true;
        bool answered = await Engine.Network.Ping(settings.pingAddress, pingTimeout);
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
        if (Global.Instance?.infoOverlay is { } overlay)
        {
            if (IsAROfOneAlone || Global.Instance.settings is not { showNoInternetDetected: true }) return;
            overlay.ShowTerm("Toast.NeedInternetConnection", Icon.NoInternet, id => noInternetToastId = id);
        }
        OnNoInternetAvailable.Raise();
    }

    /// <summary>Whether a well-known web host answers within 5 s.</summary>
    public static async Task<bool> CheckInternetHTTP()
    {
        if (Global.Instance?.settings is not { } settings) return false;
        var answer = await Http.Send(new HttpCall("HEAD", settings.internetCheckUrl) { Timeout = pingTimeout });
        return answer.IsSuccess;
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        if (Global.Instance?.arCalibrationManager is { } calibration) calibration.OnARChanged += ClearCameraView;
    }

    /// <summary>Those who walk alone aren't disturbed while they look through the camera.</summary>
    private static bool IsAROfOneAlone =>
        Global.Instance is { arCalibrationManager.IsAREnabled: true, settings.IsSelfGuided: true };

    private void ClearCameraView()
    {
        if (IsAROfOneAlone) RemoveToast();
    }

    private void RemoveToast()
    {
        Global.Instance?.infoOverlay?.RemoveToast(noInternetToastId);
        noInternetToastId = null;
    }
}
