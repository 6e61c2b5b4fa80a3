/*
 * Half a second after enabling or a reset, Connect collects the pieces of the current scene and
 * listens to the distance triggers on their nodes. A trigger that reports leads to Gather, which
 * stops it, sends its piece to this node and raises the progress. Disconnect takes the handlers
 * off and empties MovingContent, which must be empty before Connect gathers again.
 */
namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Gathers everything in the scene that can move: whatever the visitor comes near flies to its node.</summary>
[Content("ContentMovementMasterController")]
public class ContentMovementMasterController : Component, IInteractivePrefab
{
    private const double SecondsToConnect = 0.5;

    [Setting] public ContentProgressEvent onContentConnected = new(), onContentProgressChanged = new(), onAllMoved = new();

    private ContentMoveBehaviour[] MovingContent = [];
    private int contentAmount, executedContent;
    private Timer? connecting;

    public virtual void PreparePrefab() { }

    [Operation]
    public virtual void ResetPrefab()
    {
        Disconnect();
        StartPrefab();
    }

    [Operation]
    public virtual void StartPrefab()
    {
        // Several calls within the delay end in a single Connect, counted from the last one.
        connecting?.Abort();
        connecting = Timers.After(SecondsToConnect, Connect);
    }

    protected override void OnEnabled() => StartPrefab();

    protected override void OnDisabled()
    {
        connecting?.Abort();
        Disconnect();
    }

    private void Connect()
    {
        // A filled list means that the handlers are already on; a second pass would add them
        // twice. Without a scene, nothing is tried again until the next StartPrefab.
        if (MovingContent.Length > 0 || Global.Instance.arSceneManager.currentARSceneGO is not { IsDestroyed: false } scene) return;
        MovingContent = [.. scene.FindAll<ContentMoveBehaviour>()];
        (executedContent, contentAmount) = (0, MovingContent.Length);
        foreach (var piece in MovingContent)
            if (piece.Node.Get<ContentTriggeredByDistance>() is { } trigger) trigger.onStayInRange += Gather;
        onContentProgressChanged.Raise(0);
        onContentConnected.Raise(contentAmount);
    }

    private void Disconnect()
    {
        foreach (var piece in MovingContent)
            if (piece.Exists() && piece.Node.Get<ContentTriggeredByDistance>() is { } trigger) trigger.onStayInRange -= Gather;
        MovingContent = [];
    }

    private void Gather(Node node)
    {
        if (Array.Find(MovingContent, piece => piece.Exists() && piece.Node == node) is not { } piece) return;
        var trigger = node.Get<ContentTriggeredByDistance>()!;
        trigger.onStayInRange -= Gather;
        trigger.StopPrefab();
        piece.MoveToTransform(Node);
        executedContent++;
        // The cast keeps the fraction: the second of four pieces gives 0.5, where whole numbers
        // would give 0.
        onContentProgressChanged.Raise((float)executedContent / contentAmount);
        if (executedContent == contentAmount) onAllMoved.Raise(1);
    }
}
