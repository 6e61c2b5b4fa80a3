namespace Lumavo.General;

/// <summary>Finds out whether the internet can be reached, and tells everybody who asks for it.</summary>
public sealed class InternetChecker : Singleton<InternetChecker>
{
    private const float pingTimeout = 5;

    private bool isChecking;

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
        status.internetAvailable = true;
        Messages.Get<InternetAvailableMsg>().Send();
        OnInternetAvailable.Raise();
    }

    public void InternetIsNotAvailable()
    {
        if (AppStatus.Instance is not { } status) return;
        status.internetAvailable = false;
        OnNoInternetAvailable.Raise();
    }

    /// <summary>Whether a well-known web host answers within 5 s.</summary>
    public static async Task<bool> CheckInternetHTTP()
    {
        if (Global.Instance?.settings is not { } settings) return false;
        var answer = await Http.Send(new HttpCall("HEAD", settings.internetCheckUrl) { Timeout = pingTimeout });
        return answer.IsSuccess;
    }
}
