/*
 * Keeps an author's history as two stacks between which steps move. Record puts a new step on the
 * undo side, while Undo and Redo share Step, which pops from one side, replays and pushes on the
 * other. Listeners get both counts after each change, and only then is the step sent to the group;
 * a Reset is not sent.
 */
namespace Lumavo.UI.GuideMode.UndoRedo;

public delegate void UndoRedoDelegate(int undoStackCount, int redoStackCount);

/// <summary>What an author did, to be taken back and done again. The devices of a group follow each step.</summary>
public sealed class UndoRedoStack
{
    private const float GroupDelay = 0.6f;

    public readonly Stack<UndoAction> _Undo = [], _Redo = [];

    /// <summary>After every change.</summary>
    public UndoRedoDelegate? onStackValueChanged;

    /// <summary>On while steps are done again: they are known already.</summary>
    public bool disableRecordingUndo;

    public void Reset()
    {
        _Undo.Clear();
        _Redo.Clear();
        Report();
    }

    public void Record(UndoAction action)
    {
        if (disableRecordingUndo) return;
        _Undo.Push(action);
        // The steps taken back earlier assumed a state that the new step has just changed.
        _Redo.Clear();
        Report();
        Tell(TourCommandType.syncDoCommand, action);
    }

    public void Undo() => Step(_Undo, _Redo, TourCommandType.syncUndoCommand, static action => action.Undo());

    /// <summary>
    /// A step done again travels under the same command as a newly recorded one.
    /// </summary>
    public void Redo() => Step(_Redo, _Undo, TourCommandType.syncDoCommand, static action => action.Redo());

    private void Step(Stack<UndoAction> from, Stack<UndoAction> to, TourCommandType command, Action<UndoAction> replay)
    {
        if (!from.TryPop(out var action)) return;
        // The former value comes back, not simply false, so recording stays off for a caller who
        // had switched it off already.
        bool wasDisabled = disableRecordingUndo;
        disableRecordingUndo = true;
        try { replay(action); }
        finally { disableRecordingUndo = wasDisabled; }
        to.Push(action);
        Report();
        Tell(command, action);
    }

    private void Report() => onStackValueChanged?.Invoke(_Undo.Count, _Redo.Count);

    private static void Tell(TourCommandType command, UndoAction action) =>
        MultipeerManager.Instance?.SendSyncedCommand(command, new(undoActionParam: action), GroupDelay, dontRunOnSelf: true);
}
