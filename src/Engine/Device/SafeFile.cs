using System.Text;

namespace Lumavo.Engine;

/// <summary>Writes files that are whole or absent: first under a temporary name, then renamed over the old one.</summary>
public static class SafeFile
{
    public static void Write(string path, string text) => Write(path, Encoding.UTF8.GetBytes(text));

    public static void Write(string path, ReadOnlySpan<byte> bytes, UnixFileMode? mode = null)
    {
        var temporary = TemporaryName(path);
        try
        {
            using (var stream = Create(temporary, mode))
            {
                stream.Write(bytes);
                stream.Flush(flushToDisk: true);
            }
            File.Move(temporary, path, overwrite: true);
        }
        catch
        {
            File.Delete(temporary);
            throw;
        }
    }

    /// <summary>Moves a file that can't be read out of the way, so that nothing in it is lost. Returns its new name.</summary>
    public static string KeepAside(string path)
    {
        var number = 1;
        string aside;
        do aside = $"{path}.damaged-{number++}";
        while (File.Exists(aside));
        File.Move(path, aside);
        return aside;
    }

    internal static string TemporaryName(string path)
    {
        if (Path.GetDirectoryName(path) is { Length: > 0 } folder) Directory.CreateDirectory(folder);
        return $"{path}.{Guid.NewGuid():N}.part";
    }

    private static FileStream Create(string path, UnixFileMode? mode)
    {
        var options = new FileStreamOptions { Mode = FileMode.CreateNew, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = mode;
        return new FileStream(path, options);
    }
}
