namespace Lumavo.General;

/// <summary>Lets a medium that starts playing ask all others to pause.</summary>
public sealed class MediaManager : Singleton<MediaManager>
{
    /// <summary>Raised by whoever starts playing, with its own <see cref="EngineObject.Id"/>.</summary>
    public Action<int>? OnPauseTriggered;

    /// <summary>For players that mix with what already sounds: pauses nothing.</summary>
    public void TriggerGlobalPause(int objectInstanceID) { }
}
