using static Lumavo.General.AppStatus;

namespace Lumavo.General;

// How far the visit has come at its station. The whole program reads it in AppStatus.arState; it is set here alone.
public sealed partial class StationVisit
{
    /// <summary>Nobody knows where the content belongs, or no longer.</summary>
    public void PlaceLost() => Stage = ARState.init;

    /// <summary>Content and place agree.</summary>
    public void PlaceFound() => Stage = ARState.calibrated;

    public void WayBegun() => Stage = ARState.directingToScene;

    public void SceneShown() => Stage = ARState.sceneVisible;

    private static ARState Stage { set => AppStatus.Instance!.arState = value; }
}
