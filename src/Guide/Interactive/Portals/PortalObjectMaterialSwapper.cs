/*
 * Once the scene is active and holds a door, replaces the materials of this object's renderers
 * with stencil versions and hands the renderers to the door, which from then on decides how they
 * are shown. Without a door the object keeps its materials.
 */
namespace Lumavo.General;

/// <summary>Lets an object of its own belong to the world behind the scene's door.</summary>
[Content("PortalObjectMaterialSwapper")]
public sealed class PortalObjectMaterialSwapper : ContentSceneBehaviour
{
    public const string PortalStencilShaderName = "Lumavo/SimpleStencil", PortalStencilShaderNameTransparent = "Lumavo/SimpleStencilAlpha",
        PortalStencilShaderNameParticle = "Lumavo/SimpleStencilParticle";

    private const float CutoutMode = 1, Tolerance = 0.1f;

    private static readonly string[] StencilShaders = [PortalStencilShaderName, PortalStencilShaderNameTransparent, PortalStencilShaderNameParticle];

    private List<Renderer> _renderers = [];

    /// <summary>Content and this class know them by longer names.</summary>
    internal static void DefineShaders()
    {
        // Cuts the prefix off: "Lumavo/SimpleStencil" is an alias for "SimpleStencil".
        foreach (string name in StencilShaders) Shader.Alias(name, name["Lumavo/".Length..]);
    }

    protected override void OnCreated() => _renderers = Node.FindAll<Renderer>(includeInactive: true);

    /// <summary>The door may have come later than this object; by now both are there.</summary>
    public override void OnSceneActivated()
    {
        if (Scenes.Find<Portal>() is not { } portal) return;
        // The swap comes first, because AddToRoomRenderers at once writes the door's state into
        // the materials it finds on the renderers.
        DoMaterialSwap();
        portal.AddToRoomRenderers(_renderers);
    }

    private void DoMaterialSwap()
    {
        foreach (var renderer in _renderers)
            if (renderer.Exists()) renderer.SharedMaterials = [.. renderer.SharedMaterials.Select(material => material.Exists() ? Convert(material) : material)];
    }

    private static Material Convert(Material source)
    {
        // Already converted materials pass through unchanged, so a repeated swap does no harm to
        // them.
        if (StencilShaders.Contains(source.Shader.Name)) return source;
        bool isParticle = source.Shader.Name.Contains("particle", StringComparison.OrdinalIgnoreCase);
        // Cut out either by keyword together with a cutoff value, or by a mode within 0.1 of 1, so
        // that 0.95 still counts.
        bool isCut = source.Has("_Cutoff") && source.HasKeyword("_ALPHATEST_ON") || MathF.Abs(source.GetFloat("_Mode") - CutoutMode) <= Tolerance;
        var colour = source.Has("_Color") || source.Has("_BaseColor") ? source.MainColour : Colour.White;
        // An alpha of 0.99 or a queue of 2501 is enough. For particles this does not matter, as
        // their shader is chosen first.
        bool isSeeThrough = colour.A < 1 || source.Queue > 2500;

        string shader = isParticle ? PortalStencilShaderNameParticle : isSeeThrough ? PortalStencilShaderNameTransparent : PortalStencilShaderName;
        // A new material takes the look over, so the source and other objects that use it stay as
        // they are.
        var copy = new Material(shader) { Name = source.Name };
        copy.Set("_TintColor", 1f);
        copy.Set("_TintColorValue", colour);
        if (isCut)
        {
            copy.Set("_AlphaClip", 1f);
            copy.Set("_Cutoff", source.GetFloat("_Cutoff"));
        }
        if (source.MainTexture is { } picture) copy.MainTexture = picture;
        return copy;
    }
}
