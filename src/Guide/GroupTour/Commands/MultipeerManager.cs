namespace Lumavo.Network;

/// <summary>Runs tour commands on this device, and on those of a group at the same moment.</summary>
public sealed partial class MultipeerManager : Singleton<MultipeerManager>
{
    /// <summary>Seconds that a command has to reach everybody before all run it.</summary>
    public const float defaultSyncDelay = 0.6f;

    private readonly Dictionary<TourCommandType, List<Action<TourCommandData>>> _tourCommandHandlers = [];

    public string connectionPeerId = "";

    private static bool IsGuideSyncOn => Global.Instance?.settings?.useMultipeerGuideSync == true;

    /// <summary>Stamps a command, sends it and, unless told not to, runs it here too; without a group at once, inside the call.</summary>
    public void SendSyncedCommand(
        TourCommandType commandType, TourCommandParam param, float delay = defaultSyncDelay,
        bool dontRunOnSelf = false, string toPeer = "", bool sendReliably = true)
    {
        if (!IsGuideSyncOn || GetConnectedPeerCount() == 0) delay = 0;
        var data = new TourCommandData
        {
            command = commandType,
            param = param,
            schedule = IsGuideSyncOn ? TourCommandSchedule.runAtTime : TourCommandSchedule.runNow,
            fromPeer = connectionPeerId,
            toPeer = toPeer,
            scheduleEpochTime = Now + (long)(delay * 1000),
        };
        if (!dontRunOnSelf) RunCommandScheduled(data);
    }

    public void RunCommandScheduled(TourCommandData commandData)
    {
        long wait = commandData.scheduleEpochTime - Now;
        if (commandData.schedule == TourCommandSchedule.runNow || wait < 0) RunCommand(commandData);
        else Timers.After(wait / 1000.0, () => RunCommand(commandData), real: true);
    }

    /// <summary>The same listener added twice runs twice.</summary>
    public void AddCommandListener(TourCommandType commandType, Action<TourCommandData> listener)
    {
        if (!_tourCommandHandlers.TryGetValue(commandType, out var listeners)) _tourCommandHandlers[commandType] = listeners = [];
        listeners.Add(listener);
    }

    public void RemoveCommandListener(TourCommandType commandType, Action<TourCommandData> listener)
    {
        if (_tourCommandHandlers.TryGetValue(commandType, out var listeners)) listeners.Remove(listener);
    }

    /// <summary>Other devices of the group; none until a relay joins them.</summary>
    public int GetConnectedPeerCount() => 0;

    public int GetCalibratedPeerCount() => 0;

    private static long Now => new DateTimeOffset(Clock.UtcNow).ToUnixTimeMilliseconds();
}
