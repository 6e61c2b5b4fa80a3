using System.Numerics;

namespace Lumavo.AR.ObjectPrefabHelpers.ScavengerHunt;

/// <summary>
/// A hunt through a scene: pieces of a picture are hidden in it, and who has found them all is led to the picture itself.
/// </summary>
[Content("ScavengerHuntGameController")]
public sealed partial class ScavengerHuntGameController : Component, IInteractivePrefab
{
    private const float SecondsBeforeGame = 1, PrizeReachedWithin = 0.75f;

    /// <summary>Only authors at work see it.</summary>
    [Setting] public Node? editModeRepresentationObject;

    /// <summary>Seconds before the first start.</summary>
    [Setting] public float delayGameStart;

    /// <summary>The nearest thing of the scene within so many metres is the prize.</summary>
    [Setting] public float maxVistaReplaceDistance = 10;

    /// <summary>From so many pieces on, half of them stay away, others each time; below 0 they never do.</summary>
    [Setting] public int numberAtRandomizeSpawns = 8;

    /// <summary>Seconds without a find before steps show the way; a first hint comes after half of them.</summary>
    [Setting] public float helpCountdownInSecounds = 30;

    /// <summary>Metres to the nearest piece.</summary>
    [Setting] public float areaDistanceWarning = 15;

    [Setting] public string areaWarningMessageTerm = "";

    /// <summary>Steps that are laid on the floor towards the nearest piece.</summary>
    [Setting] public Node? visualGuideObject;

    [Setting] public bool openWebsiteAfterFinishCollecting = true, showWinWebsite = true;
    [Setting] public ContentNotificationTrigger? footprintHintNotification, directionHintNotification;

    /// <summary>The prize, if it isn't the nearest thing.</summary>
    [Setting] public Node? forceTargetNearbyObject;

    /// <summary>Plays against the clock.</summary>
    [Setting] public bool useCountdownTimer;

    [Setting] public float countdown = 60, eventBeforeCountdownEnded = 10;
    [Setting] public bool stopTimerAfterCountdown;
    [Setting] public bool enablePuzzleIconHelper = true, enableVignetteHelper = true, guideUserToTarget = true;
    [Setting] public bool _showTutorial = true;

    [Setting] public ContentProgressEvent onSpawnpointsFound = new(), onSpecialPuzzleFound = new(), onPuzzleStateChanged = new(),
        onCountdownBeforeEnded = new(), onCountdownTimerEnds = new(), onGameStart = new(), onGameEnd = new();

    /// <summary>The one that runs; others rest.</summary>
    private static ScavengerHuntGameController? _instance;

    private ScavengerHuntSpawnPoint[] _spawnPoints = [];
    private int _currentPlacedSpecialObject, _currentPlacedSpawnPoints, _currentFoundSpecialObject, _currentFoundPuzzles, _currentScore;
    private Node? _nearbyVistaObject;
    private float _initDelayForGameStart = -1;
    private Timer? leavingEditMode, delayedStart;

    static ScavengerHuntGameController() => Host.OnReset(() => _instance = null);

    private static Global Global => Global.Instance;

    private static Node? Scene => Global.arSceneManager.currentARSceneGO.OrNull();

    private static ScavengerHuntProgressbar _progressbar => Global.scavengerHuntProgressbar;

    /// <summary>The game of the current scene, if it has one.</summary>
    public static ScavengerHuntGameController? InScene() => Scene?.Find<ScavengerHuntGameController>();

    public void PreparePrefab() { }

    [Operation]
    public void StartGame()
    {
        delayedStart?.Abort();
        if (delayGameStart > 0)
        {
            GetAllSpawnPoints(allowRandomize: false, disableAll: true);
            delayedStart = Timers.After(delayGameStart, StartGame);
            (_initDelayForGameStart, delayGameStart) = (delayGameStart, -1);
            return;
        }
        ResetGame(restart: true);
        onGameStart.Raise(0);
    }

    [Operation]
    public void ResetGame(bool restart)
    {
        StopCounting();
        ResetTimer();
        _currentScore = 0;
        GetAllSpawnPoints(restart, disableAll: false);
        if (_nearbyVistaObject.Exists())
        {
            EndWayTo(_nearbyVistaObject);
            _nearbyVistaObject.Active = false;
        }
        if (!restart)
        {
            StopGame();
            return;
        }
        _progressbar.ResetUI();
        _progressbar.UpdateProgress(_currentFoundPuzzles, _currentPlacedSpawnPoints, 0);
        _progressbar.ResetAndShow(_showTutorial);
        if (Node.ActiveInTree) StartCounting();
    }

    [Operation]
    public void StopGame()
    {
        StopCounting();
        leavingEditMode?.Abort();
        delayedStart?.Abort();
        _progressbar.ResetAndHide();
        if (_initDelayForGameStart >= 0) delayGameStart = _initDelayForGameStart;
        _initDelayForGameStart = -1;
    }

    [Operation]
    public void DisablePuzzleSpawns() => GetAllSpawnPoints(allowRandomize: false, disableAll: true);

    /// <summary>A piece has come into the scene; the next game counts them all anew.</summary>
    public void OnSpawnPointPlaced(bool isSpecialObject)
    {
        if (isSpecialObject) onSpecialPuzzleFound.Raise(++_currentPlacedSpecialObject);
        else onSpawnpointsFound.Raise(++_currentPlacedSpawnPoints);
    }

    protected override void OnEnabled()
    {
        if (_instance.Exists()) return;
        _instance = this;
        EditToolbar.onShowToolbar += ShowEditMode;
        EditToolbar.onHideToolbar += LeaveEditMode;
        DirectionIndicator.HideDirectionIndicator();
        if (EditToolbar.IsShown())
        {
            ShowEditMode();
            return;
        }
        SetEditMark(false);
        HidePrize();
        leavingEditMode = Timers.After(SecondsBeforeGame, LeaveEditMode);
    }

    protected override void OnDisabled()
    {
        if (_instance != this) return;
        _instance = null;
        EditToolbar.onShowToolbar -= ShowEditMode;
        EditToolbar.onHideToolbar -= LeaveEditMode;
        if (!Global.isInstantiated) return;
        ResetGame(restart: false);
        ForgetPrize();
    }

    private void ShowEditMode()
    {
        leavingEditMode?.Abort();
        SetEditMark(true);
        ResetGame(restart: false);
        ForgetPrize();
    }

    private void LeaveEditMode()
    {
        SetEditMark(false);
        HidePrize();
        StartGame();
    }

    private void SetEditMark(bool show)
    {
        if (editModeRepresentationObject.Exists()) editModeRepresentationObject.Active = show;
    }

    /// <summary>What is to be won stays out of sight from the first moment.</summary>
    private void HidePrize()
    {
        if (_nearbyVistaObject.Exists() || (forceTargetNearbyObject.OrNull() ?? FindPrize()) is not { } prize) return;
        _nearbyVistaObject = prize;
        if (prize.Find<AbstractSceneObjectBehaviour>()?.ObjectRecord is { } record) prize.Add(new ForceIndicatorTarget()).Initialize(record).Forget();
        prize.Active = false;
    }

    private void ForgetPrize()
    {
        if (!_nearbyVistaObject.Exists()) return;
        _nearbyVistaObject.Active = true;
        _nearbyVistaObject.Get<ForceIndicatorTarget>()?.Destroy();
        _nearbyVistaObject = null;
    }

    /// <summary>Of equally near ones the last.</summary>
    private Node? FindPrize() => Scene?.Children
        .Where(child => child.Tag == ARSceneManager.ObjectTag && child.Name != ARSceneManager.SceneOriginName && !Node.IsInside(child)
            && child.Find<ScavengerHuntSpawnPoint>(includeInactive: true) is null && DistanceTo(child) <= maxVistaReplaceDistance)
        .Reverse().MinBy(DistanceTo);

    private float DistanceTo(Node thing) => Vector3.Distance(thing.Position, Node.Position);

    private void RevealPrize()
    {
        if (!_nearbyVistaObject.Exists()) return;
        DirectionIndicator.ShowDirectionIndicator(_nearbyVistaObject, _nearbyVistaObject.Find<SpriteRenderer>(includeInactive: true)?.Sprite?.Texture);
        _nearbyVistaObject.Active = true;
        // Hidden, it has missed how its scene appeared.
        _nearbyVistaObject.ShowWhole();
        foreach (var part in _nearbyVistaObject.FindAll<AbstractSceneObjectBehaviour>()) part.OnSceneActivated();
    }

    /// <summary>Arrow and path may lead elsewhere by now.</summary>
    private static void EndWayTo(Node prize)
    {
        if (Global.directionIndicator.GetCurrentTarget() == prize) DirectionIndicator.HideDirectionIndicator();
        if (Global.guidingSplineManager.LeadsTo(prize)) Global.guidingSplineManager.SetTarget(null, PrizeReachedWithin, null);
    }

    /// <summary>Renews every piece of the scene and counts them; half of many stay away.</summary>
    private void GetAllSpawnPoints(bool allowRandomize, bool disableAll)
    {
        if (Scene is not { } scene) return;
        _spawnPoints = [.. scene.FindAll<ScavengerHuntSpawnPoint>(includeInactive: true)];
        if (disableAll)
        {
            foreach (var piece in _spawnPoints) piece.Node.Active = false;
            return;
        }
        var picture = _nearbyVistaObject.OrNull()?.Find<SpriteRenderer>(includeInactive: true)?.Sprite?.Texture;
        foreach (var piece in _spawnPoints)
        {
            piece.Node.Active = true;
            if (!piece.isSpecialObject && picture != null && piece.Node.Find<SpriteRenderer>(includeInactive: true) != null) piece.SetMaterialTexture(picture);
            piece.SetScavengerHuntGameController(this);
        }
        var normal = _spawnPoints.Where(piece => !piece.isSpecialObject).ToList();
        int away = allowRandomize && numberAtRandomizeSpawns >= 0 && normal.Count >= numberAtRandomizeSpawns ? normal.Count / 2 : 0;
        foreach (var piece in normal.OrderBy(_ => Random.Shared.Next()).Take(away)) piece.Node.Active = false;
        (_currentPlacedSpawnPoints, _currentPlacedSpecialObject) = (normal.Count - away, _spawnPoints.Length - normal.Count);
        _currentFoundPuzzles = _currentFoundSpecialObject = 0;
        onSpawnpointsFound.Raise(_currentPlacedSpawnPoints);
    }
}
