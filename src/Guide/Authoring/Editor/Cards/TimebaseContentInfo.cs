namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>
/// A card that stands for a thing, a scene or a place. A tap opens what has an editor of its own; held for a second, or taken by
/// its grip, the card rises to be moved, changed or thrown away.
/// </summary>
public sealed partial class TimebaseContentInfo : Component, IUiComponent, IPointerDown, IPointerUp
{
    private const double HoldSeconds = 1, TapSeconds = 0.3;

    /// <summary>Of the list, in units a second.</summary>
    private const float Moving = 0.1f;

    private double pressedAt;
    private bool isPressed;

    /// <summary>The card stands for one of these.</summary>
    public SceneObjectRecord? objectRecord { get; private set; }
    public SceneRecord? sceneRecord { get; private set; }
    public StationRecord? stationRecord { get; private set; }

    public bool isPoppedOut { get; private set; }

    public event Action<TimebaseContentInfo>? OnPopOut, OnPopIn, OnClick;

    private static Global Global => Global.Instance;

    private AbstractOrganizer? Page => field ??= Node.Above<AbstractOrganizer>();

    private ScrollView? List => field ??= Node.Above<ScrollView>();

    public void Initialize(SceneObjectRecord record) => objectRecord = record;

    public void Initialize(SceneRecord record) => sceneRecord = record;

    public void Initialize(StationRecord record) => stationRecord = record;

    public void PopOut()
    {
        if (isPoppedOut) return;
        isPoppedOut = true;
        Rise();
        OnPopOut.Raise(this);
        // The card that made room has said that none is up.
        if (Page is { } page) page.isPoppedOut = true;
    }

    public void PopIn()
    {
        if (!isPoppedOut) return;
        isPoppedOut = false;
        if (Page is { } page) page.isPoppedOut = false;
        Sink();
        OnPopIn.Raise(this);
    }

    public void OnPointerDown(PointerEvent press) => (isPressed, pressedAt) = (true, Clock.RealTime);

    public void OnPointerUp(PointerEvent release)
    {
        // Held for a second it has risen already, and a press that moves the list means nothing else.
        if (!isPressed || IsScrolling()) return;
        isPressed = false;
        bool isTap = Clock.RealTime - pressedAt < TapSeconds;
        if (isTap && Page is not { isPoppedOut: true }) ScrollToTimebaseEntry();
        else OnClick.Raise(this);
    }

    public bool IsScrolling() => List is { } list && (list.IsHeld || list.Velocity.Length() > Moving);

    /// <summary>Opens the editor of what the card stands for. A thing has none.</summary>
    public void ScrollToTimebaseEntry()
    {
        if (sceneRecord is { } scene) Global.sceneOrganizer.OpenDetailViewForScene(Page!, scene, Global.uiManager.CurrentStackedView);
        if (stationRecord is not { } station) return;
        Global.timebaseManager.GoToStationsScreen();
        Global.stationOrganizer.ScrollTo(item => item.station.Equals(station));
    }

    protected override void OnUpdate()
    {
        if (!isPressed) return;
        if (IsScrolling()) isPressed = false;
        else if (Clock.RealTime - pressedAt > HoldSeconds) TurnUp();
    }

    protected override void OnDisabled() => isPressed = false;

    private void TurnUp()
    {
        isPressed = false;
        if (isPoppedOut) PopIn();
        else PopOut();
    }
}
