namespace Lumavo.General;

/// <summary>Shows what the tour's author says about the current station.</summary>
public sealed class PoiStationDescriptionComponent(Localise description) : Component
{
    private static Global Global => Global.Instance;

    /// <summary>Named after the author's account, as all terms are that the editor makes.</summary>
    public static string TermOf(StationRecord station) =>
        Global.databaseManager.dataRoot is { } root ? $"{root.login}-station{station.stationID}.description" : "";

    protected override void OnEnabled()
    {
        Global.contentManager.OnCurrentStationChanged += Tell;
        Tell();
    }

    protected override void OnDisabled()
    {
        Global.Instance.contentManager.OnCurrentStationChanged -= Tell;
    }

    private void Tell()
    {
        if (Global.contentManager.currentStation is { } station && TermOf(station) is { Length: > 0 } term) description.Term = term;
    }
}
