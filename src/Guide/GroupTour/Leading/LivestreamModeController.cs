namespace Lumavo.General;

/// <summary>A canvas that was switched off, and how it was before.</summary>
public readonly record struct LiveStreamUI(Canvas canvas, bool wasEnabled);

/// <summary>Makes the screen a clean picture that can be streamed. A guide does so with the guests' screens, and keeps the own one.</summary>
public sealed partial class LivestreamModeController : Component
{
    private const float FrameWhileStreaming = 0.2f, FrameAlpha = 0.3f;

    public readonly List<LiveStreamUI> liveStreamUIList = [];

    /// <summary>The canvases that stand in the way.</summary>
    public readonly List<Node> liveStreamUIHideables = [];

    /// <summary>Guests who come later are told.</summary>
    public bool liveStreamModeEnabled;

    /// <summary>This device's own screen is clean.</summary>
    public bool IsClean => liveStreamWatermark.Active;

    public static void SyncedSetLiveStreamMode(bool enable)
    {
        var global = Global.Instance;
        global.livestreamModeController.liveStreamModeEnabled = enable;
        bool isInAR = global.arCalibrationManager.IsAREnabled;
        MultipeerManager.Instance!.SendSyncedCommand(TourCommandType.setLiveStreamMode, new(floatParam: isInAR ? 1 : 0, numParam: enable ? 1 : 0), dontRunOnSelf: true);
    }

    public void EnableMode() => SetLiveStreamMode(true);

    public void DisableMode() => SetLiveStreamMode(false);

    /// <summary>For this device alone.</summary>
    public void Toggle() => SetLiveStreamMode(!IsClean);

    public void SetLiveStreamMode(bool activate)
    {
        if (activate == IsClean) return;
        liveStreamModeEnabled = liveStreamWatermark.Active = activate;
        if (activate) HideAll();
        else ShowAgain();
        if (Global.Instance.markerTutorialController is { isShown: true } frame) frame.FadeFrame(activate ? FrameWhileStreaming : FrameAlpha);
    }

    private void HideAll()
    {
        liveStreamUIList.Clear();
        liveStreamUIHideables.Clear();
        liveStreamUIHideables.AddRange(Canvas.All.Where(StandsInTheWay).Select(canvas => canvas.Node));
        var canvases = liveStreamUIHideables.SelectMany(node => node.Children.Prepend(node)).Select(node => node.Get<Canvas>()).OfType<Canvas>();
        foreach (var canvas in canvases.Distinct().ToArray())
        {
            liveStreamUIList.Add(new(canvas, canvas.Enabled));
            canvas.Enabled = false;
        }
    }

    /// <summary>Controls and notes. What the guide shows, the search for the board, and questions that need an answer stay.</summary>
    private static bool StandsInTheWay(Canvas canvas)
    {
        var global = Global.Instance;
        Component?[] staying = [global.markerTutorialController, global.arCoachingOverlay, global.fullscreenMediaViewController, global.livestreamModeController];
        return canvas.SortOrder is (int)CanvasOrder.Camera or (int)CanvasOrder.Map or (int)CanvasOrder.Panel or (int)CanvasOrder.Views or (int)CanvasOrder.Toasts
            && canvas.Node.HasRect && canvas.Node.Parent?.Above<Canvas>() is null && !staying.Any(view => view?.Node.Above<Canvas>() == canvas);
    }

    private void ShowAgain()
    {
        foreach (var (canvas, wasEnabled) in liveStreamUIList) canvas.Enabled = wasEnabled;
        liveStreamUIList.Clear();
    }
}
