namespace Lumavo.Engine;

public enum OperationStatus { None, Succeeded, Failed }

/// <summary>A load from a content package that goes on.</summary>
public sealed class PackageOperation<T>
{
    public bool IsDone { get; internal set; }
    public OperationStatus Status { get; internal set; }
    public T? Result { get; internal set; }
    public float Progress { get; internal set; }
    public long DownloadedBytes { get; internal set; }
    public long TotalBytes { get; internal set; }

    /// <summary>The innermost one is the web error.</summary>
    public Exception? Error { get; internal set; }
    public required Task<T> Task { get; init; }
}

public sealed record PackageLocation(string Key, string Address);

/// <summary>Assets on a host, listed in catalogues.</summary>
public static class ContentPackages
{
    public static string? CatalogueAddress { get; set; }

    public static Task Initialise() => throw new NotImplementedException();

    /// <summary>The catalogues that have changed.</summary>
    public static Task<IReadOnlyList<string>> UpdateCatalogues() => throw new NotImplementedException();

    public static Task<IReadOnlyList<PackageLocation>> Locations(string label) => throw new NotImplementedException();

    public static PackageOperation<T> Load<T>(string key) where T : class => throw new NotImplementedException();

    /// <summary>0 when stored on the device; an unknown key is an error.</summary>
    public static Task<long> DownloadSize(string key) => throw new NotImplementedException();

    /// <summary>Gives back an operation, an asset or a node made from one.</summary>
    public static void Release(object loaded) => throw new NotImplementedException();
}
