/*
 * Compiles and links a pair of shaders, then asks the linked program which values it has.
 * FindValues fills the table of locations and the list of values, gives textures their units and
 * ties shared blocks to their bindings, all once in the constructor. Later the Set methods look a
 * name up, or take a location directly, and write into the program in use, so Use must come first.
 * A failure to compile or link throws with the driver's log.
 */
using System.Numerics;
using Silk.NET.OpenGL;

namespace Lumavo.Engine.Rendering;

/// <summary>A compiled pair of shaders and the places of its values.</summary>
internal sealed unsafe class GpuProgram : IDisposable
{
    private readonly Gpu gpu;
    private readonly Dictionary<string, int> locations = [];

    public GpuProgram(Gpu gpu, string name, string vertex, string fragment)
    {
        this.gpu = gpu;
        var gl = gpu.Gl;
        Handle = gl.CreateProgram();
        var vertexShader = Compile(ShaderType.VertexShader, name, vertex);
        var fragmentShader = Compile(ShaderType.FragmentShader, name, fragment);
        gl.AttachShader(Handle, vertexShader);
        gl.AttachShader(Handle, fragmentShader);
        gl.LinkProgram(Handle);
        gl.GetProgram(Handle, ProgramPropertyARB.LinkStatus, out var linked);
        if (linked == 0) throw new InvalidOperationException($"Shader {name} doesn't link: {gl.GetProgramInfoLog(Handle)}");
        // The linked program keeps its own code. A shader that is still attached would outlive its
        // deletion, so both are detached first.
        gl.DetachShader(Handle, vertexShader);
        gl.DetachShader(Handle, fragmentShader);
        gl.DeleteShader(vertexShader);
        gl.DeleteShader(fragmentShader);
        FindValues();
    }

    public uint Handle { get; private set; }

    /// <summary>Every value outside a block, in the shader's order; textures carry their unit.</summary>
    public List<ShaderValue> Values { get; } = [];

    /// <summary>Whose values the program holds; several shaders share one file.</summary>
    public ShaderPass? LastPass { get; set; }

    public void Use() => gpu.Use(Handle);

    /// <summary>
    /// A name that the shader lacks, or that its compiler dropped as unused, gives -1, and OpenGL
    /// quietly ignores writes to that location.
    /// </summary>
    public int Location(string name) => locations.GetValueOrDefault(name, -1);

    /// <summary>The unit that a texture of this name is read from.</summary>
    public int Unit(string name)
    {
        // Gives -1 for a value that isn't a texture and 0 for an unknown name.
        foreach (var value in Values)
            if (value.Name == name) return value.Unit;
        return 0;
    }

    public void Set(string name, float value) => gpu.Gl.Uniform1(Location(name), value);
    public void Set(string name, in Vector4 value) => Set(Location(name), value);
    public void Set(string name, in Matrix4x4 value) => Set(Location(name), value);
    public void Set(int location, in Vector4 value) => gpu.Gl.Uniform4(location, value.X, value.Y, value.Z, value.W);

    public void Set(int location, in Matrix4x4 value)
    {
        // The sixteen floats go over as they lie in memory, without transposing. Rows here become
        // columns in the shader, so a vector multiplied from the left here is multiplied from the
        // right there.
        fixed (float* start = &value.M11) gpu.Gl.UniformMatrix4(location, 1, false, start);
    }

    public void Set(string name, ReadOnlySpan<Vector4> values)
    {
        // Fills a shader array from its first element on; an empty span sets nothing.
        fixed (Vector4* start = values) gpu.Gl.Uniform4(Location(name), (uint)values.Length, (float*)start);
    }

    public void Dispose()
    {
        gpu.Retire(GpuResource.Program, Handle);
        Handle = 0;
    }

    private uint Compile(ShaderType type, string name, string source)
    {
        var shader = gpu.Gl.CreateShader(type);
        gpu.Gl.ShaderSource(shader, source);
        gpu.Gl.CompileShader(shader);
        gpu.Gl.GetShader(shader, ShaderParameterName.CompileStatus, out var compiled);
        if (compiled == 0) throw new InvalidOperationException($"{type} {name} doesn't compile: {gpu.Gl.GetShaderInfoLog(shader)}");
        return shader;
    }

    private void FindValues()
    {
        var gl = gpu.Gl;
        gl.GetProgram(Handle, ProgramPropertyARB.ActiveUniforms, out var count);
        // Texture units are written below, and such writes go to the program in use.
        Use();
        var unit = 0;
        for (uint i = 0; i < count; i++)
        {
            var name = gl.GetActiveUniform(Handle, i, out _, out UniformType type);
            var bracket = name.IndexOf('[');
            // Arrays are reported with their first index, so "lights[0]" is kept as "lights",
            // which also finds the first element's location.
            if (bracket >= 0) name = name[..bracket];
            var location = gl.GetUniformLocation(Handle, name);
            // Values inside a block have no location of their own and are left out.
            if (location < 0) continue;
            locations[name] = location;
            var isTexture = type is UniformType.Sampler2D or UniformType.Sampler2DShadow;
            if (isTexture) gl.Uniform1(location, unit);
            // Units count textures alone: a texture, a number and another texture get 0, -1 and 1.
            // The program remembers them, so drawing has just to bind textures to these units.
            Values.Add(new ShaderValue(name, location, type, isTexture ? unit++ : -1));
        }
        for (var block = 0; block < UniformBlocks.Names.Length; block++)
        {
            var index = gl.GetUniformBlockIndex(Handle, UniformBlocks.Names[block]);
            // The largest number means that the shader lacks this block.
            if (index != uint.MaxValue) gl.UniformBlockBinding(Handle, index, (uint)block);
        }
    }
}

internal readonly record struct ShaderValue(string Name, int Location, UniformType Type, int Unit);

/// <summary>The blocks of values that all shaders share, by their binding.</summary>
internal static class UniformBlocks
{
    /// <summary>
    /// These numbers must equal the places in Names, because FindValues uses the place as the
    /// binding.
    /// </summary>
    public const uint Frame = 0, Bones = 1;
    public static readonly string[] Names = ["Frame", "Bones"];
}
