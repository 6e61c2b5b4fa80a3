namespace Lumavo.Engine;

/// <summary>An object of settings that ships with the program.</summary>
public abstract class ConfigurationObject
{
    /// <summary>After it was read.</summary>
    protected internal virtual void OnLoaded() { }
}

/// <summary>What ships with the program or the edition, found by path without extension.</summary>
public static class Resources
{
    /// <summary>Folders that are searched in order.</summary>
    public static List<string> Folders { get; } = [];

    /// <summary>Registers something made by code under a path.</summary>
    public static void Define(string path, Template template) => throw new NotImplementedException();

    /// <summary>At once; none when missing. Kinds: Template, AudioClip, Texture, Sprite, string, ConfigurationObject.</summary>
    public static T? Load<T>(string path) where T : class => throw new NotImplementedException();

    public static Task<T?> LoadLater<T>(string path, Action<float>? progress = null, CancellationToken token = default) where T : class => throw new NotImplementedException();

    /// <summary>Everything of that kind below a folder.</summary>
    public static IReadOnlyList<T> LoadAll<T>(string folder) where T : class => throw new NotImplementedException();

    /// <summary>The file behind a path, for players that read it themselves (video); none when missing.</summary>
    public static string? FindFile(string path) => throw new NotImplementedException();

    /// <summary>Gives back what nobody refers to; takes at least one frame and never blocks.</summary>
    public static Task FreeUnused() => throw new NotImplementedException();
}

/// <summary>A 3D model read from a glTF or GLB file.</summary>
public static class Gltf
{
    /// <summary>Left-handed, largest side 1 m; every copy made from the template has nodes of its own.</summary>
    public static Task<Template> Import(byte[] file, string name = "", Action<float>? progress = null, CancellationToken token = default) => throw new NotImplementedException();
}

/// <summary>MIME types by file extension.</summary>
public static class Mime
{
    /// <summary>"application/octet-stream" for unknown ones.</summary>
    public static string OfExtension(string fileName) => throw new NotImplementedException();
}
