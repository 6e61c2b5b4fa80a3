namespace Lumavo.Network;

/// <summary>Why a request for an asset or a remote file ended as it did.</summary>
public enum UploadDownloadHandlerStatus
{
    Success = 0,
    GenericError = 1,

    /// <summary>The source doesn't have it; another one may.</summary>
    NotFound = 2,

    /// <summary>The address is none that the source can read; another one may.</summary>
    ParameterError = 3,

    PermissionDenied = 4,
    ConnectionError = 5,
    OutOfMemory = 6,
    OutOfDiskSpace = 7,

    /// <summary>The server has too much to do, and was waited for.</summary>
    Timeout = 8,

    UnsupportedFileType = 9,

    /// <summary>The data arrived but can't be turned into an asset.</summary>
    DataProcessingError = 10,
}

/// <summary>A file is there, but nothing can be made of it. Loading it again won't help, so the user gets to know which one it is.</summary>
public sealed class DamagedFileException(string file, string message) : IOException(message)
{
    public string File => file;
}

/// <summary>How a request ended. A failure is an answer, not an exception: callers expect it.</summary>
public record Outcome(UploadDownloadHandlerStatus Status, Exception? Error = null)
{
    public static readonly Outcome Success = new(UploadDownloadHandlerStatus.Success);

    public bool IsSuccess => Status == UploadDownloadHandlerStatus.Success;

    /// <summary>What went wrong, in words; empty after a success.</summary>
    public string Message => Error?.Message ?? "";

    public static Outcome Failure(UploadDownloadHandlerStatus status, string message) => new(status, new IOException(message));

    /// <summary>What an error means that came while a file was written or read.</summary>
    public static Outcome Of(Exception error) => new(IsDiskFull(error) ? UploadDownloadHandlerStatus.OutOfDiskSpace : UploadDownloadHandlerStatus.GenericError, error);

    private static bool IsDiskFull(Exception error)
    {
        const int noSpaceOnUnix = 28, noSpaceOnWindows = unchecked((int)0x80070070);
        return error is IOException { HResult: noSpaceOnUnix or noSpaceOnWindows };
    }
}

/// <summary>How a request ended that answers with something.</summary>
public sealed record Outcome<T>(UploadDownloadHandlerStatus Status, T? Result, Exception? Error = null) : Outcome(Status, Error)
    where T : class
{
    public static new Outcome<T> Failure(UploadDownloadHandlerStatus status, string message) => new(status, null, new IOException(message));

    public static Outcome<T> Failure(Outcome other) => new(other.Status, null, other.Error);

    public static implicit operator Outcome<T>(T result) => new(UploadDownloadHandlerStatus.Success, result);
}
