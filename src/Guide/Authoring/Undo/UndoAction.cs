namespace Lumavo.UI.GuideMode.UndoRedo;

/// <summary>Kinds of steps; the numbers travel.</summary>
public enum ActionType
{
    UndoAction = 0, CameraAdjustment = 1, ObjectSelectAction = 2, ObjectCreateAction = 3, ObjectRemoveAction = 4,
    ObjectTranslateAction = 5, ObjectPickupAction = 6, ObjectDropAction = 7,
}

/// <summary>
/// One step of an author's work, which can be taken back and done again. It changes the tour's record first; what stands in
/// the place follows as soon as it is there.
/// </summary>
public abstract class UndoAction
{
    protected static Global Global => Global.Instance;

    protected static ObjectManipulation Hand => Global.objectManipulation;

    internal abstract ActionType Type { get; }

    /// <summary>What the step needs to know, as it travels.</summary>
    internal abstract object Values { get; }

    /// <summary>How it was before, for steps that have to remember it.</summary>
    internal virtual object? Before => null;

    /// <summary>A peer may send anything.</summary>
    internal abstract bool IsSound { get; }

    public abstract void Redo();

    public abstract void Undo();

    /// <summary>Another device's step. Nothing comes into this device's hand, nor into its own unsent work.</summary>
    internal void Follow(bool isUndo)
    {
        if (isUndo) FollowUndo();
        else FollowRedo();
        Global.databaseManager.KeepFollowedStep();
    }

    protected virtual void FollowRedo() => Redo();

    protected virtual void FollowUndo() => Undo();
}
