namespace Lumavo.General;

// How far it still is to the place where the scene shows itself.
public sealed partial class CurrentLocationManager
{
    private const float LeastChange = 0.5f;

    /// <summary>Devices of the group whose visitors have arrived, by user id.</summary>
    public readonly Dictionary<string, bool> calibratedUsers = [];

    /// <summary>The reveal under way, or none.</summary>
    public Routine? showSceneRun;

    /// <summary>Metres, level.</summary>
    public float currentNavigationTargetDist;

    public float lastDistance;

    public event Action<float>? OnNavigationTargetDistanceChanged;

    /// <summary>Tells of steps that a visitor would notice.</summary>
    public void CheckNavigationTargetDistanceChanged()
    {
        if (Math.Abs(lastDistance - currentNavigationTargetDist) <= LeastChange) return;
        OnNavigationTargetDistanceChanged.Raise(currentNavigationTargetDist);
        lastDistance = currentNavigationTargetDist;
    }
}
