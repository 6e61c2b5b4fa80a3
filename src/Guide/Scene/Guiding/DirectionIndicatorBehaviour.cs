namespace Lumavo.AR;

/// <summary>Chooses what the arrow points to: first the path, then what stands in the scene.</summary>
public sealed class DirectionIndicatorBehaviour : Component
{
    private const double BeforePath = 2, BeforeObject = 1, BetweenLooks = 0.25;

    private Canvas canvas = null!;

    /// <summary>Cancelled by the next change of state, so that no late answer moves the arrow.</summary>
    private CancellationTokenSource? pointing;

    private static Global Global => Global.Instance;

    protected override void OnCreated()
    {
        canvas = Node.Get<Canvas>()!;
        canvas.Enabled = false;
    }

    protected override void OnStarted()
    {
        if (AppStatus.Instance is { } status) status.OnARStateUpdated += Follow;
        EditToolbar.onShowToolbar += Hide;
    }

    protected override void OnDestroyed()
    {
        pointing?.Cancel();
        if (AppStatus.isInstantiated && AppStatus.Instance is { } status) status.OnARStateUpdated -= Follow;
        EditToolbar.onShowToolbar -= Hide;
    }

    private void Follow(AppStatus.ARState before, AppStatus.ARState now)
    {
        pointing?.Cancel();
        pointing = new();
        canvas.Enabled = now is AppStatus.ARState.directingToScene or AppStatus.ARState.sceneVisible;
        if (now == AppStatus.ARState.directingToScene) PointToPath(pointing.Token).Forget();
        else Hide();
        if (now == AppStatus.ARState.sceneVisible) PointToFirstObject(pointing.Token).Forget();
    }

    /// <summary>
    /// To its end: the path itself begins at the visitor's feet, where nobody should look for the way. As long as a guide
    /// waits for the others, there is none.
    /// </summary>
    private static async Task PointToPath(CancellationToken token)
    {
        while (!Global.guideModeController.isTourStarted) await Clock.Delay(BetweenLooks, token: token);
        await Clock.Delay(BeforePath, token: token);
        DirectionIndicator.ShowDirectionIndicator(Global.guidingSplineManager.Target);
    }

    private static async Task PointToFirstObject(CancellationToken token)
    {
        if (Global.contentManager.currentScene?.objects.FirstOrDefault() is not { } record) return;
        if (await record.GetThumbnail() is not { } thumbnail) return;
        var last = await Global.arSceneManager.FindFirstObjectInSceneAsync(token);
        await Clock.Delay(BeforeObject, token: token);
        // They arrive in any order; the arrow must lead to what its picture shows.
        var item = last.OrNull()?.Parent?.FindNode(record.objectID);
        // What is marked as a target is still to be found, and the arrow belongs to it.
        if (last.OrNull()?.Parent?.Find<ForceIndicatorTarget>(includeInactive: true) is not null) return;
        if (!item.Exists() || Global.contentManager.currentStation is { IsAllAround: true }) return;
        var others = item.Parent!.Children.Where(other => other != item && other.Tag == ARSceneManager.ObjectTag);
        DirectionIndicator.ShowDirectionIndicator(item, thumbnail, others);
    }

    private static void Hide() => DirectionIndicator.HideDirectionIndicator();
}
