/*
 * Builds engine nodes from a GltfModel and its decoded pictures. The constructor makes one
 * material per surface, in the same order, so the surface and picture numbers in the model work as
 * indices here. ToTemplate wraps AddTo, which creates the nodes and then their renderers, and adds
 * the scaling and the animation player. Upload can be awaited beforehand so that the first copy
 * appears without delay.
 */
using System.Numerics;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>Makes nodes of what was read from a model file. Meshes, pictures and materials are shared by all copies.</summary>
internal sealed class GltfTemplate
{
    private const int TransparentQueue = 3000, CutoutQueue = 2450;

    private readonly GltfModel model;
    private readonly Texture[] pictures;
    private readonly Material[] materials;
    /// <summary>
    /// Stands in for parts whose surface number is -1.
    /// </summary>
    private readonly Material plain = new("Lit") { Name = "Default" };

    public GltfTemplate(GltfModel model, Texture[] pictures)
    {
        this.model = model;
        this.pictures = pictures;
        // Places in a picture may lie outside 0 to 1, for instance after the reader has applied a
        // material's scale and offset, and the picture has to go on there.
        foreach (var picture in pictures) picture.Wrap = TextureWrap.Repeat;
        // MakeMaterial looks pictures up through the field, so that must be set by now.
        materials = [.. model.Surfaces.Select(MakeMaterial)];
    }

    public IReadOnlyList<AnimationClip> Clips => model.Clips;

    /// <summary>
    /// A model of its own: its largest side is 1 m, and its first animation runs. The node around it can be scaled
    /// without undoing the model's own size.
    /// </summary>
    public Template ToTemplate() => Template.Of(model.Name, root =>
    {
        // The scale goes on this inner node, which leaves the root's scale free for whoever uses
        // the copy.
        var fitted = root.Child(model.Name);
        AddTo(fitted);
        fitted.LocalScale = new Vector3(ScaleToOne());
        if (model.Clips.Count == 0) return;
        var player = fitted.Add(new AnimationPlayer { Clip = model.Clips[0], Loops = true, PlaysAtStart = true });
        player.Clips.AddRange(model.Clips);
    });

    /// <summary>Adds the model's nodes below another, as large as they are.</summary>
    public void AddTo(Node root)
    {
        var nodes = new Node[model.Nodes.Count];
        for (var i = 0; i < nodes.Length; i++)
        {
            var source = model.Nodes[i];
            // Parents come first in the model's list, so the parent's node already exists here.
            var node = nodes[i] = (source.Parent < 0 ? root : nodes[source.Parent]).Child(source.Name);
            node.LocalPosition = source.Position;
            node.LocalRotation = source.Rotation;
            node.LocalScale = source.Scale;
        }
        // Renderers wait for a second pass, because a skinned one needs the finished nodes of its
        // bones.
        for (var i = 0; i < nodes.Length; i++)
            if (model.Nodes[i].Mesh != null) AddRenderer(nodes[i], model.Nodes[i], nodes);
    }

    /// <summary>Completes when all of it can be drawn without delay.</summary>
    public Task Upload() => Task.WhenAll(
        pictures.Select(picture => Uploads.Finish(picture)).Concat(model.Nodes.Select(node => node.Mesh).OfType<Mesh>().Distinct().Select(Uploads.Finish)));

    /// <summary>
    /// Call this only when no copy is in use any more, as they all draw with these same objects.
    /// </summary>
    public void Destroy()
    {
        foreach (var picture in pictures) picture.Destroy();
        foreach (var material in materials) material.Destroy();
        foreach (var node in model.Nodes) node.Mesh?.Destroy();
    }

    private void AddRenderer(Node node, GltfNode source, Node[] nodes)
    {
        var renderer = source.Bones.Length == 0
            ? node.Add(new MeshRenderer { Mesh = source.Mesh })
            : node.Add(new SkinnedRenderer { Mesh = source.Mesh, Bones = [.. source.Bones.Select(bone => nodes[bone])], BindPoses = source.BindPoses });
        // Keeps the order of the mesh's parts, so each part gets the material its surface number
        // names.
        renderer.SharedMaterials = [.. source.Surfaces.Select(number => number < 0 ? plain : materials[number])];
    }

    /// <summary>
    /// A model of 2 by 0.5 by 4 gets 1/4. Without bounds, or with a size that is nearly zero or not
    /// finite, the scale stays 1, so no node ends up with an endless one.
    /// </summary>
    private float ScaleToOne()
    {
        var size = model.Bounds?.Size ?? Vector3.One;
        var largest = MathF.Max(size.X, MathF.Max(size.Y, size.Z));
        return largest > 1e-6f && float.IsFinite(largest) ? 1 / largest : 1;
    }

    private Material MakeMaterial(GltfSurface surface)
    {
        var material = new Material(surface.IsUnlit ? "Unlit" : "Lit") { Name = surface.Name, MainColour = surface.Colour };
        if (Picture(surface.ColourImage) is { } picture) material.MainTexture = picture;
        material.Set("_TwoSided", surface.IsDoubleSided ? 1 : 0);
        // Opaque surfaces match neither case and keep the material's own mode and queue.
        if (surface.Blend == SurfaceBlend.Transparent)
        {
            material.Set("_Mode", 2);
            material.Queue = TransparentQueue;
        }
        if (surface.Blend == SurfaceBlend.Cutout)
        {
            material.Set("_Mode", 1);
            material.Set("_Cutoff", surface.Cutoff);
            material.SetKeyword("_ALPHATEST_ON");
            material.Queue = CutoutQueue;
        }
        if (!surface.IsUnlit) SetLight(material, surface);
        return material;
    }

    private void SetLight(Material material, GltfSurface surface)
    {
        material.Set("_Metallic", surface.Metallic);
        material.Set("_Roughness", surface.Roughness);
        material.Set("_MetalRoughMap", Picture(surface.MetalRoughImage));
        material.Set("_NormalMap", Picture(surface.NormalImage));
        material.Set("_NormalScale", surface.NormalScale);
        material.Set("_OcclusionMap", Picture(surface.OcclusionImage));
        material.Set("_OcclusionStrength", surface.OcclusionStrength);
        // The glow colour multiplies its picture in glTF, so with black there is nothing to show,
        // and emission stays off.
        if (surface.Glow is { R: 0, G: 0, B: 0 }) return;
        material.Set("_EmissionColor", surface.Glow);
        material.Set("_EmissionMap", Picture(surface.GlowImage));
        material.SetKeyword("_EMISSION");
    }

    private Texture? Picture(int number) => number < 0 ? null : pictures[number];
}
