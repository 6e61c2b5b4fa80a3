/*
 * Each frame checks on which side of this node's plane the camera is, and writes the matching
 * stencil comparison into the materials of the inside model, which are gathered once at the start.
 */
namespace Lumavo.AR.ObjectPrefabHelpers.Portal;

/// <summary>The simplest way into a picture: from behind its plane a model is seen everywhere, else only through the opening.</summary>
[Content("PortalManager")]
public sealed class PortalManager : Component
{
    private const string StencilComp = "_StencilComp";
    private const int ThroughTheOpening = 3, Everywhere = 8;

    [Setting] public Node? insideModel;

    private Material[] roomMaterials = [];

    protected override void OnStarted()
    {
        if (!insideModel.Exists()) return;
        var renderers = insideModel.FindAll<Renderer>(includeInactive: true);
        foreach (var renderer in renderers) renderer.CastsShadow = false;
        // Distinct keeps a material used by several renderers from being handled repeatedly. These
        // are shared materials, so whatever else uses them changes too.
        roomMaterials = [.. renderers.SelectMany(renderer => renderer.SharedMaterials).OfType<Material>().Distinct()];
    }

    protected override void OnUpdate()
    {
        if (Surroundings.CameraNode is not { } eye) return;
        int comparison = Node.ToLocal(eye.Position).Y < 0 ? Everywhere : ThroughTheOpening;
        foreach (var material in roomMaterials)
            if (material.GetInt(StencilComp) != comparison) material.SetInt(StencilComp, comparison);
    }
}
