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

    /// <summary>Says anew how far it is; the button pales where the visitor would be refused.</summary>
    public void TellWay()
    {
        if (way is null || Clock.Time - told < Fresh) return;
        told = Clock.Time;
        bool isKnown = !Station.isHomeStation && Global.currentLocationManager is { IsLocationPermissionDenied: false };
        way.Node.Parent!.Active = isKnown;
        if (!isKnown) return;
        double distance = WayThere.DistanceTo(Station);
        way.Text = WayThere.Describe(distance);
        bool isOpen = !Station.isARStation || distance < WayThere.NearEnough || !Global.settings!.requireUserCloseEnough;
        if (face is not null) face.Colour = Theme.Colour(isOpen ? ColorName.PrimaryButtonBackgroundColor : ColorName.PrimaryButtonInactiveBGColor);
    }

    protected override void OnEnabled() => TellWay();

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

    /// <summary>The story of a station without AR, else how its first scene begins.</summary>
    private string Story() => Global.GetTermTranslationOrEmpty(Station.isARStation
        ? Station.scenes.Find(scene => scene.active)?.descriptionTerm ?? ""
        : Station.noARTextTerm);

    private static async Task<Texture?> PictureOf(SceneObjectRecord item) =>
        (await Global.imageManager!.GetImageForObject(item, generateThumbnail: true)).texture;

    private static void OpenLarge(string address) =>
        Network.MultipeerManager.Instance!.SendSyncedCommand(Network.TourCommandType.showFullScreenMedia, new(address, numParam: 1), Network.MultipeerManager.defaultSyncDelay + MediaDelay);
}
