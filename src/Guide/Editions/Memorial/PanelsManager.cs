using System.Numerics;
using Lumavo.AR;

namespace Lumavo.General;

/// <summary>The memorial: a stone in a street that has grown dark, and a candle that the visitor may light there.</summary>
[Content("PanelsManager")]
public sealed partial class PanelsManager : Component
{
    private const float Darkness = 2.3f, NightfallSeconds = 3, DawnSeconds = 1;

    /// <summary>Before the view, a little below its middle.</summary>
    private static readonly Vector3 InHand = new(0, -0.06f, 0.65f), InHandScale = new(0.35f, 0.25f, 0.35f);

    private static readonly string[] CustomTags = ["Fassade", CandleArea, "SwipeAudio", "Prev", Kerze, "PlayPause", "MenuPanel", "AudioClose", "Next"];

    private const string Kerze = "Kerze", CandleArea = "CandleArea";

    private FlutterManager? _flutterManager;
    private ARGroundShadowsManager? _arGroundShadowsManager;
    private Tween? _domeTween;
    private Routine? greetingRun;

    /// <summary>Set down since the last reset.</summary>
    private bool _isCandlePlaced;

    /// <summary>In the visitor's hand, or where it was set down.</summary>
    private Node? Candle;

    /// <summary>The visitor may light a candle now.</summary>
    [Setting] public Wired OnCandlePlacementStarted { get; set; } = new();

    /// <summary>It was set down.</summary>
    [Setting] public Wired OnCandlePlaced { get; set; } = new();

    private static Global Global => Global.Instance;

    private static ARCalibrationManager Calibration => Global.arCalibrationManager;

    /// <summary>The host remembers who has lit a candle here.</summary>
    private static bool HasLitBefore => DataConfig.main?.myglobalvariables.candlestatus == true;

    /// <summary>The memorial stands where it belongs.</summary>
    public void InstantiatePanels()
    {
        Logger.LogToConsole("panel instantiate started");
        OfferCandle(!HasLitBefore);
        Logger.LogToConsole("panel instantiate finished");
    }

    /// <summary>Nightfall, and the offer of a candle.</summary>
    public void ShowKerzeUI()
    {
        KerzeUI.Parent!.Active = true;
        OnCandlePlacementStarted.Raise();
        ShowResetButton(true);
        Darken(Darkness, NightfallSeconds, Ease.InOutSine);
        ShowPanels();
    }

    public void HideKerzeUI() => KerzeUI.Parent!.Active = false;

    /// <summary>As before any candle.</summary>
    public void Reset()
    {
        _isCandlePlaced = false;
        area.Enabled = true;
        greetingRun?.Stop();
        Darken(0, DawnSeconds, Ease.Default);
        hint.Active = false;
        greeting.Active = true;
        KerzeCanvas.Active = false;
        if (Candle.Exists()) Candle.Destroy();
        Candle = null;
        HideKerzeUI();
        HidePanels();
    }

    /// <summary>Takes a candle into the hand.</summary>
    public void PlaceCandle()
    {
        if (Candle.Exists() || Global.arSetupManager?.arCamera is not { } camera) return;
        hint.Active = true;
        greeting.Active = false;
        KerzeCanvas.Active = true;
        Candle = Instantiate(CandleTemplates.Own, Vector3.Zero, Quaternion.Identity);
        Candle.SetParent(camera.Node, keepWorldPose: false);
        (Candle.LocalPosition, Candle.LocalRotation, Candle.LocalScale) = (InHand, Quaternion.Identity, InHandScale);
        HideKerzeUI();
        ShowResetButton(false);
        UpdateMemorivaImage();
    }

    public static Node Instantiate(Template template, Vector3 position, Quaternion rotation)
    {
        var node = template.Create(setup: root => (root.LocalPosition, root.LocalRotation) = (position, rotation));
        SaveCustomTag(node);
        return node;
    }

    /// <summary>Lets everything below be found by its tag when it is tapped.</summary>
    public static void SaveCustomTag(Node parent)
    {
        if (CustomTags.Contains(parent.Tag))
        {
            Logger.LogToConsole(parent.Name);
            parent.GetOrAdd<GedenkTag>().text = parent.Tag;
        }
        foreach (var child in parent.Children) SaveCustomTag(child);
    }

    protected override void OnCreated()
    {
        Build();
        SaveCustomTag(Node);
        if (FlutterManager.CurrentMemorivaImageURL.Length > 0) UpdateMemorivaImage();
        else FlutterManager.OnMemorivaImageURLChanged += UpdateMemorivaImage;
    }

    protected override void OnStarted()
    {
        domeRenderer.Material!.Set(DomeAlpha, 0f);
        _flutterManager = FlutterManager.Instance;
        _arGroundShadowsManager = Scenes.Find<ARGroundShadowsManager>();
        Calibration.OnARChanged += Reset;
        Calibration.OnCalibrationSuccess += ShowKerzeUI;
        AppStatus.Instance!.OnARStateUpdated += OnARStateUpdated;
        Fingers.Down += OnFingerDown;
        FollowReading();
    }

    /// <summary>Scenes shrink while a place is sought for them, and this one stays at half its size; a memorial is as large as life all the time.</summary>
    protected override void OnLateUpdate()
    {
        float shrunk = Node.WorldScale.X / Global.objectsOrigin.LocalScale.X;
        if (shrunk > 0) memorial.LocalScale = new(1 / shrunk);
    }

    protected override void OnDestroyed()
    {
        _domeTween?.Kill();
        FlutterManager.OnMemorivaImageURLChanged -= UpdateMemorivaImage;
        Fingers.Down -= OnFingerDown;
        if (Candle.Exists()) Candle.Destroy();
        if (screen.Exists()) screen.Destroy();
        stonePicture?.Destroy();
        if (!Global.isInstantiated) return;
        Calibration.OnARChanged -= Reset;
        Calibration.OnCalibrationSuccess -= ShowKerzeUI;
        AppStatus.Instance!.OnARStateUpdated -= OnARStateUpdated;
        if (ParseLocalJsons.main is { } reading) reading.OnParsed -= TakeStone;
    }

    protected override void OnFocus(bool hasFocus)
    {
        if (!hasFocus) Reset();
    }

    /// <summary>The stone's data may still be on their way.</summary>
    private void FollowReading()
    {
        if (ParseLocalJsons.main is not { } reading) return;
        reading.objectToPlace = Node;
        reading.OnParsed += TakeStone;
        if (reading.IsDone && DataConfig.main is not null) TakeStone();
    }

    private void TakeStone()
    {
        if (!Candle.Exists()) OfferCandle(!HasLitBefore);
        portrait.Texture = DataConfig.main?.basicInfo.portraitTexture;
        FillPanels();
    }

    private void OnARStateUpdated(AppStatus.ARState old, AppStatus.ARState now)
    {
        if (now == AppStatus.ARState.init) Reset();
    }

    /// <summary>What hits a button of the screen is no tap on the scene; panels that stand in the scene shield nothing.</summary>
    private void OnFingerDown(Finger finger)
    {
        if (finger.Index != 0 || IsOverScreen(finger.Position) || Global.arSetupManager?.arCamera is not { } camera) return;
        if (Collisions.Nearest(finger.RayThrough(camera)) is not { } hit || hit.Node.Get<GedenkTag>() is not { } tag) return;
        Logger.LogToConsole(tag.text);
        if (tag.text == Kerze) PlaceCandle();
        else if (tag.text == CandleArea && Candle.Exists() && !_isCandlePlaced) SetDown(Candle, hit);
    }

    private static bool IsOverScreen(Vector2 place) => Pointer.HitTestAll(place).Exists(static node => OutermostCanvas(node).Kind != CanvasKind.World);

    private static Canvas OutermostCanvas(Node node)
    {
        var canvas = node.Above<Canvas>()!;
        while (canvas.Node.Parent?.Above<Canvas>() is { } outer) canvas = outer;
        return canvas;
    }

    private void SetDown(Node candle, RayHit place)
    {
        hint.Active = false;
        greetingRun = StartRoutine(ActivateBackPanel());
        candle.SetParent(CandlesContainer, keepWorldPose: true);
        float ground = _arGroundShadowsManager.OrNull()?.Node.Position.Y ?? place.Point.Y;
        var glide = candle.Get<MoveTowards>()!;
        glide.ToPos = place.Point with { Y = ground };
        glide.Enabled = candle.Children[0].Active = true;
        area.Enabled = false;
        OfferCandle(false);
        UpdateMemorivaImage();
        _flutterManager?.OnAddCounterClicked();
        _isCandlePlaced = true;
        // Whoever comes back to this stone before the next one finds the button as they left it.
        if (DataConfig.main is { } stone) stone.myglobalvariables.candlestatus = true;
        OnCandlePlaced.Raise();
    }

    private void Darken(float alpha, float seconds, Ease ease)
    {
        _domeTween?.Kill();
        _domeTween = domeRenderer.Material!.FloatTo(DomeAlpha, alpha, seconds).Eased(ease);
    }

    private static void ShowResetButton(bool show)
    {
        if (Global.resetHomeModeButton.Exists()) Global.resetHomeModeButton.Active = show;
    }
}
