/*
 * Builds GPU programs from GLSL text embedded in the assembly and keeps each one for reuse. Get
 * looks a program up by file, features and mask count; on a miss Build joins the texts, with a
 * #define for each feature, into a vertex and a fragment stage. Pass adds a second cache on top,
 * so shaders that name the same file share one program.
 */
using System.Text;

namespace Lumavo.Engine.Rendering;

/// <summary>Puts programs together from the shader files, one for each set of features in use.</summary>
internal sealed class ShaderPrograms(Gpu gpu) : IDisposable
{
    /// <summary>
    /// Static, as the text of a file is the same for every instance; the programs made from it
    /// belong to one Gpu.
    /// </summary>
    private static readonly Dictionary<string, string> Files = [];
    private readonly Dictionary<(string File, ulong Features), GpuProgram> programs = [];
    private readonly Dictionary<(ShaderDefinition Shader, ulong Features), ShaderPass> passes = [];

    /// <summary>Passes that cover the whole target have their own vertex stage.</summary>
    private static readonly HashSet<string> FullScreenFiles =
    [
        "CameraImage", "AlphaBlit", "ResizeBilinear", "Blur", "Planes", "Grade", "Bright", "Straighten", "DeviceFrame", "Sky", "Outline",
    ];

    public GpuProgram Get(string file, ShaderFeatures features = 0, int masks = 0)
    {
        // One number holds both: features in the low bits, the mask count from bit 48 up. Textured
        // with 2 masks gives 2 << 48 | 1. A feature at bit 48 or above would collide with the
        // masks.
        var key = (file, (ulong)features | (ulong)masks << 48);
        if (programs.TryGetValue(key, out var program)) return program;
        return programs[key] = Build(file, features, masks);
    }

    /// <summary>The program for one of the public shaders, ready to take a material's values.</summary>
    public ShaderPass Pass(ShaderDefinition shader, ShaderFeatures features, int masks = 0)
    {
        var key = (shader, (ulong)features | (ulong)masks << 48);
        if (passes.TryGetValue(key, out var pass)) return pass;
        return passes[key] = new ShaderPass(gpu, shader, Get(shader.File, features, masks));
    }

    public void Dispose()
    {
        foreach (var program in programs.Values) program.Dispose();
        programs.Clear();
    }

    private GpuProgram Build(string file, ShaderFeatures features, int masks)
    {
        // GLSL wants #version before anything else, and the defines must stand before the text
        // that tests them.
        var head = new StringBuilder("#version 330 core\n");
        foreach (var feature in Enum.GetValues<ShaderFeatures>())
            if ((features & feature) != 0) head.Append("#define ").Append(feature.Keyword()).Append('\n');
        head.Append("#define MASKS ").Append(masks).Append('\n');

        var common = Read("Common");
        if (FullScreenFiles.Contains(file))
        {
            // Both stages get the same text here; only VERTEX or FRAGMENT tells the file which
            // half to compile.
            var body = Read("FullScreen") + Read(file);
            return new GpuProgram(gpu, file, $"{head}#define VERTEX\n{common}{body}", $"{head}#define FRAGMENT\n{common}{body}");
        }
        // The shared texts come before the shader's own, as GLSL must see a function declared
        // before it is called.
        return new GpuProgram(gpu, file,
            $"{head}#define VERTEX\n{common}{Read("Vertex")}{Read(file)}",
            $"{head}#define FRAGMENT\n{common}{Read("Masks")}{Read("Shadow")}{Read(file)}");
    }

    private static string Read(string file)
    {
        if (Files.TryGetValue(file, out var text)) return text;
        using var stream = typeof(ShaderPrograms).Assembly.GetManifestResourceStream($"Shaders/{file}.glsl")
            ?? throw new InvalidOperationException($"There is no shader file {file}.");
        using var reader = new StreamReader(stream);
        // The added line break keeps the last line of one file from running into the first of the
        // next when they are joined.
        return Files[file] = reader.ReadToEnd() + "\n";
    }
}

/// <summary>What a shader can do beside its main job; each is a name in its text.</summary>
[Flags]
internal enum ShaderFeatures : ulong
{
    Textured = 1 << 0,
    AlphaTest = 1 << 1,
    Emission = 1 << 2,
    EmissionMap = 1 << 3,
    Glossy = 1 << 4,
    NormalMap = 1 << 5,
    Shadows = 1 << 6,
    Skinned = 1 << 7,
    Instanced = 1 << 8,
    Ui = 1 << 9,
    Tinted = 1 << 10,
    AlphaPacked = 1 << 11,
    StereoLeftRight = 1 << 12,
    Graded = 1 << 13,
    EnvironmentDepth = 1 << 14,
    PeopleDepth = 1 << 15,
    Glowing = 1 << 16,
    Straight = 1 << 17,
    Fading = 1 << 18,
}

internal static class ShaderFeatureNames
{
    /// <summary>
    /// Takes a single flag. Without a case of its own a flag becomes its name in capitals, so
    /// EmissionMap gives EMISSIONMAP, and renaming a member changes what the shader text must test
    /// for.
    /// </summary>
    public static string Keyword(this ShaderFeatures feature) => feature switch
    {
        ShaderFeatures.AlphaTest => "_ALPHATEST_ON",
        ShaderFeatures.Emission => "_EMISSION",
        ShaderFeatures.NormalMap => "_NORMALMAP",
        ShaderFeatures.AlphaPacked => "ALPHA_PACKED",
        ShaderFeatures.StereoLeftRight => "STEREO_LEFT_RIGHT",
        ShaderFeatures.EnvironmentDepth => "ENVIRONMENT_DEPTH",
        ShaderFeatures.PeopleDepth => "PEOPLE_DEPTH",
        _ => feature.ToString().ToUpperInvariant(),
    };
}
