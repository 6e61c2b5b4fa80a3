using System.Numerics;

namespace Lumavo.Map;

/// <summary>A marker that stays at any place on the earth while the map moves.</summary>
public sealed class AdminMarkersManager(MapRenderer _map) : Component
{
    private readonly float _spawnScale = 2;

    public GeoLocation adminMarkerLocation = new(0, 0);

    /// <summary>What is moved; its own node when none is set.</summary>
    public Node? markerTransform;

    public void PlaceAdminMarkerOnMap()
    {
        markerTransform ??= Node;
        markerTransform.LocalScale = new Vector3(_spawnScale);
    }

    protected override void OnLateUpdate()
    {
        if (markerTransform is null || Global.Instance.arCalibrationManager.IsAREnabled) return;
        markerTransform.LocalPosition = _map.ToWorld(adminMarkerLocation);
        markerTransform.LocalScale = new Vector3(_spawnScale);
    }
}
