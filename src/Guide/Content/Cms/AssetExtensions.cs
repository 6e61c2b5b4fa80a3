namespace Lumavo.Network;

/// <summary>Kinds of media by the extensions of their files; lower case, without the dot.</summary>
public static class AssetExtensions
{
    public static readonly string[] Images = ["jpg", "jpeg", "png"];
    public static readonly string[] Videos = ["mov", "mp4", "m4v", "vp8", "webm"];
    public static readonly string[] Audio = ["mp3", "ogg", "m4a", "aac"];
    public static readonly string[] Bundles = ["bundle", "prefab", "ios", "android"];
    public static readonly string[] Models = ["glb", "gltf"];
    public static readonly string[] All = [.. Images, .. Videos, .. Audio, .. Bundles, .. Models];

    public static string Of(string fileName) => Path.GetExtension(fileName).TrimStart('.').ToLowerInvariant();
}
