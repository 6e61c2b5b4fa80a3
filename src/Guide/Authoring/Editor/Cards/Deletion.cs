namespace Lumavo.UI.GuideMode.Timebase;

/// <summary>Before something is deleted that its author is looking at through the camera, they are asked, and the camera view is left.</summary>
internal static class Deletion
{
    private static Global Global => Global.Instance;

    private static bool IsAREnabled => Global.arCalibrationManager.IsAREnabled;

    public static Task<bool> MayTake(SceneRecord scene) => LeaveFor(IsAREnabled && scene.Equals(Global.contentManager.currentScene), "Popup.DeletingCurrentScene");

    public static Task<bool> MayTake(StationRecord station) =>
        LeaveFor(IsAREnabled && station.Equals(Global.contentManager.currentStation), "Popup.DeletingCurrentStation");

    private static async Task<bool> LeaveFor(bool isSeen, string terms) =>
        !isSeen || await ContentPopups.Ask(terms + ".Title", terms + ".Message", "Button.Proceed", "Button.Cancel") && Global.stationVisit.Leave();
}
