namespace Lumavo.Engine;

/// <summary>A content component that bundles may name.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ContentAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}

/// <summary>
/// A stored setting of a content component, or an event that it tells. Without a name it is the member's own, with a
/// small first letter for properties; further names are older spellings.
/// </summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field)]
public sealed class SettingAttribute(string? name = null, params string[] olderNames) : Attribute
{
    public string? Name { get; } = name;
    public string[] OlderNames { get; } = olderNames;
}

/// <summary>A method, or the setter of a property, that wirings of content may call.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class OperationAttribute : Attribute;
