/*
 * Measures once, for each bone, a box round the mesh points that it moves. For a pose, each box
 * moves with its bone's matrix and their union is the result, so no vertex is visited again. That
 * result is kept until the sum of the bones' pose versions changes.
 */
using System.Numerics;

namespace Lumavo.Engine.Rendering;

/// <summary>The box round a skinned mesh, from the box that each bone carries.</summary>
internal sealed class SkinBounds
{
    private readonly Mesh mesh;
    private readonly int version;
    private readonly Bounds?[] carried = new Bounds?[SkinnedRenderer.MostBones];
    private (int Poses, Bounds Box) known = (-1, default);

    public SkinBounds(Mesh mesh)
    {
        this.mesh = mesh;
        version = mesh.Version;
        for (int i = 0; i < mesh.Joints.Length && i < mesh.Positions.Length; i++)
        {
            var (a, b, c, d) = mesh.Joints[i];
            // A vertex without weights hangs wholly on its first joint.
            var weights = i < mesh.Weights.Length ? mesh.Weights[i] : Vector4.UnitX;
            Carry(a, weights.X, mesh.Positions[i]);
            Carry(b, weights.Y, mesh.Positions[i]);
            Carry(c, weights.Z, mesh.Positions[i]);
            Carry(d, weights.W, mesh.Positions[i]);
        }
    }

    /// <summary>
    /// The boxes come from the positions at construction, so a changed mesh needs a new object.
    /// </summary>
    public bool IsFor(Mesh other) => other == mesh && other.Version == version;

    public Bounds Of(SkinnedRenderer skin)
    {
        int poses = 0;
        foreach (var bone in skin.Bones) poses += bone.PoseVersion;
        if (known.Poses == poses) return known.Box;

        Bounds? all = null;
        for (int i = 0; i < skin.Bones.Length && i < carried.Length; i++)
        {
            if (carried[i] is not { } box) continue;
            var moved = box.Transform(skin.BoneMatrix(i));
            all = all?.Union(moved) ?? moved;
        }
        // Where no bone carries a point, the mesh's own box moves with the node instead.
        known = (poses, all ?? mesh.Bounds.Transform(skin.Node.WorldMatrix));
        return known.Box;
    }

    private void Carry(int bone, float weight, Vector3 point)
    {
        // As uint a negative index becomes huge, so one comparison rejects both ends.
        if (weight <= 0 || (uint)bone >= (uint)carried.Length) return;
        var box = new Bounds(point, Vector3.Zero);
        carried[bone] = carried[bone]?.Union(box) ?? box;
    }
}
