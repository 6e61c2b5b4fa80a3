/*
 * Plays a single clip on its own node and those below, one step per update. Play picks the clip
 * and sets Time to where it begins, which is its end if Speed is negative. OnUpdate then moves
 * Time on by the clock and has an AnimationPose write the values to the nodes. Setting Time raises
 * isMoved, which makes the next update show exactly that moment instead of advancing past it.
 */
namespace Lumavo.Engine;

/// <summary>Plays one clip.</summary>
[Content("AnimationPlayer")]
public sealed class AnimationPlayer : Component
{
    private AnimationPose? pose;

    [Setting("clip")]
    public AnimationClip? Clip { get; set; }

    /// <summary>What <see cref="Play"/> finds by name.</summary>
    public List<AnimationClip> Clips { get; } = [];

    [Setting("playsAtStart")]
    public bool PlaysAtStart { get; set; }

    [Setting("loops")]
    public bool Loops { get; set; }

    [Setting("speed")]
    public float Speed { get; set; } = 1;

    /// <summary>Seconds into the clip; what is set shows in the next update, also while nothing plays.</summary>
    public float Time
    {
        get;
        set
        {
            field = value;
            isMoved = true;
        }
    }

    public bool IsPlaying { get; private set; }

    private bool isMoved;

    /// <summary>From the start; without a name the present clip.</summary>
    [Operation]
    public void Play(string? clip = null)
    {
        if (clip != null)
        {
            var found = Clips.Find(candidate => candidate.Name == clip);
            if (found == null) Log.Warning($"\"{Node.Name}\" has no animation \"{clip}\".");
            Clip = found ?? Clip;
        }
        IsPlaying = Clip.Exists();
        Time = Speed < 0 ? Clip?.Length ?? 0 : 0;
    }

    /// <summary>The nodes stay as they are.</summary>
    [Operation]
    public void Stop()
    {
        IsPlaying = false;
        isMoved = false;
    }

    protected override void OnEnabled()
    {
        if (PlaysAtStart) Play();
    }

    protected override void OnUpdate()
    {
        if (!IsPlaying && !isMoved) return;
        if (!Clip.Exists())
        {
            Stop();
            return;
        }
        if (pose?.Clip != Clip) pose = new AnimationPose(Clip, Node);
        if (IsPlaying && !isMoved) Advance(Clip.Length);
        // Advance sets Time and so raises isMoved itself; cleared any earlier, the flag would hold
        // up the next update.
        isMoved = false;
        pose.Apply(Time);
    }

    private void Advance(float length)
    {
        var next = Time + Clock.Delta * Speed;
        var isOver = next > length || next < 0;
        if (isOver && !Loops) IsPlaying = false;
        // Loops wrap in both directions: with a length of 2, 2.5 becomes 0.5 and -0.5 becomes 1.5.
        Time = !isOver ? next : Loops && length > 0 ? (next % length + length) % length : Math.Clamp(next, 0, length);
    }
}
