/*
 * Turns a mesh's separate arrays into one array of vertices and one of indices, with the parts'
 * indices one after another. Fill does so in rented arrays and hands them to a GpuMesh at once;
 * the public Weave returns arrays of its own, which can outlive the call. Both use the private
 * Weave, and both add bones only when the mesh has joints. The positions alone decide how many
 * vertices there are: shorter arrays are filled up and longer ones cut off.
 */
using System.Buffers;
using System.Numerics;

namespace Lumavo.Engine.Rendering;

/// <summary>A mesh in the form that shaders read; without bones unless it is skinned.</summary>
internal sealed record WovenMesh(Vertex[] Corners, int[] Indices, VertexBones[] Bones);

/// <summary>Weaves a mesh's arrays into the form that shaders read. What is missing gets a harmless value.</summary>
internal static class MeshUpload
{
    public static void Fill(GpuMesh target, Mesh mesh, bool changesOften)
    {
        int count = mesh.Positions.Length, indexCount = CountIndices(mesh);
        // The pool may give longer arrays with old contents, so only the first count and
        // indexCount entries may go to the GPU.
        var corners = ArrayPool<Vertex>.Shared.Rent(count);
        var indices = ArrayPool<int>.Shared.Rent(indexCount);
        Weave(mesh, corners, indices);
        target.Upload(corners.AsSpan(0, count), indices.AsSpan(0, indexCount), changesOften);
        ArrayPool<Vertex>.Shared.Return(corners);
        ArrayPool<int>.Shared.Return(indices);
        if (mesh.Joints.Length > 0) target.UploadBones(Bones(mesh));
    }

    /// <summary>Safe on any thread while nobody changes the mesh.</summary>
    public static WovenMesh Weave(Mesh mesh)
    {
        var woven = new WovenMesh(new Vertex[mesh.Positions.Length], new int[CountIndices(mesh)], mesh.Joints.Length > 0 ? Bones(mesh) : []);
        Weave(mesh, woven.Corners, woven.Indices);
        return woven;
    }

    private static int CountIndices(Mesh mesh)
    {
        int count = 0;
        foreach (var part in mesh.Parts) count += part.Length;
        return count;
    }

    private static void Weave(Mesh mesh, Span<Vertex> corners, Span<int> indices)
    {
        int count = mesh.Positions.Length, next = 0;
        for (int i = 0; i < count; i++)
            corners[i] = new Vertex
            {
                Position = mesh.Positions[i],
                Normal = At(mesh.Normals, i, Vector3.UnitY),
                Uv = At(mesh.Uvs, i, default),
                Colour = i < mesh.Colours.Length ? Vertex.Pack(mesh.Colours[i]) : uint.MaxValue,
                Tangent = Vertex.PackTangent(At(mesh.Tangents, i, new(1, 0, 0, 1))),
            };
        foreach (var part in mesh.Parts)
            foreach (int index in part)
                indices[next++] = (uint)index < (uint)count ? index : 0;
    }

    private static VertexBones[] Bones(Mesh mesh)
    {
        var bones = new VertexBones[mesh.Positions.Length];
        // Vertices beyond the joints keep the default value; a joint set without weights gives its
        // first joint the full weight.
        for (int i = 0; i < bones.Length && i < mesh.Joints.Length; i++)
            bones[i] = VertexBones.Of(mesh.Joints[i], At(mesh.Weights, i, Vector4.UnitX));
        return bones;
    }

    private static T At<T>(T[] values, int index, T otherwise) => index < values.Length ? values[index] : otherwise;
}
