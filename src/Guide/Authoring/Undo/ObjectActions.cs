namespace Lumavo.UI.GuideMode.UndoRedo;

/// <summary>A step by which a scene gets or loses an object.</summary>
public abstract class ObjectRemoveCreateActionBase(SceneObjectRecord record) : UndoAction
{
    /// <summary>Its place among the scene's objects.</summary>
    private int place = int.MaxValue;

    /// <summary>The scene's own record, not a copy.</summary>
    public SceneObjectRecord actionValues { get; } = record;

    internal override object Values => actionValues;

    internal override bool IsSound => actionValues.objectID.Length > 0 && ObjectManipulationValues.Of(actionValues).IsSound;

    private static SceneRecord? CurrentScene => Global.contentManager.currentScene;

    protected void CreateAction()
    {
        if (CurrentScene is not { } scene || EditedThings.FindObject(actionValues.objectID) != null) return;
        scene.objects.Insert(Math.Min(place, scene.objects.Count), actionValues);
        Global.poiPanel.Refresh();
        ShowAgain(scene).Forget();
    }

    protected void RemoveAction()
    {
        if (EditedThings.FindObject(actionValues.objectID) is not { } known
            || Global.databaseManager.scenes.Find(scene => scene.objects.Contains(known)) is not { } owner)
        {
            Logger.LogToUI(Logger.LogType.Logic, $"Error while trying undo/redo: Can't remove object {actionValues.objectID}, was not found");
            return;
        }
        place = owner.objects.IndexOf(known);
        owner.objects.RemoveAt(place);
        EditedThings.TakeAway(known);
        if (owner.objects.Count == 0) DirectionIndicator.HideDirectionIndicator();
        Global.poiPanel.Refresh();
    }

    /// <summary>It may be gone again, or have come by another way, when it has loaded.</summary>
    private async Task ShowAgain(SceneRecord scene)
    {
        if (await Global.arSceneManager.PlaceSceneObject(actionValues) is not { } node) return;
        bool isTwice = node.Parent!.Children.Any(other => other != node && other.Name == node.Name);
        if (isTwice || !scene.objects.Contains(actionValues)) node.DestroyNow();
        else if (EditToolbar.IsShown() && Hand is { selectedObject: null }) Hand.Select(node);
    }
}

/// <summary>A new object was put into the scene.</summary>
public sealed class ObjectCreateAction(SceneObjectRecord record) : ObjectRemoveCreateActionBase(record)
{
    public ObjectCreateAction() : this(new()) { }

    internal override ActionType Type => ActionType.ObjectCreateAction;

    public override void Redo() => CreateAction();

    public override void Undo() => RemoveAction();
}

/// <summary>An object was taken out of the scene.</summary>
public sealed class ObjectRemoveAction(SceneObjectRecord record) : ObjectRemoveCreateActionBase(record)
{
    public ObjectRemoveAction() : this(new()) { }

    internal override ActionType Type => ActionType.ObjectRemoveAction;

    public override void Redo() => RemoveAction();

    public override void Undo() => CreateAction();
}
