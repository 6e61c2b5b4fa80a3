using System.Numerics;

namespace Lumavo.Engine;

/// <summary>One of the fixed programs; content brings none of its own.</summary>
public sealed class Shader
{
    private static readonly Dictionary<string, string> Aliases = [];

    static Shader() => Host.OnReset(Aliases.Clear);

    internal Shader(string name, string known)
    {
        Name = name;
        Known = known;
    }

    /// <summary>The name it was looked up by.</summary>
    public string Name { get; }

    /// <summary>The engine's own name for it.</summary>
    internal string Known { get; }

    /// <summary>None for unknown names.</summary>
    public static Shader? Find(string name) => throw new NotImplementedException();

    /// <summary>Gives one of the engine's shaders a further name.</summary>
    public static void Alias(string name, string known) => Aliases[name] = known;

    /// <summary>The number of a property name, the same for the whole run.</summary>
    public static int PropertyId(string name) => throw new NotImplementedException();

    public static void SetGlobal(string name, float value) => throw new NotImplementedException();
    public static void SetGlobal(string name, Colour value) => throw new NotImplementedException();
    public static void SetGlobal(string name, Vector4 value) => throw new NotImplementedException();
    public static void SetGlobal(string name, Texture? value) => throw new NotImplementedException();
    public static void SetGlobalInt(string name, int value) => throw new NotImplementedException();

    public static float GetGlobalFloat(string name) => throw new NotImplementedException();
    public static int GetGlobalInt(string name) => throw new NotImplementedException();
    public static Colour GetGlobalColour(string name) => throw new NotImplementedException();
    public static Vector4 GetGlobalVector(string name) => throw new NotImplementedException();
    public static Texture? GetGlobalTexture(string name) => throw new NotImplementedException();
}

/// <summary>A shader with its values. Unset ones come from the global values, then from the shader.</summary>
public sealed class Material : EngineObject
{
    public Material(string shader) : this(Shader.Find(shader) ?? throw new ArgumentException($"There is no shader \"{shader}\".")) { }

    public Material(Shader shader) => Shader = shader;

    /// <summary>A copy with the same values.</summary>
    public Material(Material other) : this(other.Shader) => throw new NotImplementedException();

    public string Name { get; set; } = "";

    /// <summary>Changing it keeps the values.</summary>
    public Shader Shader { get; set; }

    /// <summary>Up to 2500 opaque, above from back to front.</summary>
    public int Queue { get; set; }

    /// <summary><c>_Color</c> or <c>_BaseColor</c>, whichever the shader has.</summary>
    public Colour MainColour { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }

    public Texture? MainTexture { get => throw new NotImplementedException(); set => throw new NotImplementedException(); }

    public bool Has(string property) => throw new NotImplementedException();

    public float GetFloat(string property) => throw new NotImplementedException();
    public int GetInt(string property) => throw new NotImplementedException();
    public Colour GetColour(string property) => throw new NotImplementedException();
    public Vector4 GetVector(string property) => throw new NotImplementedException();
    public Texture? GetTexture(string property) => throw new NotImplementedException();

    public void Set(string property, float value) => throw new NotImplementedException();
    public void SetInt(string property, int value) => throw new NotImplementedException();
    public void Set(string property, Colour value) => throw new NotImplementedException();
    public void Set(string property, Vector4 value) => throw new NotImplementedException();
    public void Set(string property, Texture? value) => throw new NotImplementedException();

    public bool HasKeyword(string keyword) => throw new NotImplementedException();
    public void SetKeyword(string keyword, bool on = true) => throw new NotImplementedException();
}
