namespace Lumavo.UI.GuideMode;

/// <summary>Knows what an author has picked, and lets fingers move, turn and size it. What they leave behind is stored at once.</summary>
public sealed partial class ObjectManipulation : Component
{
    /// <summary>Seconds after which a wheel that rests has done one thing.</summary>
    private const double WheelRest = 0.5;

    public event Action? OnObjectSelected, OnObjectDeselected, OnObjectDropped;

    /// <summary>Something is about to leave the scene.</summary>
    public Action<Node>? OnBeforeRemoveObject;

    private ObjectManipulationValues lastValues = new();
    private double? wheelRestsAt;

    /// <summary>Taps pick things.</summary>
    public bool isObjectManipulationEnabled { get; private set; }

    public SceneObjectType selectedObjectType { get; private set; } = SceneObjectType.Object;

    public Node? selectedObject
    {
        get => field.OrNull();
        set
        {
            if (ReferenceEquals(field, value)) return;
            field = value;
            (value is null ? OnObjectDeselected : OnObjectSelected).Raise();
        }
    }

    private static Global Global => Global.Instance;

    private static ARSceneManager Scenes => Global.arSceneManager;

    private static UndoRedoStack? History => UndoRedoController.Instance?.undoRedoStack;

    protected override void OnCreated()
    {
        // Heard before AR begins anew for another tour.
        Global.databaseManager.OnDatabaseChanged += DiscardPickedupObject;
        App.Quitting += DropAndDeselect;
    }

    protected override void OnDestroyed() => App.Quitting -= DropAndDeselect;

    protected override void OnStarted()
    {
        Global.stationVisit.OnCloseAR += DropAndDeselect;
        Global.contentManager.OnCurrentSceneWillChange += DropAndDeselect;
    }

    protected override void OnUpdate()
    {
        if (pickedUpObject) Carry();
        if (Fingers.Wheel != 0 && selectedObject != null) wheelRestsAt = Clock.RealTime + WheelRest;
    }

    protected override void OnLateUpdate()
    {
        if (selectedObject is null || HasFingers() || wheelRestsAt > Clock.RealTime) return;
        if (isGestureOpen || wheelRestsAt != null) FinishGesture();
    }

    public void EnableManipulation()
    {
        if (isObjectManipulationEnabled) return;
        isObjectManipulationEnabled = true;
        Fingers.Tapped += OnTapped;
        Fingers.Up += OnFingerUp;
        Global.arCalibrationManager.EnablePlaneDetection();
    }

    public void DisableManipulation()
    {
        DropAndDeselect();
        if (!isObjectManipulationEnabled) return;
        isObjectManipulationEnabled = false;
        Fingers.Tapped -= OnTapped;
        Fingers.Up -= OnFingerUp;
        bool isFloorSought = Global.arCoachingOverlay.coachingIsActive || Global.contentManager.isCurrentStationUsingFreePlacement;
        if (!isFloorSought) Global.arCalibrationManager.DisablePlaneDetection(keepInited: true);
    }

    public void Select(Node node)
    {
        if (node == selectedObject || node == Global.objectsOrigin) return;
        LayDownTools();
        selectedObjectType = EditedThings.KindOf(node) ?? SceneObjectType.Object;
        selectedObject = node;
        if (Global.arCalibrationManager.IsCalibrated()) DirectionIndicator.ShowDirectionIndicator(node);
        Mark(node);
        SaveLastValues();
        TakeTools();
    }

    public void Deselect()
    {
        if (selectedObject is null) return;
        LayDownTools();
        selectedObject = null;
        DirectionIndicator.HideDirectionIndicator();
        Global.poiPanel.navigationStateLocked = false;
    }

    /// <summary>Removes the picked object from its scene.</summary>
    public void RemoveSelectedObject()
    {
        if (selectedObject is { } node && selectedObjectType == SceneObjectType.Object && EditedThings.FindObject(node.Name) is { } record) Remove(record);
    }

    /// <summary>Removes an object from the current scene. It can be had back.</summary>
    internal void Remove(SceneObjectRecord record)
    {
        FinishGesture();
        var removal = new ObjectRemoveAction(record);
        removal.Redo();
        History?.Record(removal);
        Global.databaseManager.KeepEdit();
    }

    /// <summary>Takes an object out of the place, without a word to its record.</summary>
    internal void TakeAway(Node node)
    {
        if (Scenes.currentlyPickedupGO == node)
        {
            LetGo();
            SaveLastValues();
        }
        if (selectedObject == node) Deselect();
        OnBeforeRemoveObject.Raise(node);
        node.DestroyNow();
    }

    /// <summary>What fingers or wheel have done since the last step becomes a step of its own, if it has changed anything.</summary>
    public void FinishGesture()
    {
        isGestureOpen = false;
        wheelRestsAt = null;
        if (pickedUpObject || selectedObject is not { } node) return;
        if (ObjectManipulationValues.Of(node).IsSamePlace(lastValues)) return;
        SaveChangesToObjectRecord();
        var now = ObjectManipulationValues.Of(node);
        History?.Record(new ObjectTranslateAction(now.Naming(node.Name, selectedObjectType), lastValues));
        lastValues = now;
    }

    /// <summary>From here the next gesture is measured.</summary>
    public void SaveLastValues()
    {
        if (selectedObject is { } node) lastValues = ObjectManipulationValues.Of(node);
    }

    /// <summary>Takes the pose of what is picked into the tour, and stores it.</summary>
    public void SaveChangesToObjectRecord()
    {
        if (selectedObject is not { } node) return;
        EditedThings.Write(node);
        Global.databaseManager.KeepEdit();
    }

    private bool isGestureOpen;

    private void OnFingerUp(Finger finger) => isGestureOpen |= !finger.BeganOverUi;

    private static bool HasFingers()
    {
        for (int i = 0; i < Fingers.All.Count; i++)
            if (Fingers.All[i] is { BeganOverUi: false, Phase: not FingerPhase.Ended }) return true;
        return false;
    }
}
