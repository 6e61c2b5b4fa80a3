/*
 * Builds the guide's start button on its own canvas, then the controller that holds it.
 */
namespace Lumavo.UI.GuideMode;

public sealed partial class GuideModeController
{
    /// <summary>For a guide whose guests wait.</summary>
    private Node startTourButton = null!;

    internal StartStationButtonLogic StartButton { get; private init; } = null!;

    public static GuideModeController Build(Node root, GuideIndicatorController indicator)
    {
        var button = StartStationButtonLogic.Build(root.Screen("Guide Canvas", CanvasOrder.Views).Safe(), indicator);
        // Both refer to one button; SyncedStopStation sets the node active to show it.
        return root.Add(new GuideModeController { startTourButton = button.Node, StartButton = button });
    }
}
