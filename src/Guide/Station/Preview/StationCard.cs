namespace Lumavo.UI.Panels;

/// <summary>One station at a glance: its picture, name, the way there, and one thing to do.</summary>
public sealed partial class StationCard : Component, IUiComponent
{
    private const float MediaDelay = 0.3f;

    private PoiNavigatorComponent navigator = null!;

    public required StationRecord Station { get; init; }

    private static Global Global => Global.Instance;

    /// <summary>The voice that tells a station's story.</summary>
    internal static string? VoiceOf(StationRecord station) => station.scenes.Find(scene => scene.active)?.GetVoice();

    private static void TurnTo(StationRecord station)
    {
        Global.contentManager.manuallySelectedStation = true;
        Global.contentManager.SetCurrentStation(station, true);
    }

    private IEnumerable<string> Facts()
    {
        int scenes = Station.scenes.Count(scene => scene.active);
        if (scenes > 1)
            yield return Global.GetTermTranslationOrTerm("Station.Scenes").Replace("{count}", scenes.ToString(Localisation.Culture), StringComparison.Ordinal);
        if (Station.scenes.Exists(scene => scene.GetVoice() is not null)) yield return "Station.AudioGuide";
    }

    /// <summary>The story of a station without AR, else what its author says of it, else how its first scene begins.</summary>
    private string Story()
    {
        if (!Station.isARStation) return Localisation.TranslateIntoAny(Station.noARTextTerm);
        string own = Global.GetTermTranslationOrEmpty(PoiStationDescriptionComponent.TermOf(Station));
        return own != "" ? own : Global.GetTermTranslationOrEmpty(Station.scenes.Find(scene => scene.active)?.descriptionTerm ?? "");
    }

    private static async Task<Texture?> PictureOf(SceneObjectRecord item)
    {
        var picture = (await Global.imageManager.GetImageForObject(item, generateThumbnail: true)).texture;
        if (picture is null) Network.UploadDownloadManager.TellIfMissing(item.GetPathFromAssetType()).Forget();
        return picture;
    }

    /// <summary>What is still said about the map would lie over it.</summary>
    private static void OpenLarge(string address)
    {
        Global.infoOverlay.RemoveAllToasts();
        Network.MultipeerManager.Instance!.SendSyncedCommand(
            Network.TourCommandType.showFullScreenMedia, new(address, numParam: 1),
            Network.MultipeerManager.defaultSyncDelay + MediaDelay);
    }
}
