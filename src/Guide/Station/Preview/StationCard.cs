using Lumavo.UI.IconRepository;

namespace Lumavo.UI.Panels;

/// <summary>One station at a glance: its picture, name, the way there, and one thing to do.</summary>
public sealed partial class StationCard : Component, IUiComponent
{
    private const double Fresh = 0.25;
    private const float MediaDelay = 0.3f;

    private double told = double.NegativeInfinity;

    public required StationRecord Station { get; init; }

    private static Global Global => Global.Instance!;

    /// <summary>The button pales where the visitor would be refused; while nobody knows, it stays as it was.</summary>
    public void ShowWhetherNear()
    {
        if (face is null || Clock.Time - told < Fresh || Global.currentLocationManager is not { IsLocationPermissionDenied: false }) return;
        told = Clock.Time;
        face.Colour = Theme.Colour(IsUserCloseEnough() ? ColorName.PrimaryButtonBackgroundColor : ColorName.PrimaryButtonInactiveBGColor);
    }

    protected override void OnEnabled() => ShowWhetherNear();

    private bool IsUserCloseEnough()
    {
        if (!Station.isARStation || Station.calibrationMode == CalibrationMode.FreePlacement || AppStatus.Instance!.IsAdmin && !Station.useCloudAnchors) return true;
        return Global.arCalibrationManager!.UseCloudAnchors ? Global.currentLocationManager!.IsUserCloseEnoughForECA() : WayThere.DistanceTo(Station) < WayThere.NearEnough;
    }

    /// <summary>What stands above the title: seen already, chosen by hand, next in the tour.</summary>
    private string Header()
    {
        var content = Global.contentManager!;
        if (content.IsVisited(Station)) return "stationPreview.visited";
        if (content.manuallySelectedStation) return "POI.Navigator.SelectedStation";
        return Global.settings!.autoSetClosestStationCurrent ? "POI.Navigator.NearestStation" : "stationPreview.nextStation";
    }

    private static void TurnTo(StationRecord station)
    {
        Global.contentManager!.manuallySelectedStation = true;
        Global.contentManager.SetCurrentStation(station, true);
    }

    private IEnumerable<string> Facts()
    {
        int scenes = Station.scenes.Count(scene => scene.active);
        if (scenes > 1) yield return Global.GetTermTranslationOrTerm("Station.Scenes").Replace("{count}", scenes.ToString(Localisation.Culture), StringComparison.Ordinal);
        if (Station.scenes.Exists(scene => !string.IsNullOrEmpty(scene.audioFiles.GetAssetPath(Localisation.CurrentCode)))) yield return "Station.AudioGuide";
    }

    /// <summary>The story of a station without AR, else what its author says of it, else how its first scene begins.</summary>
    private string Story()
    {
        if (!Station.isARStation) return Global.GetTermTranslationOrTerm(Station.noARTextTerm);
        string own = Global.GetTermTranslationOrEmpty(PoiStationDescriptionComponent.TermOf(Station));
        return own != "" ? own : Global.GetTermTranslationOrEmpty(Station.scenes.Find(scene => scene.active)?.descriptionTerm ?? "");
    }

    private static async Task<Texture?> PictureOf(SceneObjectRecord item) =>
        (await Global.imageManager!.GetImageForObject(item, generateThumbnail: true)).texture;

    private static void OpenLarge(string address) =>
        Network.MultipeerManager.Instance!.SendSyncedCommand(Network.TourCommandType.showFullScreenMedia, new(address, numParam: 1), Network.MultipeerManager.defaultSyncDelay + MediaDelay);
}
