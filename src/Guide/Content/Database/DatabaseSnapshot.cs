using Lumavo.UI.GuideMode.EditTools.CameraAdjustment;

namespace Lumavo.General.Database;

/// <summary>
/// A copy of the database that later changes don't touch, so that a worker can write it down. Records that are the
/// same object in the database are the same in the copy.
/// </summary>
internal sealed class DatabaseSnapshot
{
    /// <summary>That many take a millisecond or two. A larger tour goes on in the next frames.</summary>
    private const int ObjectsPerFrame = 2000;

    private readonly Dictionary<SceneRecord, SceneRecord> scenes = new(ReferenceEqualityComparer.Instance);
    private readonly Dictionary<StationRecord, StationRecord> stations = new(ReferenceEqualityComparer.Instance);

    /// <summary>Copied scenes and the objects that they held at that moment.</summary>
    private readonly List<(SceneRecord Copy, SceneObjectRecord[] Objects)> held = [];

    private DatabaseSnapshot() { }

    /// <summary>Which record belongs where is settled within the call, whatever the size of the tour.</summary>
    public static async Task<DataRoot> Of(DataRoot root)
    {
        var copy = new DatabaseSnapshot();
        var whole = new DataRoot
        {
            version = root.version,
            scenes = root.scenes.ConvertAll(copy.Copy),
            stations = root.stations.ConvertAll(copy.Copy),
            tours = root.tours.ConvertAll(copy.Copy),
            projectSpecificFields = new(root.projectSpecificFields),
            timestamp = root.timestamp,
            login = root.login,
        };
        await copy.CopyObjects();
        return whole;
    }

    private async Task CopyObjects()
    {
        int copied = 0;
        foreach (var (scene, objects) in held)
        {
            if (copied >= ObjectsPerFrame)
            {
                await Task.Yield();
                copied = 0;
            }
            scene.objects = new(objects.Select(Copy));
            copied += objects.Length;
        }
    }

    private TourRecord Copy(TourRecord tour)
    {
        var copy = (TourRecord)tour.Clone();
        copy.stations = tour.stations.ConvertAll(Copy);
        return copy;
    }

    private StationRecord Copy(StationRecord station)
    {
        if (stations.TryGetValue(station, out var copy)) return copy;
        copy = stations[station] = (StationRecord)station.Clone();
        copy.scenes = station.scenes.ConvertAll(Copy);
        copy.anchorPose = Copy(station.anchorPose);
        copy.mainCloudAnchor = Copy(station.mainCloudAnchor);
        copy.additionalCloudAnchors = station.additionalCloudAnchors.ConvertAll(anchor => Copy(anchor)!);
        copy.introAudio = Copy(station.introAudio);
        copy.introVideoLocalized = Copy(station.introVideoLocalized);
        copy.noARObjects = station.noARObjects.ConvertAll(Copy);
        copy.thumbnailObject = Copy(station.thumbnailObject);
        copy.tags = [.. station.tags];
        return copy;
    }

    private SceneRecord Copy(SceneRecord scene)
    {
        if (scenes.TryGetValue(scene, out var copy)) return copy;
        copy = scenes[scene] = (SceneRecord)scene.Clone();
        held.Add((copy, [.. scene.objects]));
        copy.cameraAdjustment = Copy(scene.cameraAdjustment);
        copy.audioFiles = Copy(scene.audioFiles);
        return copy;
    }

    private static SceneObjectRecord Copy(SceneObjectRecord item) => (SceneObjectRecord)item.Clone();

    private static LocalizedAssets Copy(LocalizedAssets from) => new() { assets = new(from.assets) };

    private static AnchorPose Copy(AnchorPose from) => new()
    {
        isValid = from.isValid,
        latitude = from.latitude,
        longitude = from.longitude,
        altitude = from.altitude,
        heading = from.heading,
        eunRotation = from.eunRotation,
    };

    private static CloudAnchorRecord? Copy(CloudAnchorRecord? anchor)
    {
        if (anchor == null) return null;
        var copy = (CloudAnchorRecord)anchor.Clone();
        copy.offsetFromMain = (PoseRecord?)anchor.offsetFromMain?.Clone();
        copy.offsetToMain = (PoseRecord?)anchor.offsetToMain?.Clone();
        return copy;
    }

    private static CameraAdjustment Copy(CameraAdjustment from) => new()
    {
        name = from.name,
        color = from.color,
        canBeDeleted = from.canBeDeleted,
        properties = from.properties?.ConvertAll(property => new CameraAdjustmentProperty
        {
            shaderProperty = property.shaderProperty,
            componentType = property.componentType,
            value1 = property.value1,
            value2 = property.value2,
            value3 = property.value3,
            value4 = property.value4,
            numberOfPropertiesInPreset = property.numberOfPropertiesInPreset,
        }),
    };
}
