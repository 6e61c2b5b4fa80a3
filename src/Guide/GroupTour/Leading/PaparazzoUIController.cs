namespace Lumavo.UI.GuideMode;

/// <summary>For visitors who want to take pictures all the time, not only of scenes: a button in the camera view, if they asked for it.</summary>
public sealed class PaparazzoUIController : Component
{
    private const float Margin = 48, Gap = 36;

    private Node paparazzoUI = null!;

    private static Global Global => Global.Instance;

    /// <summary>Below the button that comes with a scene, and only as long as that one isn't there.</summary>
    public static PaparazzoUIController Build(Node root)
    {
        var place = root.Screen("Paparazzo Canvas", CanvasOrder.Camera).Safe();
        var button = place.RoundButton("camera", static () => Global.vedirViewController.Open()).Node;
        button.Name = "Button.Paparazzo";
        button.Rect.InReadingOrder().Pin(1, 1, Pieces.RoundButtonSize, Pieces.RoundButtonSize, -Margin, -Margin - Pieces.RoundButtonSize - Gap);
        return place.Add(new PaparazzoUIController { paparazzoUI = button });
    }

    public static bool IsPaparazzo() => Preferences.GetInt(AppStatus.paparazzoEnabledKey) == 1 && UserManager.CurrentPersona.Can(Access.VedirMode);

    /// <summary>Kept for the next visits.</summary>
    public void Choose(bool wantsPictures)
    {
        Preferences.Set(AppStatus.paparazzoEnabledKey, wantsPictures ? 1 : 0);
        Preferences.Save();
        SetPaparazzoMode();
    }

    public void SetPaparazzoMode() => paparazzoUI.Active = IsPaparazzo() && Global.arCalibrationManager.IsAREnabled && !Global.vedirButton.ActiveInTree;

    protected override void OnStarted()
    {
        SetPaparazzoMode();
        UserManager.OnPersonaChanged += FollowPersona;
        Global.arCalibrationManager.OnARChanged += SetPaparazzoMode;
        AppStatus.Instance!.OnARStateUpdated += (_, _) => Timers.NextFrame(SetPaparazzoMode);
    }

    protected override void OnDestroyed() => UserManager.OnPersonaChanged -= FollowPersona;

    private void FollowPersona(Persona persona) => SetPaparazzoMode();
}
