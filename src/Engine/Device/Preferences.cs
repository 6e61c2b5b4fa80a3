namespace Lumavo.Engine;

/// <summary>Small values that outlive the program.</summary>
public static class Preferences
{
    /// <summary>A value of another type reads as the default.</summary>
    public static int GetInt(string key, int missing = 0) => throw new NotImplementedException();
    public static float GetFloat(string key, float missing = 0) => throw new NotImplementedException();
    public static string GetText(string key, string missing = "") => throw new NotImplementedException();

    public static void Set(string key, int value) => throw new NotImplementedException();
    public static void Set(string key, float value) => throw new NotImplementedException();
    public static void Set(string key, string value) => throw new NotImplementedException();

    public static bool Has(string key) => throw new NotImplementedException();
    public static void Delete(string key) => throw new NotImplementedException();
    public static void DeleteAll() => throw new NotImplementedException();

    /// <summary>Writes now; also done when focus is lost and at the end.</summary>
    public static void Save() { }

    internal static void Load() { }
}

/// <summary>Secrets in a file that only its owner may read.</summary>
public static class ProtectedStore
{
    public static string? Get(string key) => throw new NotImplementedException();
    public static void Set(string key, string value) => throw new NotImplementedException();
    public static void Delete(string key) => throw new NotImplementedException();
    public static void DeleteAll() => throw new NotImplementedException();
}

/// <summary>The files of this running copy.</summary>
public static class Files
{
    public static string DataFolder => Host.Options.DataFolder;

    /// <summary>Whether the text can be a file's name on every system: no separators, "..", ":", control characters or device names.</summary>
    public static bool IsPlainName(string name) => throw new NotImplementedException();

    /// <summary>Replaces every refused character by "_".</summary>
    public static string ToPlainName(string name) => throw new NotImplementedException();

    /// <summary>Writes beside, then renames, so that a half-written file never bears the name.</summary>
    public static void Write(string path, string text) => throw new NotImplementedException();
    public static void Write(string path, ReadOnlySpan<byte> bytes) => throw new NotImplementedException();
}
