using System.Numerics;

namespace Lumavo.AR;

/// <summary>What the objects of a scene are made from. Surfaces are 1 m high, so a record's scale is its height.</summary>
public static class SceneTemplates
{
    private const float SpotMetres = 0.5f;

    private static Mesh? surface, ground;

    static SceneTemplates() => Host.OnReset(() => surface = ground = null);

    /// <summary>One for all videos.</summary>
    public static Mesh Surface => surface ??= Mesh.Quad();

    /// <summary>One for all shadows under them.</summary>
    public static Mesh Ground => ground ??= Mesh.Plane(1, 1);

    public static readonly Template Picture = Template.Of("Picture", root =>
    {
        var front = root.Child("Front").Add(new SpriteRenderer { DrawnSize = Vector2.One });
        front.Node.Add(new BoxCollider());
        root.Add(new VistaPrefabBehaviour(front));
        root.Child("Shadow").Add(new ContactShadow(front));
    });

    public static readonly Template Video = Template.Of("Video", VideoPrefabBehaviour.Build);

    public static readonly Template LoopingVideo = Template.Of("LoopingVideo", LoopingVideoBehaviour.Build);

    /// <summary>For boxes that only authors see, and see through.</summary>
    public static Material Helper() => new("Unlit") { Queue = 3000 };

    /// <summary>A spot on the floor where the way ends.</summary>
    public static readonly Template NavigationTarget = Template.Of("NavigationTarget", root =>
    {
        var spot = root.Add(new MeshRenderer { Mesh = Ground, CastsShadow = false, SharedMaterial = new Material("Picture") { MainTexture = SoftShapes.Spot } });
        spot.Node.LocalScale = new(SpotMetres);
    });
}
