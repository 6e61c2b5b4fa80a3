/*
 * Looks up the node of each track once, when it is made, and afterwards only writes values to the
 * nodes found. Apply goes through nodes and tracks by the same index, so the clip's track list
 * must not change its length or order while the pose is in use.
 */
using System.Numerics;

namespace Lumavo.Engine;

/// <summary>A clip tied to the nodes that it moves.</summary>
internal sealed class AnimationPose(AnimationClip clip, Node root)
{
    private readonly Node?[] nodes = [.. clip.Tracks.Select(track => track.Kind == TrackKind.Curve ? null : track.Path.Length == 0 ? root : root.At(track.Path))];

    public AnimationClip Clip => clip;

    /// <summary>Moves the nodes towards where they are at a time; with a weight of 1 all the way.</summary>
    public void Apply(float time, float weight = 1)
    {
        for (var i = 0; i < nodes.Length; i++)
        {
            if (!nodes[i].Exists()) continue;
            Move(nodes[i]!, clip.Tracks[i].Kind, clip.Tracks[i].At(time), weight);
        }
    }

    public float? Curve(string name, float time)
    {
        foreach (var track in clip.Tracks)
            if (track.Kind == TrackKind.Curve && track.CurveName == name) return track.At(time).X;
        return null;
    }

    private static void Move(Node node, TrackKind kind, Vector4 value, float weight)
    {
        var vector = value.AsVector3();
        switch (kind)
        {
            case TrackKind.Position:
                // A weight below 1 starts from the node's present value, so a blend needs the
                // other pose applied just before; 0.25 goes a quarter of the way.
                node.LocalPosition = weight < 1 ? Vector3.Lerp(node.LocalPosition, vector, weight) : vector;
                break;
            case TrackKind.Rotation:
                node.LocalRotation = weight < 1 ? Quaternion.Slerp(node.LocalRotation, value.AsQuaternion(), weight) : value.AsQuaternion();
                break;
            case TrackKind.Scale:
                node.LocalScale = weight < 1 ? Vector3.Lerp(node.LocalScale, vector, weight) : vector;
                break;
        }
    }
}
