namespace Lumavo.UI.GuideMode;

/// <summary>Finds what an edit names, in the place and in the tour, and keeps the two the same.</summary>
internal static class EditedThings
{
    /// <summary>MiB that the program takes without content.</summary>
    private const int MemoryOfProgram = 200;

    /// <summary>By kind.</summary>
    private static readonly string[] Tags = [ARSceneManager.SceneTag, ARSceneManager.ObjectTag, ARSceneManager.CloudAnchorTag, ARSceneManager.NavigationTargetTag];

    private static Global Global => Global.Instance;

    private static SceneRecord? CurrentScene => Global.contentManager.currentScene;

    public static SceneObjectType? KindOf(Node node) => Array.IndexOf(Tags, node.Tag) is >= 0 and var kind ? (SceneObjectType)kind : null;

    /// <summary>As authors know it: by its title, else by the name of its file.</summary>
    public static string NameOf(Node node) => KindOf(node) switch
    {
        SceneObjectType.Scene => FindScene(node) is { } scene ? SceneOrganizer.TitleOf(scene) : node.Name,
        SceneObjectType.CloudAnchor or SceneObjectType.NavigationTarget => SortOf(node),
        _ => FindObject(node.Name) is { } record && Global.GetTermTranslationOrEmpty(record.titleTerm).Length > 0
            ? record.titleTerm
            : SceneObjectRecord.NameIn(node.Name),
    };

    /// <summary>The term for what kind of thing it is.</summary>
    public static string SortOf(Node node) => KindOf(node) switch
    {
        SceneObjectType.Scene => "Edit.Kind.Scene",
        SceneObjectType.CloudAnchor => "Edit.Kind.Anchor",
        SceneObjectType.NavigationTarget => "Edit.Kind.Way",
        _ => "Edit.Kind." + (FindObject(node.Name)?.GetAssetType() ?? Timebase.ObjectAssetType.Image),
    };

    /// <summary>None while it still loads.</summary>
    public static Node? Find(string name, SceneObjectType type) =>
        Global.arSceneManager.currentlyPickedupGO is { } held && held.Name == name ? held : Global.objectsOrigin.FindChildByTag(Tags[(int)type], name, recursive: true);

    /// <summary>None for whatever isn't the node of a scene.</summary>
    public static SceneRecord? FindScene(Node node) => KindOf(node) == SceneObjectType.Scene
        ? Global.databaseManager.scenes.Find(scene => scene.sceneID == node.Name)
        : null;

    /// <summary>Guests may stand in another scene than the author who moved it.</summary>
    public static SceneObjectRecord? FindObject(string id) =>
        Find(CurrentScene, id) ?? Global.databaseManager.scenes.Select(scene => Find(scene, id)).FirstOrDefault(found => found != null);

    /// <summary>An object that its scene no longer has stands there no longer.</summary>
    public static void TakeAway(SceneObjectRecord record)
    {
        if (Find(record.objectID, SceneObjectType.Object) is { } node) Global.objectManipulation.TakeAway(node);
    }

    /// <summary>The record first: what still loads takes its place from there.</summary>
    public static void Place(string name, SceneObjectType type, ObjectManipulationValues place)
    {
        var node = Find(name, type);
        if (node != null)
        {
            (node.LocalPosition, node.LocalRotation) = (place.Position, place.Rotation);
            if (type is SceneObjectType.Object) node.LocalScale = new(place.scale);
        }
        switch (type)
        {
            case SceneObjectType.Object when FindObject(name) is { } record:
                record.SetPosition(place.Position);
                record.SetOrientation(place.Rotation);
                record.SetScale(place.scale);
                break;
            case SceneObjectType.Scene when Global.databaseManager.scenes.Find(scene => scene.sceneID == name) is { } scene:
                if (node != null) Write(node);
                else
                {
                    scene.SetPosition(place.Position);
                    scene.SetOrientation(place.Rotation);
                }
                place.RestoreSpot(scene);
                break;
            case SceneObjectType.NavigationTarget when CurrentScene is { } scene:
                (scene.navigationTargetX, scene.navigationTargetY, scene.navigationTargetZ) = (place.posX, place.posY, place.posZ);
                break;
        }
    }

    /// <summary>Takes the pose of a node into its record. The marker of an anchor has none.</summary>
    public static void Write(Node node)
    {
        if (CurrentScene is { } current) current.memoryUsageWhenPlacing = (int)NativeMemoryUsage.GetMemoryUsage() - MemoryOfProgram;
        switch (KindOf(node))
        {
            case SceneObjectType.Scene: Global.arSceneManager.UpdateSceneFromTransform(node, FindScene(node), null); break;
            case SceneObjectType.Object: Global.arSceneManager.UpdateSceneFromTransform(node, null, FindObject(node.Name)); break;
            case SceneObjectType.NavigationTarget when CurrentScene is { } scene:
                (scene.navigationTargetX, scene.navigationTargetY, scene.navigationTargetZ) = (node.LocalPosition.X, node.LocalPosition.Y, node.LocalPosition.Z);
                break;
        }
    }

    private static SceneObjectRecord? Find(SceneRecord? scene, string id) => scene?.objects.FirstOrDefault(record => record.objectID == id);
}
