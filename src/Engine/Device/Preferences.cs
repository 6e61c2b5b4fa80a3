using Newtonsoft.Json.Linq;

namespace Lumavo.Engine;

/// <summary>Small values that outlive the program.</summary>
public static class Preferences
{
    private static PreferencesFile? file;

    static Preferences() => Host.OnReset(() => file = null);

    private static PreferencesFile File => file ??= new(Path.Combine(Files.DataFolder, "preferences.json"));

    /// <summary>A value of another type reads as the default.</summary>
    public static int GetInt(string key, int missing = 0) =>
        File.Read(key, JTokenType.Integer)?.ToObject<long>() is >= int.MinValue and <= int.MaxValue and var value ? (int)value : missing;

    /// <inheritdoc cref="GetInt"/>
    public static float GetFloat(string key, float missing = 0) => File.Read(key, JTokenType.Float)?.ToObject<float>() ?? missing;

    /// <inheritdoc cref="GetInt"/>
    public static string GetText(string key, string missing = "") => File.Read(key, JTokenType.String)?.ToObject<string>() ?? missing;

    public static void Set(string key, int value) => File.Write(key, value);
    public static void Set(string key, float value) => File.Write(key, value);
    public static void Set(string key, string value) => File.Write(key, value);

    public static bool Has(string key) => File.Has(key);
    public static void Delete(string key) => File.Delete(key);
    public static void DeleteAll() => File.DeleteAll();

    /// <summary>Writes now; also done when focus is lost and at the end.</summary>
    public static void Save() => file?.Save();

    internal static void Load() => _ = File;
}

/// <summary>Secrets in a file that only its owner may read.</summary>
public static class ProtectedStore
{
    private static SecretsFile? file;

    static ProtectedStore() => Host.OnReset(() => file = null);

    private static SecretsFile File => file ??= new(Path.Combine(Files.DataFolder, "protected.json"));

    public static string? Get(string key) => File.Read(key);
    public static void Set(string key, string value) => File.Write(key, value);
    public static void Delete(string key) => File.Delete(key);
}
