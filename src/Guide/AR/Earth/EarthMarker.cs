/*
 * Puts a pin at the objects' origin, turned by the origin's yaw, in each update in which the edit
 * toolbar is shown and a geospatial station is calibrated.
 */
namespace Lumavo.AR;

/// <summary>Shows authors the spot on earth at which the station's content hangs.</summary>
public sealed class EarthMarker : Component
{
    private const float Height = 1;

    private readonly PinField pins = new("globe");

    private static Global Global => Global.Instance;

    protected override void OnUpdate()
    {
        // The pattern fails for null as well, so without a current station nothing is drawn.
        if (!EditToolbar.IsShown() || Global.contentManager.currentStation is not { calibrationMode: CalibrationMode.Geospatial }) return;
        if (!Global.arCalibrationManager.IsCalibrated()) return;
        pins.Add(Global.objectsOrigin.Position, Angles.From(Global.objectsOrigin.Rotation).Y, Height);
        pins.Draw();
    }

    protected override void OnDestroyed() => pins.Destroy();
}
