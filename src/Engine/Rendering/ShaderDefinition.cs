/*
 * Holds the table of fixed shaders and the rules that turn a material's values into fixed-function
 * state. Each entry of All joins a name, a shader text, a default queue and properties with a
 * State function, which is run against a material and mostly builds on Surface, Faded or
 * StencilOf. Shader.Find picks entries by name, and ShaderPass uses Find to match a program's
 * uniforms to properties and takes kinds and defaults from them. A new shader is therefore a new
 * entry, with a name of its own.
 */
using System.Numerics;

namespace Lumavo.Engine.Rendering;

/// <summary>
/// The kind decides how ShaderPass sends a value: Number uses only X, LinearColour is converted
/// from sRGB first, Colour and Vector go out unchanged apart from fading, and an unset Matrix
/// becomes the identity whatever its default says.
/// </summary>
internal enum PropertyKind { Number, Colour, LinearColour, Vector, Matrix, Texture }

/// <summary>A value that a shader takes, with what it is when nobody sets it.</summary>
internal readonly record struct ShaderProperty(string Name, PropertyKind Kind, Vector4 Default)
{
    /// <summary>
    /// Worked out once from the name at construction; a copy made by "with" under another name
    /// would keep the old number.
    /// </summary>
    public int Id { get; } = PropertyNames.Id(Name);

    /// <summary>Whether its alpha is that of the whole surface, so that it fades with the material.</summary>
    public bool Fades { get; } = Name is "_Color" or "_FaceColor" or "_OutlineColor" or "_TintColorValue";
}

/// <summary>One of the fixed shaders: its text, its values, and how it is drawn.</summary>
internal sealed class ShaderDefinition(string name, string file, int queue, params ShaderProperty[] properties)
{
    /// <summary>
    /// Static fields are filled from top to bottom, so this one and PlainColour must stay above
    /// All. Below it, they would still be empty structs when the entries copy them.
    /// </summary>
    private static readonly ShaderProperty PictureSection = Vector("_MainTex_ST", new(1, 1, 0, 0));
    private static readonly ShaderProperty PlainColour = Colour("_Color");

    /// <summary>
    /// Must be unique within All, since lookups take the first match. The file may be shared:
    /// Unlit, Particle and Picture all use the text "Unlit" and differ in properties, features and
    /// state.
    /// </summary>
    public string Name { get; } = name;
    public string File { get; } = file;
    public ShaderFeatures Features { get; private init; }

    /// <summary>Where in the order of drawing its materials stand unless they say otherwise.</summary>
    public int Queue { get; } = queue;

    /// <summary>
    /// Every shader gets PictureSection at the end, so entries in All needn't list it.
    /// </summary>
    public ShaderProperty[] Properties { get; } = [.. properties, PictureSection];

    /// <summary>Fixed-function settings that follow from a material's values.</summary>
    public Func<Material, DrawState> State { get; private init; } = static material => Faded(material, Cull.Back);

    /// <summary>Whether <c>_BaseColor</c> is another name for <c>_Color</c> here.</summary>
    public bool TakesBaseColour { get; private init; }

    public bool IsFullScreen { get; private init; }

    /// <summary>
    /// Goes by file rather than name, so a further entry built on either text would count too.
    /// </summary>
    public bool ShowsShadows => File is "Lit" or "ShadowFloor";

    /// <summary>
    /// Lower queues are drawn first, which the portal entries need: PortalSurface at 1900 marks the
    /// opening in the stencil without colour, PortalDepth at 1901 works only where that mark is,
    /// and PortalWorld at 2000 then tests against it. Changing one of these numbers can break that
    /// order.
    /// </summary>
    public static readonly ShaderDefinition[] All =
    [
        new("Lit", "Lit", 2000, Linear("_Color"), Texture("_MainTex"), Number("_Cutoff", 0.5f), Number("_Mode"), Linear("_EmissionColor", 0, 0, 0),
            Texture("_EmissionMap"), Number("_Metallic"), Number("_Roughness", 1), Texture("_MetalRoughMap"),
            Texture("_NormalMap"), Number("_NormalScale", 1), Texture("_OcclusionMap"), Number("_OcclusionStrength", 1), Number("_TwoSided"))
        {
            // Lit declares its colours as Linear because light is added up in its shader, while
            // Unlit passes them on as they are.
            TakesBaseColour = true,
            State = static material => Surface(material),
        },
        new("Unlit", "Unlit", 2000, PlainColour, Texture("_MainTex"), Number("_Cutoff", 0.5f), Number("_Mode"), Colour("_EmissionColor", 0, 0, 0), Number("_TwoSided"))
        {
            TakesBaseColour = true,
            State = static material => Surface(material),
        },
        new("Particle", "Unlit", 3000, PlainColour, Texture("_MainTex"), Number("_Cutoff", 0.5f), Number("_Mode"), Colour("_EmissionColor", 0, 0, 0))
        {
            TakesBaseColour = true,
            State = static material => Faded(material, Cull.None) with { Blend = material.GetFloat("_Mode") == 4 ? Blend.Additive : Blend.Alpha },
        },
        new("Picture", "Unlit", 3000, Texture("_MainTex"), Colour("_TintColor"), PlainColour, Number("_RenderBackside"), Number("_ZTest", (int)Comparison.LessOrEqual))
        {
            // State keeps the blending and stencil of Faded and replaces only the depth test. The
            // number in _ZTest is cast unchecked, so it has to be one of Comparison's values.
            Features = ShaderFeatures.Tinted,
            State = static material => Faded(material, BackIf(material, "_RenderBackside")) with { Depth = (Comparison)material.GetInt("_ZTest") },
        },
        new("PictureCutout", "Unlit", 2450, Texture("_MainTex"), Colour("_TintColor"), PlainColour, Number("_RenderBackside"), Number("_Cutoff", 0.5f))
        {
            Features = ShaderFeatures.Tinted | ShaderFeatures.AlphaTest,
            State = static material => new() { Cull = BackIf(material, "_RenderBackside"), Blend = Blend.Alpha },
        },
        new("Video", "Video", 3000, Texture("_MainTex"), Colour("_TintColor"), Colour("_BackColor", 0, 0, 0, 0), PlainColour)
        {
            State = static material => Faded(material, material.GetColour("_BackColor").A > 0 ? Cull.None : Cull.Back),
        },
        new("VideoAlphaPacked", "Video", 3000, Texture("_MainTex"), Colour("_TintColor"), Colour("_BackColor", 0, 0, 0, 0), PlainColour)
        {
            Features = ShaderFeatures.AlphaPacked,
            State = static material => Faded(material, material.GetColour("_BackColor").A > 0 ? Cull.None : Cull.Back),
        },
        new("Text", "Text", 3000, Texture("_MainTex"), Colour("_FaceColor"), Colour("_OutlineColor", 0, 0, 0, 0), Number("_StencilComp", 8))
        {
            State = static material => Faded(material, Cull.None),
        },
        new("Spline", "Spline", 3000, PlainColour, Vector("_startNodePosition"), Vector("_endNodePosition"),
            Number("_FadeIn"), Number("_FadeOut"), Number("_StripeOffset"), Number("_StripeLength", 0.3f))
        {
            State = static material => Faded(material, Cull.None),
        },
        new("MapMarker", "MapMarker", 2000, Colour("_BaseColor"), Colour("_OutlineColor"), Number("_OutlineStrength"), Texture("_MainTex"))
        {
            State = static _ => new() { Blend = Blend.Alpha },
        },
        new("ShadowFloor", "ShadowFloor", 2900, Colour("_Color", 0, 0, 0))
        {
            State = static material => Faded(material, Cull.Back) with { DepthOffset = -1 },
        },
        new("CameraImage", "CameraImage", 1000, Texture("_MainTex"), Texture("_EnvironmentDepth"), Texture("_PeopleDepth"),
            new("_DisplayTransform", PropertyKind.Matrix, default), Vector("_DepthRange", new(0.1f, 1000, 0, 0)),
            Number("ca_brightness", 50), Number("ca_contrast", 50), Number("ca_saturation", 50), Number("ca_blend_amount"),
            Number("ca_blend"), Number("ca_bypass_all"), Colour("ca_tint_color"))
        {
            // Passing the depth test everywhere lets the image cover the target whatever depth it
            // holds, and queue 1000 puts it before the solid things at 2000.
            IsFullScreen = true,
            State = static _ => new() { Cull = Cull.None, Depth = Comparison.Always },
        },
        FullScreen("AlphaBlit", Blend.Premultiplied, PlainColour),
        FullScreen("ResizeBilinear", Blend.None),
        FullScreen("Blur", Blend.None, Vector("_Direction", new(1, 0, 0, 0))),
        Stencil("SimpleStencil", 2000, Cull.Back),
        Stencil("SimpleStencilAlpha", 3000, Cull.Back),
        Stencil("SimpleStencilParticle", 3000, Cull.None),
        new("PortalSurface", "Unlit", 1900, PlainColour, Number("_ZWrite"))
        {
            State = static material => new()
            {
                Cull = Cull.None, ColourWrite = false, DepthWrite = material.GetFloat("_ZWrite") > 0, Stencil = new() { Pass = StencilPass.Replace },
            },
        },
        new("PortalDepth", "Unlit", 1901, PlainColour)
        {
            State = static _ => new()
            {
                Cull = Cull.None, ColourWrite = false, Depth = Comparison.Always, IsAtTheEnd = true,
                Stencil = new() { Compare = Comparison.Equal },
            },
        },
        new("PortalWorld", "Unlit", 2000, PlainColour, Texture("_MainTex"), Number("_PortalWorldRef", 1), Number("_Mode"), Number("_Cutoff", 0.5f))
        {
            TakesBaseColour = true,
            State = static material => Surface(material) with
            {
                Stencil = BehindPortal(material) ?? new(),
            },
        },
        new("Dome", "Dome", 2950, PlainColour, Texture("_MainTex"), Number("_alpha", 1), Number("_ZTest", (int)Comparison.LessOrEqual))
        {
            // Dropping front faces leaves the inner side of the dome visible to an eye within it.
            State = static material => Faded(material, Cull.Front) with { Depth = (Comparison)material.GetInt("_ZTest") },
        },
        new("Glow", "Glow", 2960, PlainColour, Number("_Height"), Number("_Radius"), Number("_Flicker"))
        {
            State = static material => Faded(material, Cull.None) with { Blend = Blend.Additive },
        },
        new("Puzzle", "Puzzle", 3000, PlainColour, Texture("_Tex"), Vector("_Offset"), Number("_Radius", 1.5f))
        {
            State = static material => Faded(material, Cull.None),
        },
        new("Wallpaper", "Wallpaper", 2000, PlainColour, Texture("_Main"), Texture("_EnvironmentDepth"),
            new("_DisplayTransform", PropertyKind.Matrix, default), Number("_LeavesGaps"))
        {
            State = static material => Surface(material),
        },
    ];

    /// <summary>
    /// Null is an ordinary answer: programs also have uniforms such as ShadowMap that no material
    /// sets. The plain search is enough, as ShaderPass asks only while it is being built.
    /// </summary>
    public ShaderProperty? Find(int id)
    {
        foreach (var property in Properties)
            if (property.Id == id) return property;
        return null;
    }

    /// <summary>
    /// Fills all four components with the value, though only X is read for numbers.
    /// </summary>
    private static ShaderProperty Number(string name, float value = 0) => new(name, PropertyKind.Number, new(value));
    private static ShaderProperty Vector(string name, Vector4 value = default) => new(name, PropertyKind.Vector, value);
    private static ShaderProperty Texture(string name) => new(name, PropertyKind.Texture, default);
    /// <summary>
    /// Opaque white is the default because multiplying by it changes nothing; colours that should
    /// add nothing, such as emission, pass zeros instead.
    /// </summary>
    private static ShaderProperty Colour(string name, float r = 1, float g = 1, float b = 1, float a = 1) => new(name, PropertyKind.Colour, new(r, g, b, a));
    private static ShaderProperty Linear(string name, float r = 1, float g = 1, float b = 1) => new(name, PropertyKind.LinearColour, new(r, g, b, 1));

    /// <summary>
    /// The name doubles as the file name, and _MainTex comes first as the picture to be read.
    /// </summary>
    private static ShaderDefinition FullScreen(string name, Blend blend, params ShaderProperty[] properties) =>
        new(name, name, 0, [Texture("_MainTex"), .. properties]) { IsFullScreen = true, State = _ => DrawState.Flat with { Blend = blend } };

    /// <summary>
    /// Here _TintColor is a number, unlike in Picture, and the colour itself is _TintColorValue.
    /// The material's queue picks the state: at 2000 it is solid, at 3000 it is blended, and both
    /// keep the stencil test.
    /// </summary>
    private static ShaderDefinition Stencil(string name, int queue, Cull cull) =>
        new(name, "Stencil", queue, Texture("_MainTex"), Number("_TintColor", 1), Colour("_TintColorValue"),
            Number("_AlphaClip"), Number("_Cutoff", 0.5f), Number("_StencilComp", 8), Number("_PortalWorldRef"))
        {
            State = material => material.Queue > 2500 ? Faded(material, cull) : new() { Cull = cull, Stencil = StencilOf(material) },
        };

    private static Cull BackIf(Material material, string property) => material.GetFloat(property) > 0 ? Cull.None : Cull.Back;

    /// <summary>Solid, or see-through when its mode or its place in the order says so.</summary>
    private static DrawState Surface(Material material)
    {
        // With _Mode 0 or 1 at queue 2000 the surface is solid; _Mode 2 makes it blended, and so
        // does any mode from queue 2501 on, while 2500 is still solid. The solid state carries no
        // stencil test, so PortalWorld adds its own.
        var cull = BackIf(material, "_TwoSided");
        return material.Queue > 2500 || material.GetFloat("_Mode") >= 2 ? Faded(material, cull) : new() { Cull = cull };
    }

    /// <summary>
    /// Depth isn't written, because a see-through surface must not hide what is drawn behind it
    /// later.
    /// </summary>
    private static DrawState Faded(Material material, Cull cull) =>
        new() { Cull = cull, Blend = Blend.Alpha, DepthWrite = false, Stencil = StencilOf(material) };

    /// <summary>Only where the opening was drawn; none for what can be seen everywhere.</summary>
    private static StencilState? BehindPortal(Material material) =>
        material.GetFloat("_PortalWorldRef") > 0 ? new() { Compare = Comparison.Equal } : null;

    /// <summary>
    /// A portal reference above 0 wins over _StencilComp: with 1 and 8 set, the test is Equal.
    /// Without a reference the number is clamped before the cast, so 0 becomes 1 and 12 becomes 8.
    /// </summary>
    private static StencilState StencilOf(Material material) =>
        BehindPortal(material) is { } behind ? behind
        : material.Has("_StencilComp") ? new() { Compare = (Comparison)Math.Clamp(material.GetInt("_StencilComp"), 1, 8) }
        : new();
}
