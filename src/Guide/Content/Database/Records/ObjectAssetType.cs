namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>The kind of a scene's object.</summary>
public enum ObjectAssetType
{
    Prefab = 0,
    Image = 1,
    Video = 2,
    VideoLoop = 3,
    Audio = 4,
    Gltf = 5,
}
