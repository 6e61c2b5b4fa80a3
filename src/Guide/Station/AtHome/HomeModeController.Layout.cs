using Lumavo.UI.GuideMode;

namespace Lumavo.UI.HomeMode;

public sealed partial class HomeModeController
{
    /// <summary>Its scene is put down like an offering, not like a model.</summary>
    internal const string StonesStation = "031";

    private const float Margin = 48, ButtonWidth = 720;

    private Node placeSceneButton = null!, tools = null!;
    private TextGraphic placementButtonText = null!;

    public static HomeModeController Build(Node ui, Global global)
    {
        var ring = FloorCircleBehaviour.Build(ui);
        var canvas = ui.Screen("At Home Canvas", CanvasOrder.Camera);
        var view = canvas.Child("At Home");
        view.Rect.Fill();
        var controller = new HomeModeController(ring, ui.Child("Hands").Add(new HandsOnScene { Enabled = false })) { disableViewNameLogging = true };

        var foot = view.Safe().Child("Foot");
        foot.Rect.Pin(0.5f, 0, ButtonWidth, Pieces.ButtonHeight, 0, 2 * Margin);
        foot.Add(new KeepsToastsAbove());
        var button = foot.PrimaryButton("Vardu.PlaceHomeMode", controller.OnCheckmarkButton, "arrow-down-to-line").Node;
        button.Rect.Fill();
        (controller.placeSceneButton, controller.placementButtonText) = (foot, button.Find<RichLabel>(includeInactive: true)!);
        foot.Active = false;

        controller.BuildTools(canvas.Safe(), global);
        return view.Add(controller);
    }

    /// <summary>Below the button that takes pictures.</summary>
    private void BuildTools(Node under, Global global)
    {
        tools = under.Child("At Home Tools");
        tools.Rect.Pin(1, 1, Pieces.RoundButtonSize, Pieces.RoundButtonSize, -Margin, -2 * Margin - Pieces.RoundButtonSize);
        global.resetHomeModeButton = tools.RoundButton("arrow-down-to-line", RestartPlacement).Node;
        global.resetHomeModeButton.Rect.Fill();
        tools.Active = false;
    }

    protected override void Setup()
    {
        base.Setup();
        OnViewWillBecomeVisible += () => placementButtonText.SetTerm(Global.contentManager.currentStation?.stationID == StonesStation ? "Vardu.PlaceScene" : "Vardu.PlaceHomeMode");
        OnViewDidBecomeVisible += Begin;
        OnViewWillBecomeInvisible += EndPlacing;
    }

    protected override void OnStarted()
    {
        Calibration.OnARChanged += Forget;
        Scenes.OnARScenesInitialized += BeginWithNewScene;
        EditToolbar.onShowToolbar += HandOverToAuthor;
        EditToolbar.onHideToolbar += TakeBackFromAuthor;
        var capture = Global.vedirViewController;
        capture.OnViewWillBecomeVisible += () => Rest(true);
        capture.OnViewWillBecomeInvisible += () => Rest(false);
    }

    protected override void OnDestroyed()
    {
        EditToolbar.onShowToolbar -= HandOverToAuthor;
        EditToolbar.onHideToolbar -= TakeBackFromAuthor;
    }

    /// <summary>Nobody moves the scene by accident while taking its picture.</summary>
    private void Rest(bool rests)
    {
        if (!tools.Active) return;
        hands.Enabled = _floorCircleBehavior.allowFadeIn = !rests;
    }
}
