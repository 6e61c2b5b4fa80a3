/*
 * Compiles two embedded shader texts into a linked OpenGL program and sets its uniforms. The
 * constructor builds at once, so the context must already be current on the calling thread. Call
 * Use before Set, because glUniform writes to whichever program is in use. Set finds its location
 * through Place, which remembers it until Renew builds another program.
 */
using System.Numerics;
using System.Reflection;
using Silk.NET.OpenGL;

namespace Lumavo.Simulation.View;

/// <summary>One of the programs that ship inside this assembly.</summary>
internal sealed unsafe class PlaceProgram
{
    private readonly GL gl;
    private readonly string vertex, fragment;
    private readonly string[] features;
    private readonly Dictionary<string, int> values = [];
    private uint program;

    /// <param name="features">What the texts test with #ifdef.</param>
    public PlaceProgram(GL gl, string vertex, string fragment, params string[] features)
    {
        (this.gl, this.vertex, this.fragment, this.features) = (gl, vertex, fragment, features);
        program = Build();
    }

    /// <summary>
    /// Starts as if it had never drawn. The few programs that were there before go with the window: where one thread deletes what another
    /// has drawn with, some drivers take it out of that one's hands in the midst of a frame.
    /// </summary>
    public void Renew()
    {
        // Locations belong to one linked program, and the next may number them differently.
        values.Clear();
        program = Build();
    }

    public void Use() => gl.UseProgram(program);

    /// <summary>
    /// The matrix goes over untransposed: the rows of Matrix4x4 arrive as columns, which suits
    /// matrix times vector in the shader.
    /// </summary>
    public void Set(string name, Matrix4x4 value) => gl.UniformMatrix4(Place(name), 1, false, (float*)&value);
    public void Set(string name, Vector4 value) => gl.Uniform4(Place(name), value);
    public void Set(string name, Vector3 value) => gl.Uniform3(Place(name), value);
    public void Set(string name, Vector2 value) => gl.Uniform2(Place(name), value);
    public void Set(string name, float value) => gl.Uniform1(Place(name), value);

    /// <summary>
    /// The uniform receives the number of the unit, not the texture's handle. The unit stays active
    /// afterwards.
    /// </summary>
    public void Set(string name, int unit, TextureTarget kind, uint texture)
    {
        gl.ActiveTexture(TextureUnit.Texture0 + unit);
        gl.BindTexture(kind, texture);
        gl.Uniform1(Place(name), unit);
    }

    private uint Build()
    {
        var program = gl.CreateProgram();
        uint[] shaders = [Compile(ShaderType.VertexShader, vertex), Compile(ShaderType.FragmentShader, fragment)];
        foreach (var shader in shaders) gl.AttachShader(program, shader);
        gl.LinkProgram(program);
        if (gl.GetProgram(program, ProgramPropertyARB.LinkStatus) == 0)
            throw new InvalidOperationException($"{vertex} and {fragment} don't fit: {gl.GetProgramInfoLog(program)}");
        // Only marks them: OpenGL keeps an attached shader until its program is gone.
        foreach (var shader in shaders) gl.DeleteShader(shader);
        return program;
    }

    private int Place(string name)
    {
        // A name that the program doesn't have gives −1, which is remembered too. OpenGL ignores
        // values set there, so a misspelt name raises no error.
        if (!values.TryGetValue(name, out var place)) values[name] = place = gl.GetUniformLocation(program, name);
        return place;
    }

    private uint Compile(ShaderType kind, string name)
    {
        const string version = "#version 330 core\n";
        var defines = string.Concat(features.Select(f => $"#define {f}\n"));
        var shader = gl.CreateShader(kind);
        // #version has to come before everything else, so the defines follow it and the embedded
        // texts can't bring a version of their own.
        gl.ShaderSource(shader, version + defines + Text(name));
        gl.CompileShader(shader);
        return gl.GetShader(shader, ShaderParameterName.CompileStatus) != 0
            ? shader
            : throw new InvalidOperationException($"{name}: {gl.GetShaderInfoLog(shader)}");
    }

    private static string Text(string name)
    {
        using var stream = Assembly.GetExecutingAssembly().GetManifestResourceStream(name)
            ?? throw new InvalidOperationException($"The shader {name} is not part of this build.");
        using var reader = new StreamReader(stream);
        return reader.ReadToEnd();
    }
}
