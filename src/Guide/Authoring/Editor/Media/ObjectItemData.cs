namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>One medium on the page of media, with a fresh record of it that can be placed or given to somebody.</summary>
public sealed record ObjectItemData
{
    public required ObjectAssetType type { get; init; }
    public string title { get; init; } = "";

    /// <summary>Where it lies, name included; by this the list is ordered.</summary>
    public required string description { get; init; }

    public required SceneObjectRecord sceneObject { get; init; }

    /// <summary>Of models and ready-made objects.</summary>
    public string bundleName { get; init; } = "";

    public required string assetAddress { get; init; }
    public string extension { get; init; } = "";
    public bool isFromCMS { get; init; }

    /// <summary>The login whose it is; nothing for what belongs to nobody alone.</summary>
    public string rootUserFolder { get; init; } = "";

    public bool isGltfModel => type == ObjectAssetType.Gltf;

    public bool IsOwn => isFromCMS && rootUserFolder != "" && rootUserFolder == UserManager.CurrentLogin;

    /// <summary>As a person would call the file. The catalogue of what ships with the edition tells kinds of media, not of files.</summary>
    public string FileName => field ??=
        (isFromCMS ? null : Path.GetFileName(Resources.FindFile(assetAddress))) ?? $"{description[(description.LastIndexOf('/') + 1)..]}.{extension}";

    public override string ToString() => description;
}
