namespace Lumavo.UI.GuideMode.EditTools;

/// <summary>A button of the toolbar that knows when it is of use.</summary>
public abstract class EditTool : Component, IUiComponent
{
    /// <summary>In a group that walks together, only once the tour has begun.</summary>
    public abstract bool onlyAvailableOnStationStarted { get; }

    public abstract bool onlyAvailableIfObjectSelected { get; }

    /// <summary>What it opens is there.</summary>
    internal virtual bool IsReady => true;
}

/// <summary>Opens the list of things that can be put into the scene.</summary>
public sealed class AddObjectTool : EditTool
{
    public override bool onlyAvailableOnStationStarted => false;
    public override bool onlyAvailableIfObjectSelected => false;

    internal override bool IsReady => Global.Instance.editToolbar.openObjects != null;
}

/// <summary>Opens the whole tour.</summary>
public sealed class TimebaseTool : EditTool
{
    public override bool onlyAvailableOnStationStarted => false;
    public override bool onlyAvailableIfObjectSelected => false;

    internal override bool IsReady => Global.Instance.editToolbar.openTour != null;
}

/// <summary>Folds the window with the colours of the camera's picture.</summary>
public sealed class CameraAdjustmentTool : EditTool
{
    public override bool onlyAvailableOnStationStarted => false;
    public override bool onlyAvailableIfObjectSelected => false;
}

/// <summary>Folds the window with the tools for what is picked.</summary>
public sealed class ObjectManipulationTool : EditTool
{
    public override bool onlyAvailableOnStationStarted => true;
    public override bool onlyAvailableIfObjectSelected => true;
}

/// <summary>Says whether taps pick things or whole scenes, and changes it.</summary>
public sealed class SelectionTool(ToolFace face) : EditTool
{
    public override bool onlyAvailableOnStationStarted => true;
    public override bool onlyAvailableIfObjectSelected => false;

    private static ObjectManipulation Hand => Global.Instance.objectManipulation;

    protected override void OnEnabled()
    {
        Hand.OnSelectionModeChanged += Show;
        Show();
    }

    protected override void OnDisabled() => Hand.OnSelectionModeChanged -= Show;

    private void Show()
    {
        face.Term = Hand.shouldSelectScene ? "AdminUI.SelectingScenes" : "AdminUI.SelectingObjects";
        face.Icon = Hand.shouldSelectScene ? "layers" : "mouse-pointer-2";
    }
}

/// <summary>Grey when there is nothing to take back, or to do again.</summary>
public sealed class UndoRedoTool(Button undoButton, Button redoButton) : EditTool
{
    public override bool onlyAvailableOnStationStarted => false;
    public override bool onlyAvailableIfObjectSelected => false;

    private static UndoRedoController? History => UndoRedoController.Instance;

    protected override void OnEnabled()
    {
        if (History is not { } history) return;
        history.undoRedoStack.onStackValueChanged += OnStackValueChanged;
        Global.Instance.objectManipulation.OnToolChanged += Show;
        Show();
    }

    protected override void OnDisabled()
    {
        if (History is not { } history) return;
        history.undoRedoStack.onStackValueChanged -= OnStackValueChanged;
        Global.Instance.objectManipulation.OnToolChanged -= Show;
    }

    private void OnStackValueChanged(int undoStackCount, int redoStackCount)
    {
        // A new thing in the hand can be given up, though it has left no step yet.
        undoButton.Interactable = undoStackCount > 0 || Global.Instance.objectManipulation.pickedUpObject;
        redoButton.Interactable = redoStackCount > 0;
    }

    private void Show() => OnStackValueChanged(History!.undoCount, History.redoCount);
}
