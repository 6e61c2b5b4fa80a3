/*
 * Gathers the media that a station and its scenes use in the current language, and takes a lost
 * one out of them. Plain addresses are wrapped in short-lived records, so changing those changes
 * nothing stored. A station's DoWithout leaves its scenes alone; each scene has its own.
 */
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
            // Unset addresses became records with an empty path above, and drop out here, those of
            // the scenes included.
            return media.Where(static medium => medium.GetPathFromAssetType() != "");
        }
    }

    internal static SceneObjectRecord Sound(string? address) => new() { audioPath = address ?? "" };

    /// <summary>Does without a medium that is gone, in every language. False when it never named it.</summary>
    internal bool DoWithout(string address)
    {
        bool isStandIn = thumbnailObject.GetPathFromAssetType() == address;
        if (isStandIn) thumbnailObject = new();
        bool wasShown = noARObjects.RemoveAll(medium => medium.GetPathFromAssetType() == address) > 0;
        // The single | runs both removals even when the first succeeds; || would leave the address
        // in the intro video.
        return introAudio.Remove(address) | introVideoLocalized.Remove(address) | isStandIn | wasShown;
    }
}

public sealed partial class SceneRecord
{
    /// <inheritdoc cref="StationRecord.Media"/>
    internal IEnumerable<SceneObjectRecord> Media => [.. objects, StationRecord.Sound(GetVoice()), new() { imagePath = homeModeThumbnail }];

    /// <inheritdoc cref="StationRecord.DoWithout"/>
    internal bool DoWithout(string address)
    {
        // Copied first, because removing from objects while enumerating it would throw.
        var gone = objects.Where(medium => medium.GetPathFromAssetType() == address).ToArray();
        // Each removal raises CollectionChanged, and so TellObjectsChanged.
        foreach (var medium in gone) objects.Remove(medium);
        bool isStandIn = homeModeThumbnail == address;
        if (isStandIn) homeModeThumbnail = "";
        return audioFiles.Remove(address) | isStandIn | gone.Length > 0;
    }
}
