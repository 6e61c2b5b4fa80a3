namespace Lumavo.Engine;

/// <summary>The one check that every name from outside passes before it becomes a file's name; the same on every system.</summary>
public static class FileNames
{
    private const int LongestInBytes = 200;
    private const string Refused = "/\\:*?\"<>|";

    /// <summary>Whether the text can name a file as it stands: no folders, no refused or control characters.</summary>
    public static bool IsValid(string? name) =>
        !string.IsNullOrWhiteSpace(name)
        && System.Text.Encoding.UTF8.GetByteCount(name) <= LongestInBytes
        && name[^1] is not ('.' or ' ')
        && !IsDeviceName(name)
        && !name.Any(IsRefused);

    /// <summary>The text with every refused character replaced by "_".</summary>
    public static string Clean(string name) =>
        string.Create(name.Length, name, static (target, source) =>
        {
            for (var i = 0; i < source.Length; i++) target[i] = IsRefused(source[i]) ? '_' : source[i];
        });

    /// <summary>Joins a folder and a relative path from outside, or null when it would leave the folder.</summary>
    public static string? Inside(string folder, string relative)
    {
        var parts = relative.Split('/');
        return parts.All(IsValid) ? Path.Combine([folder, .. parts]) : null;
    }

    private static bool IsRefused(char letter) => letter < ' ' || letter == '\x7f' || Refused.Contains(letter);

    // These open devices instead of files on Windows, with any extension.
    private static bool IsDeviceName(string name)
    {
        var stem = name.AsSpan(0, name.IndexOf('.') is var dot and >= 0 ? dot : name.Length).TrimEnd();
        if (stem.Length == 4 && char.IsAsciiDigit(stem[3])) return Is(stem[..3], "com") || Is(stem[..3], "lpt");
        return Is(stem, "con") || Is(stem, "prn") || Is(stem, "aux") || Is(stem, "nul");

        static bool Is(ReadOnlySpan<char> text, string word) => text.Equals(word, StringComparison.OrdinalIgnoreCase);
    }
}
