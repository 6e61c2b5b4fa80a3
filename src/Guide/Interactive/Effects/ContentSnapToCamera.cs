/*
 * Hangs the node under the camera and back under its former parent. OnEnabled notes the camera
 * together with the parent and local pose, and without them SnapToCamera and Reset do nothing.
 * While the node is snapped, OnUpdate calls Reset once home is inactive or gone; if it is gone,
 * the node is destroyed.
 */
using System.Numerics;

namespace Lumavo.AR.ObjectPrefabHelpers.InteractivePrefabs;

/// <summary>Sticks its node to the camera, and puts it back. What sticks goes with its scene all the same.</summary>
[Content("ContentSnapToCamera")]
public sealed class ContentSnapToCamera : Component
{
    [Setting] public Vector3 offsetToCamera;

    /// <summary>Degrees.</summary>
    [Setting] public Vector3 offsetRotationToCamera;

    private Node? cameraNode, home;
    private Vector3 homePosition;
    private Quaternion homeRotation;

    private bool IsSnapped => cameraNode.Exists() && Node.Parent == cameraNode;

    [Operation]
    public void SnapToCamera()
    {
        if (!cameraNode.Exists()) return;
        Node.SetParent(cameraNode, keepWorldPose: false);
        Node.LocalRotation = Angles.ToRotation(offsetRotationToCamera);
        Node.LocalPosition = offsetToCamera;
    }

    [Operation]
    public void Reset()
    {
        // Nothing has been noted yet, so home is null too, and the next check would destroy the
        // node.
        if (cameraNode == null) return;
        if (!home.Exists())
        {
            Node.Destroy();
            return;
        }
        Node.SetParent(home, keepWorldPose: false);
        Node.LocalRotation = homeRotation;
        Node.LocalPosition = homePosition;
    }

    protected override void OnEnabled()
    {
        // A snapped node has the camera as its parent; noting that would overwrite the real home.
        if (IsSnapped || Surroundings.CameraNode is not { } camera) return;
        cameraNode = camera;
        (home, homePosition, homeRotation) = (Node.Parent, Node.LocalPosition, Node.LocalRotation);
    }

    protected override void OnUpdate()
    {
        if (IsSnapped && home is not { ActiveInTree: true }) Reset();
    }
}
