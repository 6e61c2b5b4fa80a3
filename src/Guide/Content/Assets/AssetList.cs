namespace Lumavo.Network;

/// <summary>One asset in the catalogue of a source.</summary>
public readonly record struct AssetListEntry()
{
    /// <summary>What it is loaded by.</summary>
    public string address { get; init; } = "";

    public string name { get; init; } = "";

    /// <summary>Lower case, without the dot.</summary>
    public string extension { get; init; } = "";

    public string path { get; init; } = "";

    /// <summary>Its MIME type where the source knows it.</summary>
    public string fileType { get; init; } = "";

    public string folder { get; init; } = "";

    /// <summary>When its file last changed, where the source knows it.</summary>
    public DateTime modified { get; init; }

    public string remoteFilePath { get; init; } = "";
    public bool isFromWebCMS { get; init; }
    public bool isTransparentVideo { get; init; }
    public string createdBy { get; init; } = "";
    public bool isGltfModel { get; init; }
}

/// <summary>What a source, or all of them, can deliver.</summary>
public sealed class AssetListDownloadResult
{
    public List<AssetListEntry> assets = [];
}
