using System.Numerics;

namespace Lumavo.UI.HomeMode;

/// <summary>The ring on the floor below a scene at home: always there while a place is sought, afterwards only with the fingers.</summary>
public sealed class FloorCircleBehaviour(Material paint) : Component
{
    private const float Wider = 1.35f, AboveFloor = 0.012f, Growth = 0.04f, FollowSpeed = 10;
    private const float SecondsToCome = 0.25f, SecondsToGo = 1, Patience = 3;
    private const int AboveShadows = 2952;

    /// <summary>The longest side of a scene that still looks for its place.</summary>
    private const float ModelSize = 0.5f, SmallestScale = 0.01f;

    private static readonly string[] Aids = [ARSceneManager.SceneOriginName, "HomeMode_Arrow", ARSceneManager.NavigationTargetName];

    /// <summary>How wide the scene is at its own size, in metres.</summary>
    private float width;

    private Node? standing;
    private float floor, alpha, restingFor;
    private bool comesWithFingers;

    /// <summary>Fingers may bring it back.</summary>
    public bool allowFadeIn = true;

    private static Node Origin => Global.Instance.objectsOrigin;

    public static FloorCircleBehaviour Build(Node under)
    {
        var node = under.Child("Floor Circle");
        node.Active = false;
        var paint = new Material("Picture") { Queue = AboveShadows, MainTexture = SoftShapes.Ring };
        node.Add(new MeshRenderer { Mesh = SceneTemplates.Ground, SharedMaterial = paint, CastsShadow = false });
        return node.Add(new FloorCircleBehaviour(paint));
    }

    /// <summary>Puts what stands in the scene over the origin, and makes the origin so small that the whole fits on a hand's breadth of floor.</summary>
    public void SetOrigin(Node scene)
    {
        (alpha, comesWithFingers, allowFadeIn) = (1, false, true);
        bool wasActive = scene.Active;
        scene.LocalScale = Origin.LocalScale = Vector3.One;
        scene.Active = true;
        var parts = scene.Children.Where(child => child.Active && !IsAid(child)).ToArray();
        var size = Measure(parts);
        width = MathF.Max(size.X, size.Z);
        standing = scene;
        if (Global.Instance.contentManager.currentStation is { IsAllAround: true }) scene.LocalScale = new(0.5f);
        else if (parts.Length > 0)
        {
            Centre(parts);
            if (size != Vector3.Zero) Origin.LocalScale = new(Math.Clamp(ModelSize / MathF.Max(width, size.Y), SmallestScale, 1));
        }
        scene.Active = wasActive;
    }

    public void StandAt(float height, bool atOnce) => floor = atOnce ? height : float.Lerp(floor, height, Math.Clamp(FollowSpeed * Clock.Delta, 0, 1));

    /// <summary>While a place is sought it is always there.</summary>
    public void Stay() => (alpha, comesWithFingers) = (1, false);

    public void ComeOnlyWithFingers() => (comesWithFingers, restingFor) = (true, Patience);

    protected override void OnLateUpdate()
    {
        if (!standing.Exists()) return;
        if (comesWithFingers) FollowFingers();
        paint.Presence = alpha;
        float breath = comesWithFingers ? 0 : Growth * HomeModeController.Breath;
        Node.Position = Origin.Position with { Y = floor + AboveFloor };
        Node.LocalScale = new(width * Wider * standing.WorldScale.X * (1 + breath));
    }

    private void FollowFingers()
    {
        bool isHeld = false;
        for (int i = 0; i < Fingers.All.Count; i++) isHeld |= !Fingers.All[i].BeganOverUi;
        restingFor = isHeld ? 0 : restingFor + Clock.Delta;
        float step = isHeld && allowFadeIn ? Clock.Delta / SecondsToCome : restingFor > Patience || !allowFadeIn ? -Clock.Delta / SecondsToGo : 0;
        alpha = Math.Clamp(alpha + step, 0, 1);
    }

    private static bool IsAid(Node node) => Array.Exists(Aids, name => node.Name.Contains(name, StringComparison.Ordinal));

    /// <summary>Heights stay, and so does the way things stand to each other.</summary>
    private static void Centre(Node[] parts)
    {
        var middle = Vector3.Zero;
        foreach (var part in parts) middle += part.LocalPosition / parts.Length;
        foreach (var part in parts) part.LocalPosition -= middle with { Y = 0 };
    }

    private static Vector3 Measure(Node[] parts)
    {
        Bounds? all = null;
        foreach (var part in parts)
            foreach (var shape in part.FindAll<Renderer>())
                if (shape.CastsShadow && shape.WorldBounds is var own && own.Size != Vector3.Zero) all = all?.Union(own) ?? own;
        return all?.Size ?? Vector3.Zero;
    }
}
