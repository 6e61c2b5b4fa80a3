using Lumavo.Engine;
using Lumavo.General;
using Lumavo.Users;

namespace Lumavo.Desktop.Script;

/// <summary>What the guide itself would say about where it stands.</summary>
public static class GuideState
{
    public static void AddTo(ScriptPlayer player)
    {
        player.AddState("ui", () => AppStatus.Instance?.appUIState.ToString());
        player.AddState("ar", () => AppStatus.Instance?.arState.ToString());
        player.AddState("persona", () => UserManager.CurrentPersona.GetType().Name);
    }
    /// <summary>Where the station of this id or title lies; null when the tour has none.</summary>
    public static (double Latitude, double Longitude)? FindStation(string name)
    {
        var stations = Global.Instance?.databaseManager?.stations ?? [];
        var found = stations.FirstOrDefault(s => s.stationID == name) ?? stations.FirstOrDefault(s => Localisation.Translate(s.titleTerm) == name);
        return found == null ? null : (found.latitude, found.longitude);
    }
}
