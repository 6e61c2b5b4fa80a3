using System.Numerics;
using System.Reflection;

namespace Lumavo.Engine;

/// <summary>All marked classes with what content may set and call on them. Content reaches nothing else.</summary>
internal static class ContentTable
{
    private static readonly Dictionary<Type, ContentType> Known = [];
    private static readonly Lazy<Dictionary<string, Type>> Components = new(FindComponents);

    private static readonly Dictionary<Type, string> ParameterNames = new()
    {
        [typeof(string)] = "string",
        [typeof(int)] = "int",
        [typeof(float)] = "float",
        [typeof(bool)] = "bool",
        [typeof(Vector3)] = "vector",
        [typeof(Colour)] = "colour",
        [typeof(Node)] = "node",
        [typeof(Rectangle)] = "rectangle",
    };

    public static IEnumerable<string> Names => Components.Value.Keys;

    /// <summary>The component of a name; null for unknown ones.</summary>
    public static ContentType? Component(string name) => Components.Value.TryGetValue(name, out var type) ? Of(type) : null;

    public static ContentType Of(Type type)
    {
        lock (Known) return Known.TryGetValue(type, out var known) ? known : Known[type] = new ContentType(type);
    }

    /// <summary>"string" for text and so on, "material" for things of the bundle; types that wirings can't carry have no name.</summary>
    public static string? NameOf(Type parameter)
    {
        if (ParameterNames.TryGetValue(parameter, out var name)) return name;
        return parameter.IsAssignableTo(typeof(EngineObject)) || parameter == typeof(VideoClip) || parameter == typeof(Sprite) ? SmallFirst(parameter.Name) : null;
    }

    public static string SmallFirst(string name) => char.ToLowerInvariant(name[0]) + name[1..];

    private static Dictionary<string, Type> FindComponents()
    {
        var engine = typeof(ContentTable).Assembly;
        var assemblies = AppDomain.CurrentDomain.GetAssemblies()
            .Where(assembly => assembly == engine || assembly.GetReferencedAssemblies().Any(name => name.FullName == engine.FullName));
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
        foreach (var member in Lineage(type).SelectMany(level => level.GetMembers(Members | BindingFlags.DeclaredOnly)))
        {
            if (member.GetCustomAttribute<SettingAttribute>() is { } mark)
            {
                var setting = new ContentSetting(mark.Name ?? (member is FieldInfo ? member.Name : ContentTable.SmallFirst(member.Name)), member);
                foreach (var name in mark.OlderNames.Prepend(setting.Name)) Settings.TryAdd(name, setting);
                if (member is PropertyInfo { SetMethod: { } setter } property && ContentTable.NameOf(property.PropertyType) != null)
                    Add(new ContentOperation(setter, setting.Name));
            }
            if (member is MethodInfo method && method.IsDefined(typeof(OperationAttribute), inherit: false)) AddOperation(method);
        }
    }

    public string Name => type.GetCustomAttribute<ContentAttribute>()?.Name ?? type.Name;

    /// <summary>Settings and events by every name that they ever had.</summary>
    public Dictionary<string, ContentSetting> Settings { get; } = [];

    /// <summary>By name and parameter type, such as "Play(string)". Simple settings can be called by their names too.</summary>
    public Dictionary<string, ContentOperation> Operations { get; } = [];

    public Component Create() => (Component)Activator.CreateInstance(type, nonPublic: true)!;

    private static IEnumerable<Type> Lineage(Type type)
    {
        for (var level = type; level != null && level != typeof(object); level = level.BaseType) yield return level;
    }

    private void AddOperation(MethodInfo method)
    {
        var operation = new ContentOperation(method, method.IsSpecialName ? method.Name[(method.Name.IndexOf('_') + 1)..] : method.Name);
        var parameters = method.GetParameters();
        if (parameters.Length > 1 || (operation.Parameter is { } parameter && ContentTable.NameOf(parameter) == null))
            throw new InvalidOperationException($"{type.Name}.{operation.Name} can't be an operation: content passes one simple value at most.");
        Add(operation);
    }

    private void Add(ContentOperation operation) => Operations.TryAdd(operation.Signature, operation);
}

/// <summary>A marked property or field.</summary>
internal sealed class ContentSetting(string name, MemberInfo member)
{
    public string Name => name;

    public Type Type => member is PropertyInfo property ? property.PropertyType : ((FieldInfo)member).FieldType;

    public bool IsEvent => Type.IsAssignableTo(typeof(IWired));

    public object? Get(object owner) => member is PropertyInfo property ? property.GetValue(owner) : ((FieldInfo)member).GetValue(owner);

    public void Set(object owner, object? value)
    {
        if (member is PropertyInfo property) property.SetValue(owner, value);
        else ((FieldInfo)member).SetValue(owner, value);
    }
}

/// <summary>A marked method with one parameter at most, or a setting that is changed later.</summary>
internal sealed class ContentOperation(MethodInfo method, string name)
{
    private readonly MethodInvoker invoker = MethodInvoker.Create(method);
    private readonly ParameterInfo? parameter = method.GetParameters().FirstOrDefault();

    public string Name => name;

    public Type? Parameter => parameter?.ParameterType;

    /// <summary>Whether a call without a value will do.</summary>
    public bool TakesNothing => parameter is null or { HasDefaultValue: true };

    public string Signature => $"{Name}({(Parameter == null ? "" : ContentTable.NameOf(Parameter))})";

    public void Call(object target, object? argument)
    {
        if (parameter == null) invoker.Invoke(target);
        else invoker.Invoke(target, argument);
    }

    /// <summary>What to pass when a call names no value.</summary>
    public object? Default => parameter?.DefaultValue;

    /// <summary>The method itself, where an event's argument is just what it takes.</summary>
    public Action<T>? Direct<T>(object target) =>
        Parameter == typeof(T) && method.ReturnType == typeof(void) ? method.CreateDelegate<Action<T>>(target) : null;
}
