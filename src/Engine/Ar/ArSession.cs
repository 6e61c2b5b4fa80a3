namespace Lumavo.Engine;

/// <summary>How far the framework has come.</summary>
public enum ArRunState { None, Unsupported, CheckingAvailability, NeedsInstall, Installing, Ready, Initialising, Tracking }

/// <summary>How well something is followed.</summary>
public enum ArTrackingState { None = 0, Limited = 1, Tracking = 2 }

/// <summary>Follows the device through the place while enabled. Its rig holds all other managers.</summary>
public sealed class ArSession : Component
{
    static ArSession() => Host.OnReset(() => Current = null);

    /// <summary>The enabled one; there is none while no rig exists.</summary>
    public static ArSession? Current { get; private set; }

    public ArRunState RunState
    {
        get;
        internal set
        {
            if (field == value) return;
            field = value;
            RunStateChanged.Raise(value);
        }
    }

    public ArTrackingState TrackingState { get; internal set; }

    public event Action<ArRunState>? RunStateChanged;

    /// <summary>Forgets planes, images and anchors, and starts a new session where the device stands.</summary>
    public void Reset()
    {
        if (Current != this) return;
        foreach (var manager in Node.Root.FindAll<IArManager>(includeInactive: true)) manager.Forget();
        Begin();
    }

    protected override void OnEnabled()
    {
        Current = this;
        Begin();
    }

    protected override void OnDisabled()
    {
        if (Current != this) return;
        Current = null;
        RunState = ArRunState.None;
        TrackingState = ArTrackingState.None;
        ArDevice.Current?.End();
    }

    private void Begin()
    {
        TrackingState = ArTrackingState.None;
        RunState = ArDevice.Current is { IsSupported: true } ? ArRunState.Initialising : ArRunState.Unsupported;
        ArDevice.Current?.Begin();
    }
}

/// <summary>A manager that remembers things of the session.</summary>
internal interface IArManager
{
    void Forget();
}
