/*
 * Moves a set of nodes between two layers each time the camera passes this node's surface. Contact
 * with the camera's collider arms the check; from then on every update compares the side of a
 * point just ahead of the camera with the side it had before, and a change flips the world. The
 * surface's renderer is hidden around the passage, by a routine when walking forwards and by
 * LookInBetween when backing through.
 */
using System.Collections;
using System.Numerics;

namespace Sorvane.AR.Portal;

/// <summary>Puts things on another layer when the visitor steps through: on one they are seen through openings only.</summary>
[Content("PortalController")]
public sealed class PortalController : ContactListener
{
    /// <summary>Metres before the near end of the view at which the visitor counts as through.</summary>
    [Setting] public float cameraForwardActivationPointOffset = 0.01f;

    /// <summary>Seconds for which the surface stays away after a step through.</summary>
    [Setting] public float secondsToReactivePortal = 0.1f;

    /// <summary>The things' direct children change with them.</summary>
    [Setting] public bool getInsidePortalObjectsChilds;

    [Setting] public List<Node> insidePortalObjects = [], insidePortalObjectsChilds = [];

    /// <summary>One layer each.</summary>
    [Setting] public LayerMask layerWhenInside, layerWhenOutside;

    private MeshRenderer? meshRenderer;
    private Vector3 camPostionInPortalSpace;
    private bool wasInFront, inOtherWorld, hasCollided, frontTraspassed, cameraBacking, isInFront;

    /// <summary>
    /// The layer's number is the position of the mask's bit: 256 gives 8. With several bits the
    /// fraction is cut, so 5 gives 2, the highest one. An empty mask has no logarithm and gives a
    /// number that PutOn rejects.
    /// </summary>
    public static int LayermaskToLayer(LayerMask mask) => (int)MathF.Log2(mask);

    protected override void OnStarted()
    {
        // Children are gathered once, here; those added later do not change layers. The list has
        // to be complete before the first PutOn.
        if (getInsidePortalObjectsChilds)
            insidePortalObjectsChilds.AddRange(insidePortalObjects.Where(node => node.Exists()).SelectMany(node => node.Children.ToArray()));
        insidePortalObjects.AddRange(insidePortalObjectsChilds);
        PutOn(layerWhenOutside);
        meshRenderer = Node.Get<MeshRenderer>();
    }

    protected override void OnEntered(Collider other)
    {
        if (other.Node != Surroundings.CameraNode) return;
        // Records the side on which contact begins, so that the first update does not take a walk
        // around the surface for a step through it.
        wasInFront = GetIsInFront();
        hasCollided = true;
    }

    protected override void OnLeft(Collider other)
    {
        if (other.Node == Surroundings.CameraNode) hasCollided = false;
    }

    protected override void OnUpdate()
    {
        if (!hasCollided || Surroundings.Camera is null) return;
        isInFront = GetIsInFront();
        if (isInFront != wasInFront)
        {
            // Flips with each passage in either direction, so two passages lead back to the first
            // world.
            inOtherWorld = !inOtherWorld;
            PutOn(inOtherWorld ? layerWhenInside : layerWhenOutside);
            StartRoutine(HideSurfaceForAMoment());
            // Has to be set before LookInBetween runs, which would otherwise take this forward
            // step for a backward one.
            frontTraspassed = true;
        }
        LookInBetween();
        wasInFront = isInFront;
    }

    /// <summary>
    /// Things that outlast this node stay on the layer for inside, no longer on the one that needs
    /// an opening.
    /// </summary>
    protected override void OnDestroyed() => PutOn(layerWhenInside);

    /// <summary>Looks ahead to where the view begins, so that the surface is never cut open.</summary>
    private bool GetIsInFront()
    {
        if (Surroundings.Camera is not { } camera) return wasInFront;
        // With a near distance of 0.1 and the default offset, the tested point lies 0.11 ahead of
        // the eye. Walking forwards it crosses before the eye does, walking backwards after it.
        camPostionInPortalSpace = Node.ToLocal(camera.Node.Position + camera.Node.Forward * (camera.Near + cameraForwardActivationPointOffset));
        return camPostionInPortalSpace.Y >= 0;
    }

    private void LookInBetween()
    {
        // True while the eye and the point ahead are on different sides. If no crossing was
        // counted yet, the eye went first, so the visitor is backing and the surface is hidden at
        // once.
        bool isBetween = Node.ToLocal(Surroundings.CameraNode!.Position).Y >= 0 != isInFront;
        if (!isBetween) frontTraspassed = false;
        else if (!frontTraspassed)
        {
            cameraBacking = true;
            ShowSurface(false);
        }
    }

    private IEnumerator HideSurfaceForAMoment()
    {
        // When backing, the surface was already hidden while the eye was through and the point
        // ahead was not; this crossing ends that, so it returns without waiting.
        if (cameraBacking)
        {
            cameraBacking = false;
            ShowSurface(true);
            yield break;
        }
        ShowSurface(false);
        yield return Wait.Seconds(secondsToReactivePortal);
        ShowSurface(true);
    }

    private void ShowSurface(bool show)
    {
        if (meshRenderer.Exists()) meshRenderer.Visible = show;
    }

    private void PutOn(LayerMask mask)
    {
        int layer = LayermaskToLayer(mask);
        if (layer is < 0 or > 31) return;
        foreach (var node in insidePortalObjects)
            if (node.Exists()) node.Layer = layer;
    }
}
