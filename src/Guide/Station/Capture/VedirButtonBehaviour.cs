namespace Lumavo.UI.Vedir;

/// <summary>Offers the capture view once the place is found, where the scene allows it; on phones it fades as the sheet rises.</summary>
public sealed class VedirButtonBehaviour : Component, IUiComponent
{
    private const float Margin = 48;

    private PoiPanelLayoutController? _poiPanelLayoutController;
    private CanvasGroup _canvasGroup = null!;

    private static Global Global => Global.Instance;

    private static bool IsFound => Global.arCalibrationManager.IsAREnabled && Global.arCalibrationManager.IsCalibrated();

    /// <summary>Below the sheet, so that nobody taps what can't be seen.</summary>
    public static Node Build(Node ui, VedirViewController view)
    {
        var place = ui.Screen("Capture Button Canvas", CanvasOrder.Camera).Safe().Child("Capture");
        place.Rect.InReadingOrder().Pin(1, 1, Pieces.RoundButtonSize, Pieces.RoundButtonSize, -Margin, -Margin);
        var button = place.RoundButton("camera", view.Open).Node;
        button.Rect.Fill();
        button.Called("Reader.camera");
        button.Add(new VedirButtonBehaviour());
        button.Add(new CanvasGroupTweakThingy(button.GetOrAdd<CanvasGroup>()));
        return button;
    }

    public void OnCalibrationSuccess() => Node.Active = IsFound && Global.contentManager.currentScene is null or { useVedirMode: true };

    public void OnPOIPanelMoved()
    {
        if (_poiPanelLayoutController is not { } sheet) return;
        // A short story's sheet stands higher than its half already when it is closed.
        float upper = sheet.GetUpperBound(), from = MathF.Max(upper / 2, sheet.AtHead);
        bool isEmpty = sheet.scrollContent.Children.Count == 0 || from >= upper;
        _canvasGroup.Alpha = isEmpty ? 1 : 1 - Math.Clamp((sheet.Position - from) / (upper - from), 0, 1);
        _canvasGroup.BlocksInput = _canvasGroup.Alpha > 0;
    }

    protected override void OnStarted()
    {
        _canvasGroup = Node.Parent!.GetOrAdd<CanvasGroup>();
        _poiPanelLayoutController = Global.poiPanel.PanelLayoutController;
        if (MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Phone && _poiPanelLayoutController is { } sheet) sheet.OnPanelMoved += OnPOIPanelMoved;
        Global.arCalibrationManager.OnCalibrationSuccess += OnCalibrationSuccess;
        Global.arCalibrationManager.OnARChanged += Hide;
        Global.contentManager.OnCurrentSceneChanged += OnCalibrationSuccess;
        Permissions.Changed += OfferAgain;
        EditToolbar.onShowToolbar += Offer;
        EditToolbar.onHideToolbar += Offer;
        Hide();
    }

    protected override void OnDestroyed()
    {
        Permissions.Changed -= OfferAgain;
        EditToolbar.onShowToolbar -= Offer;
        EditToolbar.onHideToolbar -= Offer;
    }

    /// <summary>Whoever has refused what captures need isn't offered them, unless the edition says so; nor is an author at work.</summary>
    public static void Offer()
    {
        if (Global.vedirButton.Parent is { } place) place.Active = !EditToolbar.IsShown() && (Global.settings.permissionBasedOnboarding || !IsRefused);
    }

    private static bool IsRefused => new[] { DevicePermission.AlbumWrite, DevicePermission.AlbumRead, DevicePermission.Microphone }
        .Any(right => Permissions.StateOf(right) is PermissionState.Denied or PermissionState.DeniedForGood);

    private static void OfferAgain(DevicePermission changed)
    {
        if (Permissions.StateOf(changed) == PermissionState.Granted) Offer();
    }

    private void Hide() => Node.Active = false;
}
