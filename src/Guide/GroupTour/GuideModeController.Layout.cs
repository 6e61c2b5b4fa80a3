namespace Lumavo.UI.GuideMode;

public sealed partial class GuideModeController
{
    private const float ButtonWidth = 780, AboveSheet = 480;

    /// <summary>For a guide whose guests wait.</summary>
    private Node startTourButton = null!;

    public static GuideModeController Build(Node root)
    {
        var safe = root.Screen("Guide Canvas", CanvasOrder.Views).Safe();
        var button = safe.PrimaryButton("Guide.StartTour", () => Lumavo.General.Global.Instance?.guideModeController?.SyncedStartTour(), "flag").Node;
        button.Rect.Pin(0.5f, 0, ButtonWidth, Pieces.ButtonHeight, 0, AboveSheet);
        button.Active = false;
        return root.Add(new GuideModeController { startTourButton = button });
    }
}
