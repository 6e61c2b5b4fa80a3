/*
 * Keeps timed events under ids and switches them on and off by the time of the scene's voice.
 * SetKeyframes collects them from the placed objects, wrapping those that are no IKeyframeEvent
 * themselves in a Keyframe that turns their node on and off. Check then compares each window with
 * the time it is given and calls Enter or Exit on a change, with IsKeyframeActive as the memory
 * between calls. SetKeyframes adds to what is there, so Clear has to come before a second filling.
 */
namespace Lumavo.General;

/// <summary>Shows and hides the scene's objects as its audio guide speaks of them.</summary>
public sealed class AudioTimeline
{
    /// <summary>Near its ends the clip hides nothing, so that the last object stays.</summary>
    private const float Calm = 0.5f;

    private readonly Dictionary<string, IKeyframeEvent> keyframeEvents = [];

    public string Add(IKeyframeEvent keyframeEvent)
    {
        string id = Guid.NewGuid().ToString();
        keyframeEvents[id] = keyframeEvent;
        return id;
    }

    public void Remove(string id) => keyframeEvents.Remove(id);

    public void Clear() => keyframeEvents.Clear();

    /// <summary>One entry for each placed object that has a time of its own, where the scene has a voice to go by.</summary>
    public void SetKeyframes()
    {
        if (Global.Instance.contentManager.currentScene?.GetVoice() is null) return;
        // Inactive objects are searched too, since a Keyframe may have switched its node off.
        foreach (var behaviour in Scenes.FindAll<AbstractSceneObjectBehaviour>(includeInactive: true))
            if (behaviour.GetSceneObjectRecord() is { } record && HasWindow(record)) Add(EventOf(behaviour, record));
    }

    public void Check(float time, float length)
    {
        if (keyframeEvents.Count == 0) return;
        // Goes through a copy, so an event may add or remove entries while it is handled.
        foreach (var item in keyframeEvents.Values.ToArray())
        {
            // An end of 0 means until the clip ends; the first Check replaces it with the length
            // for good.
            if (item.ExitTime == 0) item.ExitTime = length;
            // The start counts as inside, the end does not: a window from 10 to 20 is on at 10 and
            // off at 20.
            bool isInside = item.EnterTime <= time && time < item.ExitTime;
            if (isInside && !item.IsKeyframeActive) Enter(item, time).Forget();
            else if (!isInside && item.IsKeyframeActive && time >= Calm && time < length - Calm) Exit(item, time);
        }
    }

    /// <summary>
    /// 0 to 0 is no window and 5 to 0 is open-ended, while 5 to 5 and 8 to 3 are refused.
    /// </summary>
    private static bool HasWindow(SceneObjectRecord record) =>
        (record.timelineStart != 0 || record.timelineEnd != 0) && (record.timelineEnd == 0 || record.timelineStart < record.timelineEnd);

    private static IKeyframeEvent EventOf(AbstractSceneObjectBehaviour behaviour, SceneObjectRecord record)
    {
        if (behaviour is not IKeyframeEvent own)
            return new Keyframe(record.timelineStart, record.timelineEnd, record.timelineStart > 0, type => behaviour.Node.Active = type == Keyframe.KeyframeType.Enter);
        (own.EnterTime, own.ExitTime) = (record.timelineStart, record.timelineEnd);
        return own;
    }

    private static async Task Enter(IKeyframeEvent item, float time)
    {
        // Set before the wait, so the next Check does not enter again. After it, the object may be
        // gone or its time over, hence the second look.
        item.IsKeyframeActive = true;
        item.OnKeyframeEnter(time);
        if (item is not AbstractSceneObjectBehaviour { ObjectRecord: { } record } behaviour) return;
        var picture = await record.GetThumbnail();
        if (picture is not null && behaviour.Exists() && item.IsKeyframeActive) DirectionIndicator.ShowDirectionIndicator(behaviour.Node, picture);
    }

    private static void Exit(IKeyframeEvent item, float time)
    {
        item.IsKeyframeActive = false;
        item.OnKeyframeExit(time);
        if (item is AbstractSceneObjectBehaviour behaviour && Global.Instance.directionIndicator.target == behaviour.Node) DirectionIndicator.HideDirectionIndicator();
    }
}

/// <summary>A stretch of the audio guide with something to do at its start and end.</summary>
public sealed class Keyframe : IKeyframeEvent
{
    public enum KeyframeType { Enter = 0, Exit = 1 }

    private readonly Action<KeyframeType>? action;

    public Keyframe(float enterTime, float exitTime, bool startExited, Action<KeyframeType>? keyframeAction)
    {
        (EnterTime, ExitTime, action) = (enterTime, exitTime, keyframeAction);
        // Check never exits what was not entered, so a later object must be hidden here.
        if (startExited) action?.Invoke(KeyframeType.Exit);
    }

    public float EnterTime { get; set; }
    public float ExitTime { get; set; }
    public bool IsKeyframeActive { get; set; }

    public void OnKeyframeEnter(float currentTime) => action?.Invoke(KeyframeType.Enter);

    public void OnKeyframeExit(float currentTime) => action?.Invoke(KeyframeType.Exit);
}
