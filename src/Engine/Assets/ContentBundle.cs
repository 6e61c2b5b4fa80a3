namespace Lumavo.Engine;

/// <summary>A content component that bundles may name.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class ContentAttribute(string name) : Attribute
{
    public string Name { get; } = name;
}

/// <summary>A stored setting of a content component; further names are older spellings.</summary>
[AttributeUsage(AttributeTargets.Property | AttributeTargets.Field)]
public sealed class SettingAttribute(string name, params string[] olderNames) : Attribute
{
    public string Name { get; } = name;
    public string[] OlderNames { get; } = olderNames;
}

/// <summary>A method that wirings of content may call.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class OperationAttribute : Attribute;

/// <summary>An archive of node trees and media; data only.</summary>
public sealed class ContentBundle : EngineObject
{
    public string Name { get; internal set; } = "";

    /// <summary>In the bundle's order; the first is the one delivered.</summary>
    public IReadOnlyList<Template> Templates { get; internal set; } = [];

    public static Task<ContentBundle> Open(string path, CancellationToken token = default) => throw new NotImplementedException();

    public static Task<ContentBundle> Open(byte[] file, string name = "", CancellationToken token = default) => throw new NotImplementedException();

    internal static ContentBundle OpenNow(byte[] file, string name) => throw new NotImplementedException();

    /// <summary>Closes it; with its live objects if asked.</summary>
    public void Unload(bool withObjects) => throw new NotImplementedException();
}
