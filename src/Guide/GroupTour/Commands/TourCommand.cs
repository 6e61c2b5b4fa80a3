using Newtonsoft.Json;

namespace Lumavo.Network;

/// <summary>What a guide's device asks of the others; the numbers travel.</summary>
public enum TourCommandType
{
    hello = 0, isCalibrated = 1, askForGuideMediaState = 2, askForGuideSceneState = 3, setDatabase = 4, startTour = 5, stopStation = 6,
    nextScene = 7, prevScene = 8, setCurrentStation = 9, setCurrentScene = 10, askDownloadedStationStatus = 11, stationContentDownloaded = 12,
    showIdleScreen = 13, showFullScreenMedia = 14, showFullscreenARVideo = 15, playAudio = 16, pauseAudio = 17, skipAudioSeconds = 18,
    seekAndPlayAudio = 19, seekVideoImmediately = 20, seekAndPlayVideo = 21, seekAndPauseVideo = 22, syncDoCommand = 23, syncUndoCommand = 24,
    setLiveStreamMode = 25, validateVideoState = 26, setTexts = 27,
}

public enum TourCommandSchedule { runNow = 0, runAtTime = 1 }

/// <summary>What a command needs to know; unused fields stay empty.</summary>
public record struct TourCommandParam(
    string? stringParam = null, float floatParam = 0, long numParam = 0,
    [property: JsonConverter(typeof(UndoActionConverter))] UndoAction? undoActionParam = null);

/// <summary>One command as it travels.</summary>
public sealed class TourCommandData
{
    public TourCommandType command;
    public TourCommandParam param;
    public TourCommandSchedule schedule;
    public string? fromPeer;

    /// <summary>Empty means every peer.</summary>
    public string? toPeer;

    /// <summary>When to run it: milliseconds since 1970 on the sender's clock.</summary>
    public long scheduleEpochTime;
}
