namespace Lumavo.General;

/// <summary>The memorial: a stone in a street that has grown dark, and a candle that the visitor may light there.</summary>
[Content("PanelsManager")]
public sealed partial class PanelsManager : Component
{
    private const float Darkness = 2.3f, NightfallSeconds = 3, DawnSeconds = 1;

    private FlutterManager? _flutterManager;
    private ARGroundShadowsManager? _arGroundShadowsManager;
    private Tween? _domeTween;
    private Routine? greetingRun;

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
        panels.Node.SetActiveSafe(true);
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
        panels.Node.SetActiveSafe(false);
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
        if (KerzeUI.ActiveInTree) LetStoneBeRead();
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
        var person = DataConfig.main!.basicInfo;
        brass.Name = person.stonename ?? "";
        ShowPerson(person);
        panels.Fill().Forget();
    }

    private void OnARStateUpdated(AppStatus.ARState old, AppStatus.ARState now)
    {
        if (now == AppStatus.ARState.init) Reset();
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
