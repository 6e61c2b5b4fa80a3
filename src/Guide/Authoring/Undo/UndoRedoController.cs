namespace Lumavo.UI.GuideMode;

/// <summary>Holds the author's history, and steps through it. It belongs to one scene of one tour, and outlives the camera view.</summary>
public sealed class UndoRedoController : Singleton<UndoRedoController>
{
    private string? sceneId;

    public UndoRedoStack undoRedoStack { get; } = new();

    public int undoCount => undoRedoStack._Undo.Count;

    public int redoCount => undoRedoStack._Redo.Count;

    private static Global Global => Global.Instance;

    private static string? CurrentScene => Global.contentManager.currentScene?.sceneID;

    protected override void OnStarted()
    {
        base.OnStarted();
        undoRedoStack.onStackValueChanged += (_, _) => sceneId = CurrentScene;
        Global.contentManager.OnCurrentSceneChanged += FollowScene;
        Global.databaseManager.OnDatabaseChanged += undoRedoStack.Reset;
        // The next one may get its number.
        Global.databaseManager.OnSceneRemoved += undoRedoStack.Reset;
    }

    protected override void OnUpdate()
    {
        // Nobody takes back what can't be seen.
        if (!EditToolbar.IsShown() || TimebaseManager.IsShown() || Global.genericPopup.currentlyActive) return;
        if (!Keys.IsHeld(Key.Control) || !Keys.Use(Key.Z)) return;
        if (Keys.IsHeld(Key.Shift)) OnRedoButton();
        else OnUndoButton();
    }

    public void OnUndoButton()
    {
        var hand = Global.objectManipulation;
        hand.FinishGesture();
        if (hand.pickedUpObject && Global.arSceneManager.pickedupObjectIsTemporary) hand.DiscardPickedupObject();
        else Step(undoRedoStack.Undo, undoCount);
    }

    public void OnRedoButton()
    {
        Global.objectManipulation.FinishGesture();
        Step(undoRedoStack.Redo, redoCount);
    }

    private static void Step(Action step, int count)
    {
        if (count == 0) return;
        step();
        Global.databaseManager.KeepEdit();
    }

    /// <summary>Whoever comes back to the same scene can still take back what they did there.</summary>
    private void FollowScene()
    {
        if (CurrentScene != sceneId) undoRedoStack.Reset();
    }
}
