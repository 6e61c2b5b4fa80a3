namespace Lumavo.General.Database.Records;

public sealed partial class StationRecord
{
    /// <summary>All that a visitor sees and hears here, in their language.</summary>
    internal IEnumerable<SceneObjectRecord> Media
    {
        get
        {
            IEnumerable<SceneObjectRecord> media =
            [
                thumbnailObject, .. noARObjects, Sound(introAudio.GetAssetPath(Localisation.CurrentCode)), new() { videoPath = introVideoLocalized.GetAssetPath(Localisation.CurrentCode) ?? "" },
                .. scenes.SelectMany(static scene => scene.Media),
            ];
            return media.Where(static medium => medium.GetPathFromAssetType() != "");
        }
    }

    internal static SceneObjectRecord Sound(string? address) => new() { audioPath = address ?? "" };
}

public sealed partial class SceneRecord
{
    /// <inheritdoc cref="StationRecord.Media"/>
    internal IEnumerable<SceneObjectRecord> Media => [.. objects, StationRecord.Sound(GetVoice()), new() { imagePath = homeModeThumbnail }];
}
