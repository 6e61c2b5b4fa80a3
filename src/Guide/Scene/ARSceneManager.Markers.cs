using System.Numerics;

namespace Lumavo.AR;

// What marks a scene's origin and the end of the way to it.
public sealed partial class ARSceneManager
{
    private const float OriginBoxSize = 0.25f;

    private static readonly Colour OriginBoxColour = new(0, 1, 0, 0.5f);

    public Template navigationTargetPrefab = SceneTemplates.NavigationTarget;

    public Material sceneHelperMaterial = SceneTemplates.Helper();

    /// <summary>Shows authors where the scene begins, and lets them pick a scene that has nothing else to tap.</summary>
    public void AddSceneOriginBoxToScene(Node sceneGO)
    {
        if (sceneGO.FindNode(SceneOriginName) is { } known)
        {
            known.Active = true;
            return;
        }
        var box = sceneGO.Child(SceneOriginName);
        (box.Tag, box.Layer) = (ObjectTag, Layers.ByName(SceneLayer));
        box.Add(new MeshRenderer { Mesh = Mesh.Box(new(OriginBoxSize)), SharedMaterial = sceneHelperMaterial }).Material!.MainColour = OriginBoxColour;
        box.Add(new BoxCollider());
    }

    public void HideSceneOriginBoxInScene(Node sceneGO) => Hide(sceneGO, SceneOriginName);

    /// <summary>A marker that is there already stays where it is.</summary>
    public void AddNavigationTargetObjectToScene(Node sceneGO, Vector3 position, bool visible)
    {
        var marker = sceneGO.FindNode(NavigationTargetName) ?? navigationTargetPrefab.Create(sceneGO, active: false, copy =>
        {
            (copy.Tag, copy.Layer) = (NavigationTargetTag, Layers.ByName(SceneLayer));
            copy.LocalPosition = position;
        });
        marker.Name = NavigationTargetName;
        marker.Active = visible;
    }

    public void HideNavigationTargetObjectInScene(Node sceneGO) => Hide(sceneGO, NavigationTargetName);

    private static void Hide(Node sceneGO, string name)
    {
        if (sceneGO.FindNode(name) is { } node) node.Active = false;
    }
}
