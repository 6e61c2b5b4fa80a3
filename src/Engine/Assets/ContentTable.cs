/*
 * Finds by reflection which classes content may name and which of their members it may set or
 * call. Component looks a name up among the marked classes, and Of builds a ContentType for a
 * class once and keeps it. Building one walks the class and its bases, and collects marked
 * properties and fields as ContentSetting and marked methods under a signature. Members without a
 * mark are left out, so the attributes alone decide what content reaches.
 */
using System.Numerics;
using System.Reflection;

namespace Lumavo.Engine;

/// <summary>All marked classes with what content may set and call on them. Content reaches nothing else.</summary>
internal static class ContentTable
{
    private static readonly Dictionary<Type, ContentType> Known = [];
    /// <summary>
    /// The search runs at the first lookup and its result is kept, so assemblies loaded after that
    /// aren't seen.
    /// </summary>
    private static readonly Lazy<Dictionary<string, Type>> Components = new(FindComponents);

    /// <summary>
    /// The types that an operation's parameter may have. A marked method that takes any other type
    /// makes building its ContentType fail.
    /// </summary>
    private static readonly Dictionary<Type, string> ParameterNames = new()
    {
        [typeof(string)] = "string",
        [typeof(int)] = "int",
        [typeof(float)] = "float",
        [typeof(bool)] = "bool",
        [typeof(Vector3)] = "vector",
        [typeof(Node)] = "node",
        [typeof(Rectangle)] = "rectangle",
    };

    /// <summary>The component of a name; null for unknown ones.</summary>
    public static ContentType? Component(string name) => Components.Value.TryGetValue(name, out var type) ? Of(type) : null;

    /// <summary>
    /// Takes any class, not only components. The lock covers building too, so two threads can't
    /// make two tables for one type.
    /// </summary>
    public static ContentType Of(Type type)
    {
        lock (Known) return Known.TryGetValue(type, out var known) ? known : Known[type] = new ContentType(type);
    }

    /// <summary>"string" for text and so on; types that wirings can't carry have no name.</summary>
    public static string? NameOf(Type parameter) => ParameterNames.GetValueOrDefault(parameter);

    private static Dictionary<string, Type> FindComponents()
    {
        var engine = typeof(ContentTable).Assembly;
        // Only the engine and assemblies that refer to it can carry its attributes, so the types
        // of others needn't be loaded.
        var assemblies = AppDomain.CurrentDomain.GetAssemblies()
            .Where(assembly => assembly == engine || assembly.GetReferencedAssemblies().Any(name => name.FullName == engine.FullName));
        // Two classes marked with the same name make ToDictionary throw. A subclass needs a mark
        // of its own, since inherited ones don't count.
        return assemblies.SelectMany(assembly => assembly.GetTypes())
            .Where(type => type.IsDefined(typeof(ContentAttribute), inherit: false) && type.IsAssignableTo(typeof(Component)))
            .ToDictionary(type => type.GetCustomAttribute<ContentAttribute>()!.Name);
    }
}

/// <summary>One class of the table.</summary>
internal sealed class ContentType
{
    private const BindingFlags Members = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    private readonly Type type;

    public ContentType(Type type)
    {
        this.type = type;
        // Goes level by level because reflection on a subclass leaves out the private members of
        // its bases. The class itself comes first, and with TryAdd its members win over those of a
        // base with the same name.
        foreach (var member in Lineage(type).SelectMany(level => level.GetMembers(Members | BindingFlags.DeclaredOnly)))
        {
            // The current name is added before the older ones, and each leads to the same member.
            if (member.GetCustomAttribute<SettingAttribute>() is { } setting)
                foreach (var name in setting.OlderNames.Prepend(setting.Name)) Settings.TryAdd(name, new ContentSetting(member));
            if (member is MethodInfo method && method.IsDefined(typeof(OperationAttribute), inherit: false)) AddOperation(method);
        }
    }

    /// <summary>By every name that they ever had.</summary>
    public Dictionary<string, ContentSetting> Settings { get; } = [];

    /// <summary>By name and parameter type, such as "Play(string)".</summary>
    public Dictionary<string, MethodInfo> Operations { get; } = [];

    /// <summary>
    /// The constructor may be private but must take no arguments. The cast fails for types that
    /// aren't components.
    /// </summary>
    public Component Create() => (Component)Activator.CreateInstance(type, nonPublic: true)!;

    private static IEnumerable<Type> Lineage(Type type)
    {
        for (var level = type; level != null && level != typeof(object); level = level.BaseType) yield return level;
    }

    private void AddOperation(MethodInfo method)
    {
        var parameters = method.GetParameters();
        // Accessors of properties are special names with a prefix: a marked "set_Volume" that
        // takes a float is listed as "Volume(float)".
        var name = method.IsSpecialName ? method.Name[(method.Name.IndexOf('_') + 1)..] : method.Name;
        // The signature holds the parameter type, so overloads such as "Play()" and "Play(string)"
        // stay apart.
        if (parameters.Length == 0) Operations.TryAdd(name + "()", method);
        else if (parameters.Length == 1 && ContentTable.NameOf(parameters[0].ParameterType) is { } parameter) Operations.TryAdd($"{name}({parameter})", method);
        else throw new InvalidOperationException($"{type.Name}.{name} can't be an operation: content passes one simple value at most.");
    }
}

/// <summary>A marked property or field.</summary>
internal sealed class ContentSetting(MemberInfo member)
{
    /// <summary>
    /// The cast holds because SettingAttribute can be put on properties and fields only.
    /// </summary>
    public Type Type => member is PropertyInfo property ? property.PropertyType : ((FieldInfo)member).FieldType;

    public object? Get(object owner) => member is PropertyInfo property ? property.GetValue(owner) : ((FieldInfo)member).GetValue(owner);

    /// <summary>
    /// Converts no JSON: the value must already fit Type, or reflection throws.
    /// </summary>
    public void Set(object owner, object? value)
    {
        if (member is PropertyInfo property) property.SetValue(owner, value);
        else ((FieldInfo)member).SetValue(owner, value);
    }
}
