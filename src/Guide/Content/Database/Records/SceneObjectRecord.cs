using System.Numerics;

namespace Lumavo.General.Database.Records;

/// <summary>A picture, video, sound or model of a scene.</summary>
public sealed partial class SceneObjectRecord : ICloneable
{
    /// <summary>In the address of every video that repeats.</summary>
    internal const string LoopingVideos = "_VideosLooping";

    /// <summary>Sixteen bytes as text end so, and then the name follows.</summary>
    private const string EndOfUniqueId = "==_";

    public string objectID = "";
    public string titleTerm = "";

    /// <summary>Pose relative to the scene, in metres and degrees.</summary>
    public float sceneRelX, sceneRelY, sceneRelZ;
    public float orientationX, orientationY, orientationZ;
    public float scale = 1;

    public string imagePath = "";
    public bool needsTriggerWarning;
    public bool showBackside = true;
    public bool cutoutTransparency;
    public bool allowFullscreenPlayback = true;
    public bool isLooping;
    public bool autoPlay;

    /// <summary>When it shows while the scene's audio guide plays.</summary>
    public float timelineStart, timelineEnd;

    /// <summary>The right half of the video holds its transparency.</summary>
    public bool isAlphaPackedVideo;

    public string videoPath = "", audioPath = "";

    /// <summary>Address of a ready-made object.</summary>
    public string prefabPath = "";

    public string arTitle = "";
    public string gltfPath = "";

    public void SetPosition(Vector3 position) => (sceneRelX, sceneRelY, sceneRelZ) = (position.X, position.Y, position.Z);

    public void SetOrientation(Quaternion orientation)
    {
        var degrees = Angles.From(orientation);
        (orientationX, orientationY, orientationZ) = (degrees.X, degrees.Y, degrees.Z);
    }

    public void SetScale(float scale) => this.scale = scale;

    /// <summary>The kind of the first address that is set; an object without any counts as an image.</summary>
    public ObjectAssetType GetAssetType() => ObjectKind.Of(this).Type;

    public string GetPathFromAssetType() => ObjectKind.Of(this).AddressOf(this) ?? "";

    /// <summary>The same medium once more: a record by itself, which can be moved and changed without the other.</summary>
    public SceneObjectRecord AsNew()
    {
        var copy = (SceneObjectRecord)Clone();
        copy.objectID = $"{Convert.ToBase64String(Guid.NewGuid().ToByteArray())}_{NameIn(objectID)}";
        return copy;
    }

    /// <summary>The part of an id that a person can read: the name of the medium.</summary>
    internal static string NameIn(string objectID) => objectID.Split(EndOfUniqueId)[^1];

    public override string ToString() => objectID;

    public object Clone() => MemberwiseClone();
}
