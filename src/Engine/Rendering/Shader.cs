using System.Numerics;
using Lumavo.Engine.Rendering;

namespace Lumavo.Engine;

/// <summary>One of the fixed programs; content brings none of its own.</summary>
public sealed class Shader
{
    private static readonly Dictionary<string, Shader> Found = [];
    private static readonly Dictionary<string, string> Aliases = [];
    private static readonly Dictionary<string, string> KeywordAliases = [];

    static Shader() => Host.OnReset(() =>
    {
        Found.Clear();
        Aliases.Clear();
        KeywordAliases.Clear();
        Globals.Clear();
    });

    private Shader(string name, ShaderDefinition definition)
    {
        Name = name;
        Definition = definition;
    }

    /// <summary>The name it was looked up by.</summary>
    public string Name { get; }

    internal ShaderDefinition Definition { get; }

    /// <summary>Values for all materials that have none of their own.</summary>
    internal static PropertyValues Globals { get; } = new();

    internal static IEnumerable<string> Names => ShaderDefinition.All.Select(definition => definition.Name);

    /// <summary>None for unknown names.</summary>
    public static Shader? Find(string name)
    {
        if (Found.TryGetValue(name, out var shader)) return shader;
        var known = Aliases.GetValueOrDefault(name, name);
        var definition = Array.Find(ShaderDefinition.All, definition => definition.Name == known);
        return definition is null ? null : Found[name] = new Shader(name, definition);
    }

    /// <summary>Gives one of the engine's shaders a further name.</summary>
    public static void Alias(string name, string known)
    {
        Aliases[name] = known;
        Found.Remove(name);
    }

    /// <summary>Gives a keyword a further name.</summary>
    public static void AliasKeyword(string name, string known) => KeywordAliases[name] = known;

    /// <summary>The number of a property name, the same for the whole run.</summary>
    public static int PropertyId(string name) => PropertyNames.Id(name);

    public static void SetGlobal(string name, float value) => Globals.Set(PropertyNames.Slot(name), value);
    public static void SetGlobal(string name, Colour value) => Globals.Set(PropertyNames.Slot(name), (Vector4)value);
    public static void SetGlobal(string name, Vector4 value) => Globals.Set(PropertyNames.Slot(name), value);
    public static void SetGlobal(string name, Texture? value) => Globals.Set(PropertyNames.Slot(name), value);
    public static void SetGlobalInt(string name, int value) => SetGlobal(name, (float)value);

    public static float GetGlobalFloat(string name) => Globals.Find(PropertyNames.Slot(name), out float value) ? value : 0;
    public static int GetGlobalInt(string name) => (int)GetGlobalFloat(name);
    public static Colour GetGlobalColour(string name) => (Colour)GetGlobalVector(name);
    public static Vector4 GetGlobalVector(string name) => Globals.Find(PropertyNames.Slot(name), out Vector4 value) ? value : default;

    internal static string KnownKeyword(string name) => KeywordAliases.GetValueOrDefault(name, name);
}
