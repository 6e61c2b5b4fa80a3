/*
 * Undoes and redoes a colour change by handing the old or new value to the camera adjustment
 * controller. Undo and Redo then run further steps of the shared history, while the Follow methods
 * apply this value alone.
 */
namespace Lumavo.UI.GuideMode.UndoRedo;

/// <summary>The camera's picture got another colour value. The last one of several takes the others along.</summary>
public sealed class CameraAdjustmentUndoAction(CameraAdjustmentProperty newValue, CameraAdjustmentProperty previous) : UndoAction
{
    public CameraAdjustmentUndoAction() : this(new(), new()) { }

    /// <summary>
    /// Cloned, so the step doesn't hold the caller's own object.
    /// </summary>
    public CameraAdjustmentProperty actionValues { get; } = newValue.Clone();

    public CameraAdjustmentProperty previousValues { get; } = previous.Clone();

    internal override ActionType Type => ActionType.CameraAdjustment;

    internal override object Values => actionValues;

    internal override object Before => previousValues;

    /// <summary>
    /// One and the same entry of the neutral preset must accept both values.
    /// </summary>
    internal override bool IsSound =>
        CameraAdjustment.GetNeutralPreset().properties!.Exists(known => known.IsSoundOther(actionValues) && known.IsSoundOther(previousValues));

    private static CameraAdjustmentController Colours => Global.cameraAdjustmentController;

    private static UndoRedoStack History => UndoRedoController.Instance!.undoRedoStack;

    public override void Redo()
    {
        FollowRedo();
        // Runs on top of this step: with a count of 2, one call redoes three steps; with 0, just
        // this one.
        for (int i = 0; i < actionValues.numberOfPropertiesInPreset; i++) History.Redo();
    }

    public override void Undo()
    {
        FollowUndo();
        for (int i = 0; i < actionValues.numberOfPropertiesInPreset; i++) History.Undo();
    }

    /// <summary>Each of several steps comes by itself.</summary>
    protected override void FollowRedo() => Colours.TakeProperty(actionValues);

    protected override void FollowUndo() => Colours.TakeProperty(previousValues);
}
