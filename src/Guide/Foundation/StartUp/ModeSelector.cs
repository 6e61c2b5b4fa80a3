using static Lumavo.General.AppStatus;

namespace Lumavo.UI;

/// <summary>Asks, for a station that has both, whether to visit it on site or at home.</summary>
public sealed class ModeSelector : Component
{
    private const float Visible = 0.1f;

    private CanvasGroup? _canvasGroup;
    private bool _isHidingUI;

    private static Global Global => General.Global.Instance;

    protected override void OnStarted()
    {
        _canvasGroup = Node.Get<CanvasGroup>();
        Global.contentManager.OnCurrentStationChanged += HideAtOnce;
    }

    protected override void OnDestroyed()
    {
        Global.contentManager.OnCurrentStationChanged -= HideAtOnce;
    }

    /// <summary>Bound to the card's button: opens or closes the choice, or enters where there is none.</summary>
    public void ShowModeSwitcherOrEnterAR()
    {
        if (AppStatus.Instance?.appUIState == AppUIState.onboarding || _canvasGroup is null) return;
        if (_canvasGroup.Alpha > Visible && !_isHidingUI)
        {
            _isHidingUI = true;
            SceneNodeHelpers.SetCanvasGroupVisibleInteractable(_canvasGroup, enable: false, fade: true, () => _isHidingUI = false);
            return;
        }
        if (Global.contentManager.currentStation is { } station && station.HasTag(Tag.HomeMode) && station.HasTag(Tag.OnSite))
            SceneNodeHelpers.SetCanvasGroupVisibleInteractable(_canvasGroup, enable: true, fade: true);
        else
            Global.previewPanelController.ShowPreviewedStation(null);
        Global.PlayClick();
    }

    /// <summary>Bound to the two choices.</summary>
    public void StartAR()
    {
        var preview = Global.previewPanelController;
        Global.PlayClick();
        preview.lastPreviewedStation = Global.contentManager.currentStation;
        preview.ShowPreviewedStation(null);
    }

    private void HideAtOnce()
    {
        if (_canvasGroup is not null) SceneNodeHelpers.SetCanvasGroupVisibleInteractable(_canvasGroup, enable: false, fade: false);
    }
}
