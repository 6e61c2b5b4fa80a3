namespace Lumavo.General;

/// <summary>Writes to a disk that may be full or closed to us.</summary>
internal static class DiskWrite
{
    /// <summary>What kept the disk from taking it; none when all went well.</summary>
    public static Exception? Try(Action write)
    {
        try
        {
            write();
            return null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return error;
        }
    }

    /// <summary>Keeps what only spares work or a download later: without it, life goes on.</summary>
    public static void Spare(string path, ReadOnlyMemory<byte> content)
    {
        if (Try(() => Files.Write(path, content.Span)) is { } error) Log.Warning($"{Path.GetFileName(path)} can't be kept: {error.Message}");
    }

    /// <inheritdoc cref="Spare(string, ReadOnlyMemory{byte})"/>
    public static void Spare(string path, string text) => Spare(path, System.Text.Encoding.UTF8.GetBytes(text));
}
