/*
 * Connects one shader definition with one compiled program and sends material values to it. The
 * constructor pairs the program's uniforms with the definition's properties once; Use then walks
 * these pairs, binding textures each time and sending other values only after a change. A value is
 * looked for in the overrides, then the material, then the globals, and last comes the property's
 * default.
 */
using System.Numerics;
using Silk.NET.OpenGL;

namespace Lumavo.Engine.Rendering;

/// <summary>A program of one shader, and how a material's values reach it.</summary>
internal sealed class ShaderPass
{
    private readonly Gpu gpu;
    private readonly ShaderDefinition definition;
    private readonly List<Binding> bindings = [];
    private Material? material, overrides;
    /// <summary>
    /// Together with the two materials this records what was sent last.
    /// </summary>
    private int version = -1;

    public ShaderPass(Gpu gpu, ShaderDefinition definition, GpuProgram program)
    {
        this.gpu = gpu;
        this.definition = definition;
        Program = program;
        World = program.Location("World");
        foreach (var value in program.Values)
        {
            // Uniforms unknown to the definition, such as World, get no binding and must be set by
            // the caller.
            if (definition.Find(PropertyNames.Id(value.Name)) is { } property) bindings.Add(new Binding(property, PropertyNames.Slot(property.Id), value));
            if (value.Name == "ShadowMap") ShadowUnit = value.Unit;
            if (value.Name == "_MainTex") MainTextureUnit = value.Unit;
        }
    }

    public GpuProgram Program { get; }

    /// <summary>Where the model matrix goes; -1 when instanced or skinned.</summary>
    public int World { get; }

    /// <summary>Where the shadow texture goes; -1 if the pass reads none.</summary>
    public int ShadowUnit { get; } = -1;

    public int MainTextureUnit { get; } = -1;

    /// <summary>Makes this pass current with the material's values, sending only what may have changed.</summary>
    public void Use(Material material, Material? overrides = null)
    {
        Program.Use();
        // The sum shows a change only as long as each version can do nothing but grow.
        int now = material.Version + Shader.Globals.Version + (overrides?.Version ?? 0);
        // Uniform values live in the program, so if another pass used it in between, they have to
        // be sent again.
        bool same = Program.LastPass == this && this.material == material && this.overrides == overrides && version == now;
        foreach (var binding in bindings)
        {
            // Texture units are shared by all programs and may hold something else by now, so
            // textures are bound even when nothing changed.
            if (binding.Value.Unit >= 0) BindTexture(binding, material, overrides);
            else if (!same) Send(binding, material, overrides);
        }
        (this.material, this.overrides, version, Program.LastPass) = (material, overrides, now, this);
    }

    private void BindTexture(in Binding binding, Material material, Material? overrides)
    {
        var texture = Find(binding.Slot, material, overrides);
        var pixels = texture?.OnGpu(gpu) ?? (binding.Property.Name == "_NormalMap" ? gpu.FlatNormal : gpu.White);
        gpu.BindTexture(binding.Value.Unit, pixels.Handle);
    }

    /// <summary>
    /// A null that was set on purpose ends the search too, so an override can hide the material's
    /// texture and BindTexture falls back to a plain one.
    /// </summary>
    private static Texture? Find(int slot, Material material, Material? overrides) =>
        overrides is not null && overrides.Values.Find(slot, out Texture? texture)
        || material.Values.Find(slot, out texture) || Shader.Globals.Find(slot, out texture) ? texture.OrNull() : null;

    private void Send(in Binding binding, Material material, Material? overrides)
    {
        int slot = binding.Slot, location = binding.Value.Location;
        switch (binding.Property.Kind)
        {
            case PropertyKind.Number:
                float number = overrides is not null && overrides.Values.Find(slot, out float value) || material.Values.Find(slot, out value)
                    || Shader.Globals.Find(slot, out value) ? value : binding.Property.Default.X;
                // The cast cuts off fractions, so 1.9 arrives as 1.
                if (binding.Value.Type == UniformType.Int) gpu.Gl.Uniform1(location, (int)number);
                else gpu.Gl.Uniform1(location, number);
                break;
            case PropertyKind.Matrix:
                Program.Set(location, overrides is not null && overrides.Values.Find(slot, out Matrix4x4 matrix) || material.Values.Find(slot, out matrix)
                    || Shader.Globals.Find(slot, out matrix) ? matrix : Matrix4x4.Identity);
                break;
            default:
                var vector = overrides is not null && overrides.Values.Find(slot, out Vector4 four) || material.Values.Find(slot, out four)
                    || Shader.Globals.Find(slot, out four) ? four : binding.Property.Default;
                // Defaults and overrides fade as well: an alpha of 0.8 at a presence of 0.5 is
                // sent as 0.4.
                if (binding.Property.Fades) vector.W *= material.Presence;
                Program.Set(location, binding.Property.Kind == PropertyKind.LinearColour ? LinearLight.From(vector) : vector);
                break;
        }
    }

    private readonly record struct Binding(ShaderProperty Property, int Slot, ShaderValue Value);
}

/// <summary>From sRGB to light that can be added up.</summary>
internal static class LinearLight
{
    public static Vector4 From(Vector4 colour) => new(From(colour.X), From(colour.Y), From(colour.Z), colour.W);

    public static Vector3 From(Colour colour) => new(From(colour.R), From(colour.G), From(colour.B));

    /// <summary>
    /// Dark values follow a straight line and the rest a power curve: 0.04 gives about 0.0031, 0.5
    /// about 0.214, and 1 stays 1.
    /// </summary>
    private static float From(float value) => value <= 0.04045f ? value / 12.92f : MathF.Pow((value + 0.055f) / 1.055f, 2.4f);
}
