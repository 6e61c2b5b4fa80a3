using System.Text;

namespace Lumavo.Engine;

/// <summary>The files of this running copy.</summary>
public static class Files
{
    private const int LongestNameInBytes = 200;
    private const string Refused = "/\\:*?\"<>|";

    public static string DataFolder => Host.Options.DataFolder;

    /// <summary>Whether the text can be a file's name on every system: no separators, "..", ":", control characters or device names.</summary>
    public static bool IsPlainName(string? name) =>
        !string.IsNullOrWhiteSpace(name)
        && Encoding.UTF8.GetByteCount(name) <= LongestNameInBytes
        && name[^1] is not ('.' or ' ')
        && !IsDeviceName(name)
        && !name.Any(IsRefused);

    /// <summary>Replaces every refused character by "_".</summary>
    public static string ToPlainName(string name)
    {
        var plain = string.Concat(name.Select(letter => IsRefused(letter) ? '_' : letter));
        if (plain.Length == 0 || plain[^1] is '.' or ' ') plain = plain.TrimEnd('.', ' ') + "_";
        if (IsDeviceName(plain)) plain = "_" + plain;
        return Encoding.UTF8.GetByteCount(plain) <= LongestNameInBytes ? plain : Shorten(plain);
    }

    /// <summary>The path of a relative name from outside, or none when it would leave the folder.</summary>
    public static string? Inside(string folder, string relative)
    {
        var parts = relative.Split('/');
        return parts.All(IsPlainName) ? Path.Combine([folder, .. parts]) : null;
    }

    /// <summary>The one path of what lies there, however it is written and through whatever links.</summary>
    public static string TruePath(string path)
    {
        path = Path.TrimEndingDirectorySeparator(Path.GetFullPath(path));
        if (Path.GetDirectoryName(path) is not { } folder) return path;
        path = Path.Combine(TruePath(folder), Path.GetFileName(path));
        return File.ResolveLinkTarget(path, returnFinalTarget: false) is { } target ? TruePath(target.FullName) : path;
    }

    /// <summary>Writes beside, then renames, so that a half-written file never bears the name.</summary>
    public static void Write(string path, string text) => Write(path, Encoding.UTF8.GetBytes(text));

    /// <inheritdoc cref="Write(string, string)"/>
    public static void Write(string path, ReadOnlySpan<byte> bytes) => Write(path, bytes, null);

    /// <summary>The same for what only the person who runs the program may read.</summary>
    public static void WriteSecret(string path, ReadOnlySpan<byte> bytes) => Write(path, bytes, UnixFileMode.UserRead | UnixFileMode.UserWrite);

    /// <inheritdoc cref="WriteSecret(string, ReadOnlySpan{byte})"/>
    public static void WriteSecret(string path, string text) => WriteSecret(path, Encoding.UTF8.GetBytes(text));

    /// <summary>The same for what is too long to be held whole.</summary>
    public static void Write(string path, Action<Stream> write)
    {
        using var file = new ArrivingFile(path);
        write(file.Content);
        file.Finish();
    }

    private static void Write(string path, ReadOnlySpan<byte> bytes, UnixFileMode? mode)
    {
        using var file = new ArrivingFile(path, mode);
        file.Content.Write(bytes);
        file.Finish();
    }

    /// <summary>Removes what earlier runs were still writing when they were ended, below this folder too.</summary>
    public static void RemoveUnfinished(string folder)
    {
        if (Directory.Exists(folder)) ArrivingFile.RemoveAbandoned(folder);
    }

    /// <summary>Moves a file that can't be read out of the way, so that nothing in it is lost. Answers its new name.</summary>
    internal static string KeepAside(string path)
    {
        var number = 1;
        while (File.Exists($"{path}.damaged-{number}")) number++;
        var aside = $"{path}.damaged-{number}";
        File.Move(path, aside);
        return aside;
    }

    private static bool IsRefused(char letter) => char.IsControl(letter) || Refused.Contains(letter);

    // These open devices instead of files on Windows, with any extension.
    private static bool IsDeviceName(string name)
    {
        var stem = name.Split('.')[0].TrimEnd().ToUpperInvariant();
        return stem is "CON" or "PRN" or "AUX" or "NUL"
            || stem.Length == 4 && char.IsAsciiDigit(stem[3]) && (stem.StartsWith("COM") || stem.StartsWith("LPT"));
    }

    // Long names keep their beginning and extension; a digest keeps them apart.
    private static string Shorten(string name)
    {
        var digest = Convert.ToHexString(System.Security.Cryptography.SHA256.HashData(Encoding.UTF8.GetBytes(name)), 0, 8);
        var extension = Path.GetExtension(name) is { Length: < 12 } end ? end : "";
        var room = LongestNameInBytes - digest.Length - Encoding.UTF8.GetByteCount(extension) - 1;
        var start = new StringBuilder();
        foreach (var rune in name.EnumerateRunes())
        {
            if ((room -= rune.Utf8SequenceLength) < 0) break;
            start.Append(rune);
        }
        return $"{start}-{digest}{extension}";
    }
}
