/*
 * Collects ShaderFeatures flags for a material: it starts with those of the shader's definition,
 * adds what the keywords, _Mode and the main texture call for, then asks OfLit or IsGraded when
 * the shader's name is Lit or CameraImage. Flags are only added, so a material can't drop one that
 * the definition has. Nothing is kept between calls, so a result has to be asked for again once
 * the material or the keywords change.
 */
namespace Lumavo.Engine.Rendering;

/// <summary>Finds the leanest variant of a shader that shows what a material asks for.</summary>
internal static class MaterialFeatures
{
    private const int LastOpaque = 2500;

    public static ShaderFeatures Of(Material material, HashSet<string> keywords)
    {
        var features = material.Shader.Definition.Features;
        foreach (var keyword in keywords)
            features |= keyword switch
            {
                "_ALPHATEST_ON" => ShaderFeatures.AlphaTest,
                "_EMISSION" => ShaderFeatures.Emission,
                "STEREO_LEFT_RIGHT" => ShaderFeatures.StereoLeftRight,
                "ENVIRONMENT_DEPTH" => ShaderFeatures.EnvironmentDepth,
                "PEOPLE_DEPTH" => ShaderFeatures.PeopleDepth,
                _ => 0,
            };
        if (material.GetInt("_Mode") == 1) features |= ShaderFeatures.AlphaTest;
        if (material.MainTexture is not null) features |= ShaderFeatures.Textured;
        return material.Shader.Definition.Name switch
        {
            "Lit" => features | OfLit(material),
            "CameraImage" when IsGraded(material) => features | ShaderFeatures.Graded,
            _ => features,
        };
    }

    private static ShaderFeatures OfLit(Material material)
    {
        ShaderFeatures features = 0;
        // Opacity 0.5 at queue 2000 with _Mode 0 gives Fading; the same at queue 3000 or with
        // _Mode 2 doesn't.
        if (material.Opacity < 1 && material.Queue <= LastOpaque && material.GetFloat("_Mode") < 2) features |= ShaderFeatures.Fading;
        if (material.GetTexture("_EmissionMap") is not null) features |= ShaderFeatures.EmissionMap;
        if (material.GetTexture("_NormalMap") is not null) features |= ShaderFeatures.NormalMap | ShaderFeatures.Glossy;
        if (material.GetFloat("_Metallic") > 0 || material.GetFloat("_Roughness") < 0.95f
            || material.GetTexture("_MetalRoughMap") is not null || material.GetTexture("_OcclusionMap") is not null) features |= ShaderFeatures.Glossy;
        return features;
    }

    /// <summary>
    /// At 50 the first three settings ask for nothing, and so does a blend of 0; any other value
    /// gives Graded, unless ca_bypass_all isn't 0.
    /// </summary>
    private static bool IsGraded(Material material) =>
        material.GetFloat("ca_bypass_all") == 0
        && (material.GetFloat("ca_brightness") != 50 || material.GetFloat("ca_contrast") != 50
            || material.GetFloat("ca_saturation") != 50 || material.GetFloat("ca_blend_amount") != 0);
}
