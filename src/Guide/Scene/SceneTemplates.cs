using System.Numerics;

namespace Lumavo.AR;

/// <summary>What the objects of a scene are made from. Surfaces are 1 m high, so a record's scale is its height.</summary>
public static class SceneTemplates
{
    private const float SpotMetres = 0.5f, SpotUnits = 200;

    private static Mesh? surface;

    static SceneTemplates() => Host.OnReset(() => surface = null);

    /// <summary>One for all videos.</summary>
    public static Mesh Surface => surface ??= Mesh.Quad();

    public static readonly Template Picture = Template.Of("Picture", root =>
    {
        var front = root.Child("Front").Add(new SpriteRenderer { DrawnSize = Vector2.One });
        var picture = new VistaPrefabBehaviour(front);
        front.Node.Add(new BoxCollider());
        front.Node.Add(new TapTarget()).Tapped += picture.ShowFullscreen;
        root.Add(picture);
    });

    public static readonly Template Video = Template.Of("Video", VideoPrefabBehaviour.Build);

    public static readonly Template LoopingVideo = Template.Of("LoopingVideo", LoopingVideoBehaviour.Build);

    /// <summary>A soft spot on the floor where the way ends.</summary>
    public static readonly Template NavigationTarget = Template.Of("NavigationTarget", root =>
    {
        root.Add(new CanvasGroup());
        var floor = root.Child("Floor");
        floor.LocalAngles = new(90, 0, 0);
        floor.LocalScale = new(SpotMetres / SpotUnits);
        floor.Add(new Canvas { Kind = CanvasKind.World });
        floor.Rect.SizeDelta = new(SpotUnits);
        AddDisc(floor, "Glow", 1, Colour.White.WithAlpha(0.35f));
        AddDisc(floor, "Spot", 0.55f, Colour.White);
    });

    private static void AddDisc(Node parent, string name, float share, Colour colour)
    {
        var disc = parent.Child(name);
        float size = SpotUnits * share;
        disc.Rect.SizeDelta = new(size);
        disc.Add(new RoundedImage { Colour = colour, Radii = new(size / 2) });
    }
}
