namespace Lumavo.Network;

/// <summary>
/// An address in a setting is complete, or a path that begins with "/". A path is asked of the server that was named at the
/// start; without one, it means a file of the edition's, or of one on which that is built.
/// </summary>
public static class SettingAddress
{
    /// <summary>What <see cref="Http"/> can be asked for; none for a setting that is empty or leads nowhere.</summary>
    public static string? Resolve(string setting)
    {
        if (IsComplete(setting)) return setting;
        if (!IsPath(setting)) return null;
        if (ContentServer.Given is { } server) return server + setting;
        string[] places = [.. Resources.Folders.Select(folder => Path.GetFullPath(setting[1..], folder))];
        return (places.FirstOrDefault(File.Exists) ?? places.FirstOrDefault()) is { } file ? new Uri(file).AbsoluteUri : null;
    }

    /// <summary>Whether the setting makes sense; an empty one does.</summary>
    public static bool IsValid(string setting) => setting.Length == 0 || IsComplete(setting) || IsPath(setting);

    internal static bool IsComplete(string setting) =>
        Uri.TryCreate(setting, UriKind.Absolute, out var address) && address.Scheme is "http" or "https";

    private static bool IsPath(string setting) => setting.StartsWith('/') && setting[1..].Split('/').All(Files.IsPlainName);
}
