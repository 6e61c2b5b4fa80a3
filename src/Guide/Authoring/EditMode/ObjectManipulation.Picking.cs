namespace Lumavo.UI.GuideMode;

// A tap picks what it meets first; more taps go on to what lies behind.
public sealed partial class ObjectManipulation
{
    private const float OutlineWidth = 7, BeforeAuthor = 2;

    private static readonly Colour OutlineColour = new(1, 0.92156863f, 0.015686275f);

    private readonly List<Outline> outlines = [];

    /// <summary>Taps pick whole scenes, not the things in them.</summary>
    public bool shouldSelectScene { get; private set; }

    public event Action? OnSelectionModeChanged;

    public void OnToggleSelectButton()
    {
        DropAndDeselect();
        shouldSelectScene = !shouldSelectScene;
        if (Scenes.currentARSceneGO.OrNull() is { } scene)
        {
            if (shouldSelectScene) Scenes.AddSceneOriginBoxToScene(scene);
            else Scenes.HideSceneOriginBoxInScene(scene);
        }
        OnSelectionModeChanged.Raise();
    }

    /// <summary>Brings the current scene before the author, upright and facing them.</summary>
    public void OnResetSceneOriginButton()
    {
        if (Scenes.currentARSceneGO.OrNull() is not { } scene || PlaceCamera.Current is not { } camera) return;
        FinishGesture();
        var before = ObjectManipulationValues.Of(scene);
        scene.Position = camera.Node.Position + camera.Node.Forward * BeforeAuthor;
        scene.Rotation = Angles.ToRotation(0, Angles.From(camera.Node.Rotation).Y, 0);
        EditedThings.Write(scene);
        History?.Record(new ObjectTranslateAction(ObjectManipulationValues.Of(scene).Naming(scene.Name, SceneObjectType.Scene), before));
        Global.databaseManager.KeepEdit();
        SaveLastValues();
    }

    private void OnTapped(Tap tap)
    {
        if (tap.OverUi || pickedUpObject || PlaceCamera.Current is not { } camera) return;
        FinishGesture();
        GiveShapes();
        var hits = Collisions.All(camera.RayAt(tap.Position), layerMask: camera.LayerMask);
        var things = hits.Select(hit => ThingOf(hit.Node)).Where(IsPickable).Distinct().ToList();
        var next = things.Count == 0 ? null : things[(things.IndexOf(selectedObject) + 1) % things.Count];
        if (next != null && next != selectedObject) Select(next);
        else Deselect();
    }

    /// <summary>Puts boxes round what has no shape to tap. Things may have come since the last tap, or look different now.</summary>
    private static void GiveShapes()
    {
        foreach (var thing in Global.objectsOrigin.Children.SelectMany(static scene => scene.Children))
            if (thing.Tag is ARSceneManager.ObjectTag or ARSceneManager.NavigationTargetTag) SceneBuilder.AddAdminColliders(thing);
    }

    /// <summary>What an author means who taps a part of it: the thing that stands in the scene, or the scene.</summary>
    private Node? ThingOf(Node part)
    {
        for (var node = part; node.Parent is { } parent; node = parent)
            if (parent.Tag == ARSceneManager.SceneTag) return shouldSelectScene ? parent : node;
        return null;
    }

    /// <summary>A scene that stays in view after its time has things that the current one doesn't know.</summary>
    private static bool IsPickable(Node? thing) => thing != null && EditedThings.KindOf(thing) switch
    {
        null => false,
        SceneObjectType.Object => Global.contentManager.currentScene?.objects.Any(record => record.objectID == thing.Name) == true,
        SceneObjectType.Scene => Global.databaseManager.scenes.Exists(scene => scene.sceneID == thing.Name),
        _ => true,
    };

    /// <summary>A line round each thing, without its shadow; of an empty scene there is only the box at its origin.</summary>
    private void Mark(Node picked)
    {
        List<Node> things = [picked];
        if (selectedObjectType == SceneObjectType.Scene)
        {
            things = [.. picked.Children.Where(static child => child.Tag == ARSceneManager.ObjectTag)];
            if (things.Count > 1) things.RemoveAll(static thing => thing.Name == ARSceneManager.SceneOriginName);
        }
        foreach (var thing in things)
            outlines.Add((thing.Find<TimedSurfaceBehaviour>()?.Surface?.Node ?? thing).Add(new Outline { Width = OutlineWidth, Colour = OutlineColour }));
    }

    private void Unmark()
    {
        foreach (var outline in outlines) outline.Destroy();
        outlines.Clear();
    }
}
