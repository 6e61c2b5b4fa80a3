using System.Numerics;

namespace Lumavo.Map;

/// <summary>Moves the map with the fingers: one pans and flings, two zoom, turn and take it along, a double tap and the wheel zoom too.</summary>
public sealed class MapCameraMovementController(MapRenderer _mapManager) : Component
{
    private const float PinchFactor = 0.01f, DoubleTapZoom = 1.5f, DoubleTapTime = 0.3f, RestTime = 0.1f, WidestTap = 20;

    /// <summary>Seconds in which a zoom by tap or wheel has gone most of its way.</summary>
    private const float ZoomGlide = 0.07f;

    /// <summary>Seconds in which most of the way back to north is gone, and the degrees that nobody means.</summary>
    private const float TurnGlide = 0.08f, NearlyNorth = 8;

    private readonly float _zoomSpeed = 0.3f;
    private readonly List<Finger> touching = [], counted = [];
    private readonly MapFling fling = new();
    private readonly FingerPair pair = new();

    private Vector3 _origin;
    private bool _shouldDrag, didHaveZeroTouches = true, _dragStarted;
    private double lastTapTime = double.NegativeInfinity;
    private int doubletapCount;
    private Timer? resetMapMovingRun;

    private bool turnsNorth;
    private float zoomLeft;
    private Vector3 zoomPivot;

    public event Action? OnMapZoomChanged, OnMapPanChanged;

    /// <summary>A finger has taken the map elsewhere; its mere touch doesn't count.</summary>
    public event Action? OnMapDragged;

    /// <summary>Answers where the map may look instead of there, coming from the first place; none lets it go anywhere.</summary>
    public Func<MapPoint, MapPoint, MapPoint>? Held { get; set; }

    /// <summary>Switched off while the map is hidden.</summary>
    public bool isMovementEnabled = true;

    public bool isMapMoving { get; private set; }

    private static ProjectConfiguration Settings => Global.Instance.settings;

    private Camera Eye => _mapManager.Camera;

    private bool IsActive =>
        _mapManager.IsInitialized && isMovementEnabled && AppStatus.Instance?.appUIState == AppStatus.AppUIState.map;

    protected override void OnEnabled()
    {
        Fingers.Down += OnFingerDown;
        Fingers.Up += OnFingerUp;
    }

    protected override void OnDisabled()
    {
        Fingers.Down -= OnFingerDown;
        Fingers.Up -= OnFingerUp;
    }

    protected override void OnUpdate()
    {
        if (!IsActive)
        {
            Rest();
            return;
        }
        CountFingers();
        if (touching.Count == 0) didHaveZeroTouches = true;
        if (_dragStarted) HandleTouch();
        else
        {
            _shouldDrag = false;
            Fling();
        }
        TurnWheel();
        Zoom();
        GoOnTurning();
    }

    /// <summary>Puts north back at the top.</summary>
    public void TurnNorth() => turnsNorth = true;

    /// <summary>Zooms about a point of the screen, whose z is its distance from the camera; the place below it stays there.</summary>
    public void ZoomMap(float zoomFactor, Vector3 mousePosition)
    {
        if (!UserManager.CurrentPersona.Can(Access.Map)) return;
        float before = _mapManager.Zoom;
        float newZoom = Math.Max(Math.Min(before + _zoomSpeed * zoomFactor, Settings.maxMapZoom), Settings.minMapZoom);
        var pivot = Eye.ScreenToWorld(mousePosition);
        var place = _mapManager.ToMap(pivot);
        _mapManager.SetView(_mapManager.Centre, newZoom);
        if (newZoom < Settings.minMapZoom || newZoom >= Settings.maxMapZoom || newZoom == before) return;

        isMapMoving = true;
        resetMapMovingRun?.Abort();
        resetMapMovingRun = Timers.After(RestTime, () => isMapMoving = _dragStarted);
        _mapManager.SetView(_mapManager.Centre + place - _mapManager.ToMap(pivot), newZoom);
        OnMapZoomChanged.Raise();
        OnMapPanChanged.Raise();
    }

    /// <summary>Stops what still glides.</summary>
    public void Rest()
    {
        _dragStarted = _shouldDrag = false;
        pair.Part();
        zoomLeft = 0;
        fling.Stop();
    }

    private void OnFingerDown(Finger finger)
    {
        CountFingers();
        fling.Stop();
        if (!_dragStarted && touching.Count > 0 && AppStatus.Instance?.appUIState == AppStatus.AppUIState.map) _dragStarted = true;
    }

    private void OnFingerUp(Finger finger)
    {
        CountFingers();
        // The finger of a quick second swipe is no second tap.
        if (Vector2.Distance(finger.Start, finger.Position) > WidestTap) lastTapTime = double.NegativeInfinity;
        if (counted.Count == 1 && counted[0] == finger)
        {
            isMapMoving = false;
            if (_shouldDrag) fling.Start();
        }
        if (pair.Part() && Math.Abs(_mapManager.Bearing) < NearlyNorth) TurnNorth();
        _dragStarted = false;
    }

    private void CountFingers()
    {
        counted.Clear();
        touching.Clear();
        foreach (var finger in Fingers.All)
        {
            if (finger.BeganOverUi) continue;
            counted.Add(finger);
            if (!finger.IsOverUi) touching.Add(finger);
        }
    }

    private void HandleTouch()
    {
        if (touching.Count == 2)
        {
            didHaveZeroTouches = _shouldDrag = false;
            Vector2 a = touching[0].Position, b = touching[1].Position;
            float growth = Vector2.Distance(a, b) - Vector2.Distance(a - touching[0].Delta, b - touching[1].Delta);
            if (growth != 0) ZoomMap(PinchFactor * growth, At((a + b) / 2));
            if (pair.Follow(touching)) TakeAlong((a + b) / 2);
        }
        else if (touching.Count == 1 && didHaveZeroTouches)
        {
            Pan(touching[0]);
            HandleDoubleTap(touching[0]);
        }
    }

    /// <summary>The place between two fingers goes and turns with them.</summary>
    private void TakeAlong(Vector2 middle)
    {
        if (pair.Way != Vector2.Zero) Move(Eye.ScreenToWorld(At(middle - pair.Way)) - Eye.ScreenToWorld(At(middle)));
        if (pair.Turn == 0) return;
        turnsNorth = false;
        var pivot = Eye.ScreenToWorld(At(middle));
        var place = _mapManager.ToMap(pivot);
        _mapManager.Turn(_mapManager.Bearing + pair.Turn);
        _mapManager.SetView(_mapManager.Centre + place - _mapManager.ToMap(pivot), _mapManager.Zoom);
        OnMapPanChanged.Raise();
    }

    private void GoOnTurning()
    {
        if (!turnsNorth) return;
        float left = _mapManager.Bearing * MathF.Exp(-Clock.RealDelta / TurnGlide);
        turnsNorth = Math.Abs(left) > 0.1f;
        _mapManager.Turn(turnsNorth ? left : 0);
    }

    private void Pan(Finger finger)
    {
        isMapMoving = true;
        if (counted.Count != 1)
        {
            _shouldDrag = false;
            return;
        }
        var touched = Eye.ScreenToWorld(At(finger.Position));
        if (!_shouldDrag)
        {
            _shouldDrag = true;
            _origin = touched;
            fling.Begin();
        }
        var offset = _origin - touched;
        fling.Follow(offset);
        _origin = touched;
        Move(offset);
    }

    private void Fling()
    {
        if (fling.Step() is { } offset) Move(offset);
    }

    private void Move(Vector3 offset)
    {
        if (offset.X != 0 || offset.Z != 0)
        {
            OnMapDragged.Raise();
            var wanted = _mapManager.Centre + _mapManager.WayOf(offset);
            _mapManager.SetView(Held?.Invoke(_mapManager.Centre, wanted) ?? wanted, _mapManager.Zoom);
        }
        OnMapPanChanged.Raise();
    }

    private void HandleDoubleTap(Finger finger)
    {
        if (finger.Phase != FingerPhase.Began)
        {
            doubletapCount = 0;
            return;
        }
        doubletapCount = Clock.RealTime - lastTapTime < DoubleTapTime ? doubletapCount + 1 : 0;
        lastTapTime = Clock.RealTime;
        if (doubletapCount != 1) return;
        doubletapCount = 0;
        GlideZoom(DoubleTapZoom, At(finger.Position));
    }

    /// <summary>Over a panel or another view the wheel isn't meant for the map.</summary>
    private void TurnWheel()
    {
        float scroll = InputHelpers.GetMouseScrollDelta();
        var place = InputHelpers.GetMouseOrTouchPosition();
        if (scroll != 0 && Pointer.HitTest(place) is null) GlideZoom(scroll, At(place));
    }

    private void GlideZoom(float factor, Vector3 pivot)
    {
        zoomLeft += factor;
        zoomPivot = pivot;
    }

    /// <summary>Zooms by steps too large for one frame come smoothly.</summary>
    private void Zoom()
    {
        if (zoomLeft == 0) return;
        float step = Math.Abs(zoomLeft) < 0.01f ? zoomLeft : zoomLeft * (1 - MathF.Exp(-Clock.RealDelta / ZoomGlide));
        zoomLeft -= step;
        ZoomMap(step, zoomPivot);
    }

    /// <summary>A point of the screen at the depth of the map.</summary>
    private Vector3 At(Vector2 screen) => new(screen, Eye.Node.LocalPosition.Y);
}
