/*
 * Undo steps for where a thing stands: moving it, picking it up and putting it down. PlaceAction
 * finds the thing by name and kind and writes a stored pose to it. Poses are whole values, not
 * differences, so repeating a step leads to the same place. Picking up and putting down mirror
 * each other: undoing one does what redoing the other does. Their Follow methods set the pose at
 * most, and leave picking up and dropping out.
 */
namespace Lumavo.UI.GuideMode.UndoRedo;

/// <summary>A step that leaves a thing somewhere.</summary>
public abstract class PlaceAction(ObjectManipulationValues values) : UndoAction
{
    /// <summary>
    /// Kept as passed in, not cloned, so a caller who changes the object later changes this step
    /// too.
    /// </summary>
    public ObjectManipulationValues actionValues { get; } = values;

    internal override object Values => actionValues;

    internal override bool IsSound => actionValues.IsSound && Enum.IsDefined(actionValues.objectType);

    /// <summary>Puts the thing that this step names there.</summary>
    protected void PlaceAt(ObjectManipulationValues place)
    {
        // Name and kind come from actionValues even when the pose is the previous one.
        EditedThings.Place(actionValues.gameObjectName, actionValues.objectType, place);
        Hand.SaveLastValues();
    }

    /// <summary>None while it still loads, or AR is off.</summary>
    protected Node? Thing => EditedThings.Find(actionValues.gameObjectName, actionValues.objectType);
}

/// <summary>A thing was moved, turned or sized.</summary>
public sealed class ObjectTranslateAction(ObjectManipulationValues newValues, ObjectManipulationValues previous) : PlaceAction(newValues)
{
    public ObjectTranslateAction() : this(new(), new()) { }

    public ObjectManipulationValues previousValues { get; } = previous;

    internal override ActionType Type => ActionType.ObjectTranslateAction;

    internal override object Before => previousValues;

    /// <summary>
    /// The previous values need only finite numbers, as their name and kind aren't used for
    /// placing.
    /// </summary>
    internal override bool IsSound => base.IsSound && previousValues.IsSound;

    public override void Redo() => PlaceAt(actionValues);

    public override void Undo() => PlaceAt(previousValues);
}

/// <summary>A thing was taken up from where it stood.</summary>
public sealed class ObjectPickupAction(ObjectManipulationValues values) : PlaceAction(values)
{
    public ObjectPickupAction() : this(new()) { }

    internal override ActionType Type => ActionType.ObjectPickupAction;

    public override void Redo()
    {
        // Without the right to edit, or with no node found, nothing happens.
        if (UserManager.CurrentPersona.Can(Access.EditTools) && Thing is { } thing) Global.arSceneManager.PickupObject(thing, keepRotation: true);
    }

    public override void Undo()
    {
        // The hand lets go first, so the pose is written to a thing that is no longer held.
        Hand.DropAndDeselect();
        PlaceAt(actionValues);
    }

    /// <summary>
    /// Being picked up gives the thing no new resting place, so there is no pose to follow.
    /// </summary>
    protected override void FollowRedo() { }

    protected override void FollowUndo() => PlaceAt(actionValues);
}

/// <summary>A thing was put down.</summary>
public sealed class ObjectDropAction(ObjectManipulationValues values) : PlaceAction(values)
{
    public ObjectDropAction() : this(new()) { }

    internal override ActionType Type => ActionType.ObjectDropAction;

    public override void Redo()
    {
        // Let go before placing, so the thing ends at the stored pose and not where the hand had
        // it.
        Hand.DropAndDeselect();
        PlaceAt(actionValues);
    }

    public override void Undo()
    {
        if (UserManager.CurrentPersona.Can(Access.EditTools) && Thing is { } thing) Global.arSceneManager.PickupObject(thing, keepRotation: true);
    }

    protected override void FollowRedo() => PlaceAt(actionValues);

    protected override void FollowUndo() { }
}
