using System.Numerics;

namespace Lumavo.AR;

/// <summary>
/// Turns the light on placed things as the sun turns, so that their shadows fall like those of the houses; indoors, and
/// while the sun is low, it comes from above. In a group all have the light of whoever leads it.
/// </summary>
public sealed class SceneLightManager(SunLight _mainLight, SunController sunController) : NetworkedComponent, IState, IGuidedThing
{
    private const double BetweenTurns = 10;

    /// <summary>Below, shadows would be longer than the floor that the camera knows.</summary>
    private const float LowestSun = 25;

    private const float OutdoorShadow = 0.55f, IndoorShadow = 0.47f;

    private Timer? _updateSunAngleLoop;

    /// <summary>The scene stands in a room.</summary>
    private bool _isInside;

    /// <summary>Pitch and yaw of the light from above.</summary>
    public float insideAngle = 75;

    private static Global Global => Global.Instance;

    public SunLight GetLight() => _mainLight;

    protected override void OnStarted()
    {
        Global.contentManager.OnCurrentSceneChanged += UpdateLightFromCurrentShadowType;
        Global.arCalibrationManager.OnCalibrationSuccess += UpdateLightAngleFromSunAngle;
        _updateSunAngleLoop = Timers.Every(0, BetweenTurns, UpdateLightAngleFromSunAngle);
    }

    protected override void OnDestroyed() => _updateSunAngleLoop?.Abort();

    /// <summary>Whoever changes the scene's kind of shadows calls it, too.</summary>
    public void UpdateLightFromCurrentShadowType()
    {
        _isInside = Global.contentManager.currentScene is { indoorShadows: true };
        // Whoever follows another's light turns it with him, but knows the scene himself.
        Shade(_isInside);
        UpdateLightAngleFromSunAngle();
    }

    public void UpdateLightAngleFromSunAngle()
    {
        if (!Global.arCalibrationManager.IsAREnabled || !GroupRole.MaySteer) return;
        sunController.UpdateSunLight();
        if (_isInside || sunController.altitude < LowestSun) ShineFromAbove();
        else ShineLikeSun();
        SendLightState();
    }

    public void OnStateRequested(string userId) => SendLightState();

    public void OnStateReceived(ReceivedData networkEvent)
    {
        if ((NetTypes)Serializer.GetByte() != NetTypes.State || (NetTypes)Serializer.GetByte() != NetTypes.MainLightSync || !GroupRole.ObeysState(networkEvent)) return;
        var way = new Vector3(Serializer.GetFloat(), Serializer.GetFloat(), Serializer.GetFloat());
        if (!float.IsFinite(way.LengthSquared()) || way.LengthSquared() < 1e-6f)
        {
            Log.Warning($"The light of {networkEvent.fromUserId} has no direction.");
            return;
        }
        _mainLight.Node.Rotation = Angles.Look(Vector3.Transform(way, Global.objectsOrigin.Rotation), Vector3.UnitY);
    }

    protected override void OnDataReceived(ReceivedData networkEvent) { }

    private void Shade(bool isFromAbove)
    {
        float strength = isFromAbove ? IndoorShadow : OutdoorShadow;
        _mainLight.ShadowStrength = Global.contentManager.currentScene is { shadowsEnabled: false } ? 0 : strength;
    }

    private void ShineFromAbove()
    {
        Shade(isFromAbove: true);
        _mainLight.Node.LocalRotation = Angles.ToRotation(insideAngle, insideAngle, 0);
    }

    private void ShineLikeSun()
    {
        Shade(isFromAbove: false);
        float away = SunController.NormalizeAngle(Global.cameraNorth.YawOf(sunController.azimuth) - 180);
        _mainLight.Node.Rotation = Angles.ToRotation(sunController.altitude, away, 0);
    }

    /// <summary>As seen from the content, for each device has axes of its own.</summary>
    private void SendLightState()
    {
        if (!GroupRole.IsHost && !GroupRole.Leads) return;
        var way = Vector3.Transform(_mainLight.Node.Forward, Quaternion.Inverse(Global.objectsOrigin.Rotation));
        Serializer.Reset();
        Serializer.Add(NetTypes.State);
        Serializer.Add(NetTypes.MainLightSync);
        Serializer.Add(way.X);
        Serializer.Add(way.Y);
        Serializer.Add(way.Z);
        Send(Serializer.GetBuffer());
    }
}
