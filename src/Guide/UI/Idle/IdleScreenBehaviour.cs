namespace Lumavo.UI;

/// <summary>Rests over a guest's screen until the guide has something to show.</summary>
public sealed partial class IdleScreenBehaviour(CanvasGroup canvasGroup, CanvasGroup blackImageCanvasGroup) : Component, IUiComponent
{
    private const float FadeSeconds = 1;

    private const double LoginButtonCooldownTime = 1;

    private bool _visible;
    private double timeSinceLastLoginButtonClick = double.NegativeInfinity;

    /// <summary>Changes behind a moment of darkness.</summary>
    public bool fadeInIdleScreen = true;

    private static bool IsGuest => UserManager.CurrentPersona is Guest;

    protected override void OnCreated()
    {
        Set(IsGuest);
        UserManager.OnPersonaChanged += OnPersonaChanged;
    }

    protected override void OnDestroyed() => UserManager.OnPersonaChanged -= OnPersonaChanged;

    public bool IsVisible() => _visible && Node.Active;

    /// <summary>Lets a guide take over; the way back is there where visitors go by themselves.</summary>
    public void OnLoginButton()
    {
        if (Clock.Time - timeSinceLastLoginButtonClick <= LoginButtonCooldownTime) return;
        var login = Global.Instance.loginViewController;
        login.OnViewDidBecomeVisible += GiveWay;
        login.Show(true, showBackButton: Global.Instance.settings.IsSelfGuided);

        void GiveWay()
        {
            login.OnViewDidBecomeVisible -= GiveWay;
            ShowIdleScreen(false, dontFade: true, null);
            timeSinceLastLoginButtonClick = Clock.Time;
        }
    }

    /// <summary>Only guests ever see it; for everybody else it is taken away.</summary>
    public void ShowIdleScreen(bool show, bool dontFade, Action? onComplete)
    {
        timeSinceLastLoginButtonClick = Clock.Time;
        if (!IsGuest)
        {
            Set(false);
            return;
        }
        if (show == IsVisible()) return;
        if (show) Global.Instance.poiPanel.Hide(fully: true);
        Set(show);
        if (!fadeInIdleScreen) return;
        // Until it is dark, nobody sees what lies behind.
        if (!dontFade) canvasGroup.Alpha = 1;
        PassThroughDark(dontFade ? 0 : FadeSeconds, onComplete);
    }

    private void PassThroughDark(float seconds, Action? onComplete)
    {
        Tweens.Kill(blackImageCanvasGroup.Node);
        blackImageCanvasGroup.FadeTo(1, seconds).WhenDone(() =>
        {
            canvasGroup.Alpha = _visible ? 1 : 0;
            blackImageCanvasGroup.FadeTo(0, seconds).WhenDone(() => onComplete?.Invoke());
        });
    }

    private void OnPersonaChanged(Persona persona) => ShowIdleScreen(persona is Guest, dontFade: true, null);

    private void Set(bool visible)
    {
        _visible = visible;
        SceneNodeHelpers.SetCanvasGroupVisibleInteractable(canvasGroup, visible, fade: false);
    }
}
