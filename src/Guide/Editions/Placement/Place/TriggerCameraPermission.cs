/// <summary>Has the façade's picture and place read, asks for the camera in their language meanwhile, and opens the place when both are done.</summary>
public sealed class TriggerCameraPermission(ParseLocalJsons reader) : Component
{
    private bool hasloaded, hasrequested;

    protected override void OnStarted()
    {
        Permissions.Changed += Follow;
        if (!hasloaded) Prepare().Forget();
    }

    protected override void OnDestroyed() => Permissions.Changed -= Follow;

    private async Task Prepare()
    {
        hasloaded = true;
        await StonesLanguage.Choose(reader);
        if (!this.Exists()) return;
        Log.Info("start parsing.");
        var reading = reader.ParseForFacade();
        await Permissions.Ask(DevicePermission.Camera);
        await reading;
        if (!this.Exists()) return;
        if (!DataConfig.main!.myfassadeImage.fassadeImage.Exists())
        {
            ButtonManager.main?.OnPictureMissing();
            return;
        }
        hasrequested = true;
        Open();
    }

    /// <summary>The camera may also be allowed later, in the device's settings, and taken away there.</summary>
    private void Follow(DevicePermission changed)
    {
        if (changed == DevicePermission.Camera && hasrequested) Open();
    }

    private void Open()
    {
        if (ButtonManager.main is not { } place) return;
        if (Permissions.StateOf(DevicePermission.Camera) != PermissionState.Granted) place.OnARNotAllowedClicked();
        else if (place.IsOpen) place.OnARAllowedAgain();
        else place.DisableLoadingScreen();
    }
}
