/*
 * Builds the controls for placing a scene at home and ties the controller to what starts,
 * interrupts and ends a placement. Build gives the same ring and hands to the lifting and to the
 * controller, so both act on one shared state. Setup lets the search begin when the view is shown
 * and end when it goes. OnStarted answers changes of AR, scene, station, editing and picture
 * taking by giving the scene back, seeking anew or pausing the hands.
 */
namespace Lumavo.UI.HomeMode;

public sealed partial class HomeModeController
{
    private const float Margin = 48;

    private Node placeSceneButton = null!, tools = null!, liftButton = null!;
    private TextGraphic placementButtonText = null!;

    public static HomeModeController Build(Node ui, Global global)
    {
        var ring = FloorCircleBehaviour.Build(ui);
        var canvas = ui.Screen("At Home Canvas", CanvasOrder.Camera);
        var hands = canvas.Add(new HandsOnScene());
        SizeCard.Build(canvas, hands);
        // The lifting takes this button in its constructor and doesn't exist yet, so the click
        // looks it up only when pressed.
        var foot = BuildPlaceButton(canvas.Safe(), static () => Global.freePlacementInteraction.OnCheckmarkButtonPressed());
        var lifting = global.freePlacementInteraction = canvas.Add(new FreePlacementInteraction(ring, hands, foot));

        var view = canvas.Child("At Home");
        view.Rect.Fill();
        var controller = new HomeModeController(ring, hands, lifting) { disableViewNameLogging = true };
        controller.placeSceneButton = BuildPlaceButton(view.Safe(), controller.OnCheckmarkButton);
        // The foot comes back inactive, so a search among active nodes alone would miss the label.
        controller.placementButtonText = controller.placeSceneButton.Find<RichLabel>(includeInactive: true)!;
        // Tools hang on the canvas, not in the view, and so can stay once the view goes.
        controller.BuildTools(canvas.Safe(), global);
        return view.Add(controller);
    }

    private static Node BuildPlaceButton(Node under, Action click)
    {
        var foot = under.ButtonAtFoot("Vardu.PlaceHomeMode", click, "arrow-down-to-line").Node.Parent!;
        foot.Add(new UIPushAway());
        foot.Active = false;
        return foot;
    }

    /// <summary>Beside the sheet on a tablet; on a phone the sheet has the foot for itself, so they stand below the button that takes pictures.</summary>
    private void BuildTools(Node under, Global global)
    {
        bool isPhone = MobileDeviceInfo.GetDeviceType() == MobileDeviceInfo.MobileDeviceType.Phone;
        tools = isPhone ? under.Column("At Home Tools", 24, alignment: Alignment.UpperRight) : under.Row("At Home Tools", 24, alignment: Alignment.LowerRight);
        tools.Add(new SizeFitter { Horizontal = Fit.Preferred, Vertical = Fit.Preferred });
        // On a phone the offset from the top leaves room for one round button with a margin of 48
        // above and below it.
        tools.Rect.InReadingOrder().Pin(1, isPhone ? 1 : 0, 0, 0, -Margin, isPhone ? -2 * Margin - Pieces.RoundButtonSize : Margin);
        global.resetHomeModeButton = tools.RoundButton("arrow-down-to-line", RestartPlacement).Node;
        liftButton = isPhone ? tools.RoundButton("arrow-up-from-line", Lift).Node : tools.PillButton("AtHome.Lift", "arrow-up-from-line", Lift).Node;
        tools.Active = false;
    }

    /// <summary>Onto the table, for example.</summary>
    private void Lift()
    {
        // A drop runs for 1 second and the growth for 1.75; unless killed, they would go on
        // writing the origin's height and scale during the lift.
        Stop();
        tools.Active = false;
        Global.poiPanel.Hide(fully: true);
        Scenes.StartFreePlacement();
    }

    protected override void Setup()
    {
        base.Setup();
        // Chosen at each showing, because the station may have changed since the last one.
        OnViewWillBecomeVisible += () => placementButtonText.SetTerm(
            Global.contentManager.currentStation is { IsAllAround: true } ? "Vardu.PlaceScene" : "Vardu.PlaceHomeMode");
        OnViewDidBecomeVisible += Begin;
        OnViewWillBecomeInvisible += EndPlacing;
    }

    protected override void OnStarted()
    {
        Calibration.OnARChanged += Forget;
        Scenes.OnARScenesInitialized += BeginWithNewScene;
        Global.contentManager.OnCurrentStationChanged += LeaveHome;
        lifting.OnSceneObjectPlaced += () => tools.Active = true;
        EditToolbar.onShowToolbar += HandOverToAuthor;
        EditToolbar.onHideToolbar += TakeBackFromAuthor;
        var capture = Global.vedirViewController;
        capture.OnViewWillBecomeVisible += () => Rest(true);
        capture.OnViewWillBecomeInvisible += () => Rest(false);
    }

    protected override void OnDestroyed()
    {
        // These events are static and would otherwise keep calling a destroyed controller.
        EditToolbar.onShowToolbar -= HandOverToAuthor;
        EditToolbar.onHideToolbar -= TakeBackFromAuthor;
    }

    /// <summary>Nobody moves the scene by accident while taking its picture.</summary>
    private void Rest(bool rests)
    {
        // The hands keep their node while they rest, and before anything was taken this does
        // nothing.
        hands.Use(!rests);
        _floorCircleBehavior.allowFadeIn = !rests;
    }
}
