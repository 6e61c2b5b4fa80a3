/*
 * Builds a row with a button back to the map and shows it while AR is enabled, the persona may use
 * the edit tools and the settings want the menu. Build adds the CanvasGroup before the component,
 * which looks it up when it starts and then follows AR and persona changes. The button sends
 * CloseARMsg, directly or after a prompt.
 */
namespace Lumavo.UI.GuideMode;

/// <summary>Stands at the top of the camera's picture for those who may edit. Its way back asks first while guests follow.</summary>
public sealed class ToggleTopMenu : Component
{
    private const float Margin = 48;

    private CanvasGroup? _canvasGroup;

    private static Global Global => Global.Instance;

    /// <summary>Who has this menu doesn't need the visitors' way back beside it.</summary>
    public static bool IsForThisPersona => UserManager.CurrentPersona.Can(Access.EditTools) && Global.settings.HasTopMenu;

    /// <summary>The way back stands where visitors have theirs.</summary>
    public static ToggleTopMenu Build(Node root)
    {
        var menu = root.Screen("Top Menu Canvas", CanvasOrder.Panel).Safe().Row("Top Menu");
        menu.Rect.InReadingOrder().Pin(0, 1, 0, Pieces.RoundButtonSize, Margin, -Margin);
        menu.Add(new SizeFitter { Horizontal = Fit.Preferred });
        menu.Add(new CanvasGroup());
        var made = new ToggleTopMenu();
        menu.RoundButton("x", made.AskGoBackToMap).Node.Name = "Button.BackToMap";
        return menu.Add(made);
    }

    protected override void OnStarted()
    {
        _canvasGroup = Node.Get<CanvasGroup>();
        if (_canvasGroup is null)
        {
            Log.Error("ToggleTopMenu: CanvasGroup not found!");
            return;
        }
        // The events tell only of later changes, so the first state is set here.
        UpdateVisibilityState();
        Global.arCalibrationManager.OnARChanged += UpdateVisibilityState;
        UserManager.OnPersonaChanged += FollowPersona;
    }

    /// <summary>
    /// Removing a handler that was never added, as after a start without a CanvasGroup, does
    /// nothing.
    /// </summary>
    protected override void OnDestroyed() => UserManager.OnPersonaChanged -= FollowPersona;

    /// <summary>
    /// Reads every condition anew, so the order of the events doesn't matter; it needs the group
    /// found in OnStarted.
    /// </summary>
    public void UpdateVisibilityState()
    {
        SceneNodeHelpers.SetCanvasGroupVisibleInteractable(_canvasGroup!, IsForThisPersona && Global.arCalibrationManager.IsAREnabled, fade: false);
    }

    public void AskGoBackToMap()
    {
        // Expected guests count, not connected ones: with 3 expected and none here yet, it still
        // asks.
        if (Global.guideIndicatorController.expectedGuestsCount == 0)
        {
            Messages.Get<CloseARMsg>().Send();
            return;
        }
        PromptButton[] choices = [new("Button.Yes", Messages.Get<CloseARMsg>().Send), new("Button.No")];
        Global.CreatePopup("Popup.ExitToMap.Title", "Popup.ExitToMap.Message", choices, Icon.NoARStation);
    }

    private void FollowPersona(Persona persona) => UpdateVisibilityState();
}
