namespace Lumavo.UI;

// A white bar says what is missing, legible over any picture; the button itself is there once it may be pressed.
public sealed partial class StartStationButtonLogic
{
    private const float Width = 780, AboveSheet = 480, Foot = 72, BarHeight = 126;

    private Node inactiveButton = null!, activeButton = null!;
    private RoundedImage statusMark = null!;
    private RichLabel statusLabel = null!;
    private CanvasGroup canvasGroup = null!;

    /// <summary>The node is the button; it comes and goes as a whole.</summary>
    public static StartStationButtonLogic Build(Node under, GuideIndicatorController indicator)
    {
        var node = under.Column("Guide.Start", 24);
        node.Active = false;
        node.Add(new AboveSheetWhereItIsBelow());
        node.Add(new SizeFitter { Vertical = Fit.Preferred });
        var made = new StartStationButtonLogic(indicator) { canvasGroup = node.Add(new CanvasGroup()) };

        var bar = made.inactiveButton = node.Row("Status", 24, new Padding(36, 24), Alignment.MiddleCentre);
        bar.Add(new LayoutElement { MinimumHeight = BarHeight });
        bar.Add(new RoundedImage { Colour = Theme.Colour("SurfaceColor"), Radii = new(Pieces.ButtonRadius) });
        bar.Add(new Shadow { Softness = 42, Offset = new(0, -12) });
        made.statusMark = bar.Sized("Dot", 36, 36).Add(new RoundedImage { Radii = new(18), TakesTouches = false });
        made.statusLabel = bar.Say("Body", "");
        made.statusLabel.Weight = 600;

        made.activeButton = node.PrimaryButton("Guide.StartTour", made.OnStartButtonClicked, "play").Node;
        return node.Add(made);
    }

    /// <summary>A lying tablet has its sheet at the side, so the button may stand at the foot.</summary>
    private sealed class AboveSheetWhereItIsBelow : Component, IUiComponent
    {
        protected override void OnEnabled() => Arrange();

        protected override void OnRectChanged() => Arrange();

        private void Arrange()
        {
            float height = Node.Rect.Height;
            Node.Rect.Pin(0.5f, 0, Width, height, 0, Screen.Width > Screen.Height ? Foot : AboveSheet);
        }
    }

    private void Show()
    {
        // As long as the guide looks for the board too, the camera's picture stays free.
        bool isShown = Global.arCalibrationManager.IsCalibrated(), mayStart = isReady && isAllowed;
        activeButton.Active = isShown && mayStart;
        inactiveButton.Active = isShown && (!mayStart || reason != "");
        statusMark.Colour = colour;
        statusLabel.SetTerm(reason == "" ? "StartButton.NotAllGuestsScanned" : reason);
    }
}
