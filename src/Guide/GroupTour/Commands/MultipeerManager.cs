namespace Lumavo.Network;

/// <summary>Runs tour commands on this device, and on those of a group at the same moment.</summary>
public sealed partial class MultipeerManager : Singleton<MultipeerManager>
{
    /// <summary>Seconds that a command has to reach everybody before all run it.</summary>
    public const float defaultSyncDelay = 0.6f;

    private readonly Dictionary<TourCommandType, List<Action<TourCommandData>>> _tourCommandHandlers = [];
    private readonly GuideQuestions questions;

    /// <summary>Milliseconds by which a command may miss its moment.</summary>
    private const long Late = 500;

    /// <summary>Heartbeats and the like, of which nobody wants to read.</summary>
    public TourCommandType[] loggingIgnoredTourCommands = [TourCommandType.hello, TourCommandType.isCalibrated, TourCommandType.seekVideoImmediately];

    public MultipeerManager() => questions = new(Answer, () => transport is { IsFull: true }, Alive);

    /// <summary>None: this device is alone.</summary>
    public ITourTransport? transport;

    public string connectionPeerId => transport?.PeerId ?? "";

    public bool isRunning => transport is { IsRunning: true };

    internal static bool IsGuideSyncOn => Global.Instance.settings.useMultipeerGuideSync;

    private static long Now => new DateTimeOffset(Clock.UtcNow).ToUnixTimeMilliseconds();

    public void Initialize(bool silent = true) => transport?.Start();

    public void Deinitialize(bool silent = true)
    {
        transport?.Stop();
        if (!silent) Tell("Stopping Multipeer Session");
    }

    /// <summary>Stamps a command, sends it and, unless told not to, runs it here too; without a group at once, inside the call.</summary>
    public void SendSyncedCommand(
        TourCommandType commandType, TourCommandParam param, float delay = defaultSyncDelay,
        bool dontRunOnSelf = false, string toPeer = "", bool sendReliably = true)
    {
        int peers = GetConnectedPeerCount();
        if (!IsGuideSyncOn || peers == 0) delay = 0;
        var data = new TourCommandData
        {
            command = commandType,
            param = param,
            schedule = IsGuideSyncOn ? TourCommandSchedule.runAtTime : TourCommandSchedule.runNow,
            fromPeer = connectionPeerId,
            toPeer = toPeer,
            scheduleEpochTime = Now + (long)(delay * 1000),
        };
        if (toPeer == "" && IsAboutVoice(commandType)) voiceSettled = Clock.RealTime + delay;
        TellOfGroup(data, peers, $"sending {commandType} to execute at system epoch + {delay} seconds: {data.scheduleEpochTime}");
        if (IsGuideSyncOn && MaySend(commandType, maySteer: !IsGuest)) SendCommand(data, sendReliably);
        if (!dontRunOnSelf) RunCommandScheduled(data);
    }

    public void SendCommand(TourCommandData commandData, bool reliable = true)
    {
        string to = string.IsNullOrEmpty(commandData.toPeer) ? "all peers" : commandData.toPeer;
        if (IsWorthTelling(commandData)) Tell($"{(isRunning ? "" : "(Would be) ")}sending multipeer command {commandData.command} to {to}");
        transport?.Send(Json.Write(commandData), commandData.toPeer ?? "", reliable);
    }

    /// <summary>A command from the transport. Nobody speaks for others, and only a guide or a creator steers.</summary>
    public void Receive(string commandDataJson, TourSender sender)
    {
        if (Read(commandDataJson) is not { } data) return;
        if (data.fromPeer != sender.PeerId || !MaySend(data.command, sender.MaySteer))
        {
            Log.Warning($"The command {data.command} of {sender.PeerId} was refused.");
            return;
        }
        data.scheduleEpochTime -= sender.ClockAhead;
        if (data.command == TourCommandType.seekAndPlayVideo) data.param.numParam -= sender.ClockAhead;
        Accept(data);
    }

    /// <summary>A command whose sender is beyond doubt; text that is none is dropped.</summary>
    public void RunCommandFromJson(string commandDataJson)
    {
        if (Read(commandDataJson) is { } data) Accept(data);
    }

    public void RunCommandScheduled(TourCommandData commandData)
    {
        if (commandData.schedule == TourCommandSchedule.runNow)
        {
            RunCommand(commandData);
            return;
        }
        int peers = GetConnectedPeerCount();
        long now = Now, wait = commandData.scheduleEpochTime - now;
        string times = $"our time: {now}, command to be run at {commandData.scheduleEpochTime}, running";
        if (wait < 0)
        {
            RunCommand(commandData);
            TellOfGroup(commandData, peers, $"{times} immediately");
            return;
        }
        bool wasGuest = IsGuest;
        Timers.After(wait / 1000.0, () =>
        {
            // What a guide has told a guest isn't meant for whoever has taken over the device since.
            if (!wasGuest || IsGuest) RunCommand(commandData);
        }, real: true);
        TellOfGroup(commandData, peers, $"{times} command after delay of {wait} ms");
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

    /// <summary>A guest who comes back has missed what happened meanwhile.</summary>
    protected override void OnFocus(bool hasFocus)
    {
        if (hasFocus && UserManager.CurrentPersona is Guest) SendSyncedCommand(TourCommandType.askForGuideSceneState, default, dontRunOnSelf: true);
    }

    private void Accept(TourCommandData data)
    {
        if (!IsForThisDevice(data)) return;
        if (IsWorthTelling(data)) Tell($"received multipeer command {data.command} from {data.fromPeer}");
        long late = data.schedule == TourCommandSchedule.runAtTime ? Math.Max(0, Now - data.scheduleEpochTime) : 0;
        // A line that was cut brings old commands when it is whole again; voice and films have gone on since.
        bool isLate = IsGuest && string.IsNullOrEmpty(data.toPeer) && late > Late;
        if (isLate && IsAboutMedia(data.command)) AskForMedia();
        if (data.command == TourCommandType.seekAndPlayAudio) data.param.floatParam += late / 1000f;
        if (!isLate || !IsAboutVoice(data.command)) RunCommandScheduled(data);
    }

    internal void AskForMedia() => SendSyncedCommand(TourCommandType.askForGuideMediaState, default, delay: 0, dontRunOnSelf: true);

    private static bool IsAboutMedia(TourCommandType command) => IsAboutVoice(command)
        || command is TourCommandType.seekVideoImmediately or TourCommandType.seekAndPlayVideo or TourCommandType.seekAndPauseVideo;

    /// <summary>Who doesn't steer reports and asks. One rule for those who send and those who receive.</summary>
    private static bool MaySend(TourCommandType command, bool maySteer) => maySteer || command
        is TourCommandType.hello or TourCommandType.isCalibrated or TourCommandType.askForGuideMediaState
        or TourCommandType.askForGuideSceneState or TourCommandType.stationContentDownloaded or TourCommandType.validateVideoState;

    private bool IsForThisDevice(TourCommandData data) => string.IsNullOrWhiteSpace(data.toPeer) || data.toPeer == connectionPeerId;

    private static TourCommandData? Read(string text)
    {
        try
        {
            return Json.Read<TourCommandData>(text);
        }
        catch (Newtonsoft.Json.JsonException error)
        {
            Log.Warning($"A text that came for a tour command is none: {error.Message}");
            return null;
        }
    }

    private bool IsWorthTelling(TourCommandData data) => !loggingIgnoredTourCommands.Contains(data.command);

    private void TellOfGroup(TourCommandData data, int peers, string text)
    {
        if (peers > 0 && IsGuideSyncOn && IsWorthTelling(data)) Tell(text);
    }

    private static void Tell(string text) => Logger.LogToUI(Logger.LogType.Logic, text);
}
