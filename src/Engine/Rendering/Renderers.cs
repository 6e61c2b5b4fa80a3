using System.Numerics;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>Something that cameras draw.</summary>
public abstract class Renderer : Component
{
    private static readonly List<Renderer> Enabled3D = [];

    private Material?[] materials = [null];
    private HashSet<Material>? own;
    private (int Pose, Bounds Local) knownPlace = (-1, default);
    private Bounds worldBounds;

    static Renderer() => Host.OnReset(Enabled3D.Clear);

    /// <summary>All enabled ones.</summary>
    internal static List<Renderer> All => Enabled3D;

    /// <summary>Whether it is drawn; the component stays enabled.</summary>
    [Setting] public bool Visible { get; set; } = true;

    public virtual Bounds LocalBounds => default;

    public virtual Bounds WorldBounds
    {
        get
        {
            var place = (Node.PoseVersion, LocalBounds);
            if (knownPlace == place) return worldBounds;
            knownPlace = place;
            return worldBounds = place.LocalBounds.Transform(Node.WorldMatrix);
        }
    }

    [Setting] public bool CastsShadow { get; set; } = true;

    /// <summary>Such a floor isn't there itself, so it throws no shadow either.</summary>
    internal bool OnlyShowsShadows => materials[0] is { Shader.Definition.File: "ShadowFloor" };

    /// <summary>The material of the first slot, made private at first access.</summary>
    public Material? Material
    {
        get => OwnMaterial(0);
        set => SharedMaterial = value;
    }

    /// <summary>All slots, each made private at first access.</summary>
    public Material?[] Materials
    {
        get
        {
            for (int slot = 0; slot < materials.Length; slot++) OwnMaterial(slot);
            return materials;
        }
        set => SharedMaterials = value;
    }

    [Setting("material")] public Material? SharedMaterial { get => materials[0]; set => materials[0] = value; }

    /// <summary>One per part of the mesh.</summary>
    [Setting("materials")] public Material?[] SharedMaterials { get => materials; set => materials = value.Length > 0 ? value : [null]; }

    /// <summary>Values for this renderer alone, above those of the material.</summary>
    public Material? Overrides { get; set; }

    /// <summary>Whether any camera saw it in the last frame.</summary>
    public bool IsSeen { get; internal set; }

    /// <summary>Grows with what it shows, apart from pose and materials.</summary>
    internal virtual int ContentVersion => 0;

    /// <summary>Hands over what a view needs to draw it.</summary>
    internal virtual void Collect(DrawList list, Gpu gpu, in View view) { }

    protected override void OnEnabled() => Enabled3D.Add(this);

    protected override void OnDisabled()
    {
        Enabled3D.Remove(this);
        if (!IsSeen) return;
        IsSeen = false;
        Node.Tell(Callback.Unseen);
    }

    /// <summary>The material of a slot; parts beyond the last slot use the last one.</summary>
    private protected Material MaterialAt(int slot) =>
        materials[Math.Min(slot, materials.Length - 1)].OrNull() ?? DefaultMaterials.Grey;

    private protected bool IsOwn(Material material) => own is not null && own.Contains(material);

    private protected virtual Material? OwnMaterial(int slot)
    {
        if (materials[slot] is not { } material || IsOwn(material)) return materials[slot];
        var copy = new Material(material);
        (own ??= []).Add(copy);
        return materials[slot] = copy;
    }
}

[Content("MeshRenderer")]
public class MeshRenderer : Renderer
{
    [Setting] public Mesh? Mesh { get; set; }

    public override Bounds LocalBounds => Mesh.OrNull()?.Bounds ?? default;

    internal override int ContentVersion => Mesh is null ? 0 : Mesh.Id * 31 + Mesh.Version;

    internal override void Collect(DrawList list, Gpu gpu, in View view) => Collect(list, gpu, Node.WorldMatrix, null);

    private protected void Collect(DrawList list, Gpu gpu, in Matrix4x4 world, SkinnedRenderer? skin)
    {
        if (Mesh.OrNull() is not { } mesh) return;
        var pixels = mesh.OnGpu(gpu);
        var centre = WorldBounds.Centre;
        int first = 0;
        for (int part = 0; part < mesh.Parts.Count; part++)
        {
            int count = mesh.Parts[part].Length;
            list.Add(pixels, first, count, MaterialAt(part), world, centre, Overrides, skin);
            first += count;
        }
        // Further materials draw the last part once more.
        for (int slot = mesh.Parts.Count; slot < SharedMaterials.Length && mesh.Parts.Count > 0; slot++)
            list.Add(pixels, first - mesh.Parts[^1].Length, mesh.Parts[^1].Length, MaterialAt(slot), world, centre, Overrides, skin);
    }
}

/// <summary>A mesh bent by bones, which are nodes.</summary>
public sealed class SkinnedRenderer : MeshRenderer
{
    internal const int MostBones = 256;

    private SkinBounds? bounds;

    public Node[] Bones { get; set; } = [];

    /// <summary>From the mesh's space into each bone's at rest.</summary>
    public Matrix4x4[] BindPoses { get; set; } = [];

    /// <summary>Around the mesh as the bones hold it now.</summary>
    public override Bounds WorldBounds
    {
        get
        {
            if (Bones.Length == 0 || Mesh.OrNull() is not { } mesh) return base.WorldBounds;
            if (bounds is null || !bounds.IsFor(mesh)) bounds = new SkinBounds(mesh);
            return bounds.Of(this);
        }
    }

    internal override int ContentVersion
    {
        get
        {
            int version = base.ContentVersion;
            foreach (var bone in Bones) version += bone.PoseVersion;
            return version;
        }
    }

    /// <summary>From the mesh's space to the world, following one bone.</summary>
    internal Matrix4x4 BoneMatrix(int bone) =>
        bone < BindPoses.Length ? BindPoses[bone] * Bones[bone].WorldMatrix : Bones[bone].WorldMatrix;

    internal override void Collect(DrawList list, Gpu gpu, in View view) =>
        Collect(list, gpu, Node.WorldMatrix, Bones.Length > 0 && Mesh is { Joints.Length: > 0 } ? this : null);
}
