using System.Numerics;

namespace Lumavo.AR;

/// <summary>
/// Shows one thing of each kind, too small to be seen, while the visitor still looks for the floor. What is drawn for the
/// first time takes long, and would hold up the scene's entrance.
/// </summary>
public sealed class Rehearsal : Component
{
    private const float Ahead = 2, Size = 0.0002f;
    private const int FramesOnStage = 3;

    private static readonly Template[] Cast =
    [
        Template.Of("Picture", node => Dress(SceneTemplates.Picture.Create(node).Find<SpriteRenderer>()!)),
        Template.Of("Cut-out", node => Dress(SceneTemplates.Picture.Create(node).Find<SpriteRenderer>()!, "PictureCutout")),
        Template.Of("Video", node => Dress(SceneTemplates.Video.Create(node).Find<MeshRenderer>(includeInactive: true)!, "Video")),
        Template.Of("Packed video", node => Dress(SceneTemplates.LoopingVideo.Create(node).Find<MeshRenderer>(includeInactive: true)!, "VideoAlphaPacked")),
        Template.Of("Model", node => Shape(node, opacity: 1)),
        Template.Of("Fading model", node => Shape(node, opacity: 0.5f)),
        Template.Of("Card", Lay),
    ];

    private bool isOver;

    /// <summary>One after the other, so that no frame has to do everything.</summary>
    public async Task Play(Camera camera)
    {
        if (isOver) return;
        isOver = true;
        foreach (var part in Cast)
        {
            if (!camera.Exists()) return;
            var prop = part.Create(camera.Node, setup: node => (node.LocalPosition, node.LocalScale) = (new(0, 0, Ahead), new(Size)));
            for (int frame = 0; frame < FramesOnStage; frame++) await Task.Yield();
            if (prop.Exists()) prop.Destroy();
        }
    }

    protected override void OnStarted()
    {
        Global.Instance.arCalibrationManager.OnARChanged += Begin;
    }

    protected override void OnDestroyed()
    {
        Global.Instance.arCalibrationManager.OnARChanged -= Begin;
    }

    /// <summary>Where frames are stepped, nobody waits for them.</summary>
    private void Begin()
    {
        if (!Host.IsStepped && PlaceCamera.Current is { } camera) Play(camera).Forget();
    }

    private static void Dress(Renderer surface, string shader = "Picture")
    {
        surface.Material = new Material(shader) { MainTexture = SoftShapes.Spot };
        if (surface is SpriteRenderer picture) picture.Sprite = new Sprite(SoftShapes.Spot);
        surface.Enabled = true;
    }

    /// <summary>A sheet with words and with pictures that move behind an edge, as signs and panels are.</summary>
    private static void Lay(Node node)
    {
        var sheet = node.Child("Sheet");
        sheet.Add(new Canvas { Kind = CanvasKind.World });
        sheet.LocalScale = new(1 / sheet.Rect.Width);
        sheet.Add(new RoundedImage { Radii = new(0.1f) });
        var window = Filled(sheet, "Window");
        window.Add(new Mask { Radii = new(0.1f) });
        var words = Filled(window, "Words");
        words.Add(new Canvas());
        words.Add(new Image());
        Filled(window, "Picture").Add(new RoundedImage { Material = new Material("Picture"), Sprite = new Sprite(SoftShapes.Spot), Radii = new(0.1f) });
    }

    private static Node Filled(Node under, string name)
    {
        var node = under.Child(name);
        node.Rect.Fill();
        return node;
    }

    private static void Shape(Node node, float opacity)
    {
        var material = new Material("Lit") { MainColour = Colour.White.WithAlpha(opacity) };
        material.Set("_Roughness", 0.5f);
        node.Add(new MeshRenderer { Mesh = Mesh.Box(Vector3.One), SharedMaterial = material });
    }
}
